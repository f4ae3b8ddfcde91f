#pragma once

#include <zen/actor3d.h>

#include <functional>
#include <span>
#include <string>
#include <utility>
#include <vector>

// On which side of a character the next character stands.
enum ZenFontPath : unsigned int { ZenPathRight = 0, ZenPathLeft = 1, ZenPathUp = 2, ZenPathDown = 3 };

// Normal depends on the path: left and base for text to the right, right and base to the left, centre and base upwards,
// centre and top downwards.
enum ZenFontHAlign : unsigned int { ZenHAlignNormal = 0, ZenHAlignLeft = 1, ZenHAlignCentre = 2, ZenHAlignRight = 3 };
enum ZenFontVAlign : unsigned int {
    ZenVAlignNormal = 0,
    ZenVAlignTop = 1,
    ZenVAlignCap = 2,
    ZenVAlignHalf = 3,
    ZenVAlignBase = 4,
    ZenVAlignBottom = 5
};

// The height of new labels. Only at this height, and without expansion, letters of outline fonts are filled.
extern float _ZenFilledBezierHeight_;

// A line of text in a 3D world, in the vector font of its makeup. The label lies in its own plane of x and y, with the
// first character at its origin. The alignments do not move the text: to align it, move the label by getOrigin().
//
// For editing there are a cursor, a selection in a colour of its own, and a part of the text that is visible, from the
// text position on. Positions count characters from 0.
class Zen3dLabel : public ZenActorClass<Zen3dLabel, Zen3dActor> {
public:
    Zen3dLabel(ZenDirector* director, const Zen3dPoint& origin, const char* text, ZenMakeUp* makeUp);
    Zen3dLabel(const Zen3dLabel& other);
    explicit Zen3dLabel(ZenIStream& in);
    ~Zen3dLabel() override;

    void beginDrawing(unsigned long links) override;
    void flushDrawing(unsigned long links) override; // places the characters anew
    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    virtual const char* getLabel() const { return m_text.c_str(); }
    virtual void setLabel(const char* text);
    virtual Zen3dPoint getOrigin() const; // by how much the alignments would move the text
    virtual short pointToPosition(const Zen2dPoint& point, const ZenScene* scene) const; // the character there, or -1
    virtual Zen3dVolume bbox3dInternal(unsigned long inWorld) const;                     // measured anew
    virtual void updateLabel();
    virtual void updateTransformer(const Zen3dPoint& origin);

    const Zen3dPoint& place() const { return m_origin; } // before the label's transformation
    void setHeight(const float& height);
    void setExpansionFactor(const float& factor); // of the width
    void setSpacingFactor(const float& factor);   // between characters, in heights
    void setUpVector(const Zen3dVector& up);      // only x and y count, also of the base vector
    void setBaseVector(const Zen3dVector& base);
    void setLabelPath(const ZenFontPath& path);
    void setHorizontalAlignment(const ZenFontHAlign& alignment);
    void setVerticalAlignment(const ZenFontVAlign& alignment);

    void setCursorPosition(short position);
    short cursorPosition() const { return m_cursor; }
    void showCursor(unsigned long on);
    void setTextPosition(short position);
    short textPosition() const { return m_textPosition; }
    void visibleChar(short count); // -1: all
    void setStartSelection(short start);
    void setSelection(short start, short end); // up to before the end; -1 and -1 for none
    void removeSelection();                    // with its text
    short selectionStart() const { return m_selectionStart; }
    short selectionEnd() const { return m_selectionEnd; }
    bool hasSelection() const { return m_selectionStart < m_selectionEnd; }
    void selectionColor(ZenColor* color); // seen at the next redraw

    // The lines are heights above the baseline.
    float labelWidth() const;
    float labelHeight() const;
    float labelTopLine() const;
    float labelCapLine() const;
    float labelHalfLine() const;
    float labelBottomLine() const;
    void getScaleXY(float& x, float& y) const; // from the units of the font

    // Hands over the lines of all characters that are shown, in the label's coordinates, until `take` returns true. A
    // contour with triangles is filled; each triangle names three of the points.
    struct Contour {
        short character; // counted from the first that is shown
        std::span<const Zen3dPoint> points;
        std::span<const unsigned short> triangles;
    };
    void forEachContour(bool filled, const std::function<bool(const Contour&)>& take) const;
    ZenMakeUp* selectionMakeUp() const { return m_selectionMakeUp; }
    bool isInSelection(short character) const; // counted from the first that is shown

protected:
    short length() const { return static_cast<short>(m_text.size()); }
    short firstShown() const { return m_visible == -1 ? short(0) : m_textPosition; }
    short shownCount() const; // of characters
    bool showsCursor() const; // and beside a character that is shown

    // The place of a character in the label's coordinates, from where the text comes to where it goes on.
    std::pair<Zen3dPoint, Zen3dPoint> cellOf(short character) const;

    std::string m_text;
    short m_cursor = 0, m_textPosition = 0, m_visible = -1;
    short m_selectionStart = -1, m_selectionEnd = -1;
    unsigned long m_cursorShown = 0;

private:
    template<class Value>
    void redraw(Value& member, const Value& value);
    void store(const char* text);
    void makeSelectionMakeUp();
    short within(short position) const;
    float advance(char character) const;
    float lineAt(float line) const;
    void placeCharacters();
    Zen3dPoint placed(const Zen3dPoint& point) const; // in the label's coordinates

    Zen3dPoint m_origin;
    float m_height = _ZenFilledBezierHeight_, m_expansion = 1, m_spacing = 0;
    Zen3dVector m_up{0, 1, 0}, m_base{1, 0, 0};
    ZenFontPath m_path = ZenPathRight;
    ZenFontHAlign m_horizontal = ZenHAlignNormal;
    ZenFontVAlign m_vertical = ZenVAlignNormal;
    ZenUse<ZenMakeUp> m_selectionMakeUp;
    unsigned int m_brackets = 0; // open brackets around changes

    // The results of the layout.
    const Zen3dPoint& placeOf(int character) const; // also of a character that came after the layout
    std::vector<Zen3dPoint> m_places{{}};           // of the characters, and behind the last one
    Zen3dPoint m_cursorBottom, m_cursorTop;
    Zen3dMatrix m_transformer;
    Zen3dVolume m_box;
};

using zeninitZen3dLabel = ZenClassRegistration<Zen3dLabel>;

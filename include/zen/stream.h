#pragma once

#include <zen/attributes.h>
#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

#include <iosfwd>
#include <memory>

class ZenActor;
class ZenBitmap;
class ZenCamera;
class ZenClassicFormat;
class ZenColor;
class ZenDirector;
class ZenEdge;
class ZenEnvironment;
class ZenFace;
class ZenFaceSet;
class ZenImage;
class ZenLight;
class ZenMakeUp;
class ZenPolygon;
class ZenRGB;
class ZenSeries;
class ZenShare;
class ZenText;
class ZenTexture;
class ZenTextureUV;
class ZenTriangleStripSet;
class ZenVertexData;
struct ZenOStreamNumbers;
struct ZenIStreamNumbers;

// The library's text format, in which windows are saved and actors travel over the clipboard: items separated by white
// space, comments from "%" to the end of the line. Real numbers have six digits, or more if the stream's precision() is
// greater.
//
// A class writes its record with write(ZenOStream&): first the record of its base class, then a comment with its own
// name, then its fields, one line each with the name of the type. It reads them back in the same order:
//
//     void Dial::write(ZenOStream& out) const
//     {
//         ZenActor::write(out);
//         out.writeComments("Dial class", 1);
//         out << m_angle;
//     }
//     Dial::Dial(ZenIStream& in) : ZenActor(in) { in >> m_angle; }
//     ZenActor* Dial::read(ZenIStream& in) { return new Dial(in); } // class_info.h says how it is registered
//
// A later version of a class may write more fields, last in the record: an older file leaves them at their defaults,
// and plain pointers null. A class from which others derive has no such place: their fields stand behind its own.

class ZenOStream {
public:
    explicit ZenOStream(std::ostream& out);
    virtual ~ZenOStream();
    ZenOStream(const ZenOStream&) = delete;
    ZenOStream& operator=(const ZenOStream&) = delete;

    // A whole file: write(count, ...) writes the header, and the actors with all others that they refer to. The end is
    // still missing then: call eof(). Files in 2D have a default size. Another file may follow in the same stream.
    virtual void header(unsigned long is2d);
    virtual void write(const ZenActor* actor); // one record
    virtual void write(unsigned int count, const ZenActor** actors, unsigned long is2d);
    virtual void eof();
    virtual const char* className() const;

    void setDefaultSize(const Zen2dRect& size) { m_defaultSize = size; }

    // For writing a record.
    const char* tabulation() const; // the indentation of the current depth
    void deeper() { ++m_depth; }
    void shallower() { --m_depth; }
    void writeIndex(const ZenActor* actor); // a reference to an actor of the same file
    void writeComments(const char* text, unsigned long indented);
    std::ostream& out() const { return m_out; }

    ZenOStream& operator<<(std::ostream& (*manipulator)(std::ostream&));

    // A line for each value. The type of the value chooses the tag of the line, so read the value back with the same
    // type.
    ZenOStream& operator<<(const short value);
    ZenOStream& operator<<(const unsigned short value);
    ZenOStream& operator<<(const int value);
    ZenOStream& operator<<(const unsigned int value);
    ZenOStream& operator<<(const long value);
    ZenOStream& operator<<(const unsigned long value);
    ZenOStream& operator<<(const float value);
    ZenOStream& operator<<(const double value);
    ZenOStream& operator<<(bool) = delete; // yes and no are unsigned long
    ZenOStream& operator<<(const char* label);
    ZenOStream& operator<<(const ZenPosition position);
    ZenOStream& operator<<(const Zen2dPoint& point);
    ZenOStream& operator<<(const Zen2dRect& rect);
    ZenOStream& operator<<(const Zen3dPoint& point);
    ZenOStream& operator<<(const Zen4dPoint& point);
    ZenOStream& operator<<(const Zen3dVector& vector);
    ZenOStream& operator<<(const Zen3dRect& rect);
    ZenOStream& operator<<(const Zen3dVolume& volume);
    ZenOStream& operator<<(const Zen3dMatrix& matrix);
    ZenOStream& operator<<(const ZenRGB& rgb);

    // Shared objects. An object that was written before in the same file is only referred to.
    ZenOStream& operator<<(const ZenColor* color);
    ZenOStream& operator<<(const ZenBitmap* bitmap); // by name
    ZenOStream& operator<<(const ZenMakeUp* makeUp);
    ZenOStream& operator<<(const ZenTexture* texture);
    ZenOStream& operator<<(const ZenImage* image);
    ZenOStream& operator<<(const ZenShare* share);
    ZenOStream& operator<<(const ZenPolygon& polygon); // or any class below it
    ZenOStream& operator<<(const ZenFaceSet& faces);
    ZenOStream& operator<<(const ZenCamera& camera);
    ZenOStream& operator<<(const ZenLight* light); // null writes nothing
    ZenOStream& operator<<(const ZenEnvironment* environment);
    template<class Shared>
    ZenOStream& operator<<(const ZenUse<Shared>& held)
    {
        const Shared* const object = held;
        return *this << object;
    }

    // The numbers of geometry in this file: 0 when the object is new and must be written whole, 1 when a reference will
    // do.
    unsigned long find(unsigned int& number, const ZenShare* share);
    unsigned long similarVertex(unsigned int& number, const ZenPolygon* polygon);  // one over the same arrays
    unsigned long similarIndex(unsigned int& number, const ZenVertexData* vertex); // after similarVertex()

    void clean(); // forgets what was numbered

private:
    unsigned long find(unsigned int& number, const ZenMakeUp* makeUp); // 0 when it is new
    unsigned long find(unsigned int& number, const ZenTexture* texture);

    std::ostream& m_out;
    std::unique_ptr<ZenOStreamNumbers> m_numbers;
    std::unique_ptr<ZenClassicFormat> m_format; // restores the stream's own format
    short m_depth = 0;
    Zen2dRect m_defaultSize;
};

// Builds actors and other objects for one director, and reports damaged text.
//
// Reading ends at the first record that it does not understand to its end: a damaged one, one of a class that is not
// registered, or one with fields that only a newer version of the program knows. This actor and all behind it are
// missing, although the read() of a stage or theater returns 1 for those before it. Whoever saves them over the old
// file loses the rest. When all was read, a theater's scene included, the stream is still good(), and only comments and
// empty lines are left in it. For a theater, only the read() that takes a scene gets so far, and only if there are
// actors.
class ZenIStream {
public:
    ZenIStream(ZenDirector* director, std::istream& in);
    virtual ~ZenIStream();
    ZenIStream(const ZenIStream&) = delete;
    ZenIStream& operator=(const ZenIStream&) = delete;

    virtual ZenActor* read();                                         // one record
    virtual ZenActor** read(unsigned int& count, unsigned long is2d); // a whole file; the caller's, from new[]
    virtual unsigned long header(unsigned long is2d);

    const Zen2dRect& defaultSize() const { return m_defaultSize; }

    // For reading a record.
    void nextItem();       // over white space and comments
    ZenActor* readIndex(); // what writeIndex() referred to
    ZenDirector* director() const { return m_director; }
    std::istream& in() const { return m_in; }

    // Each leaves its argument alone when the line is of another type.
    ZenIStream& operator>>(short& value);
    ZenIStream& operator>>(unsigned short& value);
    ZenIStream& operator>>(int& value);
    ZenIStream& operator>>(unsigned int& value);
    ZenIStream& operator>>(long& value);
    ZenIStream& operator>>(unsigned long& value);
    ZenIStream& operator>>(float& value);
    ZenIStream& operator>>(double& value);
    ZenIStream& operator>>(const char*& label); // valid until the next text is read
    ZenIStream& operator>>(char*& label);       // the caller's, from new[]
    ZenIStream& operator>>(ZenText& label);
    ZenIStream& operator>>(ZenPosition& position);
    ZenIStream& operator>>(Zen2dPoint& point);
    ZenIStream& operator>>(Zen2dRect& rect);
    ZenIStream& operator>>(Zen3dPoint& point);
    ZenIStream& operator>>(Zen4dPoint& point);
    ZenIStream& operator>>(Zen3dVector& vector);
    ZenIStream& operator>>(Zen3dRect& rect);
    ZenIStream& operator>>(Zen3dVolume& volume);
    ZenIStream& operator>>(Zen3dMatrix& matrix);
    ZenIStream& operator>>(ZenRGB& rgb);

    // Null when there is no object, or a damaged one.
    ZenIStream& operator>>(ZenColor*& color);
    ZenIStream& operator>>(ZenBitmap*& bitmap);
    ZenIStream& operator>>(ZenMakeUp*& makeUp);
    ZenIStream& operator>>(ZenTexture*& texture);
    ZenIStream& operator>>(ZenImage*& image);
    ZenIStream& operator>>(ZenShare*& share); // exists until clean(), and longer if it is locked

    // New objects, which belong to the caller. A damaged one has no vertices.
    ZenIStream& operator>>(ZenPolygon*& polygon);
    ZenIStream& operator>>(ZenFace*& face);
    ZenIStream& operator>>(ZenSeries*& series); // or any shape
    ZenIStream& operator>>(ZenTriangleStripSet*& strips);
    ZenIStream& operator>>(ZenFaceSet*& faces);
    ZenIStream& operator>>(ZenCamera& camera); // stays as it is when the record is damaged
    ZenIStream& operator>>(ZenLight*& light);
    ZenIStream& operator>>(ZenEnvironment*& environment); // the director's

    // Return the object with this number in the file, or null; with an object, give it this number. Shares, and copies
    // of polygons, are kept until clean().
    ZenShare* findShared(unsigned int number, ZenShare* share);
    const ZenPolygon* findPolygon(unsigned int number, const ZenPolygon* polygon);

    // A polygon reads the first word of its record, unless this word was already read to choose the class.
    bool readsOwnTag() const { return m_readsOwnTag; }
    template<class Polygon>
    Polygon* readBehindTag()
    {
        m_readsOwnTag = false;
        auto* const polygon = new Polygon(*this);
        m_readsOwnTag = true;
        return polygon;
    }
    template<class Shared>
    ZenIStream& operator>>(ZenUse<Shared>& held)
    {
        if (isLacking())
            return *this;
        Shared* object = nullptr;
        *this >> object;
        held = object;
        return *this;
    }

    void clean(); // forgets what was numbered

private:
    bool isLacking(); // whether the record has no more items

    ZenDirector* m_director;
    std::istream& m_in;
    std::unique_ptr<ZenClassicFormat> m_format; // restores the stream's own format
    std::unique_ptr<ZenIStreamNumbers> m_numbers;
    Zen2dRect m_defaultSize;
    bool m_readsOwnTag = true;
};

// Quoted strings, with the usual escapes. The text that was read is valid until the next ZenReadString().
void ZenWriteString(std::ostream& out, const char* text, unsigned int length, unsigned long endWithNul);
char* ZenReadString(std::istream& in);

// The plain numbers of a value, in the order of its fields.
std::ostream& operator<<(std::ostream& out, const Zen2dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen2dRect& r);
std::ostream& operator<<(std::ostream& out, const Zen3dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen4dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen3dVector& v);
std::ostream& operator<<(std::ostream& out, const Zen3dRect& r);
std::ostream& operator<<(std::ostream& out, const Zen3dVolume& v);
std::ostream& operator<<(std::ostream& out, const Zen3dMatrix& m);
std::ostream& operator<<(std::ostream& out, const ZenRGB& rgb);
std::ostream& operator<<(std::ostream& out, const ZenTextureUV& texture);
std::ostream& operator<<(std::ostream& out, const ZenEdge& edge); // one character
std::istream& operator>>(std::istream& in, Zen2dPoint& p);
std::istream& operator>>(std::istream& in, Zen2dRect& r);
std::istream& operator>>(std::istream& in, Zen3dPoint& p);
std::istream& operator>>(std::istream& in, Zen4dPoint& p);
std::istream& operator>>(std::istream& in, Zen3dVector& v);
std::istream& operator>>(std::istream& in, Zen3dRect& r);
std::istream& operator>>(std::istream& in, Zen3dVolume& v);
std::istream& operator>>(std::istream& in, Zen3dMatrix& m);
std::istream& operator>>(std::istream& in, ZenRGB& rgb);
std::istream& operator>>(std::istream& in, ZenTextureUV& texture);
std::istream& operator>>(std::istream& in, ZenEdge& edge);

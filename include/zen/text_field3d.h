#pragma once

#include <zen/label3d.h>
#include <zen/role.h>

// A line of text in a scene that the user edits there. The field can be clicked anywhere in its box.
class Zen3dTextField : public ZenActorClass<Zen3dTextField, Zen3dLabel> {
public:
    using ZenActorClass::ZenActorClass;
    Zen3dTextField(const Zen3dTextField& other);
    explicit Zen3dTextField(ZenIStream& in);
    ~Zen3dTextField() override;

    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    virtual void fitToContents(); // shows all of the text

    void setValue(int value);
    void setValue(float value, const char* format); // of printf(), for a double; null: no decimals
    int getIntValue() const;
    float getFloatValue() const;
    void readOnly(unsigned long on) { m_readOnly = on; }
    unsigned long readOnly() const { return m_readOnly; }

    void ensureVisible(short position);
    void locateWord(short position, short& start, short& end) const;        // or white space, or a single mark
    short positionAt(const Zen2dPoint& point, const ZenScene* scene) const; // of the nearest character, or the end

private:
    unsigned long m_readOnly = 0;
};

// "TextField3d": like "TextField", with the same keys.
class Zen3dTextFieldRole : public ZenRole {
public:
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    virtual const char* check(Zen3dTextField* field, unsigned short character); // inserts a character; null: no change
    virtual void validate(ZenTheater* theater, ZenScene* scene, Zen3dTextField* field); // Return
    virtual unsigned long handleControl(Zen3dTextField* field, unsigned short code);
    virtual unsigned long handleButtonDown(Zen3dTextField* field, const ZenEvent& event, const ZenScene* scene);
    virtual unsigned long handleButtonUp(Zen3dTextField* field, const ZenEvent& event, const ZenScene* scene);
    virtual unsigned long handleButtonDragged(Zen3dTextField* field, const ZenEvent& event, const ZenScene* scene);
    virtual unsigned long handleDoubleClick(Zen3dTextField* field, const ZenEvent& event);
    virtual unsigned long handleTripleClick(Zen3dTextField* field, const ZenEvent& event);
    virtual unsigned long handleKeyDown(Zen3dTextField* field, const ZenEvent& event);

    unsigned long killLeft(Zen3dTextField* field); // the selection, or the character before the cursor
    unsigned long killRight(Zen3dTextField* field);

    // For the drag after a double click, which selects word by word.
    static inline unsigned long IsSelectingWord = 0;
    static inline short WordStart = 0, WordEnd = 0;
};

using zeninitZen3dTextField = ZenClassRegistration<Zen3dTextField>;
using zeninitZen3dTextFieldRole = ZenRoleRegistration<Zen3dTextFieldRole>;

#pragma once

#include <zen/attributes.h>
#include <zen/event.h>

#include <memory>

class ZenScene;
class ZenStage;
class ZenTheater;
class ZenTrackBallProducer;

constexpr unsigned short ZenAnyModifiers = 0x8000;

// Binds an event to an action on a whole stage or theater. Accelerators get the events that nothing else has used. A
// text field or combo box with the focus keeps all keys: for shortcuts that work there as well, override
// ZenStage::handleInput(), but leave the keys to a menu bar while it hasInput(), and to a combo box while it isOpen().
// Each inner window needs its own: keys go to the accelerators of the stage under the pointer, or of the theater whose
// scene is there, not to those of the stage around it.
//
// The code of a key is the character that the key types. Control changes this character, and does not count as a
// modifier then: Control+S is (ZenKeyDown, 'S' - '@', 0). Return is 13, Escape 27, Tab 9, Backspace 8 and Delete 127.
// Keys that type no character, like the arrows, have a ZenKeyCode and keep their modifiers: (ZenKeyDown, ZenKeyHome,
// ZenControlModifier).
//
// Control with a digit or a sign looks like another key: Control+1 like 1, Control+3 like Escape, and Control+8 like
// Delete. Use Alt with them: (ZenKeyDown, '1', ZenMod1Modifier).
class ZenAccelerator {
public:
    ZenAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers);
    virtual ~ZenAccelerator(); // leaves every stage
    ZenAccelerator(const ZenAccelerator&) = delete;
    ZenAccelerator& operator=(const ZenAccelerator&) = delete;

    virtual unsigned long match(const ZenEvent& event) const;
    virtual void input2d(ZenStage* stage, const ZenEvent& event);
    virtual void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event);

    ZenEventType type() const { return m_type; }
    unsigned short code() const { return m_code; }
    unsigned short modifiers() const { return m_modifiers; }

private:
    ZenEventType m_type;
    unsigned short m_code;
    unsigned short m_modifiers;
};

// Zooms about the centre of what can be seen. In a scene, all accelerators that change the view move the camera.
class ZenZoomAccelerator : public ZenAccelerator {
public:
    ZenZoomAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, float factor);
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    float m_factor;
};

// Moves the contents to a side, by a fraction of what can be seen: a step of 8 is an eighth. In a scene, ZenTop moves
// them down and ZenBottom up.
class ZenTranslateAccelerator : public ZenAccelerator {
public:
    ZenTranslateAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, ZenPosition side,
                            float step);
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    ZenPosition m_side;
    float m_step;
};

class ZenSelectAccelerator : public ZenAccelerator {
public:
    ZenSelectAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, unsigned long select);
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    unsigned long m_select; // 1: everything, 0: nothing
};

class ZenIdentityAccelerator : public ZenAccelerator { // removes the transformer, or restores the default camera
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenDuplicateAccelerator : public ZenAccelerator { // copies the selected actors
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenFitTransformerAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenRotateAccelerator : public ZenAccelerator { // turns the view by a quarter
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
};

class ZenDeleteAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenCutAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenCopyAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenPasteAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenCountAccelerator : public ZenAccelerator { // prints how many actors, makeups and colours there are
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

// For theaters only.

class ZenUseDoubleBufferingAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenLooakAtAccelerator : public ZenAccelerator { // looks at the world from one side
public:
    ZenLooakAtAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, ZenPosition side);
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    ZenPosition m_side;
};

class ZenTrackBallAccelerator : public ZenAccelerator { // selected actors get handles that turn, or that stretch again
public:
    using ZenAccelerator::ZenAccelerator;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenSelectableAccelerator : public ZenAccelerator { // makes the selected actors unselectable
public:
    using ZenAccelerator::ZenAccelerator;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenTrackBallProducerAccelerator : public ZenAccelerator { // turns the view with a mouse button
public:
    ZenTrackBallProducerAccelerator(ZenTrackBallProducer* producer, unsigned short button); // owns the producer
    ~ZenTrackBallProducerAccelerator() override;

    unsigned long match(const ZenEvent& event) const override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    std::unique_ptr<ZenTrackBallProducer> m_producer;
};

#pragma once

#include <zen/attributes.h>
#include <zen/event.h>

#include <memory>

class ZenScene;
class ZenStage;
class ZenTheater;
class ZenTrackBallProducer;

constexpr unsigned short ZenAnyModifiers = 0x8000;

// Binds an event to an action on a whole stage or theater, for events that nobody else wanted. A text field or combo
// box with the focus keeps all keys to itself: who wants shortcuts there as well overrides ZenStage::handleInput().
//
// The code of a key is the character that it yields. Control makes that another one and is then no modifier any more:
// Control+S is (ZenKeyDown, 'S' - '@', 0). Return is 13, Escape 27, Tab 9, Backspace 8 and Delete 127. Keys without a
// character, as arrows, have a ZenKeyCode and keep their modifiers: (ZenKeyDown, ZenKeyHome, ZenControlModifier).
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

// About the centre of what can be seen. In 3D this one, like those that follow, moves the scene's camera.
class ZenZoomAccelerator : public ZenAccelerator {
public:
    ZenZoomAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, float factor);
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    float m_factor;
};

// Scrolls by a fraction of what can be seen: a step of 8 is an eighth.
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
    unsigned long m_select; // 0: nothing instead of everything
};

class ZenIdentityAccelerator : public ZenAccelerator { // back to no transformer
public:
    using ZenAccelerator::ZenAccelerator;
    void input2d(ZenStage* stage, const ZenEvent& event) override;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenDuplicateAccelerator : public ZenAccelerator { // of what is selected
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

class ZenRotateAccelerator : public ZenAccelerator { // a quarter turn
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

// For theaters alone.

class ZenUseDoubleBufferingAccelerator : public ZenAccelerator {
public:
    using ZenAccelerator::ZenAccelerator;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenLooakAtAccelerator : public ZenAccelerator { // from one side
public:
    ZenLooakAtAccelerator(ZenEventType type, unsigned short code, unsigned short modifiers, ZenPosition side);
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;

private:
    ZenPosition m_side;
};

class ZenTrackBallAccelerator : public ZenAccelerator { // selected actors are turned instead of stretched, or back
public:
    using ZenAccelerator::ZenAccelerator;
    void input3d(ZenTheater* theater, ZenScene* scene, const ZenEvent& event) override;
};

class ZenSelectableAccelerator : public ZenAccelerator { // what is selected cannot be selected any more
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

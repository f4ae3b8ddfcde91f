#pragma once

#include <zen/combo_box.h>
#include <zen/stage.h>

// The window of a combo box's list.
class ZenComboStage : public ZenStage {
public:
    ZenComboStage(ZenComboBox* box, const Zen2dRect& rect);

    unsigned long isAMenu() const override; // a closing director leaves the window to its combo box
    void handleInput(const ZenEvent& event) override;
    void handleQuit() override;

private:
    ZenComboBox* m_box;
};

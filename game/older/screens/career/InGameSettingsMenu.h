#pragma once
// InGameSettingsMenu: the first settings: a card for each choice, of driving, graphics and sound. They are those of
// today's settings screen, and act at once, too.

#include "game/older/screens/OlderPage.h"

namespace older {

class InGameSettingsMenu : public OlderPage {
    COMPONENT(InGameSettingsMenu, OlderPage)

protected:
    OlderView Describe() const override;
    void OnCard() override;
};

} // namespace older

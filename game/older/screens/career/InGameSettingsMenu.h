#pragma once
// InGameSettingsMenu: the first settings: a card for each choice, of driving, graphics and sound, and for the progress
// that other machines share. They are those of today's settings screen, and act at once, too.

#include "game/older/screens/OlderPage.h"

namespace older {

class InGameSettingsMenu : public OlderPage {
    COMPONENT(InGameSettingsMenu, OlderPage)

public:
    // How far one saw in the chosen quality, in metres. Today that is the same in all of them: see TrafficReach.
    static float GetCameraFar();

protected:
    OlderView Describe() const override;
    void OnCard() override;

private:
    void UseCloud();
};

} // namespace older

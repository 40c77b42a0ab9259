#pragma once
// GearSelectionScreen: on his first ride the driver chooses between a gearbox that changes by itself and one with a
// knob. The choice is a setting, and acts when he confirms it.
//
//   GetScreenController("Ride")->UpdateScreen(screens::gears, ScreenParameter::OpenAdditive());

#include "engine/ui/Controls.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/ui/screens/CanvasScreen.h"

namespace gameflow {

class GearSelectionScreen : public ui::CanvasScreen {
    COMPONENT(GearSelectionScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    struct Card {
        foundation::TransmissionMode mode = foundation::TransmissionMode::Automatic;
        engine::Ref<engine::Button> button;
        engine::Ref<engine::SceneObject> ring;
        RECORD(Card, mode, button, ring)
    };
    std::vector<Card> _gearOptionSelector;
    engine::Ref<engine::Button> _confirmBtn;
    FIELDS(_gearOptionSelector, _confirmBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void Choose(foundation::TransmissionMode mode);
    void Confirm();

    foundation::TransmissionMode _chosen = foundation::TransmissionMode::Automatic;
};

} // namespace gameflow

#pragma once
// PauseMenu: the dark veil over a ride that is held, with the ways out of it. It only shows and tells what the player
// chose; PauseSystem does it.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/ui/ride/RouteLine.h"

#include <string>

namespace engine {
class Scene;
}
namespace ui {
enum class SettingsID : int;
}
namespace vehicle {
class BusHUDController;
}

namespace gameflow {

class PauseMenu : public engine::Component {
    COMPONENT(PauseMenu, Component)

public:
    // On a canvas of its own, hidden.
    static PauseMenu& Add(engine::Scene& scene);

    // How far the ride has come is taken from what the HUD showed last.
    void Open(const vehicle::BusHUDController& ride);
    void Close(); // it fades, and lets touches through at once

    bool IsShowingSettings() const;
    void OpenSettings(); // on driving
    void OpenSettings(ui::SettingsID tab);
    void LeaveSettings();

    engine::Event<> OnResume;
    engine::Event<> OnRescue; // back on the road, where the bus last stood safely
    engine::Event<> OnReload;
    engine::Event<> OnExit;

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Image> _veil;
    engine::Ref<engine::CanvasGroup> _choices;
    engine::Ref<engine::Label> _wayTxt;
    engine::Ref<ui::RouteLine> _routeLine;
    FIELDS(_container, _veil, _choices, _wayTxt, _routeLine)

private:
    void EachFrame();
};

void RegisterPauseScreens();

} // namespace gameflow

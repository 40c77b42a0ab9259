#pragma once
// CustomModeSelectionScreen: where a ride of the player's own begins, or ends: all cities by their states, with what
// the company has there. A ride ends where one can get without passing a city that has no office. Cities can also be
// tapped on the map.

#include "engine/scene/Routine.h"
#include "engine/ui/Controls.h"
#include "game/world/ids/WorldIds.h"

#include <functional>

namespace ui {
class CanvasScreenControllerSO;
}
namespace world {
class RouteInfo;
}

namespace menus {

class CustomModeSelectionScreen : public engine::Component {
    COMPONENT(CustomModeSelectionScreen, Component)

public:
    using TerrainID = world::TerrainID;

    struct Choice {
        TerrainID origin = TerrainID::None;
        TerrainID destination = TerrainID::None;
        bool originSelection = true; // which of the two is chosen
    };

    std::function<void(TerrainID)> onCitySelected; // made at run time

    void OpenStateSelector(engine::SceneObject& paper, ui::CanvasScreenControllerSO& screens, const Choice& choice);
    void SelectCity(TerrainID city); // tells what is in the way, and can sell an office

    static bool IsEligibleFroDestination(TerrainID from, TerrainID to);

private:
    void AddState(engine::SceneObject& list, world::StateID state);
    void AddCity(engine::SceneObject& list, TerrainID city);
    engine::Routine ShowCurrent(engine::Ref<engine::ScrollView> list);

    engine::Ref<ui::CanvasScreenControllerSO> _screens;
    Choice _choice;
    engine::Ref<engine::RectTransform> _current; // the row of the city that is to be changed
};

} // namespace menus

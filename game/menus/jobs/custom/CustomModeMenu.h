#pragma once
// CustomModeMenu: a ride of the player's own: two cities on the map, and beside them his bus, how far he goes, when,
// and in which weather. The pay follows at once.

#include "engine/ui/Controls.h"
#include "game/jobs/custom/CustomRide.h"
#include "game/menus/jobs/custom/CustomModeSelectionScreen.h"
#include "game/ui/screens/CanvasScreen.h"

namespace country {
class MinimapDrawRoute;
}

namespace menus {

class CustomModeMenu : public ui::CanvasScreen {
    COMPONENT(CustomModeMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static constexpr int requiredLevel = 5;

    static void Build(engine::SceneObject& root);

    Ref<engine::SceneObject> _mainScreen; // on the paper: the choices, and in their place the cities
    Ref<engine::SceneObject> _citiesContainer;
    Ref<CustomModeSelectionScreen> _customModeSelectionScreen;
    Ref<country::MinimapDrawRoute> _route;
    Ref<engine::Button> _originSelection;
    Ref<engine::Button> _destinationSelection;
    Ref<engine::Button> _changeSelection;     // swaps them
    std::vector<Ref<engine::Label>> _choices; // bus, length, hour, weather
    std::vector<Ref<engine::Button>> _arrows; // back and on, for each of them
    Ref<engine::Label> _distanceTxt;
    Ref<engine::Label> _incomeTxt;
    Ref<engine::Button> _startJobBtn;
    FIELDS(_mainScreen, _citiesContainer, _customModeSelectionScreen, _route, _originSelection, _destinationSelection,
           _changeSelection, _choices, _arrows, _distanceTxt, _incomeTxt, _startJobBtn)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnSubMenuClosed() override { ShowMain(true); }

private:
    void ChooseFirstCities();
    void ShowMain(bool isShown);
    void SelectCities(bool isOrigin);
    void OnCitySelected(world::TerrainID city);
    void FindLengths(); // from the origin to the destination
    void Step(std::size_t choice, int by);
    void UpdateDistance(); // and all that follows from it
    void DrawWay();
    void StartNewCustomModeJob();

    std::vector<std::string> _buses;
    std::size_t _bus = 0;
    std::vector<jobs::DistanceType> _lengths;
    std::size_t _length = 0;
    std::size_t _time = 0;
    std::size_t _weather = 0;
    jobs::CustomModeJobData _customModeJobData;
    std::optional<jobs::JobLevelData> _job;
    bool _isOriginSelection = true;
};

} // namespace menus

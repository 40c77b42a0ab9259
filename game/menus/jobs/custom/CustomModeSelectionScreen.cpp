#include "game/menus/jobs/custom/CustomModeSelectionScreen.h"

#include "engine/animation/Tween.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiTweens.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/StateSO.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/country/MapMenu.h"
#include "game/foundation/helpers/Placing.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/map/CityScreen.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/widgets/ScrollViewExtension.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/map/WorldMap.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using company::HeadQuartersSaveData;
using world::TerrainID;

namespace menus {

COMPONENT_CODE(CustomModeSelectionScreen)

static world::RouteInfo& GetRoutes() { return *country::MapMenu::GetInstance()->_routeInfo; }

bool CustomModeSelectionScreen::IsEligibleFroDestination(TerrainID from, TerrainID to) {
    constexpr int mostPlaces = 10;
    const std::vector<TerrainID> reached =
        GetRoutes().GetNearbyUnlockedCities(from, mostPlaces, &HeadQuartersSaveData::IsBranchOfficeBought);
    return std::ranges::count(reached, to) > 0;
}

void CustomModeSelectionScreen::OpenStateSelector(SceneObject& paper, CanvasScreenControllerSO& screens,
                                                  const Choice& choice) {
    _screens = &screens;
    _choice = choice;
    foundation::DestroyAllChild(paper);
    AddLine(paper, choice.originSelection ? "Select Origin City" : "Select Destination City", 40.0f,
            choice.originSelection ? colors::leaf : Shade(colors::sun, 0.85f));
    LinearLayout& list = AddList(paper, "Cities", 8.0f);
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    _current = nullptr;
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        AddState(list.GetObject(), state.stateID);
    }
    if (_current) {
        paper.GetComponentInParents<FocusArea>()->first = _current->GetComponent<Selectable>();
    }
    StartRoutine(ShowCurrent(list.GetComponentInParents<ScrollView>()));
}

Routine CustomModeSelectionScreen::ShowCurrent(Ref<ScrollView> list) {
    co_await NextFrame(); // its rows have their places then
    if (list && _current) {
        co_await ScrollViewExtension::FocusOnItemCoroutine(list, _current, 2.0f);
    }
}

// Only where he can choose one of them now.
void CustomModeSelectionScreen::AddState(SceneObject& list, world::StateID state) {
    std::vector<TerrainID> cities;
    bool isOffered = false;
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        TerrainID place{};
        if (city.state == state && GetRoutes().TryGetTerrainId(city.city, place)) {
            cities.push_back(place);
            isOffered |= HeadQuartersSaveData::IsBranchOfficeBought(place) &&
                         (_choice.originSelection || IsEligibleFroDestination(_choice.origin, place));
        }
    }
    career::StateInfoData info;
    if (!isOffered || !career::StateSO::Get().TryGetStateData(state, info)) {
        return;
    }
    std::ranges::stable_partition(cities, &HeadQuartersSaveData::IsBranchOfficeBought);
    AddLine(list, info.stateName, 28.0f, colors::softInk);
    for (const TerrainID city : cities) {
        AddCity(list, city);
    }
}

// Once a ride has led there.
static bool IsDiscovered(TerrainID city) {
    company::BranchOfficeSaveItem office;
    return HeadQuartersSaveData::TryGetBranchOfficeSaveData(city, office) && office.isDiscovered;
}

void CustomModeSelectionScreen::AddCity(SceneObject& list, TerrainID city) {
    const bool isOrigin = city == _choice.origin;
    const bool isDestination = city == _choice.destination;
    const bool isBought = HeadQuartersSaveData::IsBranchOfficeBought(city);
    const bool isInReach = isBought && (_choice.originSelection || IsEligibleFroDestination(_choice.origin, city));
    const Icon icon = isOrigin || isDestination ? Icon::Pin
                      : !isBought               ? Icon::Lock
                      : isInReach               ? Icon::Check
                                                : Icon::Close;
    const Color color = isDestination           ? colors::sun
                        : isOrigin              ? colors::leaf
                        : isBought && isInReach ? colors::sky
                                                : colors::softInk;
    const ListRow row = AddListRow(list, icon, jobs::GetPlainName(ToText(city)), {}, color);
    row.object.GetOrAddComponent<Button>().OnClicked.Add(this, [this, city] { SelectCity(city); });
    if (isBought && !IsDiscovered(city)) {
        AddBadge(row.end, "New");
    }
    if (city == (_choice.originSelection ? _choice.origin : _choice.destination)) {
        _current = row.object.GetComponent<RectTransform>();
        ScaleTo(*row.object.FindChild("Icon"), 1.15f * Vector3::One(), 0.35f)
            .SetEase(Ease::InOutSine)
            .SetLoops(-1, LoopKind::PingPong);
    }
}

void CustomModeSelectionScreen::SelectCity(TerrainID city) {
    const auto tell = [this](const char* message) { ShowPopUp(*_screens, PopUpData::Ok("Alert", message, {}, "Ok")); };
    if (city == _choice.origin) {
        tell("Origin city already selected");
    } else if (city == _choice.destination) {
        tell("Destination city already selected");
    } else if (!HeadQuartersSaveData::IsBranchOfficeBought(city)) {
        const auto open = [screens = _screens, city] {
            world::CityID id{};
            GetRoutes().TryGetCityId(city, id);
            screens->UpdateScreen(screens::cities,
                                  ScreenParameter::OpenExclusive().SetData(CityScreenParameters{.HighlightCity = id}));
        };
        ShowPopUp(*_screens, PopUpData::YesAndNo("Buy City", "Do you want to buy this City?", open, "Yes", "No"));
    } else if (!_choice.originSelection && !IsEligibleFroDestination(_choice.origin, city)) {
        tell("Can't Select This City");
    } else {
        onCitySelected(city);
    }
}

} // namespace menus

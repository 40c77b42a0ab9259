/*
 * Takes the player through two card lists, states and then the cities of one state, and founds the
 * company in the chosen city. The chosen state and city are the state shared by cards, map and
 * Act; OnCard turns a card's index into a choice, and OnTab turns the choice back into an index.
 * Both directions call GetStates and GetCities anew, so these must give the same order each time.
 * Begin has to run first, as it sets the choice that Describe reads.
 */
#include "game/older/screens/company/HeadQuarterSelectionMenu.h"

#include "engine/core/Format.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/ui/messages/Toast.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>

using namespace engine;
using company::HeadQuartersSaveData;
using world::StateID;
using world::TerrainID;

namespace older {

COMPONENT_CODE(HeadQuarterSelectionMenu)

// By name. A company isn't at home where it would soon have no further city.
static std::vector<StateID> GetStates() {
    std::vector<StateID> states;
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        if (world::RegionSO::Get().DoesStateContainMoreThanTwoCity(static_cast<int>(state.stateID))) {
            states.push_back(state.stateID);
        }
    }
    // Cards are addressed by their place in this order, so Describe, OnCard and OnTab must all
    // take their states from here.
    std::ranges::sort(states, {}, [](StateID state) { return GetStateInfo(state).stateName; });
    return states;
}

static std::vector<TerrainID> GetCities(StateID state) {
    std::vector<TerrainID> cities = GetCitiesOf(state);
    std::ranges::sort(cities, {}, &GetCityName);
    return cities;
}

static bool HasCompany() { return HeadQuartersSaveData::Instance()->headQuartersID != TerrainID::None; }

void HeadQuarterSelectionMenu::Begin() {
    GetMap().onStateSelected = [this](StateID state) {
        // A state that GetStates leaves out has no card, so a tap on it changes nothing. For the
        // others, OnTab moves the cards to what was chosen on the map.
        if (std::ranges::count(GetStates(), state) > 0) {
            OnStateCardSelected(state);
            OnTab();
            Refresh();
        }
    };
    const std::vector<StateID> states = GetStates();
    const auto home = std::ranges::find_if(states, [](StateID state) {
        return std::ranges::count(GetCitiesOf(state), HeadQuartersSaveData::Instance()->headQuartersID) > 0;
    });
    // A player without a company, or whose city lies in none of the listed states, starts at the
    // first state by name. That needs at least one state in the list.
    OnStateCardSelected(home != states.end() ? *home : states.front());
    OnTab();
}

OlderView HeadQuarterSelectionMenu::Describe() const {
    const career::StateInfoData state = GetStateInfo(currentlySelectedStateID);
    OlderView view{.lists = {"States", state.stateName},
                   .heading = GetList() == 0 ? state.stateName : GetCityName(_selectedTerrainID),
                   .facts = {{"Cities", Format("{0}", GetCities(currentlySelectedStateID).size())}},
                   .text = GetList() == 0 ? state.stateDescription : GetCityInfo(_selectedTerrainID).cityDescription};
    if (GetList() == 0) {
        for (const StateID each : GetStates()) {
            const career::StateInfoData info = GetStateInfo(each);
            view.cards.push_back({.picture = info.stateIcon, .title = info.stateName});
        }
        view.action = "Choose a city";
        return view;
    }
    for (const TerrainID city : GetCities(currentlySelectedStateID)) {
        const bool isHome = city == HeadQuartersSaveData::Instance()->headQuartersID;
        view.cards.push_back({.picture = isHome ? ui::Icon::Home : ui::Icon::Pin, .title = GetCityName(city)});
    }
    // With a company the action stays unset, and the page names the present headquarters instead.
    if (HasCompany()) {
        view.facts.push_back({"Your headquarters", GetCityName(HeadQuartersSaveData::Instance()->headQuartersID)});
    } else {
        view.action = "Found your company here";
    }
    return view;
}

void HeadQuarterSelectionMenu::OnStateCardSelected(StateID state) {
    GetMap().StopHighlightCity();
    currentlySelectedStateID = state;
    // The former city belongs to the former state, so the choice falls back to the first city by
    // name. The state must have at least one.
    _selectedTerrainID = GetCities(state).front();
    GetMap().ShowState(state);
    GetMap().HighlightState(state);
}

void HeadQuarterSelectionMenu::CityClicked(TerrainID city) {
    _selectedTerrainID = city;
    GetMap().HighlightCity(GetCityInfo(city).cityID);
}

void HeadQuarterSelectionMenu::OnTab() {
    const auto find = [this](const auto& list, auto wanted) {
        // The distance from the start is the card's index: the third entry gives 2. An entry that
        // is not in the list gives the list's size, one past the last card.
        ChooseCard(static_cast<int>(std::ranges::find(list, wanted) - list.begin()));
    };
    GetList() == 0 ? find(GetStates(), currentlySelectedStateID)
                   : find(GetCities(currentlySelectedStateID), _selectedTerrainID);
}

void HeadQuarterSelectionMenu::OnCard() {
    // A negative card becomes a huge index here, which at() answers by throwing.
    const auto card = static_cast<std::size_t>(GetCard());
    if (GetList() == 0) {
        OnStateCardSelected(GetStates().at(card));
    } else {
        CityClicked(GetCities(currentlySelectedStateID).at(card));
    }
}

void HeadQuarterSelectionMenu::Act() {
    if (GetList() == 0) {
        // The first press only goes on to the city list, where the city set by OnStateCardSelected
        // is highlighted and its card chosen. Founding takes a second press, with list 1 open.
        ChooseList(1);
        CityClicked(_selectedTerrainID);
        return OnTab();
    }
    int region = 0;
    world::RegionSO::Get().TryGetRegionOfState(static_cast<int>(currentlySelectedStateID), region);
    company::CompanyDeals::Found(_selectedTerrainID, static_cast<world::RegionType>(region));
    gameflow::MainMenuController::GetInstance()->OnHeadQuartersSelected(_selectedTerrainID);
    GetMap().UpdatePermitIcon();
    ui::ShowToast(Format("Your company is at home in {0}", GetCityName(_selectedTerrainID)));
}

} // namespace older

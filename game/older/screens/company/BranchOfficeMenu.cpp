/*
 * Lists cities as branch offices, shows the chosen one in detail, and buys or upgrades it for
 * cash. The chosen city, _city, is what the parts share: cards, map and purchases all work on it,
 * and it is kept as a city, not a card number, because the list is filtered and sorted anew.
 * ListOffices fills _offices, whose order is that of the cards, and OnTab finds the card of _city
 * in it, so the list must be refreshed before the card is looked up. Describe only reads this
 * state, while BuyChosen spends the money and then brings list and map up to date.
 */
#include "game/older/screens/company/BranchOfficeMenu.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/offices/BranchOffices.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/ui/Theme.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/popups/PopUpData.h"

#include <algorithm>

using namespace engine;
using career::ItemBuyValueData;
using company::BranchOfficeEconomyLookUpTable;
using company::BranchOfficeHelper;
using company::CompanyDeals;
using company::HeadQuartersSaveData;
using gameflow::MainMenuController;
using world::StateID;
using world::TerrainID;

namespace older {

COMPONENT_CODE(BranchOfficeMenu)

// Those with a city.
static std::vector<StateID> GetStates() {
    // The order matters: Begin makes the dropdown's entries from this list, and ListOffices uses
    // the chosen entry as an index into it.
    std::vector<StateID> states;
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        if (!GetCitiesOf(state.stateID).empty()) {
            states.push_back(state.stateID);
        }
    }
    return states;
}

void BranchOfficeMenu::AddControls(SceneObject& column) { _states = &ui::AddDropdown(column, {"All States"}); }

void BranchOfficeMenu::OnInit() {
    OlderMapPage::OnInit();
    // The list is rebuilt first, then the card of _city is looked up in it. The city stays chosen
    // even if the new state doesn't contain it; then no card is marked.
    _states->OnChanged.Add(this, [this](int /*state*/) {
        ListOffices();
        OnTab();
        Refresh();
    });
}

void BranchOfficeMenu::Begin() {
    std::vector<std::string> names{"All States"};
    for (const StateID state : GetStates()) {
        names.push_back(GetStateInfo(state).stateName);
    }
    _states->SetOptions(names);
    // Set silently so that the handler from OnInit doesn't run; the list is built by the next call
    // instead.
    _states->SetValueSilently(0);
    ListOffices();
    // A tap on the map chooses a city just as a card does. A city without info is ignored.
    GetMap().onCitySelected = [this](world::CityID city) {
        career::CityInfoData info;
        if (career::CityInfo::Get().TryGetCityInfo(city, info)) {
            SetCardAsSelected(info.terrainID);
            Refresh();
        }
    };
    // The page starts at the headquarters. This comes after ListOffices because it searches
    // _offices for the card.
    SetCardAsSelected(HeadQuartersSaveData::Instance()->headQuartersID);
}

// --- What there is ---

static bool IsOurs(TerrainID city) { return HeadQuartersSaveData::IsBranchOfficeBought(city); }

static bool IsSafe(TerrainID city) {
    return BranchOfficeHelper::IsBranchOfficeSafeToBuy(city, *MainMenuController::GetInstance()->routeInfo);
}

static OfficeKind GetKind(TerrainID city) {
    // The first match wins, so headquarters are never listed as merely bought, and the slow search
    // for a route in IsSafe is made only for cities that the company doesn't own.
    return city == HeadQuartersSaveData::Instance()->headQuartersID ? OfficeKind::Headquarters
           : IsOurs(city)                                           ? OfficeKind::Bought
           : IsSafe(city)                                           ? OfficeKind::Safe
                                                                    : OfficeKind::Far;
}

void BranchOfficeMenu::ListOffices() {
    const int state = _states->GetValue();
    _offices.clear();
    // Entry 0 is "All States", so the states are shifted by one: entry 3 is index 2 of GetStates.
    for (const TerrainID city :
         GetCitiesOf(state == 0 ? StateID::Default : GetStates().at(static_cast<std::size_t>(state - 1)))) {
        _offices.push_back({city, GetKind(city)});
    }
    // Sorts by the enum's order: headquarters, bought, safe, far. Being stable, it keeps the
    // cities within a kind in the order GetCitiesOf gave them.
    std::ranges::stable_sort(_offices, {}, &Office::kind);
}

static std::string GetLevelNeeded(TerrainID city) {
    return Format("Opens at level {0}", GetCityInfo(city).unlockAtLevel);
}

static OlderCard MakeCard(TerrainID city, OfficeKind kind) {
    // Only cities not yet owned show this: the price when the office is on offer, otherwise the
    // level that opens it.
    const std::string price = CompanyDeals::IsOfficeOffered(city)
                                  ? GetPriceText(ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(city)))
                                  : GetLevelNeeded(city);
    switch (kind) {
    case OfficeKind::Headquarters:
        return {.picture = ui::Icon::Home, .title = GetCityName(city), .note = "Headquarters"};
    case OfficeKind::Bought:
        return {.picture = ui::Icon::Company,
                .title = GetCityName(city),
                .note = Format("Level {0}", BranchOfficeHelper::GetLevel(city))};
    case OfficeKind::Safe:
        return {.picture = ui::Icon::Plus, .title = GetCityName(city), .note = price};
    default:
        return {.picture = ui::Icon::Warning, .title = GetCityName(city), .note = price};
    }
}

static std::string GetBoost(TerrainID city, int level) {
    const company::CityTier tier = BranchOfficeHelper::GetCityTier(city);
    const float share = BranchOfficeEconomyLookUpTable::Get().GetRevenueBoosterPercent(tier, level);
    // The table holds a fraction: 0.15 becomes "+15 %".
    return Format("+{0} %", RoundToInt(100.0f * share));
}

static bool CanUpgrade(TerrainID city) {
    // The highest level depends on the city's tier, so two offices of the same level may differ in
    // whether they can grow.
    return IsOurs(city) && BranchOfficeHelper::GetLevel(city) < BranchOfficeEconomyLookUpTable::Get().GetHighestLevel(
                                                                    BranchOfficeHelper::GetCityTier(city));
}

OlderView BranchOfficeMenu::DescribeLevels() const {
    const int level = BranchOfficeHelper::GetLevel(_city);
    const int highest = BranchOfficeEconomyLookUpTable::Get().GetHighestLevel(BranchOfficeHelper::GetCityTier(_city));
    OlderView view{.heading = GetCityName(_city)};
    for (int each = 1; each <= highest; ++each) {
        // Levels already reached get a check: at level 2 of 5, cards 1 and 2 have it and 3 to 5 an
        // arrow.
        view.cards.push_back({.picture = each <= level ? ui::Icon::Check : ui::Icon::Up,
                              .title = Format("Level {0}", each),
                              .note = GetBoost(_city, each)});
    }
    return view;
}

OlderView BranchOfficeMenu::Describe() const {
    OlderView view = GetList() == 1 ? DescribeLevels() : OlderView{.heading = GetCityName(_city)};
    view.lists = {"Offices", "Levels"};
    if (GetList() == 0) {
        for (const Office& office : _offices) {
            view.cards.push_back(MakeCard(office.city, office.kind));
        }
    }
    view.facts = {{"Offices", Format("{0}", HeadQuartersSaveData::GetBoughtBranchOfficeCount())}};
    // Experience comes with buying and upgrading, so an office at its highest level doesn't list
    // it.
    if (!IsOurs(_city) || CanUpgrade(_city)) {
        view.facts.push_back(
            {"Experience", Format("+{0} XP", BranchOfficeHelper::GetSkillPointsRewardForUpgradingCity(_city))});
    }
    const int level = BranchOfficeHelper::GetLevel(_city);
    // For a city not owned, the later checks override the earlier ones: the office limit replaces
    // the text on distance, and the first bus replaces both. Distance alone doesn't block the
    // purchase, it only makes Act ask first.
    if (!IsOurs(_city)) {
        view.text = IsSafe(_city) ? GetCityInfo(_city).cityDescription
                                  : "Far from your other offices: no contract leads here for now.";
        view.price = ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(_city));
        view.canAct = CompanyDeals::IsOfficeOffered(_city);
        view.action = view.canAct ? "Unlock" : GetLevelNeeded(_city);
        if (!HeadQuartersSaveData::CanBuy()) {
            view.text = Format("Your company may not have more than {0} offices.",
                               HeadQuartersSaveData::Instance()->branchOfficeCountLimit);
            view.canAct = false;
        }
        if (CompanyDeals::ComesWithFirstBus(_city)) {
            view.text = "Comes with your first bus";
            view.canAct = false;
        }
        return view;
    }
    view.facts.push_back({"Tickets", GetBoost(_city, level)});
    // Returns before the next level is looked up, as there is none.
    if (!CanUpgrade(_city)) {
        view.text = "Fully upgraded.";
        return view;
    }
    view.facts.push_back({"Next level", GetBoost(_city, level + 1)});
    // The cost is stored under the current level, the boost under the one reached: at level 2 the
    // step to 3 takes the cost of 2 and the boost of 3.
    view.price = ItemBuyValueData::Cash(
        BranchOfficeEconomyLookUpTable::Get().GetUpgradeCost(BranchOfficeHelper::GetCityTier(_city), level));
    view.action = Format("Upgrade to Level {0}", level + 1);
    return view;
}

// --- What the player does ---

void BranchOfficeMenu::SetCardAsSelected(TerrainID city) {
    // Must be set before OnTab, which looks for the card of _city.
    _city = city;
    OnTab();
    GetMap().HighlightCity(GetCityInfo(city).cityID);
    GetMap().FocusCity(GetCityInfo(city).cityID);
}

void BranchOfficeMenu::OnTab() {
    if (GetList() == 1) {
        // The cards of "Levels" only inform, so none is marked there.
        return ChooseCard(-1);
    }
    const auto card = std::ranges::find(_offices, _city, &Office::city);
    // The position in _offices is the card number; -1 means that the filter leaves the city out.
    ChooseCard(card != _offices.end() ? static_cast<int>(card - _offices.begin()) : -1);
}

void BranchOfficeMenu::OnCard() {
    // Cards of the other list are levels, not cities, and must not be used as an index into
    // _offices.
    if (GetList() == 0) {
        SetCardAsSelected(_offices.at(static_cast<std::size_t>(GetCard())).city);
    }
}

int BranchOfficeMenu::BuyOrUpgrade(TerrainID city, career::ICurrencyResolver& wallet) {
    int experience = 0;
    // Payment, office and experience belong to one write, so they are saved together. If the deal
    // fails, experience stays 0, which is how the caller learns that nothing was bought.
    career::PlayerData::InOneWrite([&] {
        const bool isBought = IsOurs(city) ? CompanyDeals::TryUpgradeOffice(city, wallet)
                                           : CompanyDeals::TryBuyOffice(city, wallet, "bunk_menu");
        if (isBought) {
            experience = BranchOfficeHelper::GetSkillPointsRewardForUpgradingCity(city);
            career::CreditReward({.experience = experience, .experienceSource = "BranchOffice"});
        }
    });
    return experience;
}

void BranchOfficeMenu::Act() {
    // Upgrades and cities within reach go ahead at once; only a new office far from the others
    // needs a yes in the pop-up.
    if (IsOurs(_city) || IsSafe(_city)) {
        return BuyChosen();
    }
    // This runs on the player's answer, not as part of Act itself, so it refreshes the page on its
    // own.
    const auto buy = [this] {
        BuyChosen();
        Refresh();
    };
    ui::ShowPopUp(*GetScreenController(),
                  ui::PopUpData::YesAndNo("Far from your other offices",
                                          "No contract leads to " + GetCityName(_city) + " for now.", buy,
                                          "Unlock anyway", "Cancel")
                      .SetWaring(true)
                      .SetPrice(GetCost(ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(_city)))));
}

void BranchOfficeMenu::BuyChosen() {
    // Noted before the deal, because afterwards a new office and an upgraded one both count as
    // owned. Only a new one changes its kind and so its place in the list; an upgrade leaves the
    // order as it is.
    const bool wasOurs = IsOurs(_city);
    const int experience = BuyOrUpgrade(_city, *MainMenuController::GetInstance());
    if (IsOurs(_city) && !wasOurs) {
        GetMap().UpdatePermitIcon();
        ListOffices();
        OnTab(); // its card is among the company's now
    }
    if (experience > 0) {
        ui::ShowToast(Format("+{0} XP", experience));
    }
}

} // namespace older

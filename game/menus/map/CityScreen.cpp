#include "game/menus/map/CityScreen.h"

#include "engine/core/Format.h"
#include "engine/ui/UiTweens.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/offices/BranchOffices.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/map/CityLootBoxMenu.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::ItemBuyValueData;
using career::StatePermitData;
using company::BranchOfficeEconomyLookUpTable;
using company::BranchOfficeHelper;
using company::CompanyDeals;
using country::MapMenu;
using country::OfficeStatus;
using gameflow::MainMenuController;
using jobs::ContractLocks;
using world::CityID;
using world::StateID;
using world::TerrainID;

namespace menus {

COMPONENT_CODE(CityScreen)

static constexpr float paperWidth = 550.0f;
static constexpr float buttonHeight = 116.0f; // for two lines

void CityScreen::Build(SceneObject& root) {
    CityScreen& screen = root.AddComponent<CityScreen>();
    Image& paper = AddPanel(root, "Details", PanelKind::Window);
    paper.GetComponent<RectTransform>()->Place({1, 0}, {-screenMargin, screenMargin}, {paperWidth, 400});
    paper.GetObject().AddComponent<SizeFitter>();
    LinearLayout& frame = paper.GetObject().AddComponent<LinearLayout>();
    frame.expandsWidth = true;
    frame.padding = {36, 34, 36, 36};
    screen.paper = &paper.GetObject();
    LinearLayout& content = AddColumn(paper.GetObject(), 14.0f);
    content.expandsWidth = true;
    screen.content = &content.GetObject();
    screen.route = &root.AddComponent<country::MinimapDrawRoute>();
    AddBar(screen);
}

// --- Names and prices ---

static std::string GetName(CityID city) { return world::LocalizationManager::GetEnglishName(city); }

struct CityCount {
    int bought = 0;
    int all = 0;
};

static CityCount CountCities(StateID state) {
    CityCount count;
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        if (city.state == state) {
            const OfficeStatus status = MapMenu::GetOfficeStatus(city.city);
            ++count.all;
            count.bought += status == OfficeStatus::Headquarters || status == OfficeStatus::Bought ? 1 : 0;
        }
    }
    return count;
}

static MainMenuController& GetWallet() { return *MainMenuController::GetInstance(); }

// --- Opening and closing ---

void CityScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    MapMenu& map = OpenMapBesidePaper(*this);
    map.onStateSelected = [this](StateID state) { OnStateSelected(state); };
    map.onCitySelected = [this](CityID city) { OnCitySelected(city); };
    map.onNothingSelected = [this] {
        _cameFrom = nullptr;
        _currentSelectedCity = CityID::Default;
        SetCurrentSubMenuDepth(0);
    };
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(analytics::CustomEventArgs::Log({"MM_Open", "Map"}));
    if (const auto way = GetScreenController()->TryGetCustomScreenData<MapWay>(screenId)) {
        return ShowWay(*way);
    }
    const auto wish = GetScreenController()->TryGetCustomScreenData<CityScreenParameters>(screenId);
    if (!wish && GetCurrentSubMenuDepth() > 0) { // he is back, as from the store
        return _currentSelectedCity != CityID::Default ? OnCitySelected(_currentSelectedCity)
                                                       : OnStateSelected(_currentSelectedState);
    }
    InitializeStateCards();
    _cameFrom = wish ? GetScreenController()->GetPreviousScreen() : nullptr;
    _cameFor = wish ? wish->HighlightCity : CityID::Default;
    if (wish && wish->HighlightCity != CityID::Default) {
        OnCitySelected(wish->HighlightCity);
        PulseOffer();
    } else if (wish && wish->SelectedState != StateID::Default) {
        OnStateSelected(wish->SelectedState);
    }
}

void CityScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    route->Reset();
    MapMenu::GetInstance()->Close();
}

// From a city to its state, and from there to the list.
void CityScreen::OnSubMenuClosed() {
    if (_currentSelectedCity != CityID::Default && !(_cameFrom && _currentSelectedCity == _cameFor)) {
        OnStateSelected(_currentSelectedState);
        return SetCurrentSubMenuDepth(2); // whoever goes back takes one of them now
    }
    if (_cameFrom) {
        GetScreenController()->UpdateScreen(std::exchange(_cameFrom, nullptr), ScreenParameter::OpenExclusive());
        return;
    }
    MapMenu& map = *MapMenu::GetInstance();
    map.StopHighlightCity();
    map.StopHighlightState();
    map.FocusCompany();
    InitializeStateCards();
}

void CityScreen::StartPage(bool isSubMenu) {
    for (SceneObject* old : content->GetChildren()) {
        old->SetActive(false); // out of the layout at once
        old->Destroy();
    }
    if (isSubMenu && GetCurrentSubMenuDepth() == 0) {
        SetCurrentSubMenuDepth(1);
    }
}

// --- All states ---

void CityScreen::InitializeStateCards() {
    StartPage(false);
    const StateID last = std::exchange(_currentSelectedState, StateID::Default);
    _currentSelectedCity = CityID::Default;
    std::vector<StateID> states;
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        if (CountCities(state.stateID).all > 0) {
            states.push_back(state.stateID);
        }
    }
    std::ranges::stable_partition(states, &MapMenu::IsStateOpen);
    const auto open = std::ranges::count_if(states, &MapMenu::IsStateOpen);
    AddHeading(*content, "Your country");
    AddText(*content, Format("States: {0}/{1}", static_cast<int>(open), static_cast<int>(states.size())),
            TextKind::Small, colors::softInk);
    Button& boxes = AddLootBoxes(); // before the list, so that no key has to go through all of it
    LinearLayout& list = AddList(*content, "States", 8.0f);
    FixHeight(*list.GetObject().GetParent()->GetComponent<RectTransform>(), 460.0f);
    Ref<Button> start; // where he was
    for (const StateID state : states) {
        Button& card = AddStateCard(list.GetObject(), state);
        start = !start || state == last ? &card : start;
    }
    const bool wasAtBoxes = last == StateID::Default && GetScreenController()->GetPreviousScreen() == cityLootBoxScreen;
    GetComponent<FocusArea>()->first = wasAtBoxes ? &boxes : start;
}

Button& CityScreen::AddStateCard(SceneObject& list, StateID state) {
    const CityCount cities = CountCities(state);
    const bool isOpen = MapMenu::IsStateOpen(state);
    const ListRow row =
        AddListRow(list, Icon::Map, career::GetStateInfo(state).stateName, {}, isOpen ? colors::leaf : colors::softInk);
    MapMenu::GetInstance()->ShowStatePicture(row.object.GetChild(0).GetChild(0).GetComponent<Image>(), state);
    AddLine(row.end, Format("{0}{1}/{2}", isOpen ? "" : "<sprite name=Lock> ", cities.bought, cities.all), 28.0f,
            colors::softInk);
    Button& card = row.object.GetOrAddComponent<Button>();
    card.OnClicked.Add(this, [this, state] { OnStateSelected(state); });
    return card;
}

Button& CityScreen::AddLootBoxes() {
    Button& boxes = AddButton(*content, "City boxes", ButtonKind::Quiet, Icon::Gift);
    FixHeight(boxes, 84.0f);
    boxes.OnClicked.Add(
        this, [this] { GetScreenController()->UpdateScreen(cityLootBoxScreen, ScreenParameter::OpenExclusive()); });
    return boxes;
}

// --- One state ---

void CityScreen::AddStateHead(const career::StateInfoData& state) {
    constexpr float pictureSize = 118.0f;
    SceneObject& head = AddRow(*content, 20.0f).GetObject();
    LinearLayout& words = AddColumn(head, 6.0f);
    words.expandsWidth = true;
    LayoutElement& room = words.GetObject().AddComponent<LayoutElement>();
    room.smallestSize.x = 0.0f;
    room.flexibleSize.x = 1.0f;
    AddHeading(words.GetObject(), state.stateName);
    AddText(words.GetObject(), state.stateDescription, TextKind::Body);
    Image& picture = head.AddChild("Outline").AddComponent<Image>();
    picture.takesPointers = false;
    picture.SetColor(MapMenu::IsStateOpen(state.stateID) ? colors::leaf : colors::softInk);
    FixSize(picture, {pictureSize, pictureSize});
    picture.SetEnabled(false); // a box until then
    MapMenu::GetInstance()->ShowStatePicture(&picture, state.stateID);
}

void CityScreen::OnStateSelected(StateID state) {
    StartPage(true);
    _currentSelectedState = state;
    const CityID last = std::exchange(_currentSelectedCity, CityID::Default);
    MapMenu& map = *MapMenu::GetInstance();
    map.StopHighlightCity();
    map.HighlightState(state);
    const career::StateInfoData info = career::GetStateInfo(state);
    const CityCount cities = CountCities(state);
    AddStateHead(info);
    AddFact(*content, Icon::Company, Format("Offices: {0} of {1} cities", cities.bought, cities.all), colors::softInk,
            colors::ink, 30.0f);
    AddCityCards(state, last);
    MapMenu::IsStateOpen(state) ? AddAllCities(state) : AddPermit(state);
    if (last == CityID::Default && !MapMenu::IsStateOpen(state) && CompanyDeals::IsPermitOffered(state)) {
        GetComponent<FocusArea>()->first = _offer; // who comes back from a city compares prices
    }
}

// The same that lie on the map: keys and gamepads get to them here.
void CityScreen::AddCityCards(StateID state, CityID last) {
    LinearLayout& list = AddList(*content, "Cities", 8.0f);
    FixHeight(*list.GetObject().GetParent()->GetComponent<RectTransform>(), 230.0f);
    Ref<Button> start;
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        if (city.state != state) {
            continue;
        }
        const OfficeStatus status = MapMenu::GetOfficeStatus(city.city);
        const bool isOurs = status == OfficeStatus::Headquarters || status == OfficeStatus::Bought;
        const ListRow row = AddListRow(list.GetObject(), isOurs ? Icon::Check : Icon::Plus, GetName(city.city), {},
                                       isOurs ? colors::leaf : colors::softInk);
        const TerrainID terrain = career::GetCityInfo(city.city).terrainID;
        if (!isOurs && !CompanyDeals::ComesWithFirstBus(terrain) && !CompanyDeals::IsPermitBetter(terrain)) {
            const auto price = ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(terrain));
            AddLine(row.end, GetPriceText(price), 28.0f, colors::softInk); // without the whole state
        }
        Button& card = row.object.GetOrAddComponent<Button>();
        card.OnClicked.Add(this, [this, id = city.city] { OnCitySelected(id); });
        start = !start || city.city == last ? &card : start;
    }
    GetComponent<FocusArea>()->first = start;
}

Button& CityScreen::AddOffer(std::string words, Icon icon, const ItemBuyValueData& price, std::string gain,
                             std::function<bool()> buy) {
    const ButtonKind kind = price.itemBuyValue == career::ItemBuyValue::Key ? ButtonKind::Good : ButtonKind::Primary;
    Button& button = AddButton(*content, words, kind, icon); // golden keys show on green
    SetOffer(button, words + "\n", price);
    FitIntoRow(button);
    FixHeight(button, buttonHeight);
    AddMenuKey(button, MenuKey::Yes);
    Offer(button, words, price, gain, std::move(buy));
    _offer = &button;
    return button;
}

void CityScreen::Offer(Button& button, const std::string& words, const ItemBuyValueData& price, const std::string& gain,
                       std::function<bool()> buy) {
    const auto take = [this, buy = std::move(buy)] {
        if (buy()) {
            Refresh();
        }
    };
    const Purchase purchase{words + "?", gain, price, words.substr(0, words.find(' '))};
    SetPayment(button, Payment::Asked);
    button.OnClicked.Add(this, [this, purchase, take] { AskToBuy(*GetScreenController(), purchase, take); });
}

// A player who came for this city sees at once what to press.
void CityScreen::PulseOffer() {
    if (_offer) {
        ScaleTo(_offer->GetObject(), 1.08f * Vector3::One(), 0.35f)
            .SetEase(Ease::InOutSine)
            .SetDelay(0.15f)
            .SetLoops(4, LoopKind::PingPong);
    }
}

// With it come all offices of the state.
void CityScreen::AddPermit(StateID state) {
    const career::StateInfoData info = career::GetStateInfo(state);
    Button& buy = AddOffer("Buy the permit", Icon::Unlock, CompanyDeals::GetPermitPrice(state),
                           Format("Contracts in all of {0}, and its offices", info.stateName),
                           [state] { return CompanyDeals::TryBuyPermit(state, GetWallet(), "city_screen"); });
    if (!CompanyDeals::IsPermitOffered(state)) {
        HoldBack(buy, info.MasterLevel);
    }
}

void CityScreen::HoldBack(Button& offer, int level) {
    offer.SetInteractable(false);
    AddText(*content, Format("Opens at Master Level {0}", level), TextKind::Small, colors::softInk);
}

static bool IsHomeStateToCome(StateID state) {
    return std::ranges::any_of(world::WorldMap::Get().cities, [state](const world::MapCity& city) {
        return city.state == state && CompanyDeals::ComesWithFirstBus(career::GetCityInfo(city.city).terrainID);
    });
}

void CityScreen::AddWaitForBus() {
    AddFact(*content, Icon::Gift, "Comes with your first bus", colors::leaf, colors::ink, 32.0f);
}

void CityScreen::AddAllCities(StateID state) {
    const int keys = CompanyDeals::GetKeysForState(state);
    if (keys == 0) {
        AddFact(*content, Icon::Check, "An office in every city", colors::leaf, colors::ink, 32.0f);
        return;
    }
    if (IsHomeStateToCome(state)) {
        return AddWaitForBus();
    }
    AddOffer("Open all its offices", Icon::Company, ItemBuyValueData::Key(keys),
             Format("Contracts between all cities of {0}", career::GetStateInfo(state).stateName),
             [state] { return CompanyDeals::TryBuyStateForKeys(state, GetWallet()); });
}

// --- One city ---

void CityScreen::OnCitySelected(CityID city) {
    StartPage(true);
    _currentSelectedCity = city;
    MapMenu& map = *MapMenu::GetInstance();
    map.HighlightCity(city);
    map.FocusCity(city);
    const career::CityInfoData info = career::GetCityInfo(city);
    const world::MapCity* place = nullptr;
    for (const world::MapCity& each : world::WorldMap::Get().cities) {
        place = each.city == city ? &each : place;
    }
    _currentSelectedState = place->state;
    AddHeading(*content, GetName(city));
    AddLine(*content, career::GetStateInfo(place->state).stateName, 30.0f, colors::softInk, false);
    AddText(*content, info.cityDescription, TextKind::Body);
    const OfficeStatus status = MapMenu::GetOfficeStatus(city);
    if (status == OfficeStatus::Headquarters) {
        AddHeadquarters();
        AddUpgrade(city);
    } else if (status == OfficeStatus::Bought) {
        AddFact(*content, Icon::Check, "Your office", colors::leaf, colors::ink, 32.0f);
        AddUpgrade(city);
    } else {
        AddOffice(city);
    }
}

// Whoever looks for their next level here is led to it.
void CityScreen::AddHeadquarters() {
    const int level = company::HeadQuartersSaveData::Instance()->currentLevel;
    Button& levels = AddButton(*content, Format("Headquarters level {0}", level), ButtonKind::Quiet, Icon::Company);
    FixHeight(levels, 84.0f);
    levels.OnClicked.Add(
        this, [this] { GetScreenController()->UpdateScreen(screens::headquarters, ScreenParameter::OpenExclusive()); });
}

// For cash; a player who has keys, and the permit, may pay with those.
void CityScreen::AddOffice(CityID city) {
    const TerrainID terrain = career::GetCityInfo(city).terrainID;
    if (CompanyDeals::ComesWithFirstBus(terrain)) {
        return AddWaitForBus();
    }
    if (CompanyDeals::IsPermitBetter(terrain)) {
        AddText(*content, "The permit of the state brings an office here, and all others", TextKind::Small,
                colors::softInk);
        return AddPermit(_currentSelectedState);
    }
    if (!BranchOfficeHelper::IsBranchOfficeSafeToBuy(terrain, *GetWallet().routeInfo)) {
        AddFact(*content, Icon::Warning, "Far from your other offices", colors::berry, colors::ink, 28.0f);
    }
    const char* const words = "Open an office";
    const std::string gain = Format("Contracts between {0} and your other offices", GetName(city));
    Button& open = AddOffer(words, Icon::Company, ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(terrain)), gain,
                            [terrain] { return CompanyDeals::TryBuyOffice(terrain, GetWallet(), "city_screen"); });
    if (!CompanyDeals::IsOfficeOffered(terrain)) {
        HoldBack(open, career::GetCityInfo(city).unlockAtLevel);
    }
    if (MapMenu::GetOfficeStatus(city) != OfficeStatus::Locked) {
        const ItemBuyValueData keys = ItemBuyValueData::Key(CompanyDeals::GetKeysForOffice(terrain));
        Button& button = AddButton(*content, "", ButtonKind::Quiet);
        SetOffer(button, "Or", keys);
        FixHeight(button, 84.0f);
        Offer(button, words, keys, gain, [terrain] { return CompanyDeals::TryBuyOfficeForKeys(terrain, GetWallet()); });
    }
}

// On the best contract that he could drive now: a share alone tells nobody how soon a price comes back.
static std::string TellOfGain(float share) {
    int pay = 0;
    for (const jobs::JobLevelData& job : jobs::JobSaveData::Instance()->jobLevelDatas) {
        pay = std::max(pay, ContractLocks::Find(job) ? 0 : ContractLocks::GetPay(job));
    }
    const int more = RoundToInt(share * static_cast<float>(pay));
    return more > 0 ? Format(": {0} for one that pays {1}", GetPriceText(ItemBuyValueData::Cash(more)),
                             GetPriceText(ItemBuyValueData::Cash(pay)))
                    : "";
}

// Never called a level or a size: those belong to the headquarters, and bring slots.
void CityScreen::AddUpgrade(CityID city) {
    const TerrainID terrain = career::GetCityInfo(city).terrainID;
    const company::CityTier tier = BranchOfficeHelper::GetCityTier(terrain);
    const BranchOfficeEconomyLookUpTable& table = BranchOfficeEconomyLookUpTable::Get();
    const int level = BranchOfficeHelper::GetLevel(terrain);
    const auto getPercent = [&](int at) { return RoundToInt(100.0f * table.GetRevenueBoosterPercent(tier, at)); };
    AddFact(*content, Icon::Chart,
            getPercent(level) > 0 ? Format("Ticket bonus: {0} %", getPercent(level)) : "No ticket bonus yet",
            colors::softInk, colors::ink, 28.0f);
    if (level < table.GetHighestLevel(tier)) {
        const float more =
            table.GetRevenueBoosterPercent(tier, level + 1) - table.GetRevenueBoosterPercent(tier, level);
        AddText(*content,
                Format("Next: {0} % more for rides to and from here", getPercent(level + 1)) + TellOfGain(more),
                TextKind::Small, colors::softInk);
        const ItemBuyValueData price = ItemBuyValueData::Cash(table.GetUpgradeCost(tier, level));
        AddOffer("Raise bonus", Icon::Ticket, price,
                 Format("Rides to and from {0} bring {1} % more", GetName(city), getPercent(level + 1)),
                 [terrain] { return CompanyDeals::TryUpgradeOffice(terrain, GetWallet()); });
    }
}

void CityScreen::Refresh() {
    SoundManager::Play(SoundType::CityReward);
    MapMenu::GetInstance()->UpdatePermitIcon(); // the colours spread while he looks
    if (_currentSelectedCity != CityID::Default) {
        OnCitySelected(_currentSelectedCity);
    } else {
        OnStateSelected(_currentSelectedState);
    }
}

// --- The way of a job ---

void CityScreen::ShowWay(const MapWay& way) {
    StartPage(false);
    MapMenu& map = *MapMenu::GetInstance();
    map.ChangeSourceAndDestinationCards(way.source, way.destination);
    world::NodePath path;
    if (!GetWallet().routeInfo->TryGetPathInstant(way.source, way.destination, path)) {
        return InitializeStateCards();
    }
    map.WhenReady([this, path] {
        route->DrawRoute(path, 0.0f);
        MapMenu::GetInstance()->FocusWay(route->GetComponent<country::RouteInfoMapDrawer>()->GetWay());
    });
    AddHeading(*content, GetName(static_cast<CityID>(way.destination)));
    AddLine(*content, "from " + GetName(static_cast<CityID>(way.source)), 32.0f, colors::softInk, false);
    AddFact(*content, Icon::Route, Format("{0} km", RoundToInt(way.distance / 1000.0f)), colors::softInk, colors::ink,
            32.0f);
    Button& back = AddButton(*content, "Back to the job", ButtonKind::Primary, Icon::Job);
    FixHeight(back, buttonHeight);
    AddMenuKey(back, MenuKey::Yes);
    back.OnClicked.Add(this, [this, tab = way.tab] {
        GetScreenController()->UpdateScreen(screens::jobs, ScreenParameter::OpenExclusive().SetData(tab));
    });
}

} // namespace menus

#include "game/menus/map/CityLootBoxMenu.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/offices/BranchOffices.h"
#include "game/company/offices/CityLootBoxes.h"
#include "game/country/MapMenu.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/contracts/ContractJobGenerationSystem.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/map/CityScreen.h"
#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Office.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>
#include <array>
#include <limits>

using namespace engine;
using namespace ui;
using company::CityLootBoxes;
using company::CityLootBoxType;
using company::CompanyDeals;
using country::MapMenu;
using country::OfficeStatus;
using gameflow::MainMenuController;
using world::StateID;

namespace menus {

COMPONENT_CODE(CityListTab)
COMPONENT_CODE(CityLootBoxMenu)

static constexpr float paperWidth = 650.0f;
static constexpr float top = 150.0f; // for the bar

// --- All cities ---

CityListTab& CityListTab::Add(SceneObject& parent) {
    Image& window = AddPanel(parent, "Cities", PanelKind::Window);
    window.GetComponent<RectTransform>()->Stretch(screenMargin, screenMargin, 2 * screenMargin + paperWidth, top);
    CityListTab& tab = window.GetObject().AddComponent<CityListTab>();
    tab._container = &window.GetObject().AddComponent<CanvasGroup>();
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 14.0f;
    column.padding = {36, 30, 36, 30};
    AddHeading(window.GetObject(), "Cities");
    tab.citiesBoughtCount = &AddText(window.GetObject(), " ", TextKind::Small, colors::softInk);
    LinearLayout& list = AddList(window.GetObject(), "States", 12.0f);
    list.GetObject().GetParent()->GetOrAddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    tab._stateCards = &list.GetObject();
    return tab;
}

static const std::vector<world::MapCity>& GetCities() { return world::WorldMap::Get().cities; }

static bool IsOurs(const world::MapCity& city) {
    const OfficeStatus status = MapMenu::GetOfficeStatus(city.city);
    return status == OfficeStatus::Headquarters || status == OfficeStatus::Bought;
}

void CityListTab::Open() {
    _container->Show(true);
    for (SceneObject* old : _stateCards->GetChildren()) {
        old->SetActive(false);
        old->Destroy();
    }
    std::vector<std::pair<int, StateID>> states; // those with most offices first
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        const auto isThere = [&state](const world::MapCity& city) { return city.state == state.stateID; };
        if (std::ranges::any_of(GetCities(), isThere)) {
            states.emplace_back(
                -std::ranges::count_if(GetCities(), [&](const auto& city) { return isThere(city) && IsOurs(city); }),
                state.stateID);
        }
    }
    std::ranges::stable_sort(states, {}, &std::pair<int, StateID>::first);
    for (const auto& [bought, state] : states) {
        AddStateCard(state);
    }
    citiesBoughtCount->SetText(Format("{0}/{1}", static_cast<int>(std::ranges::count_if(GetCities(), IsOurs)),
                                      static_cast<int>(GetCities().size())));
}

void CityListTab::Close() { _container->Show(false); }

void CityListTab::AddStateCard(StateID state) {
    SceneObject& card = AddPanel(*_stateCards, std::string(ToText(state)), PanelKind::Card).GetObject();
    LinearLayout& column = card.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 6.0f;
    column.padding = {24, 18, 24, 18};
    std::string names;
    int bought = 0;
    int all = 0;
    for (const world::MapCity& city : GetCities()) {
        if (city.state == state) {
            const bool isOurs = IsOurs(city);
            names += (isOurs ? "<sprite name=Check> " : "<sprite name=Lock> ") +
                     world::LocalizationManager::GetEnglishName(city.city) + "    ";
            bought += isOurs ? 1 : 0;
            ++all;
        }
    }
    LinearLayout& row = AddRow(card, 16.0f);
    const career::StateInfoData info = career::GetStateInfo(state);
    FillRow(AddLine(row.GetObject(), info.stateName, 32.0f, colors::ink));
    if (MapMenu::IsStateOpen(state)) {
        AddLine(row.GetObject(), Format("{0} / {1}", bought, all), 28.0f, colors::softInk);
    } else {
        Button& permit = AddButton(row.GetObject(), "Permit", ButtonKind::Quiet);
        FixSize(permit, {210, 60});
        permit.OnClicked.Add(this, [this, state] { OnPermitEvent.Raise(state); });
    }
    AddText(card, names, TextKind::Small, colors::softInk);
}

// --- The boxes ---

struct BoxLook {
    const char* name;
    const char* promise;
    Color color;
};

static constexpr std::array looks{BoxLook{"Anywhere", "A smaller city, mostly far away", colors::leaf},
                                  BoxLook{"Near home", "A town not far from your offices", colors::sky},
                                  BoxLook{"Metropolis", "One of the large cities", colors::sun}};
static_assert(looks.size() == engine::memberCount<CityLootBoxType>);

static CityLootBoxMenu::Box AddBox(SceneObject& paper, const BoxLook& look) {
    SceneObject& card = AddPanel(paper, look.name, PanelKind::Card).GetObject();
    LinearLayout& row = card.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 20.0f;
    row.padding = {22, 20, 22, 20};
    row.alignment = ChildAlignment::MiddleLeft;
    AddIcon(card, Icon::Gift, 84.0f, look.color);
    LinearLayout& column = AddColumn(card, 4.0f);
    column.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    AddLine(column.GetObject(), look.name, 32.0f, colors::ink);
    Label& promise = AddText(column.GetObject(), look.promise, TextKind::Small, colors::softInk);
    Button& button = AddButton(card, " ", ButtonKind::Good);
    SetPayment(button, Payment::Asked);
    FixSize(button, {196, 88});
    return {&button, &promise, &AddNewsDot(button.GetObject(), 24.0f)};
}

void CityLootBoxMenu::Build(SceneObject& root) {
    CityLootBoxMenu& screen = root.AddComponent<CityLootBoxMenu>();
    screen._cityListTab = &CityListTab::Add(root);
    Image& paper = AddPanel(root, "Boxes", PanelKind::Window);
    paper.GetComponent<RectTransform>()->Place({1, 0}, {-screenMargin, screenMargin}, {paperWidth, 400});
    paper.GetObject().AddComponent<SizeFitter>();
    LinearLayout& column = paper.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 16.0f;
    column.padding = {30, 30, 30, 30};
    AddHeading(paper.GetObject(), "City boxes");
    AddText(paper.GetObject(), "Which city is inside? You get an office there.", TextKind::Small, colors::softInk);
    screen._mapOffer = &AddText(paper.GetObject(), " ", TextKind::Small, colors::ink);
    for (const BoxLook& look : looks) {
        screen.boxes.push_back(AddBox(paper.GetObject(), look));
    }
    screen._keysValueText = &AddFact(paper.GetObject(), Icon::Key, "0", colors::snow, colors::ink, 32.0f);
    screen.views = &AddNamedTabs(AddBar(screen), {"List", "Map"});
}

void CityLootBoxMenu::OnInit() {
    CanvasScreen::OnInit();
    views->OnChosen.Add(this, &CityLootBoxMenu::ShowView);
    for (const CityLootBoxType type : EnumValues<CityLootBoxType>()) {
        boxes.at(static_cast<std::size_t>(type)).button->OnClicked.Add(this, [this, type] { AskToOpen(type); });
    }
    _cityListTab->OnPermitEvent.Add(this, [this](StateID state) {
        GetScreenController()->UpdateScreen(
            screens::cities, ScreenParameter::OpenExclusive().SetData(CityScreenParameters{.SelectedState = state}));
    });
}

void CityLootBoxMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    MapMenu& map = *MapMenu::GetInstance();
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    map.SetRoom({{0.05f, 0.07f}, {1.0f - (paperWidth + 2 * screenMargin) / size.x, 1.0f - top / size.y}});
    map.Open();
    views->ChooseSilently(0);
    ShowView(0);
    UpdateUI();
}

void CityLootBoxMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    MapMenu::GetInstance()->Close();
}

void CityLootBoxMenu::ShowView(int view) {
    view == 0 ? _cityListTab->Open() : _cityListTab->Close();
    MapMenu::GetInstance()->container->Show(view != 0); // else names would stick out from behind the list
}

// A box has one office in it. The map sells some for a little cash, and a permit brings all of a state: the cheapest of
// them that he can buy; empty when there is none. Single ones are small, and nothing beside a large city.
static std::string TellOfMap(bool withSmallOnes = true) {
    std::string text;
    int lowest = std::numeric_limits<int>::max();
    const auto offer = [&](int price, std::string words) {
        if (price < lowest) {
            lowest = price;
            text = std::move(words);
        }
    };
    for (const career::StateInfoData& state : career::StateSO::Get().states) {
        const auto offices = std::ranges::count_if(
            GetCities(), [&](const auto& city) { return city.state == state.stateID && !IsOurs(city); });
        if (!MapMenu::IsStateOpen(state.stateID) && CompanyDeals::IsPermitOffered(state.stateID)) {
            const career::ItemBuyValueData price = CompanyDeals::GetPermitPrice(state.stateID);
            offer(price.buyingValue, Format("The permit of {0} brings {1} offices for {2}.", state.stateName, offices,
                                            GetPriceText(price)));
        }
    }
    for (const world::MapCity& city : GetCities()) {
        const world::TerrainID terrain = career::GetCityInfo(city.city).terrainID;
        if (withSmallOnes && !IsOurs(city) && CompanyDeals::IsOfficeOffered(terrain) &&
            !CompanyDeals::ComesWithFirstBus(terrain) && CompanyDeals::GetOfficePrice(terrain) < lowest &&
            company::BranchOfficeHelper::IsBranchOfficeSafeToBuy(terrain,
                                                                 *MainMenuController::GetInstance()->routeInfo)) {
            const auto price = career::ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(terrain));
            offer(price.buyingValue,
                  Format("The map sells an office in {0} for {1}, without a permit.",
                         world::LocalizationManager::GetEnglishName(city.city), GetPriceText(price)));
        }
    }
    return text;
}

static CityLootBoxes GetBoxes() {
    std::vector<world::TerrainID> wanted; // by contracts that lack nothing else
    for (const jobs::JobLevelData& job : jobs::JobSaveData::Instance()->jobLevelDatas) {
        if (const auto lock = jobs::ContractLocks::Find(job); lock && lock->city) {
            wanted.push_back(*lock->city);
        }
    }
    return CityLootBoxes(*MainMenuController::GetInstance()->routeInfo, std::move(wanted));
}

void CityLootBoxMenu::UpdateUI() {
    const std::string offer = TellOfMap();
    _mapOffer->SetText(offer);
    _mapOffer->GetObject().SetActive(!offer.empty());
    MainMenuController& wallet = *MainMenuController::GetInstance();
    const CityLootBoxes offers = GetBoxes();
    for (const CityLootBoxType type : EnumValues<CityLootBoxType>()) {
        const Box& box = boxes.at(static_cast<std::size_t>(type));
        const career::ItemBuyValueData price = CityLootBoxes::GetPrice(type, wallet);
        const bool isTooEarly = type == CityLootBoxType::Classic &&
                                career::PlayerData::Instance()->gameLevel < CityLootBoxes::levelOfRandomCities;
        const bool isEmpty = offers.GetChoice(type).empty();
        const bool isGift = type == CityLootBoxType::Epic && !CompanyDeals::FindMissingAtHome().empty();
        box.promise->SetText(isGift ? "Comes with your first bus" : looks.at(static_cast<std::size_t>(type)).promise);
        const bool isForSale = !isTooEarly && !isEmpty && !isGift;
        isForSale ? SetOffer(*box.button, "", price)
                  : SetOffer(*box.button, isGift       ? "Soon"
                                          : isTooEarly ? Format("Level {0}", CityLootBoxes::levelOfRandomCities)
                                                       : "All yours");
        box.button->SetInteractable(isForSale);
        box.marker->SetActive(box.button->IsInteractable() && wallet.CanBuy({price}));
    }
    const auto closed = std::ranges::find_if(boxes, [](const Box& box) { return box.button->IsInteractable(); });
    GetComponent<FocusArea>()->first = closed != boxes.end() ? closed->button : nullptr;
    _keysValueText->SetText(Format("{0}", career::PlayerData::Instance()->keys));
}

void CityLootBoxMenu::AskToOpen(CityLootBoxType type) {
    const BoxLook& look = looks.at(static_cast<std::size_t>(type));
    AskToBuy(*GetScreenController(),
             {.question = Format("Open \"{0}\"?", look.name),
              .gain = look.promise,
              .price = CityLootBoxes::GetPrice(type, *MainMenuController::GetInstance()),
              .yes = "Open",
              .terms = TellOfMap(type != CityLootBoxType::Premium)},
             [this, type] { OpenBox(type); });
}

void CityLootBoxMenu::OpenBox(CityLootBoxType type) {
    MainMenuController& wallet = *MainMenuController::GetInstance();
    const auto city = GetBoxes().Open(type, wallet);
    if (!city) {
        return;
    }
    const std::string name = world::LocalizationManager::GetEnglishName(static_cast<world::CityID>(*city));
    const bool isWorkToCome = jobs::ContractJobGenerationSystem::IsBoardRefreshPending();
    career::ShowReward(*GetScreenController(),
                       {{.rewardHeader = "City",
                         .rewardType = RewardType::City,
                         .rewardName = name,
                         .rewardDescription = Format("You have an office in {0} now{1}", name,
                                                     isWorkToCome ? ". New work comes after a ride" : ""),
                         .rewardIcon = GetIcon(Icon::Company),
                         .rewardPainting = GetOfficePainting(),
                         .animationSound = SoundType::CityReward}});
    constexpr int mapView = 1; // where the new office stands
    views->ChooseSilently(mapView);
    ShowView(mapView);
    MapMenu::GetInstance()->UpdatePermitIcon();
    MapMenu::GetInstance()->FocusCity(static_cast<world::CityID>(*city));
    UpdateUI();
}

} // namespace menus

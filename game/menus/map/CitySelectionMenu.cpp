#include "game/menus/map/CitySelectionMenu.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/rewards/CreditReward.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/country/MapMenu.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/MoreShade.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>
#include <limits>

using namespace engine;
using namespace ui;
using company::CompanyDeals;
using company::HeadQuartersSaveData;
using country::MapMenu;
using gameflow::MainMenuController;
using world::CityID;
using world::RegionType;

namespace menus {

COMPONENT_CODE(CitySelectionRegionCard)
COMPONENT_CODE(CitySelectionCard)
COMPONENT_CODE(CitySelectionMenu)

static const world::MapRegion* FindRegion(RegionType type) {
    const auto found = std::ranges::find(world::WorldMap::Get().regions, type, &world::MapRegion::region);
    return found != world::WorldMap::Get().regions.end() ? &*found : nullptr;
}

static bool CanBeginIn(RegionType type) {
    const world::MapRegion* region = FindRegion(type);
    return region && HeadQuartersSaveData::Instance()->currentLevel >= region->levelRequired;
}

// The first office founds the company.
static bool IsFirstFree() { return HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0; }

// --- Cards ---

static std::string SpaceWords(std::string_view name) {
    std::string words;
    for (const char letter : name) {
        words += !words.empty() && std::isupper(static_cast<unsigned char>(letter)) ? std::string(" ") + letter
                                                                                    : std::string(1, letter);
    }
    return words;
}

// Left, whatever its length.
static Label& FillWidth(Label& label) {
    label.GetObject().GetOrAddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    return label;
}

void CitySelectionRegionCard::Build(CardButton& sample) {
    CitySelectionRegionCard& card = sample.GetObject().AddComponent<CitySelectionRegionCard>();
    SceneObject& content = GetCardContent(sample);
    card._regionNameTxt = &FillRow(AddLine(content, " ", 34.0f, colors::ink));
    card._statesInRegionTxt = &FillWidth(AddText(content, " ", TextKind::Small, colors::softInk));
    ShrinkToFit(*card._statesInRegionTxt); // some have five
    card._levelRequiredTxt = &FillWidth(AddLine(content, " ", 26.0f, colors::berry));
    card._neighboursTxt = &FillWidth(AddLine(content, " ", 23.0f, colors::ink));

    constexpr float pictureSize = 132.0f;
    constexpr float edge = 14.0f;
    content.GetComponent<LinearLayout>()->padding.z = pictureSize + 2 * edge;
    card._regionImage = &sample.GetObject().AddChild("Outline").AddComponent<Image>();
    card._regionImage->takesPointers = false;
    card._regionImage->SetColor(colors::leaf);
    card._regionImage->GetComponent<RectTransform>()->Place({1, 0.5f}, {-edge, 0}, {pictureSize, pictureSize});
    card._regionImage->GetObject().SetActive(false);
}

// At which the first permit of all states beside this one is to be had.
static int FindNextPermitLevel(world::StateID home) {
    int level = std::numeric_limits<int>::max();
    const std::vector<world::MapCity>& cities = world::WorldMap::Get().cities;
    for (const world::MapCity& city : cities) {
        for (const CityID neighbour : city.neighbours) { // each road stands at one of its ends
            const world::StateID beyond = std::ranges::find(cities, neighbour, &world::MapCity::city)->state;
            if ((city.state == home) != (beyond == home)) {
                level = std::min(level, career::GetStateInfo(city.state == home ? beyond : city.state).MasterLevel);
            }
        }
    }
    return level;
}

// He may begin in any state of the region, and waits longer in some. A newcomer knows neither levels nor permits.
static std::string TellOfNextState(const world::MapRegion& region) {
    constexpr int early = 2, late = 8; // levels
    int level = 0;
    for (const world::StateID state : region.states) {
        level = std::max(level, FindNextPermitLevel(state));
    }
    return level <= early ? "The next state\nopens early"
           : level < late ? "The next state\nopens later"
                          : "The next state\nopens much later";
}

void CitySelectionRegionCard::Initialize(RegionType region) {
    cardRegionType = region;
    _regionNameTxt->SetText(SpaceWords(ToText(region)));
    std::string states;
    for (const world::StateID state : FindRegion(region)->states) {
        const career::StateInfoData info = career::GetStateInfo(state);
        states += (states.empty() ? "" : ", ") + info.stateName;
    }
    _statesInRegionTxt->SetText(states);
    _levelRequiredTxt->SetText(Format("Level {0} Required", FindRegion(region)->levelRequired));
    _levelRequiredTxt->GetObject().SetActive(!CanBeginIn(region));
    _neighboursTxt->SetText(TellOfNextState(*FindRegion(region)));
    _neighboursTxt->GetObject().SetActive(CanBeginIn(region));
    MapMenu::GetInstance()->WhenReady([card = Ref<CitySelectionRegionCard>(this)] {
        if (card) {
            card->ShowOutline();
        }
    });
}

void CitySelectionRegionCard::ShowOutline() {
    const Ref<Sprite> outline = MapMenu::GetInstance()->GetRegionPicture(cardRegionType);
    _regionImage->SetSprite(outline);
    _regionImage->GetObject().SetActive(static_cast<bool>(outline));
}

static std::string TellOfHome(world::StateID state) {
    const auto cities = std::ranges::count(world::WorldMap::Get().cities, state, &world::MapCity::state);
    return cities > 1 ? Format("Free\n{0} cities in its state", cities) : "Free";
}

void CitySelectionCard::Build(CardButton& sample) {
    CitySelectionCard& card = sample.GetObject().AddComponent<CitySelectionCard>();
    SceneObject& content = GetCardContent(sample);
    card.cityName = &FillRow(AddLine(content, " ", 32.0f, colors::ink));
    card.stateName = &FillWidth(AddLine(content, " ", 25.0f, colors::softInk, false));
    card.price = &FillWidth(AddLine(content, " ", 30.0f, colors::ink));
    ShrinkToFit(*card.price);
}

void CitySelectionCard::Initialize(CityID city, bool isFree) {
    cityID = city;
    const career::CityInfoData info = career::GetCityInfo(city);
    cityName->SetText(world::LocalizationManager::GetEnglishName(city));
    const auto place = std::ranges::find(world::WorldMap::Get().cities, city, &world::MapCity::city);
    const career::StateInfoData state = career::GetStateInfo(place->state);
    stateName->SetText(state.stateName);
    const bool isOwned = HeadQuartersSaveData::IsBranchOfficeBought(info.terrainID);
    price->SetText(isOwned                                           ? "<sprite name=Check> Yours"
                   : isFree                                          ? TellOfHome(place->state)
                   : CompanyDeals::ComesWithFirstBus(info.terrainID) ? "Comes with a bus"
                   : !CompanyDeals::IsOfficeOffered(info.terrainID)
                       ? Format("Opens at Master Level {0}", info.unlockAtLevel)
                       : GetPriceText(career::ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(info.terrainID))));
}

// --- The screen ---

static CardButtonsSelector& AddChoice(SceneObject& root, const char* name, Vector2 cardSize) {
    constexpr float buttonWidth = 380.0f;
    SceneObject& place = root.AddChild(name);
    place.AddComponent<RectTransform>()
        .SetPivot({0, 0})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({screenMargin, 30.0f}, {-screenMargin - buttonWidth, 30.0f + cardSize.y + 52.0f});
    place.AddComponent<LinearLayout>().expandsWidth = true;
    place.AddComponent<CanvasGroup>();
    CardButtonsSelector& cards = AddCarousel(place, cardSize);
    const Color none = colors::night.WithAlpha(0.0f); // the map lies behind
    place.GetComponentInChildren<MoreShade>(true)->SetGround(none, none);
    return cards;
}

static void ShowChoice(CardButtonsSelector& selector, bool isShown) {
    selector.GetComponentInParents<CanvasGroup>(true)->Show(isShown);
}

void CitySelectionMenu::Build(SceneObject& root) {
    CitySelectionMenu& screen = root.AddComponent<CitySelectionMenu>();
    screen.regionSelector = &AddChoice(root, "Regions", CitySelectionRegionCard::size);
    CitySelectionRegionCard::Build(*screen.regionSelector->GetSamplerCard());
    screen.citySelector = &AddChoice(root, "Cities", CitySelectionCard::size);
    CitySelectionCard::Build(*screen.citySelector->GetSamplerCard());
    screen._chooseBtn = &AddButton(root, "Choose", ButtonKind::Primary, Icon::Check);
    screen._chooseBtn->GetComponent<RectTransform>()->Place({1, 0}, {-screenMargin, 90.0f}, {340.0f, 110.0f});
    AddMenuKey(*screen._chooseBtn, MenuKey::Yes);
    screen._currentTabTitleText = &AddYardTitle(AddBar(screen), "Regions");
}

void CitySelectionMenu::OnInit() {
    CanvasScreen::OnInit();
    regionSelector->OnCardButtonSelected.Add(this, &CitySelectionMenu::OnRegionCardSelected);
    citySelector->OnCardButtonSelected.Add(this, &CitySelectionMenu::OnCityCardSelected);
    _chooseBtn->OnClicked.Add(this, &CitySelectionMenu::Choose);
}

void CitySelectionMenu::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    MapMenu& map = *MapMenu::GetInstance();
    map.SetRoom({{0.08f, 0.34f}, {0.92f, 0.84f}});
    map.Open();
    map.onCitySelected = [this](CityID city) { BringIntoView(city); };
    const bool hasRegion = HeadQuartersSaveData::TryGetSelectedRegion(currentRegion);
    const auto wish = GetScreenController()->TryGetCustomScreenData<CityID>(screenId);
    OnTabSelected(hasRegion ? Tab::City : Tab::Region);
    if (wish) {
        BringIntoView(*wish);
    }
}

void CitySelectionMenu::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    MapMenu::GetInstance()->Close();
}

void CitySelectionMenu::OnSubMenuClosed() { OnTabSelected(Tab::Region); }

void CitySelectionMenu::OnTabSelected(Tab tab) {
    _tab = tab;
    const bool isRegion = tab == Tab::Region;
    ShowChoice(*regionSelector, isRegion);
    ShowChoice(*citySelector, !isRegion);
    _currentTabTitleText->SetText(isRegion ? "Regions" : "Cities");
    isRegion ? ShowRegions() : CreateCityCards();
}

void CitySelectionMenu::ShowRegions() {
    std::vector<RegionType> regions;
    for (const world::MapRegion& region : world::WorldMap::Get().regions) {
        const auto isThere = [&region](const world::MapCity& city) {
            return std::ranges::count(region.states, city.state) > 0;
        };
        if (std::ranges::any_of(world::WorldMap::Get().cities, isThere)) {
            regions.push_back(region.region);
        }
    }
    regionSelector->Initialize<CitySelectionRegionCard>(
        static_cast<int>(regions.size()),
        [&regions](CitySelectionRegionCard& card, int i) { card.Initialize(regions[static_cast<std::size_t>(i)]); });
    regionSelector->SetFirstCardAsSelected();
}

void CitySelectionMenu::OnRegionCardSelected(Ref<CardButton> card) {
    if (card) {
        currentRegion = card->GetComponent<CitySelectionRegionCard>()->cardRegionType;
        OfferChoice(CanBeginIn(currentRegion));
        MapMenu::GetInstance()->HighlightRegion(currentRegion);
    }
}

void CitySelectionMenu::CreateCityCards() {
    std::vector<CityID> cities;
    for (const world::MapCity& city : world::WorldMap::Get().cities) {
        if (std::ranges::count(FindRegion(currentRegion)->states, city.state) > 0) {
            cities.push_back(city.city);
        }
    }
    const bool isFree = IsFirstFree();
    citySelector->Initialize<CitySelectionCard>(static_cast<int>(cities.size()), [&](CitySelectionCard& card, int i) {
        card.Initialize(cities[static_cast<std::size_t>(i)], isFree);
    });
    MapMenu::GetInstance()->HighlightRegion(currentRegion);
    citySelector->SetFirstCardAsSelected();
}

void CitySelectionMenu::OnCityCardSelected(Ref<CardButton> card) {
    if (!card) {
        return;
    }
    _selectedCityID = card->GetComponent<CitySelectionCard>()->cityID;
    const career::CityInfoData info = career::GetCityInfo(_selectedCityID);
    OfferChoice(IsFirstFree() ||
                (!HeadQuartersSaveData::IsBranchOfficeBought(info.terrainID) &&
                 !CompanyDeals::ComesWithFirstBus(info.terrainID) && CompanyDeals::IsOfficeOffered(info.terrainID)));
    MapMenu::GetInstance()->HighlightCity(_selectedCityID);
}

void CitySelectionMenu::BringIntoView(CityID city) {
    const auto& cards = citySelector->GetCardButtons();
    const auto found = std::ranges::find_if(
        cards, [city](const Ref<CardButton>& card) { return card->GetComponent<CitySelectionCard>()->cityID == city; });
    if (_tab == Tab::City && found != cards.end()) {
        citySelector->OnCardSelected(*found);
    }
}

// Once he sees on the map what he chooses.
void CitySelectionMenu::OfferChoice(bool isPossible) {
    _chooseBtn->SetInteractable(false);
    MapMenu::GetInstance()->WhenReady([this, isPossible] { _chooseBtn->SetInteractable(isPossible); });
}

void CitySelectionMenu::Choose() {
    if (!_choicesLook.IsOver()) {
        return;
    }
    _choicesLook.Begin();
    if (_tab == Tab::Region) {
        OnTabSelected(Tab::City);
        SetCurrentSubMenuDepth(1);
    } else {
        OnBuyListener(_selectedCityID);
    }
}

// --- Buying ---

void CitySelectionMenu::OnBuyListener(CityID city) {
    if (IsFirstFree()) {
        return PurchaseCity(city);
    }
    const career::CityInfoData info = career::GetCityInfo(city);
    if (HeadQuartersSaveData::IsBranchOfficeBought(info.terrainID)) {
        return;
    }
    const std::string name = world::LocalizationManager::GetEnglishName(city);
    const auto buy = [this, city, info] {
        if (CompanyDeals::TryBuyOffice(info.terrainID, *MainMenuController::GetInstance(), "city_selection")) {
            PurchaseCity(city);
        }
    };
    AskToBuy(*GetScreenController(), career::ItemBuyValueData::Cash(CompanyDeals::GetOfficePrice(info.terrainID)),
             PopUpData::YesAndNo("Unlock This City?", "Do you want to purchase \"" + name + "\"", buy, "Yes", "No")
                 .SetWaring(true));
}

// It is paid for, or free.
void CitySelectionMenu::PurchaseCity(CityID city) {
    const career::CityInfoData info = career::GetCityInfo(city);
    if (IsFirstFree()) {
        CompanyDeals::Found(info.terrainID, currentRegion);
        MainMenuController::GetInstance()->OnHeadQuartersSelected(info.terrainID);
    }
    OnCityBuyEvent.Raise(info.terrainID);
    const std::string name = world::LocalizationManager::GetEnglishName(city);
    career::ShowReward(*GetScreenController(), {{.rewardHeader = "Congratulations!",
                                                 .rewardHeaderSubText = "New City Unlocked: " + name,
                                                 .rewardType = RewardType::City,
                                                 .rewardName = name,
                                                 .rewardDescription = info.cityDescription,
                                                 .rewardIcon = GetIcon(Icon::Company),
                                                 .isCollectionScreen = true,
                                                 .animationSound = SoundType::CityReward}});
    MapMenu::GetInstance()->UpdatePermitIcon();
    CreateCityCards();
}

} // namespace menus

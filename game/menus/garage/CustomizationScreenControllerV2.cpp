#include "game/menus/garage/CustomizationScreenControllerV2.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/foundation/helpers/Placing.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/catalogue/TruckTypeIconInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/garage/TruckNameSelectionPanel.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/yard/GarageHall.h"

#include <algorithm>
#include <array>

using namespace engine;
using namespace ui;
using garage::CustomizablePartType;
using garage::CustomizationAreaType;
using garage::CustomizationItemState;
using garage::CustomizationType;
using garage::CustomizationZoneType;
using garage::GarageSaveData;
using garage::LookOffer;

namespace menus {

// --- Opening and closing ---

void CustomizationScreenControllerV2::OnInit() {
    CanvasScreen::OnInit();
    _areaSelector->OnChosen.Add(this, &CustomizationScreenControllerV2::OnAreaSelected);
    _tabSelector->OnChosen.Add(this, &CustomizationScreenControllerV2::OpenCustomizationScreen);
    _partSelector->OnChosen.Add(this, &CustomizationScreenControllerV2::OnPartSelecetd);
    _cardSelector->OnCardButtonSelected.Add(this, &CustomizationScreenControllerV2::OnCardSelected);
    _truckNameInputField->OnEndEdit.Add(this, &CustomizationScreenControllerV2::SetTruckName);
    _resetBtn->OnClicked.Add(this, &CustomizationScreenControllerV2::ResetCart);
    _buyBtn->OnClicked.Add(this, &CustomizationScreenControllerV2::BuyClicked);
}

void CustomizationScreenControllerV2::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Ref<garage::VehicleSO> model;
    const GarageSaveData::Bus bus = ChooseBus();
    if (!bus || !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
        _shop = {};
        GetCanvasGroup().interactable = false; // until it closes again
        return;
    }
    _shop = garage::LookShop(_selectedTruckUniqueID);
    _truckNameInputField->SetTextSilently(bus->truckName);
    _companyName->SetText(Format("{0} · {1}",
                                 garage::TruckTypeIconInfo::GetTruckTypeSprite(model->truckType).truckTypeName,
                                 career::PlayerData::Instance()->companyName));
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "Garage", "Customization"}));
    if (const auto zone = GetScreenController()->TryGetCustomScreenData<CustomizationZoneType>(screenId)) {
        TurnTo(*zone);
    }
    OpenArea(_currentSelectedArea);
    FitTabs();
}

static void ShowSign(bool isShown) {
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->ShowSign(isShown);
    }
}

// On narrow screens those of the second row have no room beside the balances.
void CustomizationScreenControllerV2::FitTabs() {
    constexpr float space = 120.0f; // at both edges and between them
    SceneObject& bar = *_areaSelector->GetObject().GetParent();
    _tabSelector->GetObject().SetParent(&bar);
    Canvas::RebuildLayout(bar);
    const RectTransform& balances = *gameflow::MainMenuController::GetInstance()->topBarMenu->_currencyContainer;
    const float width = bar.GetComponent<LinearLayout>()->GetPreferredSize().x +
                        balances.GetComponent<LinearLayout>()->GetPreferredSize().x + space;
    const bool isNarrow = width > GetComponent<RectTransform>()->GetSize().x;
    if (isNarrow) {
        _tabSelector->GetObject().SetParent(&*_secondBar);
    }
    ShowSign(!isNarrow); // the second row lies in front of it
}

void CustomizationScreenControllerV2::OnOpenCompleted() {
    CanvasScreen::OnOpenCompleted();
    if (!GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)) {
        ShowToast("You need a bus of your own first.");
        Leave();
    }
}

// The one that was asked for, the last one that was here, or that in the yard. Null without any.
GarageSaveData::Bus CustomizationScreenControllerV2::ChooseBus() {
    const auto wanted = GetScreenController()->TryGetCustomScreenData<std::string>(screenId);
    GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(wanted.value_or(_selectedTruckUniqueID));
    const bool isAsLeft = bus && !wanted;
    if (!bus) {
        bus = GarageSaveData::GetHomeScreenBus();
    }
    if (!isAsLeft) {
        _selectedTruckUniqueID = bus ? bus->uniqueID : "";
        _currentSelectedArea = CustomizationAreaType::Exterior;
        _left.clear();
    }
    return bus;
}

void CustomizationScreenControllerV2::SetTruckName(const std::string& name) {
    NameBus(_selectedTruckUniqueID, name);
    _truckNameInputField->SetTextSilently(GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)->truckName);
}

void CustomizationScreenControllerV2::OpenAmenities() {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID);
    GetScreenController()->UpdateScreen(amenitiesScreen, ScreenParameter::OpenExclusive().SetData(
                                                             AmenitiesScreenParameters{bus->truckID, bus->uniqueID}));
}

void CustomizationScreenControllerV2::OpenBranding() {
    GetScreenController()->UpdateScreen(screens::branding, ScreenParameter::OpenExclusive());
}

void CustomizationScreenControllerV2::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    _hornPreviewSource->Stop();
    KeepPlace();
    _currentTab = CustomizationZoneType::ZoneThree;
    YardCamera::ShowYardWithOwnBus();
    ShowSign(true);
}

// --- The way to the cards: area, zone, part ---

static const garage::CustomizationArea* FindArea(const garage::LookShop& shop, CustomizationAreaType type) {
    const auto& areas = shop.GetCatalogue().customizationAreas;
    const auto area = std::ranges::find(areas, type, &garage::CustomizationArea::customizationAreaType);
    return area != areas.end() ? &*area : nullptr;
}

static constexpr std::array areas{CustomizationAreaType::Exterior, CustomizationAreaType::Interior}; // by tab

void CustomizationScreenControllerV2::TurnTo(CustomizationZoneType zone) {
    for (const CustomizationAreaType type : areas) {
        if (const garage::CustomizationArea* area = FindArea(_shop, type)) {
            const auto& zones = area->customizationZoneDatas;
            const auto found = std::ranges::find(zones, zone, &garage::CustomizationZoneData::customizationZoneType);
            if (found != zones.end()) {
                _currentSelectedArea = type;
                _left[type] = {.tab = static_cast<int>(found - zones.begin())};
            }
        }
    }
}

void CustomizationScreenControllerV2::KeepPlace() {
    _left[_currentSelectedArea] = {
        .tab = _tabSelector->GetChosen(), .part = _partSelector->GetChosen(), .tried = _shop.GetPicked()};
}

void CustomizationScreenControllerV2::OpenArea(CustomizationAreaType area) {
    const Place& place = _left[area];
    _currentSelectedArea = area;
    _areaSelector->ChooseSilently(static_cast<int>(std::ranges::find(areas, area) - areas.begin()));
    ShowZones();
    _tabSelector->ChooseSilently(place.tab);
    OpenCustomizationScreen(place.tab);
    _partSelector->Choose(place.part);
    if (place.tried.empty()) {
        return;
    }
    for (const LookOffer& offer : place.tried) {
        _shop.Choose(offer);
    }
    ShowStates();
    MarkCard(CustomizationItemState::AddedToCart);
    ShowChoice();
}

void CustomizationScreenControllerV2::OnAreaSelected(int area) {
    KeepPlace();
    OpenArea(areas.at(static_cast<std::size_t>(area)));
}

void CustomizationScreenControllerV2::ShowZones() {
    std::vector<std::string> zones;
    if (const garage::CustomizationArea* its = FindArea(_shop, _currentSelectedArea)) {
        for (const garage::CustomizationZoneData& zone : its->customizationZoneDatas) {
            zones.emplace_back(zone.customizationZoneType == CustomizationZoneType::Color
                                   ? "Colour"
                                   : ToText(zone.customizationZoneType));
        }
    }
    _tabSelector->SetNames(zones);
}

static std::string GetPartName(CustomizationZoneType zone, CustomizablePartType part) {
    if (zone == CustomizationZoneType::Color) {
        return part == CustomizablePartType::Cargo ? "Second colour" : "Main colour";
    }
    return jobs::GetPlainName(ToText(part));
}

void CustomizationScreenControllerV2::OpenCustomizationScreen(int tab) {
    const garage::CustomizationArea* area = FindArea(_shop, _currentSelectedArea);
    if (!area) {
        return;
    }
    _currentTab = area->customizationZoneDatas.at(static_cast<std::size_t>(tab)).customizationZoneType;
    _shop.ResetCart();
    _parts = _shop.GetParts(_currentSelectedArea, _currentTab);
    const bool isOneByOne = _parts.size() > 1 && _currentTab != CustomizationZoneType::Props;
    std::vector<std::string> names;
    for (const CustomizablePartType part : _parts) {
        names.push_back(GetPartName(_currentTab, part));
    }
    _partSelector->GetObject().SetActive(isOneByOne);
    _partSelector->SetNames(isOneByOne ? names : std::vector<std::string>());
    if (_currentSelectedArea == CustomizationAreaType::Interior) {
        YardCamera::ShowCabin();
        if (_currentTab == CustomizationZoneType::Trims) {
            YardCamera::ShowPart(GetPlace(_parts.front()));
        }
    } else {
        ShowBusInFrame(*this);
    }
    OnPartSelecetd(0);
}

garage::GarageCustomizationsParameter CustomizationScreenControllerV2::GetPlace(CustomizablePartType part) const {
    return {_currentSelectedArea, _currentTab, part};
}

// All trinkets lie side by side.
void CustomizationScreenControllerV2::OnPartSelecetd(int part) {
    if (_currentTab != CustomizationZoneType::Color) { // whose two parts are bought together
        _shop.ResetCart();
    }
    _offers.clear();
    if (_currentTab == CustomizationZoneType::Props) {
        for (const CustomizablePartType each : _parts) {
            std::ranges::copy(_shop.GetOffers(GetPlace(each)), std::back_inserter(_offers));
        }
    } else {
        const bool isOfParts = static_cast<std::size_t>(part) < _parts.size();
        _offers =
            _shop.GetOffers(GetPlace(isOfParts ? _parts[static_cast<std::size_t>(part)] : CustomizablePartType::None));
    }
    ShowCards();
    MarkCard(CustomizationItemState::AddedToCart); // the colour that he chose before the other part's
    ShowChoice();
}

// --- The cards ---

// Two styles of a part would have the same name.
static const char* GetStyleName(const garage::GarageCustomizationsParameter& option) {
    struct Style {
        CustomizablePartType part;
        CustomizationType type;
        const char* name;
    };
    static constexpr Style styles[] = {
        {CustomizablePartType::Front_Guard, CustomizationType::Type1, "Chrome guard"},
        {CustomizablePartType::Front_Guard, CustomizationType::Type2, "Black guard"},
        {CustomizablePartType::Front_Top_Carrier, CustomizationType::Type1, "Lamps and horns"},
        {CustomizablePartType::Front_Top_Carrier, CustomizationType::Type2, "Luggage carrier"},
        {CustomizablePartType::Mirror, CustomizationType::Type1, "Chrome mirrors"},
        {CustomizablePartType::Mirror, CustomizationType::Type2, "Mirrors with tassels"},
        {CustomizablePartType::Tyres, CustomizationType::Type1, "Chrome caps"},
        {CustomizablePartType::Tyres, CustomizationType::Type2, "Chrome spokes"},
        {CustomizablePartType::Tyres, CustomizationType::Type3, "White walls"},
        {CustomizablePartType::Cabin, CustomizationType::Type1, "Festival"},
        {CustomizablePartType::Cabin, CustomizationType::Type2, "Lotus"},
        {CustomizablePartType::Cabin, CustomizationType::Type3, "Routes"},
        {CustomizablePartType::SeatUpholstery, CustomizationType::Type1, "Leather"},
        {CustomizablePartType::SeatUpholstery, CustomizationType::Type2, "Checks"},
        {CustomizablePartType::SeatUpholstery, CustomizationType::Type3, "Velvet"},
    };
    const auto style = std::ranges::find_if(styles, [&option](const Style& each) {
        return each.part == option.customizablePartType && each.type == option.customizationType;
    });
    return style != std::end(styles) ? style->name : nullptr;
}

static std::string GetTitle(const LookOffer& offer) {
    if (!offer.name.empty()) {
        return offer.name;
    }
    if (const char* style = GetStyleName(offer.option)) {
        return style;
    }
    return offer.option.customizationType == CustomizationType::Default
               ? "Plain"
               : GetPartName(offer.option.customizationZoneType, offer.option.customizablePartType);
}

void CustomizationScreenControllerV2::ShowCards() {
    Ref<garage::VehicleSO> model;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSO(
        GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)->truckID, model);
    _cardSelector->Initialize<CustomizationSampleCard>(
        static_cast<int>(_offers.size()), [&](CustomizationSampleCard& card, int i) {
            const LookOffer& offer = _offers[static_cast<std::size_t>(i)];
            const bool isSound = !offer.clipLocation.empty();
            card.SetTitle(GetTitle(offer));
            card._soundIcon->GetObject().SetActive(isSound);
            card.icon->SetColor(isSound ? colors::sky : Color::White());
            if (isSound) {
                BusStudio::Get().Forget(*card.icon);
            } else {
                BusStudio::Get().Photograph(*card.icon, GetLookPhoto(model->design, _shop, offer));
            }
        });
    const auto worn = std::ranges::find(_offers, CustomizationItemState::Equipped, &LookOffer::state);
    if (worn != _offers.end() && _currentTab != CustomizationZoneType::Props) {
        MarkCard(CustomizationItemState::Equipped);
        if (_currentTab != CustomizationZoneType::Color) {
            _shop.Choose(*worn); // to take it off
        }
    }
    ShowStates();
}

void CustomizationScreenControllerV2::MarkCard(CustomizationItemState state) {
    const auto offer = std::ranges::find(_offers, state, &LookOffer::state);
    if (offer != _offers.end()) {
        _isChoosingItself = true;
        _cardSelector->SetCardAsSelected(static_cast<int>(offer - _offers.begin()));
        _isChoosingItself = false;
    }
}

// Another choice changes them.
void CustomizationScreenControllerV2::ShowStates() {
    const auto& cards = _cardSelector->GetCardButtons();
    for (std::size_t i = 0; i < _offers.size(); ++i) {
        for (const LookOffer& now : _shop.GetOffers(_offers[i].option)) {
            if (now.option == _offers[i].option) {
                _offers[i].state = now.state;
            }
        }
        cards[i]->GetComponent<CustomizationSampleCard>()->ShowState(_offers[i]);
    }
}

void CustomizationScreenControllerV2::OnCardSelected(Ref<CardButton> card) {
    const auto& cards = _cardSelector->GetCardButtons();
    const auto place = static_cast<std::size_t>(std::ranges::find(cards, card) - cards.begin());
    if (!card || place >= _offers.size() || _isChoosingItself) {
        return;
    }
    const LookOffer& offer = _offers[place];
    _shop.Choose(offer);
    if (!offer.clipLocation.empty()) {
        _hornPreviewSource->Stop();
        _hornPreviewSource->PlayOneShot(Resources::Load<AudioClip>(offer.clipLocation));
    } else if (_currentTab == CustomizationZoneType::Wheel || _currentTab == CustomizationZoneType::Body ||
               _currentTab == CustomizationZoneType::Props) {
        YardCamera::ShowPart(offer.option);
    }
    ShowStates();
    ShowChoice();
}

// --- What it would be like, and costs ---

void CustomizationScreenControllerV2::ShowChoice() {
    const std::optional<LookOffer>& own = _shop.GetSelection();
    const bool isForSale = !_shop.GetCart().IsEmpty();
    const bool isSound = own && !own->clipLocation.empty();
    const char* words = _currentTab == CustomizationZoneType::Color ? "Paint"
                        : isForSale                                 ? "Buy"
                        : _shop.CanTakeOff()                        ? "Take off"
                        : isSound                                   ? "Mount"
                                                                    : "Put on";
    _buyBtn->SetInteractable(isForSale || _shop.CanApply());
    _resetBtn->GetObject().SetActive(isForSale);
    isForSale ? SetOffer(*_buyBtn, words, _shop.GetTotalCost()) : SetOffer(*_buyBtn, words);
    ShowWorn();
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(GarageSaveData::TryGetTruckSaveData(_selectedTruckUniqueID)->truckBuildSaveData,
                   _shop.GetTriedOutfit());
    }
}

void CustomizationScreenControllerV2::ShowWorn() {
    foundation::DestroyAllChild(*_worn);
    constexpr int mostRows = 7;
    int rows = 0;
    const garage::CustomizationArea* area = FindArea(_shop, _currentSelectedArea);
    for (const garage::CustomizationZoneData& zone : area->customizationZoneDatas) {
        const bool isSound = zone.customizationZoneType == CustomizationZoneType::Horn ||
                             zone.customizationZoneType == CustomizationZoneType::Reverse;
        for (const CustomizablePartType part :
             isSound ? std::vector{CustomizablePartType::None} // a sound is no part of the bus
                     : _shop.GetParts(_currentSelectedArea, zone.customizationZoneType)) {
            const std::vector<LookOffer> offers =
                _shop.GetOffers({_currentSelectedArea, zone.customizationZoneType, part});
            for (std::size_t i = 0; i < offers.size(); ++i) {
                const bool isNew = offers[i].state == CustomizationItemState::AddedToCart;
                const bool isOwn = offers[i].option.customizationType == CustomizationType::Default;
                if ((isNew || (offers[i].state == CustomizationItemState::Equipped && !isOwn)) && ++rows <= mostRows) {
                    SceneObject& row = AddRow(*_worn, 12.0f).GetObject();
                    AddIcon(row, isNew ? Icon::Plus : Icon::Check, 26.0f, isNew ? colors::leaf : colors::sky);
                    FillRow(AddLine(row, GetTitle(offers[i]), 27.0f, colors::ink, isNew));
                }
            }
        }
    }
    if (rows > mostRows) {
        AddLine(*_worn, Format("and {0} more", rows - mostRows), 27.0f, colors::softInk, false);
    }
}

void CustomizationScreenControllerV2::ResetCart() {
    _shop.ResetCart();
    OnPartSelecetd(_partSelector->GetChosen());
}

void CustomizationScreenControllerV2::BuyClicked() {
    const bool isSound = _currentTab == CustomizationZoneType::Horn || _currentTab == CustomizationZoneType::Reverse;
    const bool isForSale = !_shop.GetCart().IsEmpty();
    const bool isTakenOff = !isForSale && _shop.CanTakeOff();
    if (!_look.IsOver() || (isForSale && !_shop.BuyAll(*gameflow::MainMenuController::GetInstance()))) {
        return;
    }
    _look.Begin();
    if (!isForSale) {
        _shop.Apply();
    } else if (!isSound) {
        ShowToast("Your bus has a new look");
    } else if (_currentTab == CustomizationZoneType::Horn) {
        ShowToast(
            ForHands("Mount it, and the middle of the wheel sounds it", "Mount it, and {Horn} sounds it on the road"));
    }
    if (!isSound) {
        const bool isPainted =
            _currentTab == CustomizationZoneType::Color || _currentTab == CustomizationZoneType::Sticker;
        _hornPreviewSource->PlayOneShot(
            Resources::Load<AudioClip>(isPainted ? "Sounds/Garage/Spray" : "Sounds/Garage/Wrench"));
    }
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->Gleam();
    }
    if (isTakenOff) {
        return OnPartSelecetd(_partSelector->GetChosen());
    }
    ShowStates();
    const Ref<CardButton> chosen = _cardSelector->GetSelectedCard();
    if (chosen && _currentTab != CustomizationZoneType::Color && (isForSale || !isSound)) {
        return OnCardSelected(chosen); // he may mount it now, or take it off again
    }
    ShowChoice();
}

} // namespace menus

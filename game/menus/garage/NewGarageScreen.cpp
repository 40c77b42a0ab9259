#include "game/menus/garage/NewGarageScreen.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/PriceText.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/facilities/wash/BusWashService.h"
#include "game/foundation/time/TimerManager.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/VehicleBuilder.h"
#include "game/garage/catalogue/TruckTypeIconInfo.h"
#include "game/garage/condition/BusConditionLabels.h"
#include "game/garage/deals/PlayerCompensationSO.h"
#include "game/menus/AskToBuy.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/BrandScreenShotController.h"
#include "game/menus/garage/BusSale.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/garage/LookPhoto.h"
#include "game/menus/garage/TruckRepairReplaceContainer.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusName.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"
#include "game/ui/widgets/WidgetLooks.h"
#include "game/world/yard/GarageHall.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(GarageTruckSampleCard)
COMPONENT_CODE(NewGarageScreen)

// --- A card ---

void GarageTruckSampleCard::Build(CardButton& sample) {
    auto& card = sample.GetObject().AddComponent<GarageTruckSampleCard>();
    SceneObject& content = GetCardContent(sample);
    card._truckImage = &content.AddChild("Bus").AddComponent<Image>();
    card._truckImage->takesPointers = false;
    card._truckImage->box.radius = 16.0f;
    FixSize(*card._truckImage, {size.x - 32.0f, 112.0f});
    card._plus = &AddIcon(card._truckImage->GetObject(), Icon::Plus, 56.0f, colors::softInk);
    card._plus->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {56.0f, 56.0f});
    card._truckName = &FillRow(AddLine(content, " ", 28.0f, colors::ink));
    CenterText(*card._truckName);
    card._busRarityText = &AddLine(content, " ", 24.0f, colors::softInk);
}

void GarageTruckSampleCard::Initialize(const garage::GarageSaveItem& bus, const garage::VehicleSO& model) {
    uniqueID = bus.uniqueID;
    const company::EmployeeSaveItem* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(uniqueID);
    const garage::TruckTypeSprite& type = garage::TruckTypeIconInfo::GetTruckTypeSprite(model.truckType);
    _truckName->SetText(bus.truckName);
    _busRarityText->SetText(driver ? Format("With {0}", ToText(driver->employeeID)) : type.truckTypeName);
    _plus->GetObject().SetActive(false);
    BusStudio::Get().Photograph(*_truckImage, GetOwnPhoto(bus, model));
}

void GarageTruckSampleCard::ShowFreeSlot() {
    uniqueID.clear();
    _truckName->SetText("Add a bus");
    _busRarityText->SetText("Free slot");
    BusStudio::Get().Forget(*_truckImage);
    _plus->GetObject().SetActive(true);
}

// --- How the screen looks ---

static Button& AddWay(SceneObject& bar, const char* words, Icon icon) {
    Button& button = AddButton(bar, words, ButtonKind::Dark, icon);
    FixHeight(button, 84.0f);
    FitIntoRow(button);
    button.GetComponent<LayoutElement>()->flexibleSize.x = 0.0f; // no wider than its words
    return button;
}

void NewGarageScreen::Build(SceneObject& root) {
    auto& screen = root.AddComponent<NewGarageScreen>();
    const YardFrame frame = AddYardFrame(screen, GarageTruckSampleCard::size);
    screen._truckSelector = &frame.cards;
    GarageTruckSampleCard::Build(*frame.cards.GetSamplerCard());
    LinearLayout& count = AddGlass(root, "Count", false, 0.0f, {26, 10, 28, 10});
    count.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    count.GetComponent<RectTransform>()->Place({0, 0}, {132.0f, 296.0f}, {300.0f, 56.0f});
    screen._currentOwnedTruckCount = &AddLine(count.GetObject(), " ", 27.0f, colors::snow);
    SceneObject& bar = AddBar(screen);
    AddYardTitle(bar, "My buses");
    AddWay(bar, "Company look", Icon::Company).OnClicked.AddAuthored(&screen, &NewGarageScreen::OpenBranding);
    AddWay(bar, "Slots and sale", Icon::Garage).OnClicked.AddAuthored(&screen, &NewGarageScreen::OpenSlots);
    FixSize(bar.AddChild("Balances").AddComponent<RectTransform>(), {540.0f, 10.0f}); // which lie beside it

    SceneObject& paper = frame.paper;
    screen._paper = &paper;
    screen._details = &TruckDetailsDisplayCard::Add(paper);
    SceneObject& facts = AddRow(paper, 26.0f).GetObject();
    screen._distanceTravlled = &AddFact(facts, Icon::Route, " ", colors::sky, colors::ink, 27.0f);
    screen._jobsTakenText = &AddFact(facts, Icon::Job, " ", colors::sun, colors::ink, 27.0f);
    screen._stars = &AddFact(facts, Icon::Star, " ", colors::sun, colors::ink, 27.0f);
    AddSpace(paper);
    SceneObject& state = AddRow(paper, 12.0f).GetObject();
    screen._busConditionStateText = &FillRow(AddLine(state, " ", 28.0f, colors::ink));
    const auto addTool = [](SceneObject& row, const char* name, Icon icon, float size) {
        Button& button = AddIconButton(row, icon, ButtonKind::Quiet, size);
        button.GetObject().SetName(name);
        NameForRing(button, name);
        return Ref<Button>(&button);
    };
    screen._cleanBtn = addTool(state, "Wash", Icon::Wash, 56.0f);
    addTool(state, "Parts", Icon::Engine, 56.0f)->OnClicked.AddAuthored(&screen, &NewGarageScreen::OpenParts);
    SceneObject& tools = AddRow(paper, 12.0f).GetObject();
    screen._sellBtn = addTool(tools, "Sell", Icon::Trash, 74.0f); // aside: up from the large button leads to the middle
    screen._takeScreenshotBtn = addTool(tools, "Photograph", Icon::Camera, 74.0f);
    screen._amenitiesBtn = addTool(tools, "Amenities", Icon::Seat, 74.0f);
    screen._serviceBtn = &AddButton(tools, " ", ButtonKind::Good, Icon::Wrench);
    screen._serviceBtn->GetObject().SetName("Wrench");
    NameForRing(*screen._serviceBtn, "Repair");
    FixHeight(*screen._serviceBtn, 74.0f);
    FitIntoRow(*screen._serviceBtn);
    screen._customizationBtn = &AddButton(paper, "Customize", ButtonKind::Primary, Icon::Edit);
    FixHeight(*screen._customizationBtn, 104.0f);
    AddMenuKey(*screen._customizationBtn, MenuKey::Yes);
    screen._naming = &TruckNameSelectionPanel::Add(root);
}

void NewGarageScreen::OnInit() {
    CanvasScreen::OnInit();
    _truckSelector->OnCardButtonSelected.Add(this, &NewGarageScreen::OnTruckSelected);
    _naming->OnTruckNameSelected.Add(this, [this] {
        ShowNaming(false);
        ShowCards();
    });
    _serviceBtn->OnClicked.Add(this, &NewGarageScreen::RepairSelectedBus);
    _amenitiesBtn->OnClicked.Add(this, &NewGarageScreen::HandleOnAmenitiesButtonClicked);
    _cleanBtn->OnClicked.Add(this, &NewGarageScreen::HandleOnCleanButtonClicked);
    _takeScreenshotBtn->OnClicked.Add(this, &NewGarageScreen::TakeScreenShot);
    _sellBtn->OnClicked.Add(this, &NewGarageScreen::SellBus);
    _customizationBtn->OnClicked.Add(this, &NewGarageScreen::HandleOnCustomizeButtonClicked);
}

// --- Opening and closing ---

void NewGarageScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _currentTruckUniqueId = FindWishedBus();
    ShowCards();
    ShowBusInFrame(*this);
    CanvasScreenControllerSO& screens = *GetScreenController();
    if (screens.TryGetCustomScreenData<NewBusArrives>(screenId)) {
        StartRoutine(WelcomeNewBus());
    } else if (screens.TryGetCustomScreenData<bool>(screenId).value_or(false)) {
        HandleOnCustomizeButtonClicked();
    } else if (const auto missing = screens.TryGetCustomScreenData<MissingAmenity>(screenId);
               missing && !missing->busID.empty()) {
        OpenAmenities(missing->amenity);
    }
}

Routine BringNewBus(Ref<CanvasScreen> shop) {
    const auto isRewarding = [screens = shop->GetScreenController()] {
        return screens->IsScreenOpened(screens::rewards);
    };
    co_await Until(isRewarding);
    co_await Until([isRewarding] { return !isRewarding(); });
    if (shop && shop->GetScreenState() == ScreenState::Open) {
        const Ref<CanvasScreenControllerSO> controller = shop->GetScreenController();
        controller->RemoveFromHistory(shop->screenId); // whoever came from a contract goes back to that
        controller->RemoveFromHistory(screens::firstBus);
        controller->UpdateScreen(screens::garage, ScreenParameter::OpenExclusive().SetData(NewBusArrives()));
    }
}

Routine NewGarageScreen::WelcomeNewBus() {
    ShowNaming(true);
    co_await Scenes::FindFirst<YardBus>()->RollIn();
    if (!_paper->IsActiveSelf()) {
        _naming->StartCardAnimation();
    }
}

void NewGarageScreen::ShowNaming(bool isOpen) {
    _paper->SetActive(!isOpen);
    if (isOpen) {
        _naming->Open(_currentTruckUniqueId);
    } else {
        _naming->Close();
    }
}

static bool IsHere(const std::string& uniqueID) { return !company::EmployeeSaveData::TryGetEmployeeSaveData(uniqueID); }

std::string NewGarageScreen::FindWishedBus() {
    const auto missing = GetScreenController()->TryGetCustomScreenData<MissingAmenity>(screenId, false);
    if (missing && !missing->busID.empty()) {
        return missing->busID;
    }
    const GarageSaveData::Bus home = GarageSaveData::GetHomeScreenBus();
    return GetScreenController()->TryGetCustomScreenData<std::string>(screenId).value_or(home ? home->uniqueID
                                                                                              : std::string());
}

void NewGarageScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    ShowNaming(false);
    YardCamera::ShowYardWithOwnBus();
}

// Simple classes first; those of one class in the order in which they were bought.
void NewGarageScreen::ShowCards() {
    struct Own {
        GarageSaveData::Bus bus;
        Ref<garage::VehicleSO> model;
    };
    std::vector<Own> buses;
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        if (Ref<garage::VehicleSO> model; garage::GarageInfo::Get().truckInfo->TryGetTruckSO(bus->truckID, model)) {
            buses.push_back({bus, model});
        }
    }
    std::ranges::stable_sort(buses, {}, [](const Own& own) { return own.model->truckType; });
    _currentOwnedTruckCount->SetText(Format("Buses Owned: {0}", buses.size()));
    const bool hasFreeSlot = GarageSaveData::CanBuy();
    const auto fillCard = [&buses](GarageTruckSampleCard& card, int i) {
        if (const auto place = static_cast<std::size_t>(i); place < buses.size()) {
            card.Initialize(*buses[place].bus, *buses[place].model);
        } else {
            card.ShowFreeSlot();
        }
    };
    _truckSelector->Initialize<GarageTruckSampleCard>(static_cast<int>(buses.size()) + (hasFreeSlot ? 1 : 0), fillCard);
    if (hasFreeSlot && !buses.empty()) { // both arrows go round among buses
        _truckSelector->RemoveCard(_truckSelector->GetCardButtons().back());
    }
    const auto place =
        std::ranges::find(buses, _currentTruckUniqueId, [](const Own& own) { return own.bus->uniqueID; });
    _truckSelector->OnCardSelected(place != buses.end() ? static_cast<int>(place - buses.begin()) : 0);
}

// --- The chosen bus ---

void NewGarageScreen::OnTruckSelected(Ref<CardButton> card) {
    const GarageSaveData::Bus bus =
        card ? GarageSaveData::TryGetTruckSaveData(card->GetComponent<GarageTruckSampleCard>()->uniqueID) : nullptr;
    if (!bus) {
        return card ? HandleOnAddTruckButtonClicked() : void();
    }
    _currentTruckUniqueId = bus->uniqueID;
    ShowBus(*bus);
    _details->Open(bus->truckBuildSaveData, bus.get());
    _distanceTravlled->SetText(Format("{0:N0} km", bus->kilometersDriven));
    _jobsTakenText->SetText(Format(bus->tripCount == 1 ? "{0} job" : "{0} jobs", bus->tripCount));
    _stars->SetText(Format("{0:F1}", bus->vehicleRating));
    RefreshBusCondition();
}

static constexpr float visibleDirt = 0.15f;

// A bus that is away with a hired driver, or can only be sold, leaves the stage empty.
void NewGarageScreen::ShowBus(const garage::GarageSaveItem& bus) {
    const bool canDrive = bus.CanDrive();
    _amenitiesBtn->SetInteractable(canDrive);
    _sellBtn->SetInteractable(IsHere(bus.uniqueID));
    _cleanBtn->GetObject().SetActive(canDrive && bus.dirt.GetShare() > visibleDirt);
    _customizationBtn->SetInteractable(canDrive);
    SceneObject& state = *_busConditionStateText->GetObject().GetParent(); // with the ways to a wash and to its parts
    state.SetActive(!garage::IsRetired(bus.truckBuildSaveData));
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    if (!canDrive) {
        return yard->GetComponent<garage::VehicleBuilder>()->Clear();
    }
    if (GarageSaveData::GetHomeScreenBus()->uniqueID != bus.uniqueID) {
        GarageSaveData::Instance()->lastEquippedTruckUniqueId = bus.uniqueID;
        GarageSaveData::SetTruckAsEquipped(bus.uniqueID);
    }
    yard->Show();
    if (const Ref<world::GarageHall> hall = world::GarageHall::Find()) {
        hall->Gleam();
    }
}

void NewGarageScreen::RefreshBusCondition() {
    facilities::BusConditionStatus status;
    const bool isKnown = facilities::BusRepairService::TryGetStatus(_currentTruckUniqueId, status);
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_currentTruckUniqueId);
    _serviceBtn->GetObject().SetActive(isKnown && bus->CanDrive() && status.repair.needsRepair);
    const auto price = career::ItemBuyValueData::Cash(status.repair.cashCost);
    status.repair.cashAvailable ? SetOffer(*_serviceBtn, "", price) : SetOffer(*_serviceBtn, "FREE", Cost::Film());
    SetPayment(*_serviceBtn, Payment::Asked);
    _busConditionStateText->SetText(
        !IsHere(_currentTruckUniqueId)
            ? "On the road"
            : Format("{0} · {1} %", garage::BusConditionLabels::GetLabel(status.state), status.displayPercent));
}

// While it is away, when it comes back.
void NewGarageScreen::EachFrame() {
    if (const auto* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(_currentTruckUniqueId)) {
        const double left = foundation::TimerManager::GetInstance()->GetSecondsLeft(driver->GetTimerID());
        const std::string time = foundation::TimeClass::TimeFormat(left, "");
        _busConditionStateText->SetText(time.empty() ? "Back from its trip" : "Back in " + time);
    }
}

// --- Where it leads ---

void NewGarageScreen::RepairSelectedBus() {
    const auto showAnew = [screen = Ref<NewGarageScreen>(this)] {
        if (screen) {
            screen->RefreshBusCondition();
        }
    };
    facilities::BusRepairPopup::Open(_currentTruckUniqueId, *GetScreenController(),
                                     *gameflow::MainMenuController::GetInstance(), showAnew, "garage");
}

void NewGarageScreen::HandleOnCustomizeButtonClicked() {
    GetScreenController()->UpdateScreen(customizationScreen,
                                        ScreenParameter::OpenExclusive().SetData(_currentTruckUniqueId));
}

// For what fuel stations take.
void NewGarageScreen::HandleOnCleanButtonClicked() {
    using facilities::BusWashService;
    float dirt = 0.0f;
    bool isOwned = false;
    BusWashService::TryGetDirt(_currentTruckUniqueId, dirt, isOwned);
    const int cost = BusWashService::GetPrice(dirt);
    const auto wash = [screen = Ref<NewGarageScreen>(this), cost] {
        const std::string& bus = screen->_currentTruckUniqueId;
        if (BusWashService::WashWithCash(bus, cost, *gameflow::MainMenuController::GetInstance()) ==
            facilities::BusWashResult::Washed) {
            screen->_cleanBtn->GetObject().SetActive(false);
            Scenes::FindFirst<YardBus>()->PlaySound("Sounds/Care/Wash");
        }
    };
    const auto price = career::ItemBuyValueData::Cash(cost);
    const std::string question =
        Format("It would look better, and earn the same. Have it washed for {0}?", GetPriceText(price));
    AskToBuy(*GetScreenController(), price, PopUpData::YesAndNo("Your bus is dirty", question, wash, "Wash", "Cancel"));
}

void NewGarageScreen::HandleOnAddTruckButtonClicked() {
    GetScreenController()->UpdateScreen(screens::showroom, ScreenParameter::OpenExclusive());
}

void NewGarageScreen::TakeScreenShot() {
    GetScreenController()->UpdateScreen(brandCardScreen, ScreenParameter::OpenExclusive());
}

void NewGarageScreen::SellBus() {
    AskToSellBus(*GetScreenController(), _currentTruckUniqueId, [screen = Ref<NewGarageScreen>(this)] {
        if (screen) {
            screen->ShowCards();
        }
    });
}

void NewGarageScreen::HandleOnAmenitiesButtonClicked() { OpenAmenities(garage::AmenityType::None); }

void NewGarageScreen::OpenAmenities(garage::AmenityType wanted) {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_currentTruckUniqueId);
    GetScreenController()->UpdateScreen(
        amenitiesScreen,
        ScreenParameter::OpenExclusive().SetData(AmenitiesScreenParameters{bus->truckID, bus->uniqueID, wanted}));
}

void NewGarageScreen::OpenBranding() {
    GetScreenController()->UpdateScreen(screens::branding, ScreenParameter::OpenExclusive());
}

void NewGarageScreen::OpenParts() {
    GetScreenController()->UpdateScreen(busPartsScreen,
                                        ScreenParameter::OpenExclusive().SetData(_currentTruckUniqueId));
}

void NewGarageScreen::OpenSlots() {
    GetScreenController()->UpdateScreen(screens::company, ScreenParameter::OpenExclusive());
}

} // namespace menus

#include "game/menus/garage/NewGarageScreen.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/facilities/care/BusRepairPopup.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/time/TimerManager.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/VehicleBuilder.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/AmenitiesUpgradeScreen.h"
#include "game/menus/garage/BusStudio.h"
#include "game/menus/garage/CustomizationScreenControllerV2.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/CardLooks.h"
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
    card._truckName = &FillRow(AddLine(content, " ", 28.0f, colors::ink));
    CenterText(*card._truckName);
    card._busRarityText = &AddLine(content, " ", 24.0f, colors::softInk);
}

void GarageTruckSampleCard::Initialize(const garage::GarageSaveItem& bus, const garage::VehicleSO& model) {
    uniqueID = bus.uniqueID;
    const company::EmployeeSaveItem* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(uniqueID);
    _truckName->SetText(bus.truckName);
    _busRarityText->SetText(driver ? Format("With {0}", ToText(driver->employeeID))
                                   : std::string(ToText(model.truckType)));
    BusStudio::Get().Photograph(*_truckImage, {model.design, garage::GetOutfit(bus)});
}

// --- How the screen looks ---

static Button& AddWay(SceneObject& bar, const char* words, Icon icon) {
    Button& button = AddButton(bar, words, ButtonKind::Dark, icon);
    FixHeight(button, 84.0f);
    return button;
}

void NewGarageScreen::Build(SceneObject& root) {
    auto& screen = root.AddComponent<NewGarageScreen>();
    const YardFrame frame = AddYardFrame(screen, GarageTruckSampleCard::size);
    screen._truckSelector = &frame.cards;
    GarageTruckSampleCard::Build(*frame.cards.GetSamplerCard());
    SceneObject& bar = AddBar(screen);
    AddText(bar, "My buses", TextKind::Heading, colors::snow);
    AddWay(bar, "Company look", Icon::Company).OnClicked.AddAuthored(&screen, &NewGarageScreen::OpenBranding);
    AddWay(bar, "Slots and sale", Icon::Garage).OnClicked.AddAuthored(&screen, &NewGarageScreen::OpenSlots);

    SceneObject& paper = frame.paper;
    screen._details = &TruckDetailsDisplayCard::Add(paper);
    SceneObject& facts = AddRow(paper, 26.0f).GetObject();
    screen._distanceTravlled = &AddFact(facts, Icon::Route, " ", colors::sky, colors::ink, 27.0f);
    screen._jobsTakenText = &AddFact(facts, Icon::Job, " ", colors::sun, colors::ink, 27.0f);
    screen._stars = &AddFact(facts, Icon::Star, " ", colors::sun, colors::ink, 27.0f);
    AddSpace(paper);
    SceneObject& care = AddRow(paper, 14.0f).GetObject();
    screen._busConditionStateText = &FillRow(AddLine(care, " ", 30.0f, colors::ink));
    screen._serviceBtn = &AddIconButton(care, Icon::Wrench, ButtonKind::Good);
    screen._amenitiesBtn = &AddIconButton(care, Icon::Seat);
    screen._customizationBtn = &AddButton(paper, "Customize", ButtonKind::Primary, Icon::Edit);
    FixHeight(*screen._customizationBtn, 104.0f);
    AddMenuKey(*screen._customizationBtn, MenuKey::Yes);
}

void NewGarageScreen::OnInit() {
    CanvasScreen::OnInit();
    _truckSelector->OnCardButtonSelected.Add(this, &NewGarageScreen::OnTruckSelected);
    _serviceBtn->OnClicked.Add(this, &NewGarageScreen::RepairSelectedBus);
    _amenitiesBtn->OnClicked.Add(this, &NewGarageScreen::HandleOnAmenitiesButtonClicked);
    _customizationBtn->OnClicked.Add(this, &NewGarageScreen::HandleOnCustomizeButtonClicked);
}

// --- Opening and closing ---

void NewGarageScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    const GarageSaveData::Bus home = GarageSaveData::GetHomeScreenTruck();
    ShowCards(GetScreenController()->TryGetCustomScreenData<std::string>(screenId).value_or(home ? home->uniqueID
                                                                                                 : std::string()));
    ShowBusInFrame(*this);
    if (GetScreenController()->TryGetCustomScreenData<NewBusArrives>(screenId)) {
        Scenes::FindFirst<YardBus>()->RollIn();
    }
}

void NewGarageScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show();
    }
}

// Simple classes first; those of one class in the order in which they were bought.
void NewGarageScreen::ShowCards(const std::string& chosen) {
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
    _truckSelector->Initialize<GarageTruckSampleCard>(static_cast<int>(buses.size()),
                                                      [&](GarageTruckSampleCard& card, int i) {
                                                          const Own& own = buses[static_cast<std::size_t>(i)];
                                                          card.Initialize(*own.bus, *own.model);
                                                      });
    const auto place = std::ranges::find(buses, chosen, [](const Own& own) { return own.bus->uniqueID; });
    _truckSelector->OnCardSelected(place != buses.end() ? static_cast<int>(place - buses.begin()) : 0);
}

// --- The chosen bus ---

void NewGarageScreen::OnTruckSelected(Ref<CardButton> card) {
    const GarageSaveData::Bus bus =
        card ? GarageSaveData::TryGetTruckSaveData(card->GetComponent<GarageTruckSampleCard>()->uniqueID) : nullptr;
    if (!bus) {
        return;
    }
    _currentTruckUniqueId = bus->uniqueID;
    ShowBus(*bus);
    _details->Open(bus->truckBuildSaveData);
    _distanceTravlled->SetText(Format("{0:N0} km", bus->kilometersDriven));
    _jobsTakenText->SetText(Format("{0} jobs", bus->tripCount));
    _stars->SetText(Format("{0:F1}", bus->vehicleRating));
    RefreshBusCondition();
}

static bool IsHere(const std::string& uniqueID) { return !company::EmployeeSaveData::TryGetEmployeeSaveData(uniqueID); }

// A bus that is away with a hired driver leaves the stage empty.
void NewGarageScreen::ShowBus(const garage::GarageSaveItem& bus) {
    const bool isHere = IsHere(bus.uniqueID);
    _amenitiesBtn->SetInteractable(isHere);
    _customizationBtn->SetInteractable(isHere);
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    if (!isHere) {
        return yard->GetComponent<garage::VehicleBuilder>()->Clear();
    }
    if (GarageSaveData::GetHomeScreenTruck()->uniqueID != bus.uniqueID) {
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
    const bool isHere = IsHere(_currentTruckUniqueId);
    _serviceBtn->GetObject().SetActive(isKnown && isHere && status.repair.needsRepair);
    _busConditionStateText->SetText(!isHere ? "On the road"
                                            : Format("{0} · {1} %", ToText(status.state), status.displayPercent));
}

// While it is away, when it comes back.
void NewGarageScreen::EachFrame() {
    if (const auto* driver = company::EmployeeSaveData::TryGetEmployeeSaveData(_currentTruckUniqueId)) {
        const double left = foundation::TimerManager::GetInstance()->GetSecondsLeft(driver->GetTimerID());
        _busConditionStateText->SetText(foundation::TimeClass::TimeFormat(left, "Back from its trip"));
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

void NewGarageScreen::HandleOnAmenitiesButtonClicked() {
    const GarageSaveData::Bus bus = GarageSaveData::TryGetTruckSaveData(_currentTruckUniqueId);
    GetScreenController()->UpdateScreen(amenitiesScreen, ScreenParameter::OpenExclusive().SetData(
                                                             AmenitiesScreenParameters{bus->truckID, bus->uniqueID}));
}

void NewGarageScreen::OpenBranding() {
    GetScreenController()->UpdateScreen(screens::branding, ScreenParameter::OpenExclusive());
}

void NewGarageScreen::OpenSlots() {
    GetScreenController()->UpdateScreen(screens::garage, ScreenParameter::OpenExclusive());
}

} // namespace menus

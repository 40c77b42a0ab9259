#include "game/menus/jobs/ticket/JobConfirmationScreen.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/facilities/wash/BusWashService.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/Placing.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/economy/Fares.h"
#include "game/menus/YardBus.h"
#include "game/menus/jobs/JobDetails.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/menus/jobs/ticket/SmallDriverCard.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using company::EmployeeID;
using company::EmployeeSaveData;
using company::EmployeeSaveItem;
using garage::GarageSaveData;

namespace menus {

COMPONENT_CODE(JobConfirmationScreen)

// A name, a bar and its percentage.
static void AddBar(SceneObject& column, Icon icon, const char* name, Ref<Image>& bar, Ref<Label>& percentage) {
    SceneObject& row = AddRow(column, 14).GetObject();
    AddIcon(row, icon, 28, colors::softInk);
    FixSize(AddLine(row, name, 27, colors::softInk, false), {138, 30});
    bar = &AddProgressBar(row, colors::leaf);
    FixSize(*bar->GetObject().GetParent()->GetComponent<RectTransform>(), {172, 22});
    percentage = &AddLine(row, "100%", 27, colors::ink, true, HorizontalAlignment::Right);
    FixSize(*percentage, {84, 30});
}

void JobConfirmationScreen::Build(SceneObject& root) {
    JobConfirmationScreen& screen = root.AddComponent<JobConfirmationScreen>();
    ui::AddBar(screen);
    const YardFrame frame = AddYardFrame(screen, SmallDriverCard::size);
    screen._employeeSelector = &frame.cards;
    SmallDriverCard::Build(*frame.cards.GetSamplerCard());
    SceneObject& paper = frame.paper;
    LinearLayout& trip = AddColumn(paper, 12);
    trip.expandsWidth = true;
    screen._tripDetailsContainer = &trip.GetObject();
    AddSpace(paper);
    screen._vehicleNameTxt = &FillRow(ShowAsWritten(AddLine(paper, " ", 38, colors::ink)));
    screen._seatCategoryTypeTxt = &AddLine(paper, " ", 27, colors::softInk, false);
    AddBar(paper, Icon::Wrench, "Condition", screen._healthBar, screen._healthTxt);
    AddBar(paper, Icon::Wash, "Clean", screen._cleanlinessBar, screen._cleanlinessTxt);
    AddBar(paper, Icon::Fuel, "Fuel", screen._fuelBar, screen._fuelTxt);
    AddSpace(paper);
    screen._cashReward = &AddPayLine(paper);
    screen._acceptButton = &AddButton(paper, "Start Trip", ButtonKind::Primary, Icon::Steering);
    screen._acceptButtonAd = &AddButton(paper, "Start Trip", ButtonKind::Primary, Icon::Ad);
    for (const Ref<Button>& accept : {screen._acceptButton, screen._acceptButtonAd}) {
        FixHeight(*accept, 96);
        AddMenuKey(*accept, MenuKey::Yes);
    }
}

void JobConfirmationScreen::OnInit() {
    CanvasScreen::OnInit();
    _employeeSelector->OnCardButtonSelected.Add(this, &JobConfirmationScreen::OnEmployeeSelected);
    _acceptButton->OnClicked.Add(this, &JobConfirmationScreen::Accept);
    _acceptButtonAd->OnClicked.Add(this, &JobConfirmationScreen::Accept);
}

void JobConfirmationScreen::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (const auto order = GetScreenController()->TryGetCustomScreenData<jobs::JobOrder>(screenId)) {
        _order = *order;
    }
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    YardCamera::ShowBusInYard({{0.01f, 300.0f / size.y}, {1.0f - 662.0f / size.x, 1.0f - 150.0f / size.y}});
    ShowTrip();
    ShowDrivers();
    OnTruckSelected();
}

void JobConfirmationScreen::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYardWithOwnBus();
}

void JobConfirmationScreen::ShowTrip() {
    foundation::DestroyAllChild(*_tripDetailsContainer);
    SceneObject& trip = *_tripDetailsContainer;
    FillRow(AddHeading(trip, NewJobCard::GetRoute(_order.job)));
    AddJobWay(trip, _order.job.sourceID, _order.job.destinationID, _order.job.hasRestStop).hasBus = false;
    SceneObject& facts = AddRow(trip, 26).GetObject();
    const int passengers = jobs::Fares(_order.job, _order.busID).Get(_order.ticketPrice).passengers;
    const auto addFact = [&facts](Icon icon, std::string text) {
        return AddFact(facts, icon, std::move(text), colors::sky, colors::ink, 29).GetObject().GetParent();
    };
    addFact(Icon::Route, Format("{0:0} km", _order.job.distanceInMeters / 1000.0f));
    addFact(Icon::People, Format("{0}", passengers));
    _experience = addFact(Icon::Star, Format("{0} XP", _order.job.xpCount));
}

// The player first, then all whom he has hired, then the way to hire somebody.
void JobConfirmationScreen::ShowDrivers() {
    std::vector<const EmployeeSaveItem*> drivers;
    for (const EmployeeSaveItem& driver : EmployeeSaveData::Instance()->employeeSaveDatas) {
        if (driver.employeeState != company::EmployeeState::NotBought &&
            company::EmployeeInfo::Get().TryGetEmployee(driver.employeeID)) {
            drivers.push_back(&driver);
        }
    }
    const int count = static_cast<int>(drivers.size()) + 2;
    _employeeSelector->Initialize<SmallDriverCard>(count, [&](SmallDriverCard& card, int i) {
        if (i == 0) {
            card.ShowPlayer();
        } else if (i == count - 1) {
            card.ShowAdd();
        } else {
            const EmployeeSaveItem& driver = *drivers[static_cast<std::size_t>(i - 1)];
            card.ShowDriver(*company::EmployeeInfo::Get().TryGetEmployee(driver.employeeID),
                            driver.employeeState == company::EmployeeState::Driving);
        }
    });
    _employeeSelector->RemoveCard(_employeeSelector->GetCardButtons().back()); // both arrows go round among drivers
    const auto chosen = std::ranges::find_if(
        drivers, [this](const EmployeeSaveItem* driver) { return driver->employeeID == _order.driver; });
    _employeeSelector->SetCardAsSelected(chosen == drivers.end() ? 0 : static_cast<int>(chosen - drivers.begin()) + 1);
}

static void ShowShare(Image& bar, Label& text, float share, int percentage) {
    FillTo(bar, share, 0.25f);
    text.SetText(Format("{0}%", percentage));
}

void JobConfirmationScreen::OnTruckSelected() {
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(_order.busID);
    }
    const GarageSaveData::Bus own = GarageSaveData::TryGetTruckSaveData(_order.busID);
    garage::VehicleID modelID = own ? own->truckID : garage::VehicleID::None;
    Ref<garage::VehicleSO> model;
    if ((own || GarageSaveData::TryGetRentedTruck(modelID)) &&
        garage::GarageInfo::Get().truckInfo->TryGetTruckSO(modelID, model)) {
        _vehicleNameTxt->SetText(own ? own->truckName : model->vehicleName);
        _seatCategoryTypeTxt->SetText(
            Format("{0} · {1}", ToText(model->truckType), jobs::GetPlainName(ToText(model->busSeatCategory))));
    }
    facilities::BusConditionStatus status;
    float dirt = 0.0f;
    bool isOwned = false;
    const bool isKnown = own && facilities::BusRepairService::TryGetStatus(_order.busID, status);
    const float clean = own && facilities::BusWashService::TryGetDirt(_order.busID, dirt, isOwned) ? 1.0f - dirt : 1.0f;
    const float fuel = own ? own->fuelPercentage : 1.0f;
    const int condition = isKnown ? status.displayPercent : 100;
    ShowShare(*_healthBar, *_healthTxt, static_cast<float>(condition) / 100.0f, condition);
    ShowShare(*_cleanlinessBar, *_cleanlinessTxt, clean, RoundToInt(100.0f * clean));
    ShowShare(*_fuelBar, *_fuelTxt, fuel, RoundToInt(100.0f * fuel));
}

// --- Who drives ---

void JobConfirmationScreen::OnEmployeeSelected(Ref<CardButton> card) {
    const Ref<SmallDriverCard> driver = card ? card->GetComponent<SmallDriverCard>() : nullptr;
    if (!driver) {
        return;
    }
    if (driver->isAdd) {
        ShowDrivers(); // who was chosen before stays so: a second press on a chosen card starts the trip
        FocusArea::Follow(*card->GetComponent<Selectable>(),
                          *_employeeSelector->GetSelectedCard()->GetComponent<Selectable>());
        return AskToHire();
    }
    GetComponent<FocusArea>()->first = card->GetComponent<Selectable>(); // also where no advertisement comes first
    _order.driver = driver->employeeID;
    const bool isSelf = _order.driver == EmployeeID::None;
    const bool needsAd = NeedsAd(_order.job);
    _experience->SetActive(isSelf);
    for (const Ref<Button>& accept : {_acceptButton, _acceptButtonAd}) {
        SetOffer(*accept, isSelf ? "Start Trip" : "Assign",
                 accept == _acceptButtonAd ? std::optional(Cost::Film()) : std::nullopt);
        accept->GetObject().SetActive((accept == _acceptButtonAd) == needsAd);
    }
    _cashReward->SetText(foundation::CashFormatUtility::ToCashFormat(
        isSelf ? jobs::Fares(_order.job, _order.busID).Get(_order.ticketPrice).left
               : jobs::ContractLocks::GetPay(_order.job, true)));
}

void JobConfirmationScreen::AskToHire() {
    ShowPopUp(*GetScreenController(),
              PopUpData::YesAndNo(
                  "Hire Employee", "Do you want to hire new employees?",
                  [this] { GetScreenController()->UpdateScreen(screens::drivers, ScreenParameter::OpenExclusive()); },
                  "Yes", "No"));
}

void JobConfirmationScreen::Accept() {
    TakeOrder(*GetScreenController(), _order, [screen = Ref<JobConfirmationScreen>(this)] {
        if (screen) {
            screen->OnTruckSelected();
        }
    });
}

} // namespace menus

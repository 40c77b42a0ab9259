#include "game/menus/jobs/ticket/TicketScreenController.h"

#include "engine/scene/Scene.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/jobs/JobStart.h"
#include "game/menus/yard/YardCamera.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(TicketScreenController)

static constexpr float paperWidth = 550.0f;
static constexpr Vector2 cardsSize{1242, 372};

static SceneObject& AddCard(SceneObject& parent, const char* heading, float left, float width) {
    Image& card = AddPanel(parent, *heading ? heading : "Bus", PanelKind::Card);
    card.takesPointers = false;
    card.GetComponent<RectTransform>()->Place({0, 0}, {left, 0}, {width, cardsSize.y});
    if (*heading) {
        AddLine(card.GetObject(), heading, 32, colors::ink)
            .GetComponent<RectTransform>()
            ->Place({0, 1}, {28, -20}, {width - 56, 44});
    }
    return card.GetObject();
}

void TicketScreenController::Build(SceneObject& root) {
    TicketScreenController& screen = root.AddComponent<TicketScreenController>();
    AddNightfall(root, 760, 0.9f);
    SceneObject& foot = root.AddChild("Foot");
    foot.AddComponent<RectTransform>()
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({screenMargin, screenMargin}, {-screenMargin - paperWidth - 32, screenMargin + cardsSize.y});
    SceneObject& stage = foot.AddChild("Stage");
    stage.AddComponent<RectTransform>().Place({0, 0}, {}, cardsSize);
    stage.AddComponent<FitInside>().size = cardsSize;
    SceneObject& amenities = stage.AddChild("Amenities");
    amenities.AddComponent<RectTransform>().Place({0, 0}, {0, cardsSize.y + 16}, {cardsSize.x, 60});
    screen.tripDetailsController = &TripDetailsController::Add(AddBar(screen), amenities);
    screen._busSelectionCardUI = &BusSelectionCardUI::Add(AddCard(stage, "", 0, 520));
    screen.routeDemandController = &RouteDemandController::Add(AddCard(stage, "Who travels", 536, 252));
    screen._companies = &AddCard(stage, "On this route", 804, 438);
    screen.ticketCostController = &TicketCostController::Add(AddYardPaper(root), *screen._companies);
}

void TicketScreenController::OnInit() {
    CanvasScreen::OnInit();
    _busSelectionCardUI->OnBusSelected.Add(this, &TicketScreenController::OnBusSelected);
    ticketCostController->OnFareChanged.Add(
        this, [this](const jobs::Fare& fare) { _busSelectionCardUI->ShowSeats(fare.seats); });
    ticketCostController->_confirmButton->OnClicked.Add(this, &TicketScreenController::OnConfirmButtonClicked);
}

void TicketScreenController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    if (const auto order = GetScreenController()->TryGetCustomScreenData<jobs::JobOrder>(screenId)) {
        _order = *order;
    }
    const Vector2 size = GetComponent<RectTransform>()->GetSize();
    YardCamera::ShowBusInYard(
        {{0.02f, 500.0f / size.y}, {1.0f - (paperWidth + 90.0f) / size.x, 1.0f - 150.0f / size.y}});
    const bool isForDriver = _order.driver != company::EmployeeID::None;
    _companies->SetActive(!isForDriver);
    tripDetailsController->SetRoute(_order.job);
    routeDemandController->SetRouteDemand(_order.job);
    ticketCostController->InitializeCompetitorMenu(_order.job);
    _busSelectionCardUI->Initialize(_order);
    ticketCostController->_confirmButton->SetInteractable(_busSelectionCardUI->HasBuses());
    GetComponent<FocusArea>()->first = ticketCostController->_confirmButton; // also where an advertisement comes first
    const bool needsAd = isForDriver && NeedsAd(_order.job);
    SetOffer(*ticketCostController->_confirmButton, isForDriver ? "Assign" : "Confirm",
             needsAd ? std::optional(Cost::Film()) : std::nullopt);
}

void TicketScreenController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    tripDetailsController->ClearAmenitiesUI();
    YardCamera::ShowYardWithOwnBus();
}

// Another bus has other seats, so the price begins anew.
void TicketScreenController::OnBusSelected() {
    const std::string& bus = _busSelectionCardUI->selectedTruckUniqueId;
    _order.ticketPrice = bus == _order.busID ? _order.ticketPrice : 0;
    _order.busID = bus;
    ticketCostController->Show(jobs::Fares(_order.job, bus), _order);
    tripDetailsController->CreateAmenityCards(bus);
    if (!_order.job.vehicleType.empty()) {
        routeDemandController->SetOwnClass(_order.job.vehicleType.front());
    }
}

void TicketScreenController::OnConfirmButtonClicked() {
    _order.ticketPrice = ticketCostController->GetPrice();
    CheckBus(*GetScreenController(), _order.busID, [&screens = *GetScreenController(), order = _order] {
        if (order.driver != company::EmployeeID::None) {
            return TakeOrder(screens, order, [] {}); // the player has said before who drives
        }
        screens.UpdateScreen(screens::jobConfirmation, ScreenParameter::OpenExclusive().SetData(order));
    });
}

} // namespace menus

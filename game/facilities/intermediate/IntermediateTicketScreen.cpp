#include "game/facilities/intermediate/IntermediateTicketScreen.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "game/facilities/StopEvents.h"
#include "game/foundation/events/EventID.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/people/passengers/CommonPassengerAgent.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/sounds/SoundManager.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

#include <cmath>

using namespace engine;
namespace colors = ui::colors;
using foundation::CashFormatUtility;
using foundation::EventBus;
using Passengers = foundation::EventID::IntermediatePaasenger;

namespace facilities {

COMPONENT_CODE(IntermediateTicketScreen)

void IntermediateTicketScreen::Initialize(int ticketPrice) { _ticketPrice = std::max(ticketPrice, 0); }

int IntermediateTicketScreen::GetFare(bool isHigher) const {
    const float surcharge = static_cast<float>(_ticketPrice * _minMaxPercent) / 100.0f;
    return isHigher ? _ticketPrice + static_cast<int>(std::nearbyint(surcharge)) : _ticketPrice;
}

void IntermediateTicketScreen::Open(Ref<people::CommonPassengerAgent> passenger, int waiting) {
    _currentPassenger = passenger;
    _remainingPassengersCount = waiting;
    _decisionSubmitted = false;
    _remainingPassengersTxt->SetText(Format("<sprite name=People> {0}", waiting));
    _statusText->SetText("A ticket, please!");
    for (const bool isHigher : {false, true}) {
        Button& button = isHigher ? *_higherFare : *_usualFare;
        button.GetComponentInChildren<Label>(true)->SetText(CashFormatUtility::ToCashFormat(GetFare(isHigher)));
        button.SetInteractable(true);
    }
    _canvasGroup->Show(true);
    if (!std::exchange(_isOpen, true)) {
        vehicle::hud::SlidePanelsIn(GetObject());
    }
}

void IntermediateTicketScreen::Close() {
    if (std::exchange(_isOpen, false)) {
        _canvasGroup->Show(false);
        SetExtraIncome();
    }
}

void IntermediateTicketScreen::OnTicketCardClicked(bool isHigher) {
    constexpr int generous = 6; // of a hundred
    if (!_isOpen || _decisionSubmitted) {
        return;
    }
    _decisionSubmitted = true;
    _usualFare->SetInteractable(false);
    _higherFare->SetInteractable(false);
    const bool isAccepted = !isHigher || Random::Shared().Range(0, 100) < generous;
    ui::SoundManager::Play(isAccepted ? ui::SoundType::PassengerAgreed : ui::SoundType::PassengerDisagreed);
    _statusText->SetText(isAccepted ? "Waiting for the passenger to board." : "Waiting for the next passenger.");
    _incomeFromIntermediatePassengers += isAccepted ? GetFare(isHigher) : 0;
    StartRoutine(Decide(isAccepted));
}

Routine IntermediateTicketScreen::Decide(bool isAccepted) {
    const Ref<people::CommonPassengerAgent> passenger = _currentPassenger;
    co_await RealSeconds(Random::Shared().Range(1.0f, 2.0f));
    EventBus::Publish(Passengers::ON_PASSEBGER_BOARD_RESLOVED, BoardingDecision{passenger, isAccepted});
}

void IntermediateTicketScreen::SkipAllPassengers() {
    if (!_isOpen) {
        return;
    }
    _incomeFromIntermediatePassengers += _remainingPassengersCount / 2 * _ticketPrice;
    EventBus::Publish(Passengers::On_SKIP_ALL_PASSENGERS);
}

void IntermediateTicketScreen::SetExtraIncome() {
    const int income = std::exchange(_incomeFromIntermediatePassengers, 0);
    EventBus::Publish(foundation::EventID::ExtraIncome::OnExtraIncomeEarned, ExtraIncome{static_cast<float>(income)});
}

// --- Building ---

IntermediateTicketScreen& IntermediateTicketScreen::Add(Scene& scene) {
    constexpr Vector2 window{660.0f, 430.0f};
    SceneObject& canvas = scene.AddObject("Ticket Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& screen = canvas.AddComponent<IntermediateTicketScreen>();
    screen._canvasGroup = &canvas.AddComponent<CanvasGroup>();
    SceneObject& paper = vehicle::hud::AddSidePaper(canvas, {.anchor = {1, 0},
                                                             .position = {-vehicle::hud::margin, vehicle::hud::margin},
                                                             .size = window,
                                                             .spacing = 20.0f,
                                                             .padding = {40, 34, 40, 36}});

    LinearLayout& title = ui::AddRow(paper);
    ui::FixSize(title, {window.x - 80, 60});
    ui::FillRow(ui::AddLine(title.GetObject(), "New passengers", 44.0f, colors::ink));
    screen._remainingPassengersTxt = &ui::AddLine(title.GetObject(), "", 40.0f, colors::softInk);
    screen._statusText = &ui::AddText(paper, "", ui::TextKind::Body, colors::softInk);
    ui::AddSpace(paper);
    LinearLayout& fares = ui::AddRow(paper, 16.0f);
    fares.expandsWidth = true;
    ui::FixHeight(fares, 104.0f);
    screen._usualFare = &ui::AddButton(fares.GetObject(), "0", ui::ButtonKind::Primary, ui::Icon::Ticket);
    ui::AddMenuKey(*screen._usualFare, ui::MenuKey::Yes);
    screen._higherFare = &ui::AddButton(fares.GetObject(), "0", ui::ButtonKind::Quiet, ui::Icon::Ticket);
    ui::AddMenuKey(*screen._higherFare, ui::MenuKey::Second);
    screen._usualFare->OnClicked.Add(&screen, [&screen] { screen.OnTicketCardClicked(false); });
    screen._higherFare->OnClicked.Add(&screen, [&screen] { screen.OnTicketCardClicked(true); });
    Button& skip = ui::AddButton(paper, "Skip", ui::ButtonKind::Dark, ui::Icon::Forward);
    skip.OnClicked.Add(&screen, &IntermediateTicketScreen::SkipAllPassengers);
    screen._canvasGroup->Show(false);
    return screen;
}

} // namespace facilities

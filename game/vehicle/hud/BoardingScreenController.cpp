/*
 * Builds and runs the screen on which the bus waits for passengers, at its stand or at a rest
 * stop. Add creates the widgets and leaves it closed, Initialize fills in the ride, and Open
 * starts the countdown. While it is open, EachLateFrame counts down and ShowWait swaps the timer
 * for the start button once enough people are on board. The end of the countdown changes only the
 * texts; leaving is announced through OnStartTrip and skipping through _skipEvent. SetResting has
 * to come before Open, which picks its countdown by it.
 */
#include "game/vehicle/hud/BoardingScreenController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/foundation/helpers/Utils.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/PassengerDetailsController.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <algorithm>
#include <cmath>

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace vehicle {

COMPONENT_CODE(BoardingScreenController)

// --- During a ride ---

void BoardingScreenController::Initialize(const RideInfo& ride, const world::BusModel& bus) {
    _requiredPassengers = ride.passengerCount;
    _routeTxt->SetText(ride.source + " – " + ride.destination);
    // The distance comes in metres: 12,600 gives 12.6 and shows as 13 km.
    _distanceTxt->SetText(Format("{0} km", std::lround(ride.distance / 1000.0f)));
    _weatherIcon->SetSprite(ui::GetIcon(ride.weather));
    _temperatureTxt->SetText(Format("{0} °C", ride.temperature));
    // Switches off the parent, so that the clock icon goes along with the text when the ride has
    // no time limit.
    _timeLeftTxt->GetObject().GetParent()->SetActive(ride.duration > 0.0f);
    _rivals->SetActive(!ride.rivals.empty());
    // Rows are only ever added, so a second call would list the rivals twice.
    for (const RivalInfo& rival : ride.rivals) {
        AddRival(rival);
    }
    _passengerDetailsController->SetData(bus);
    // Comes after SetData, because it asks the seat map for its total number of seats.
    HandleOnPassengerUpdated(0);
}

void BoardingScreenController::Open() {
    // Sets the flag and reads its old value in one go, so a second Open neither restarts the
    // countdown nor slides the panels in again.
    if (std::exchange(_isOpen, true)) {
        return;
    }
    // A rest lasts longer the more people are on board: with a base of 20 s and 2 s each, ten
    // passengers make 40 s. At the stand the time is fixed.
    _timeLeft = _isResting ? _restTimer + _restTimerEach * static_cast<float>(_currentPassengers) : _departTimer;
    // Forgets the skip and the key press of the last stop, which would otherwise start this trip
    // unasked.
    _hasSkipped = _isInHaste = false;
    _canvasGroup->Show(true);
    hud::SlidePanelsIn(GetObject());
    // Sets buttons and texts right at once instead of leaving the last stop's state until the next
    // late frame.
    ShowWait();
}

void BoardingScreenController::Close() {
    _isOpen = false;
    _canvasGroup->Show(false);
}

static constexpr float paperWidth = 640.0f;

// The width taken at the right edge, margin included. It shares paperWidth with AddPaper, so the
// two can't drift apart.
float BoardingScreenController::GetCoveredWidth() const { return _isOpen ? hud::margin + paperWidth : 0.0f; }

void BoardingScreenController::SetResting(bool isResting) {
    _isResting = isResting;
    _heading->SetText(isResting ? "Rest stop" : "Boarding");
    if (isResting) { // rivals and this weather were at the stand, and shelters have brought more people
        // Only ever raises the number: 30 required with 34 on board becomes 34, while 25 on board
        // leaves it at 30.
        _requiredPassengers = std::max(_requiredPassengers, _currentPassengers);
        _rivals->SetActive(false);
        _temperatureTxt->GetObject().GetParent()->SetActive(false);
    }
}

void BoardingScreenController::HandleOnPassengerUpdated(int count) {
    _currentPassengers = count;
    // The second number never falls below the first: 32 on board with 30 required reads "32 of
    // 32".
    _passengersTxt->SetText(Format("<size=104><color=#2FBE74><b>{0}</b></color></size> of {1} on board", count,
                                   std::max(_requiredPassengers, count)));
    // If nobody is required the bar is full, which also avoids dividing by zero. Otherwise 15 of
    // 30 gives 0.5.
    const float share = _requiredPassengers > 0 ? static_cast<float>(count) / _requiredPassengers : 1.0f;
    _passengersBar->SetShares(share, share);
    // The seats left over are the total less those on board; the middle number is always 0 from
    // here.
    _passengerDetailsController->UpdateSeatStatus(count, 0, _passengerDetailsController->GetTotalSeats() - count);
}

void BoardingScreenController::Skip() {
    _hasSkipped = !_isResting; // at a rest stop he may still want to eat
    _skipEvent->RaiseEvent();
}

void BoardingScreenController::ShowTimeLeft(const std::string& time) {
    _timeLeftTxt->SetText(Format("<b>{0}</b> left, paused", time));
}

// ShowWait goes first because StartForHasty looks at whether the start button is active, and that
// has to be this frame's answer.
void BoardingScreenController::EachLateFrame() {
    if (_isOpen) {
        // Stops at zero, which ShowWait takes as the end of the wait.
        _timeLeft = std::max(_timeLeft - Time::GetDelta(), 0.0f);
        ShowWait();
        StartForHasty();
    }
}

// Who waits for nobody any more may press on behind the black screen, or before he has looked.
void BoardingScreenController::StartForHasty() {
    // Keys count only after a skip at the stand. Once pressed, the wish is kept until the next
    // Open, so a press that comes before the last passenger has boarded still counts when the
    // button appears.
    _isInHaste |= _hasSkipped && (Input::WasKeyPressed(Key::Enter) || Input::WasPressed(GamepadButton::South) ||
                                  ui::WasPressed(ui::RideKey::Doors));
    if (_isInHaste && _startTripButton->GetObject().IsActive() &&
        ui::ButtonKey::IsAwaited(ui::GetPlan(ui::RideKey::Doors).key)) {
        OnStartTrip.Raise();
    }
}

void BoardingScreenController::ShowWait() {
    // Never true at a rest stop, however many are on board, so the start button stays hidden there
    // and Skip stays in view.
    const bool isReady = _currentPassengers >= _requiredPassengers && !_isResting;
    const bool isOver = _timeLeft <= 0.0f;
    _startTripButton->GetObject().SetActive(isReady);
    _skipButton->GetObject().SetActive(!isReady);
    _timerObject->SetActive(!isReady);
    _skipHint->GetObject().SetActive(!isReady);
    _skipHint->SetText(_isResting ? "Skip at no cost: all are back at once." : "Skip, and all get on at once.");
    _timerCaption->SetText(isOver ? "Wait For Passengers" : "Leaves in");
    // Rounds up, so 0.4 s left counts as 1 and zero isn't shown while time remains.
    _deportTimerTxt->SetText(isOver ? "" : foundation::Utils::TimeFormat(std::ceil(_timeLeft)));
}

void BoardingScreenController::AddRival(const RivalInfo& rival) {
    LinearLayout& row = ui::AddRow(*_rivals, 16.0f);
    ui::FixSize(row, {500, 44}); // for the longest name in the same letters as the others
    ui::FillRow(ui::AddLine(row.GetObject(), rival.company, 30.0f, colors::snow, false));
    ui::AddLine(row.GetObject(), Format("<sprite name=Star> {0:F1}", rival.rating), 28.0f, colors::sun);
    // Only the company and its rating come from the ride. The seats and those taken are drawn at
    // random when the row is built and don't change afterwards.
    const int seats = Random::Shared().Range(0, 3) < 2 ? 20 : 30;
    const int taken = Random::Shared().Range(10, seats);
    Label& passengers = ui::AddLine(row.GetObject(), Format("{0}/{1}", taken, seats), 28.0f, colors::softSnow, true,
                                    HorizontalAlignment::Right);
    ui::FixSize(passengers, {84, 44});
}

// --- Building ---

namespace {

void AddTrip(SceneObject& screen, BoardingScreenController& boarding) {
    LinearLayout& trip = ui::AddGlass(screen, "Trip", true, 4.0f, {32, 12, 40, 14});
    trip.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    trip.GetComponent<RectTransform>()->Place({0, 1}, {hud::margin, -hud::topMargin}, {560, 132});
    hud::SlideFrom(trip, ui::originDirection::up);
    boarding._routeTxt = &ui::AddLine(trip.GetObject(), "", 46.0f, colors::snow);
    SceneObject& facts = ui::AddRow(trip.GetObject(), 32.0f).GetObject();
    boarding._distanceTxt = &ui::AddFact(facts, Icon::Route, "", colors::softSnow, colors::snow, 30.0f);
    boarding._temperatureTxt = &ui::AddFact(facts, Icon::Sun, "", colors::sun, colors::snow, 30.0f);
    // The fact doesn't hand out its icon, so it is looked up from the label's parent. The sun
    // stands there only until Initialize sets the ride's weather.
    boarding._weatherIcon = boarding._temperatureTxt->GetObject().GetParent()->GetComponentInChildren<Image>(true);
    boarding._timeLeftTxt = &ui::AddFact(facts, Icon::Clock, "", colors::softSnow, colors::snow, 30.0f);
}

void AddRivals(SceneObject& screen, BoardingScreenController& boarding) {
    LinearLayout& rivals = ui::AddGlass(screen, "Rivals", true, 6.0f, {32, 20, 32, 20});
    SizeFitter& fitter = rivals.GetObject().AddComponent<SizeFitter>();
    fitter.fitsWidth = true;
    fitter.fitsHeight = true;
    rivals.GetComponent<RectTransform>()->Place({0, 0}, {hud::margin, hud::margin}, {484, 236});
    hud::SlideFrom(rivals, ui::originDirection::left);
    ui::AddLine(rivals.GetObject(), "Also at this stand", 27.0f, colors::softSnow, false);
    // AddRival later puts its rows into this same panel, below the heading; the panel grows with
    // them, as its fitter covers both directions.
    boarding._rivals = &rivals.GetObject();
}

// One place: first the time that is left, then the button to drive off.
void AddDeparture(SceneObject& paper, BoardingScreenController& boarding) {
    // Shared by the timer and the start button, so that one takes the other's place without a
    // change of height.
    constexpr float height = 104.0f;
    boarding._skipHint = &ui::AddText(paper, "", ui::TextKind::Body, colors::softInk);
    Image& wait = ui::AddPanel(paper, "Departure", ui::PanelKind::Inset);
    ui::FixHeight(wait, height);
    LinearLayout& line = wait.GetObject().AddComponent<LinearLayout>();
    line.isVertical = false;
    line.spacing = 16.0f;
    line.alignment = ChildAlignment::MiddleCenter;
    boarding._timerObject = &wait.GetObject();
    boarding._timerCaption = &ui::AddFact(wait.GetObject(), Icon::Clock, "", colors::softInk, colors::softInk, 34.0f);
    boarding._deportTimerTxt = &ui::AddLine(wait.GetObject(), "", 44.0f, colors::ink);

    Button& start = ui::AddButton(paper, "Start trip", ButtonKind::Primary, Icon::Play);
    ui::FixHeight(start, height);
    ui::AddMenuKey(start, ui::MenuKey::Yes);
    ui::AnswerKeys(start, ui::RideKey::Doors); // whoever shuts the door means to leave
    start.OnClicked.Add(&boarding, [&boarding] { boarding.OnStartTrip.Raise(); });
    // The timer and this button take turns, and waiting comes first; ShowWait decides from then
    // on.
    start.GetObject().SetActive(false);
    boarding._startTripButton = &start;
}

void AddPaper(SceneObject& screen, BoardingScreenController& boarding) {
    Image& window = ui::AddPanel(screen, "Boarding", ui::PanelKind::Window);
    window.GetComponent<RectTransform>()->Place({1, 0}, {-hud::margin, hud::margin}, {paperWidth, 800});
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 20.0f;
    column.padding = {40, 36, 40, 34};
    SceneObject& paper = window.GetObject();
    paper.AddComponent<ui::FocusArea>();
    hud::SlideFrom(window, ui::originDirection::right);
    boarding._heading = &ui::AddHeading(paper, "Boarding");
    // Has the same large size tag as the text from HandleOnPassengerUpdated, so the line is as
    // tall before the first count as after it.
    boarding._passengersTxt = &ui::AddLine(paper, "<size=104>0</size>", 36.0f, colors::softInk, false);
    boarding._passengersBar = &ui::AddPreviewBar(paper, 0.0f, 0.0f, colors::leaf, 22.0f);
    LinearLayout& middle = ui::AddRow(paper);
    middle.alignment = ChildAlignment::MiddleCenter;
    // 640 - 80 = 560, which leaves room for the padding at the sides of the column.
    boarding._passengerDetailsController = &AddSeatMap(middle.GetObject(), paperWidth - 80);
    boarding._passengerDetailsController->_animateCardOnChange = true;
    ui::AddSpace(paper);
    AddDeparture(paper, boarding);
}

void AddTopButtons(SceneObject& screen, BoardingScreenController& boarding, HUDController& hud) {
    LinearLayout& buttons = ui::AddRow(screen, 16.0f);
    buttons.alignment = ChildAlignment::MiddleRight;
    hud::SlideFrom(buttons, ui::originDirection::up);
    buttons.GetComponent<RectTransform>()->Place({1, 1}, {-hud::margin, -hud::topMargin}, {700, 88});
    Button& skip = ui::AddButton(buttons.GetObject(), "Skip", ButtonKind::Dark, Icon::Forward);
    ui::AddKeyCap(skip.GetObject(), ui::RideKey::SkipBoarding);
    ui::AnswerKeys(skip, ui::RideKey::SkipBoarding);
    skip.OnClicked.Add(&boarding, &BoardingScreenController::Skip);
    boarding._skipButton = &skip;
    // Skip raises this event without testing it, so it has to be loaded before the button can be
    // pressed.
    boarding._skipEvent = Resources::Load<foundation::GameEventSO>("Events/Ride/Skip");
    hud::AddViewButton(buttons.GetObject(), hud);
}

} // namespace

BoardingScreenController& BoardingScreenController::Add(SceneObject& canvas, HUDController& hud) {
    SceneObject& screen = canvas.AddChild("Boarding Screen");
    screen.AddComponent<RectTransform>().Stretch();
    BoardingScreenController& boarding = screen.AddComponent<BoardingScreenController>();
    boarding._canvasGroup = &screen.AddComponent<CanvasGroup>();
    AddTrip(screen, boarding);
    AddRivals(screen, boarding);
    AddPaper(screen, boarding);
    AddTopButtons(screen, boarding, hud);
    // Comes last, since Close needs the canvas group. It also leaves _isOpen false, so nothing
    // counts down until Open.
    boarding.Close();
    return boarding;
}

} // namespace vehicle

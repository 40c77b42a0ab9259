/*
 * Plays a guided tour over another screen, with film bars, a figure that talks, and a frame, a
 * hand and a hint around a button. Build makes the parts, OnOpenStart puts them away and starts
 * PlayTour, and OnCloseStart stops it. The tour runs its steps one after the other through
 * PlayTutorialStep, which picks the routine for the kind of step and clears the screen after it.
 * The routines wait for two flags, clickAndContinue and waitUntilClick, which the buttons set and
 * which must be reset before each wait.
 */
#include "game/older/screens/career/MapViewGuideController.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/console/TapCommand.h"
#include "game/ui/guide/Typewriter.h"
#include "game/ui/painting/Asha.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;

namespace older {

COMPONENT_CODE(MapViewGuideController)

static constexpr float slideSeconds = 0.35f;
// Both the height of the film bars and the way they move to be out of sight.
static constexpr float barHeight = 130.0f;
static constexpr Vector2 figureSize = ashaSize * 0.62f;
static constexpr Vector2 bubbleSize{1160.0f, 190.0f};
// The two places between which the guide slides: the first in view, the second far out to the
// left.
static constexpr float guideHome = 60.0f;
static constexpr float guideAway = -2200.0f;

// --- How it looks ---

// Its finger points up.
static Painting PaintHand() {
    const Brush skin{
        .top = Color::FromHex(0xF6C79B), .bottom = Color::FromHex(0xE0A070), .light = 0.3f, .shade = 0.35f};
    const Brush cuff{.top = colors::sky, .bottom = Shade(colors::sky, 0.8f), .light = 0.3f, .shade = 0.3f};
    Painting hand(260, 260);
    const Outline finger = Stroke({{112, 110}, {112, 222}}, {44, 38});
    const Outline fist = Box({84, 58}, {196, 152}, 38);
    // The shadows are painted before any of the shapes, so that none of them falls on the skin or
    // the cuff.
    hand.Shadow(fist, {6, -8}, 12);
    hand.Shadow(finger, {6, -8}, 12);
    hand.Fill(Box({98, 14}, {186, 76}, 14), cuff);
    hand.Fill(finger, skin);
    hand.Fill(fist, skin);
    // The bent fingers go over the fist as strokes of their own, so that each gets its own light
    // and shade.
    for (const float knuckle : {132.0f, 158.0f, 182.0f}) {
        hand.Fill(Stroke({{knuckle, 112}, {knuckle, 150}}, {28, 26}), skin);
    }
    hand.Fill(Stroke({{78, 96}, {118, 88}, {150, 100}}, {30, 32, 26}), skin); // the thumb
    return hand;
}

static void AddGuide(SceneObject& root, MapViewGuideController& screen) {
    SceneObject& guide = root.AddChild("Guide");
    guide.AddComponent<RectTransform>().Place({0, 0}, {guideHome, barHeight},
                                              {figureSize.x + bubbleSize.x, figureSize.y});
    screen.guideRect = guide.GetComponent<RectTransform>();
    AddPainted(
        guide, "Asha", [] { return PaintAsha(AshaPart::All); }, figureSize)
        .GetComponent<RectTransform>()
        ->Place({0, 0}, {}, figureSize);
    Image& bubble = AddPanel(guide, "Bubble", PanelKind::Window);
    // The bubble lets taps through, so that a tap on the words leads on like one beside them.
    bubble.takesPointers = false;
    bubble.GetComponent<RectTransform>()->Place({0, 0}, {figureSize.x + 20.0f, 60.0f}, bubbleSize);
    screen.guideInstruction = &AddText(bubble.GetObject(), " ", TextKind::Body, colors::ink);
    screen.guideInstruction->GetComponent<RectTransform>()->Stretch(40, 30, 40, 60);
    screen.tapToContinue = &AddLine(bubble.GetObject(), "Tap to continue", 26.0f, colors::softInk);
    screen.tapToContinue->GetComponent<RectTransform>()->Place({1, 0}, {-40, 18}, {240, 34});
}

static void AddPointer(SceneObject& root, MapViewGuideController& screen) {
    // The frame is a button itself: it lies around the real one, takes the press in its place and
    // tells the tour about it.
    Image& frame = root.AddChild("Frame").AddComponent<Image>();
    frame.box = {.radius = 36.0f, .ring = 7.0f};
    frame.SetColor(colors::sun);
    screen.mapBtn = &frame.GetObject().AddComponent<Button>();
    Image& hand = AddPainted(root, "Pointing Hand", &PaintHand, {130.0f, 130.0f});
    screen.pointerRect = hand.GetComponent<RectTransform>();
    Image& hint = AddPanel(root, "Hint", PanelKind::Window);
    hint.takesPointers = false;
    screen.hintRect = hint.GetComponent<RectTransform>();
    screen.hintRect->Place({0.5f, 0.5f}, {}, {760.0f, 130.0f});
    screen.mapBtnHint = &AddText(hint.GetObject(), " ", TextKind::Title, colors::ink);
    screen.mapBtnHint->GetComponent<RectTransform>()->Stretch(36, 24, 36, 24);
}

void MapViewGuideController::Build(SceneObject& root) {
    MapViewGuideController& screen = root.AddComponent<MapViewGuideController>();
    // This layer dims the screen behind and is at the same time the large button that leads the
    // talk on. The guide hangs on it, while the frame, the hand and the hint hang on the root.
    Image& all = root.AddChild("Continue").AddComponent<Image>();
    all.SetColor(colors::night.WithAlpha(0.45f));
    all.GetComponent<RectTransform>()->Stretch();
    screen.continueBtton = &all.GetObject().AddComponent<Button>();
    screen.cutsceneTopBar = &AddFilmBar(root, true, barHeight);
    screen.cutscenBottomBar = &AddFilmBar(root, false, barHeight);
    screen.caption = &AddText(screen.cutscenBottomBar->GetObject(), " ", TextKind::Title, colors::snow);
    screen.caption->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1500.0f, 60.0f});
    CenterText(*screen.caption);
    AddGuide(all.GetObject(), screen);
    AddPointer(root, screen);
}

// --- Opening and closing ---

void MapViewGuideController::OnInit() {
    CanvasScreen::OnInit();
    continueBtton->OnClicked.Add(this, [this] { clickAndContinue = true; });
    // Sets both flags, so a press on the frame ends WaitForPress and also leads Talk on while a
    // button is merely highlighted.
    mapBtn->OnClicked.Add(this, [this] { clickAndContinue = waitUntilClick = true; });
}

void MapViewGuideController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    // A tour may have been cut short by closing, so its parts are put away before the new one
    // starts.
    HideAll();
    _tour = StartRoutine(PlayTour());
}

void MapViewGuideController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    StopRoutine(_tour);
    // The hand's movement repeats without end and isn't part of the routine, so stopping the tour
    // doesn't stop it.
    Tweens::KillOf(*pointerRect);
}

// Puts everything out of sight at once, without sliding. The hand's movement is ended first, so
// that the next PointAt doesn't add a second one to it.
void MapViewGuideController::HideAll() {
    Tweens::KillOf(*pointerRect);
    guideRect->SetAnchoredPosition({guideAway, barHeight});
    cutsceneTopBar->SetAnchoredPosition({0, barHeight});
    cutscenBottomBar->SetAnchoredPosition({0, -barHeight});
    for (const Ref<RectTransform>& part : {mapBtn->GetComponent<RectTransform>(), pointerRect, hintRect}) {
        part->GetObject().SetActive(false);
    }
}

// The upper bar leaves upwards and the lower one downwards. Unscaled time lets them slide while
// the game's time stands still.
void MapViewGuideController::SetCutsceneBars(bool isShown) {
    AnchoredMoveYTo(*cutsceneTopBar, isShown ? 0.0f : barHeight, slideSeconds).SetUnscaled();
    AnchoredMoveYTo(*cutscenBottomBar, isShown ? 0.0f : -barHeight, slideSeconds).SetUnscaled();
}

// --- The steps ---

Routine MapViewGuideController::PlayTutorialStep(Step step) {
    const bool isAboutButton = step.stepType == StepType::UIIntraction || step.stepType == StepType::Highlight;
    // A step about a button that isn't there is left out, so the tour goes on with the next one.
    if (isAboutButton && !step.button) {
        co_return;
    }
    if (isAboutButton) {
        // Must come before WaitForPress, which places its hint by where the frame now stands.
        PointAt(*step.button->GetComponent<RectTransform>(), step.edge);
    }
    if (step.stepType == StepType::UIIntraction) {
        co_await WaitForPress(std::move(step));
    } else if (step.stepType == StepType::OnlyDialogue) {
        co_await ShowCaptions(std::move(step.lines));
    } else {
        SetCutsceneBars(!isAboutButton); // they would cover what lies at the edges
        co_await Talk(std::move(step.lines));
    }
    HideAll();
}

Routine MapViewGuideController::ShowCaptions(std::vector<std::string> lines) {
    constexpr float writing = 2.0f, reading = 1.0f; // seconds a line
    SetCutsceneBars(true);
    for (const std::string& line : lines) {
        // Each line takes two seconds whatever its length: 30 letters get a fifteenth of a second
        // each. The length divides here, so a line must not be empty.
        co_await Typewriter::Write(caption, line, writing / static_cast<float>(line.size()));
        co_await RealSeconds(reading);
        caption->SetText(" ");
    }
}

// Wraps the typewriter to note when it has finished. If Talk stops the routine earlier, _isWritten
// stays false.
Routine MapViewGuideController::WriteLine(std::string line) {
    constexpr float secondsALetter = 0.03f;
    co_await Typewriter::Write(guideInstruction, std::move(line), secondsALetter);
    _isWritten = true;
}

// A tap first completes the line, and another one leads on.
Routine MapViewGuideController::Talk(std::vector<std::string> lines) {
    // An earlier WaitForPress may have switched the layer off, and without it no tap beside the
    // frame would lead on.
    continueBtton->SetInteractable(true);
    guideInstruction->SetText(" ");
    tapToContinue->GetObject().SetActive(false);
    AnchoredMoveXTo(*guideRect, guideHome, slideSeconds).SetEase(Ease::OutCubic).SetUnscaled();
    co_await RealSeconds(slideSeconds);
    for (const std::string& line : lines) {
        clickAndContinue = false;
        _isWritten = false;
        const RoutineRef writing = StartRoutine(WriteLine(line));
        // Goes on when the line is complete or when he taps, whichever comes first.
        co_await Until([this] { return _isWritten || clickAndContinue; });
        // The writing is stopped before the whole line is shown, or it would go on setting the
        // letters itself.
        StopRoutine(writing);
        guideInstruction->SetVisibleCharacters(-1);
        tapToContinue->GetObject().SetActive(true);
        // The tap that completed the line is used up here; otherwise it would also skip to the
        // next line before he has read this one.
        clickAndContinue = false;
        co_await Until([this] { return clickAndContinue; });
        tapToContinue->GetObject().SetActive(false);
    }
    AnchoredMoveXTo(*guideRect, guideAway, slideSeconds).SetEase(Ease::InCubic).SetUnscaled();
    SetCutsceneBars(false);
    // Waits for the slide to end, because HideAll follows and would make the guide vanish halfway.
    co_await RealSeconds(slideSeconds);
}

struct EdgePlace {
    Vector2 side; // of the frame, from its middle
    float turn;   // of the hand, which points up by itself
};

// The hand stands outside the frame on the given side and is turned to point back at it: above the
// frame it is turned by 180 degrees and points down. The right side is also the answer for any
// other value.
static EdgePlace GetPlace(Edge edge) {
    switch (edge) {
    case Edge::Top:
        return {{0, 1}, 180.0f};
    case Edge::Bottom:
        return {{0, -1}, 0.0f};
    case Edge::Left:
        return {{-1, 0}, -90.0f};
    default:
        return {{1, 0}, 90.0f};
    }
}

void MapViewGuideController::PointAt(const RectTransform& target, Edge edge) {
    constexpr float border = 14.0f;
    constexpr float hand = 80.0f; // from the frame to the middle of the hand
    const auto corners = target.GetWorldCorners();
    // The target may lie under other parents with another scale, so two opposite corners are
    // brought into this screen's own coordinates first.
    const Vector3 low = GetObject().InverseTransformPoint({corners[0].x, corners[0].y, 0});
    const Vector3 high = GetObject().InverseTransformPoint({corners[2].x, corners[2].y, 0});
    const Vector2 middle{(low.x + high.x) / 2, (low.y + high.y) / 2};
    const Vector2 size{high.x - low.x + 2 * border, high.y - low.y + 2 * border};
    const EdgePlace place = GetPlace(edge);
    // For a target of 200 by 80 the frame is 228 by 108. With Edge::Bottom the hand's middle then
    // lies 54 + 80 = 134 below the middle of the target.
    const Vector2 tip = middle + Vector2{place.side.x * (size.x / 2 + hand), place.side.y * (size.y / 2 + hand)};
    mapBtn->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, middle, size);
    mapBtn->GetObject().SetActive(true);
    pointerRect->Place({0.5f, 0.5f}, tip, {130, 130});
    pointerRect->GetObject().SetLocalEulerAngles({0, 0, place.turn});
    pointerRect->GetObject().SetActive(true);
    // Moves the hand 26 away from the frame and back without end, until HideAll or the closing
    // ends it.
    AnchoredMoveTo(*pointerRect, tip + place.side * 26.0f, 0.5f)
        .SetEase(Ease::InOutSine)
        .SetLoops(-1, LoopKind::PingPong)
        .SetUnscaled();
}

Routine MapViewGuideController::WaitForPress(Step step) {
    continueBtton->SetInteractable(false); // it lies over all other buttons meanwhile
    const Vector2 middle = mapBtn->GetComponent<RectTransform>()->GetAnchoredPosition();
    // The hint goes from the target towards the middle of the screen, so that it has room: a frame
    // at (600, 300) puts it at (60, 100).
    hintRect->SetAnchoredPosition(middle + Vector2{middle.x > 0 ? -540.0f : 540.0f, middle.y > 0 ? -200.0f : 200.0f});
    hintRect->GetObject().SetActive(true);
    // Not waited for, so he can press before the hint is fully written. A step without lines shows
    // an empty one.
    StartRoutine(Typewriter::Write(mapBtnHint, step.lines.empty() ? "" : step.lines.front(), 0.02f));
    // An earlier highlight may have left this set by a tap on the frame, and the step would be
    // over at once.
    waitUntilClick = false;
    co_await Until([this] { return waitUntilClick; });
    Leave(); // else the way back from where the button leads would end here
    // Asked again after the wait, as the button may have gone in the meantime. The press went to
    // the frame, so the real button is clicked from here.
    if (step.button) {
        step.button->Click();
    }
}

// Finds a button by the words on it, so they must match a text that is shown at that moment.
// Without one the result is empty, and PlayTutorialStep leaves the step out.
static Ref<Button> FindButton(const char* words) {
    const Ref<Label> label = FindShownText(words);
    return label ? label->GetComponentInParents<Button>(true) : Ref<Button>();
}

// What "older.show" plays: a word of welcome, and the way to the jobs.
Routine MapViewGuideController::PlayTour() {
    // Each step is waited for, so the buttons for the later ones are looked up only when their
    // turn comes.
    co_await PlayTutorialStep({.stepType = StepType::OnlyDialogue, .lines = {"Your yard, on a quiet morning."}});
    co_await PlayTutorialStep(
        {.lines = {"Hello! I am Asha, and I keep the books here.",
                   "Without work there is nothing to write in them. Let me show you where it is."}});
    co_await PlayTutorialStep(
        {.stepType = StepType::Highlight, .lines = {"You open offices on the map."}, .button = FindButton("Map")});
    const Ref<Button> jobs = FindButton("Jobs");
    co_await PlayTutorialStep(
        {.stepType = StepType::UIIntraction, .lines = {"All the jobs are on this board."}, .button = jobs});
    // With the button, WaitForPress has already left the screen. Without it that step was skipped,
    // and the guide would stay open over the menu.
    if (!jobs) {
        Leave();
    }
}

} // namespace older

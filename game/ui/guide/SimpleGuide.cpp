/*
 * Slides a panel with a figure and a text in from the left, has Typewriter write on it, and slides
 * it out again. Say, SayAt and Ask stop the running routine before they start theirs, so that two
 * never write at once. LookIn brings the panel in, Hold gives time to read, and Withdraw takes it
 * away. _isOpen and _wholeFor carry the state from one routine to the next.
 */
#include "game/ui/guide/SimpleGuide.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/guide/Typewriter.h"
#include "game/ui/painting/Asha.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/ride/KeyCap.h"

#include <utility>

using namespace engine;

namespace ui {

COMPONENT_CODE(SimpleGuide)

static constexpr SimpleGuide::Place overBus{
    .anchor = {0.5f, 0}, .offset = {0, 262}, .size = {900, 124}, .figure = 0.28f, .letters = 32.0f};
static constexpr SimpleGuide::Place inCorner{
    .anchor = {0, 0}, .offset = {24, 24}, .size = {500, 220}, .figure = 0.2f, .letters = 28.0f};
// An x offset from the anchor, used for both places.
static constexpr float hiddenAt = -2000.0f;
static constexpr float slideSeconds = 0.35f;
static constexpr float secondsALetter = 0.03f;

SimpleGuide& SimpleGuide::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Guide");
    canvas.AddComponent<Canvas>().order = 20; // over the driver's panels
    SceneObject& area = AddSafeArea(canvas);
    SimpleGuide& guide = area.AddComponent<SimpleGuide>();
    guide._smallGuideCanvas = &area.GetOrAddComponent<CanvasGroup>();
    guide._smallGuideCanvas->Show(false);
    guide._smallGuideCanvas->blocksPointers = false;
    SceneObject& talk = area.AddChild("Talk");
    guide._guideRect = &talk.AddComponent<RectTransform>();
    Image& paper = AddPanel(talk, "Paper", PanelKind::Window);
    paper.takesPointers = false;
    paper.GetComponent<RectTransform>()->Stretch();
    Image& asha = AddPainted(talk, "Asha", [] { return PaintAsha(AshaPart::All); }, ashaSize * overBus.figure);
    guide._figure = asha.GetComponent<RectTransform>();
    guide._guidetext = &AddText(talk, {}, TextKind::Body, colors::ink);
    guide._guidetext->takesPointers = false;
    // Last, because WaitAt needs the panel, the figure and the text.
    guide.WaitAt(overBus);
    return guide;
}

void SimpleGuide::WaitAt(const Place& place) {
    const Vector2 figure = ashaSize * place.figure;
    _guideRect->Place(place.anchor, {hiddenAt, place.offset.y}, place.size);
    _figure->Place({0, 0}, {14, 0}, figure);
    TextStyle style = _guidetext->GetStyle();
    style.size = place.letters;
    _guidetext->SetStyle(style);
    // The left margin grows with the figure's width, so the words begin beside her at either size.
    _guidetext->GetComponent<RectTransform>()->Stretch(figure.x + 30, 16, 26, 16);
}

void SimpleGuide::Say(std::vector<std::string> lines) {
    StopRoutine(_speaking);
    _speaking = StartRoutine(Speak(std::move(lines), GetHands() == Hands::Fingers ? overBus : inCorner));
}

void SimpleGuide::SayAt(Vector2 offset, std::string line) {
    Place place = overBus;
    place.offset = offset;
    StopRoutine(_speaking);
    _speaking = StartRoutine(Speak({std::move(line)}, place));
}

void SimpleGuide::Ask(std::string request) {
    StopRoutine(_speaking);
    _speaking = StartRoutine(SpeakOnce(std::move(request)));
}

void SimpleGuide::Leave() {
    // Stopped first, or the routine would go on writing while the panel leaves.
    StopRoutine(_speaking);
    Withdraw();
}

void SimpleGuide::Withdraw() {
    _isOpen = false;
    // Two tweens would otherwise pull at the same x.
    Tweens::KillOf(*_guideRect);
    AnchoredMoveXTo(*_guideRect, hiddenAt, slideSeconds).SetUnscaled();
}

Routine SimpleGuide::LookIn(Place place) {
    SetHidden(false);
    _wholeFor = 0.0f;
    _guidetext->SetText({});
    Tweens::KillOf(*_guideRect);
    // She starts from outside only if she was away, or if size or height change, as between
    // overBus and inCorner. Otherwise she slides on from where she is, so a second Say in the same
    // place makes no jump.
    if (!std::exchange(_isOpen, true) || _guideRect->GetSizeDelta() != place.size ||
        _guideRect->GetAnchoredPosition().y != place.offset.y) {
        WaitAt(place);
    }
    AnchoredMoveXTo(*_guideRect, place.offset.x, slideSeconds).SetEase(Ease::OutQuad).SetUnscaled();
    co_await RealSeconds(slideSeconds);
}

Routine SimpleGuide::SpeakOnce(std::string request) {
    co_await LookIn(overBus);
    co_await Typewriter::Write(_guidetext, std::move(request), secondsALetter);
}

// As long as something hides her, he can't read.
Routine SimpleGuide::Hold() {
    constexpr float holdSeconds = 3.0f;
    while (_wholeFor < holdSeconds) {
        co_await NextFrame();
        // Game time, not real time, and none while the alpha is 0: a line hidden for ten seconds
        // still has its rest of the three to come.
        _wholeFor += _smallGuideCanvas->alpha > 0.0f ? Time::GetDelta() : 0.0f;
    }
}

bool SimpleGuide::WasRead() const {
    constexpr float enough = 0.5f; // seconds: he has read while it was written, too
    // Withdraw leaves _wholeFor as it is, so the answer still holds after she has gone, until
    // LookIn sets it to 0.
    return _wholeFor >= enough;
}

// Both are taken by value, as the routine needs them long after the caller has returned.
Routine SimpleGuide::Speak(std::vector<std::string> lines, Place place) {
    co_await LookIn(place);
    for (const std::string& line : lines) {
        _wholeFor = 0.0f;
        co_await Typewriter::Write(_guidetext, line, secondsALetter);
        co_await Hold();
    }
    Withdraw();
}

} // namespace ui

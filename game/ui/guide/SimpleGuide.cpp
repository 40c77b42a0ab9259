#include "game/ui/guide/SimpleGuide.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/guide/Typewriter.h"
#include "game/ui/painting/Asha.h"
#include "game/ui/painting/PaintedImage.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(SimpleGuide)

static constexpr Vector2 panelSize{900, 124};
static constexpr Vector2 figureSize = ashaSize * 0.28f;
static constexpr float hiddenAt = -2000.0f;
static constexpr float aboveSpeed = 262.0f; // there she covers the bus itself, and not the road ahead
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
    talk.AddComponent<RectTransform>().Place({0.5f, 0}, {hiddenAt, aboveSpeed}, panelSize);
    guide._guideRect = talk.GetComponent<RectTransform>();
    Image& paper = AddPanel(talk, "Paper", PanelKind::Window);
    paper.takesPointers = false;
    paper.GetComponent<RectTransform>()->Stretch();
    Image& asha = AddPainted(talk, "Asha", [] { return PaintAsha(AshaPart::All); }, figureSize);
    asha.GetComponent<RectTransform>()->Place({0, 0}, {14, 0}, figureSize);
    Label& text = AddText(talk, {}, TextKind::Body, colors::ink);
    TextStyle style = text.GetStyle();
    style.size = 32;
    text.SetStyle(style);
    text.takesPointers = false;
    text.GetComponent<RectTransform>()->Stretch(figureSize.x + 34, 16, 40, 16);
    guide._guidetext = &text;
    return guide;
}

void SimpleGuide::Say(std::vector<std::string> lines, Vector2 place) {
    StopRoutine(_speaking);
    _speaking = StartRoutine(Speak(std::move(lines), place));
}

void SimpleGuide::Ask(std::string request) {
    StopRoutine(_speaking);
    _speaking = StartRoutine(SpeakOnce(std::move(request)));
}

void SimpleGuide::Leave() {
    StopRoutine(_speaking);
    Withdraw();
}

void SimpleGuide::Withdraw() {
    _isOpen = false;
    Tweens::KillOf(*_guideRect);
    AnchoredMoveXTo(*_guideRect, hiddenAt, slideSeconds).SetUnscaled();
}

Routine SimpleGuide::LookIn(Vector2 place) {
    _isOpen = true;
    SetHidden(false);
    _guidetext->SetText({});
    Tweens::KillOf(*_guideRect);
    _guideRect->SetAnchoredPosition({_guideRect->GetAnchoredPosition().x, aboveSpeed + place.y});
    AnchoredMoveXTo(*_guideRect, place.x, slideSeconds).SetEase(Ease::OutQuad).SetUnscaled();
    co_await RealSeconds(slideSeconds);
}

Routine SimpleGuide::SpeakOnce(std::string request) {
    co_await LookIn({});
    co_await Typewriter::Write(_guidetext, std::move(request), secondsALetter);
}

// As long as something hides her, he can't read.
Routine SimpleGuide::Hold() {
    constexpr float holdSeconds = 3.0f;
    for (float seen = 0.0f; seen < holdSeconds;) {
        co_await NextFrame();
        seen += _smallGuideCanvas->alpha > 0.0f ? Time::GetDelta() : 0.0f;
    }
}

Routine SimpleGuide::Speak(std::vector<std::string> lines, Vector2 place) {
    co_await LookIn(place);
    for (const std::string& line : lines) {
        co_await Typewriter::Write(_guidetext, line, secondsALetter);
        co_await Hold();
    }
    Withdraw();
}

} // namespace ui

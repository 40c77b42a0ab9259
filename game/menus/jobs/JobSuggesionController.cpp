#include "game/menus/jobs/JobSuggesionController.h"

#include "engine/core/Text.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/ScrollViewExtension.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(JobSuggesionController)

static constexpr float fadeSeconds = 0.25f;

// Over the ticket before it, whose pay stays in sight.
static void AddWords(SceneObject& frame, JobSuggesionController& controller) {
    Image& bubble = frame.AddChild("Words").AddComponent<Image>();
    bubble.takesPointers = false;
    bubble.SetColor(colors::night);
    bubble.box.radius = 24.0f;
    bubble.GetComponent<RectTransform>()->SetPivot({0, 0}).SetAnchors({0, 1}, {1, 1}).SetOffsets({24, 2}, {-240, 98});
    LinearLayout& column = AddColumn(bubble.GetObject(), 2.0f);
    column.alignment = ChildAlignment::MiddleLeft;
    column.padding = {28, 0, 28, 0};
    column.GetComponent<RectTransform>()->Stretch();
    controller._titleText = &AddLine(column.GetObject(), " ", 32.0f, colors::sun);
    controller._messageText = &AddLine(column.GetObject(), " ", 27.0f, colors::snow, false);
}

JobSuggesionController& JobSuggesionController::Add(SceneObject& screen) {
    SceneObject& object = screen.AddChild("Suggestion");
    object.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {}, {});
    JobSuggesionController& controller = object.AddComponent<JobSuggesionController>();

    Image& frame = object.AddChild("Highlight").AddComponent<Image>();
    frame.takesPointers = false;
    frame.box = {.radius = 36.0f, .ring = 6.0f};
    frame.SetColor(colors::berry);
    frame.GetObject().AddComponent<LayoutElement>().isIgnored = true;
    controller._highlightRect = &frame.GetComponent<RectTransform>()->Stretch(-9, -9, -9, -9);
    controller._highLightCanvas = &frame.GetObject().AddComponent<CanvasGroup>();
    controller._highLightCanvas->Show(false);
    AddWords(frame.GetObject(), controller);

    constexpr float arrowSize = 64.0f;
    constexpr float payWidth = 212.0f; // of a ticket's stub
    SceneObject& beforePay = frame.GetObject().AddChild("Before the pay");
    beforePay.AddComponent<RectTransform>().Place({1, 0.5f}, {-payWidth, 0}, {});
    Image& arrow = AddIcon(beforePay, Icon::Forward, arrowSize, colors::berry);
    controller._arrow = &arrow.GetComponent<RectTransform>()->Place({1, 0.5f}, {}, {arrowSize, arrowSize});
    return controller;
}

void JobSuggesionController::Highlight(const HighlightParameter& parameter) {
    constexpr float nearest = -20.0f;
    constexpr float farthest = -40.0f;
    constexpr float arrowSeconds = 0.35f;
    constexpr float delay = 1.0f; // by then the list has arrived
    TakeBack();
    _scrolling = StartRoutine(ScrollViewExtension::FocusOnItemCoroutine(parameter.scrollRect, parameter.jobCard, 1.0f));
    _titleText->SetText(parameter.jobHighlightData.title);
    _messageText->SetText(ReplaceAll(parameter.jobHighlightData.message, "[company name]",
                                     parameter.jobLevelData.quickJobContractorName));
    _arrow->SetAnchoredPosition({nearest, 0});
    AnchoredMoveXTo(*_arrow, farthest, arrowSeconds)
        .SetEase(Ease::InOutSine)
        .SetLoops(-1, LoopKind::PingPong)
        .SetUnscaled();
    FadeTo(*_highLightCanvas, 1.0f, fadeSeconds)
        .SetDelay(delay)
        .SetUnscaled()
        .OnStarted.Add(this, [this, card = parameter.jobCard] { LayOver(card); });
}

void JobSuggesionController::LayOver(Ref<RectTransform> jobCard) {
    if (jobCard) {
        _highlightRect->GetObject().SetParent(&jobCard->GetObject(), false);
        _highlightRect->SetAnchoredPosition({});
    }
}

void JobSuggesionController::Hide() {
    Tweens::KillOf(*_highLightCanvas);
    FadeTo(*_highLightCanvas, 0.0f, fadeSeconds).SetUnscaled().OnCompleted.Add(this, [this] { TakeBack(); });
}

void JobSuggesionController::TakeBack() {
    StopRoutine(_scrolling);
    Tweens::KillOf(*_highLightCanvas);
    Tweens::KillOf(*_arrow);
    _highLightCanvas->alpha = 0.0f;
    _highlightRect->GetObject().SetParent(&GetObject(), false);
}

bool JobSuggesionController::IsOver(const SceneObject& jobCard) const {
    return _highlightRect->GetObject().GetParent() == &jobCard;
}

} // namespace menus

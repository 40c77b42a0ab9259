/*
 * Builds the banner for a finished task and runs it. A finished task fills in the texts and marks
 * the banner as due; the frame update waits until the screen has been quiet for a while and then
 * starts one animated sequence. Toasts are held back while that sequence runs, so every way out of
 * it has to let them go again.
 */
#include "game/gameflow/menu/MilestoneCompleteMessagePopUp.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using career::TaskSO;
namespace colors = ui::colors;

namespace gameflow {

COMPONENT_CODE(MilestoneCompleteMessagePopUp)

static constexpr float hiddenAt = 240.0f; // above the edge of the screen, with its shadow
// Measured from the top edge, to which the strip is anchored: negative lies below the edge and in
// view, positive above it and out of sight.
static constexpr float shownAt = -26.0f;
static constexpr Vector2 narrow{500.0f, 126.0f};
static constexpr Vector2 wide{900.0f, 126.0f};

// Builds the banner under a canvas of its own and leaves it out of sight, narrow and with its
// details transparent, which is the state that Play starts from.
MilestoneCompleteMessagePopUp& MilestoneCompleteMessagePopUp::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Milestone Banner");
    canvas.AddComponent<Canvas>().order = 30; // over screens and HUD
    SceneObject& object = canvas.AddChild("Banner");
    object.AddComponent<RectTransform>().Stretch();
    MilestoneCompleteMessagePopUp& banner = object.AddComponent<MilestoneCompleteMessagePopUp>();
    Image& strip = ui::AddPanel(object, "Strip", ui::PanelKind::Window);
    // The strip lies over other screens, so it lets taps through to what is beneath it. The title
    // and the details do the same.
    strip.takesPointers = false;
    banner.strip = strip.GetComponent<RectTransform>();
    banner.strip->Place({0.5f, 1}, {0, hiddenAt}, narrow);
    Label& title = ui::AddLine(strip.GetObject(), "<sprite name=Trophy> Task done!", 40.0f, colors::ink, true,
                               HorizontalAlignment::Center);
    title.takesPointers = false;
    banner._milestoneTitle = title.GetComponent<RectTransform>();
    banner._milestoneTitle->Place({0.5f, 0.5f}, {}, {480, 54});
    SceneObject& details = ui::AddRow(strip.GetObject(), 18.0f).GetObject();
    details.GetComponent<LinearLayout>()->alignment = ChildAlignment::MiddleCenter;
    // 900 less 60 gives a row 840 wide, which leaves 30 free at either end of the widened strip.
    details.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 12}, {wide.x - 60.0f, 50});
    banner._detailCanvas = &details.AddComponent<CanvasGroup>();
    banner._detailCanvas->alpha = 0.0f;
    banner._detailCanvas->blocksPointers = false;
    banner._icon = &ui::AddIcon(details, ui::Icon::Job, 42.0f, colors::sky);
    banner._taskText = &ui::AddLine(details, " ", 30.0f, colors::ink);
    banner._taskCount = &ui::AddLine(details, " ", 28.0f, colors::softInk);
    return banner;
}

void MilestoneCompleteMessagePopUp::WhenEnabled() {
    career::MilestoneManager::OnTaskFinished.Add(this, &MilestoneCompleteMessagePopUp::OnMilestoneTaskCompleted);
}

void MilestoneCompleteMessagePopUp::WhenDisabled() {
    career::MilestoneManager::OnTaskFinished.Remove(this, &MilestoneCompleteMessagePopUp::OnMilestoneTaskCompleted);
    // The banner may be disabled halfway through its sequence, before the callback that releases
    // the toasts.
    ui::HoldToastsBack(false);
}

void MilestoneCompleteMessagePopUp::OnMilestoneTaskCompleted(const TaskSO& task) {
    constexpr int quietRides = 2;
    // With 0 or 1 finished rides the news is dropped, not kept for later.
    if (career::PlayerData::Instance()->noOfTripFinishCount < quietRides) {
        return;
    }
    // The task is done, so its target stands on both sides: one that is formatted as 5 reads "5 /
    // 5".
    const std::string target = foundation::CashFormatUtility::ToCashFormat(task.taskProgressCount);
    _taskText->SetText(task.taskDescription);
    _taskCount->SetText(target + " / " + target);
    // A task whose icon text matches no known icon gets the trophy.
    _icon->SetSprite(ui::GetIcon(FromText<ui::Icon>(task.taskIcon).value_or(ui::Icon::Trophy)));
    // Takes down a banner that still shows; EachFrame brings up the new one. There is one set of
    // texts and one flag, so of two tasks finished before the next showing, the later one is told.
    Hide();
    _isDue = true;
}

// What he has bought for the task may be celebrated first.
void MilestoneCompleteMessagePopUp::EachFrame() {
    constexpr float calm = 0.5f; // seconds
    const bool mustWait = ui::FocusArea::WantsQuiet();
    // Counts only while a banner is due and nothing asks for quiet; either condition failing
    // starts the count again from zero. After 0.4 seconds of calm, one busy frame means waiting
    // the full half second anew. Unscaled time keeps it counting when the game's time is slowed or
    // stopped.
    _calmFor = mustWait || !_isDue ? 0.0f : _calmFor + Time::GetUnscaledDelta();
    // A banner that is interrupted goes away at once and is due again. Its texts are still set, so
    // it later plays from the beginning.
    if (mustWait && _animeSeq) {
        Hide();
        _isDue = true;
    } else if (_calmFor > calm) {
        _isDue = false;
        Play();
    }
}

void MilestoneCompleteMessagePopUp::Hide() {
    if (_animeSeq) {
        _animeSeq->Kill();
        // A sequence killed partway has not reached its last callback, so the toasts are released
        // here.
        ui::HoldToastsBack(false);
    }
    strip->SetAnchoredPosition({0, hiddenAt});
}

// Down, wide, with the details; and back after three seconds. What was bought for the task is told after that.
void MilestoneCompleteMessagePopUp::Play() {
    ui::HoldToastsBack(true);
    // An earlier run may have been killed at any point, leaving the strip wide, the title raised
    // or the details visible, so all three are set back.
    strip->SetSizeDelta(narrow);
    _milestoneTitle->SetAnchoredPosition({});
    _detailCanvas->alpha = 0.0f;
    _animeSeq = &Sequence::Create(this);
    _animeSeq->SetUnscaled();
    _animeSeq->Append(AnchoredMoveYTo(*strip, shownAt, 0.35f).SetEase(Ease::OutExpo));
    _animeSeq->Append(SizeTo(*strip, wide, 0.35f).SetEase(Ease::OutBack));
    _animeSeq->Append(AnchoredMoveYTo(*_milestoneTitle, 26.0f, 0.35f).SetEase(Ease::OutExpo));
    // Join runs beside the step before it, Append after it. In all the banner takes 4.8 seconds:
    // three steps of 0.35, the wait of 3, and three of 0.25.
    _animeSeq->Join(FadeTo(*_detailCanvas, 1.0f, 0.35f));
    _animeSeq->AppendInterval(3.0f);
    _animeSeq->Append(FadeTo(*_detailCanvas, 0.0f, 0.25f));
    _animeSeq->Join(AnchoredMoveYTo(*_milestoneTitle, 0.0f, 0.25f).SetEase(Ease::OutExpo));
    _animeSeq->Append(SizeTo(*strip, narrow, 0.25f));
    _animeSeq->Append(AnchoredMoveYTo(*strip, hiddenAt, 0.25f).SetEase(Ease::InExpo));
    _animeSeq->AppendCallback([] { ui::HoldToastsBack(false); });
}

} // namespace gameflow

#include "game/gameflow/ride/DepotOpening.h"

#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/cameras/InGameWarehouseCutscene.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/markers/TileMarkers.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(CutSceneCanvas)

static constexpr float barHeight = 130.0f;

CutSceneCanvas& CutSceneCanvas::Add(Scene& scene) {
    SceneObject& object = scene.AddObject("Opening");
    object.AddComponent<Canvas>().order = 12; // over the HUD
    CutSceneCanvas& canvas = object.AddComponent<CutSceneCanvas>();
    canvas.topBar = &ui::AddFilmBar(object, true, barHeight);
    canvas.bottomBar = &ui::AddFilmBar(object, false, barHeight);
    canvas.topBar->SetAnchoredPosition({0, barHeight});
    canvas.bottomBar->SetAnchoredPosition({0, -barHeight});

    Image& all = object.AddChild("Continue").AddComponent<Image>();
    all.SetColor(Color::Black().WithAlpha(0.0f));
    all.GetComponent<RectTransform>()->Stretch();
    SceneObject& controls = all.GetObject();
    controls.AddComponent<ui::FocusArea>();
    canvas._group = &controls.AddComponent<CanvasGroup>();
    controls.AddComponent<Button>().OnClicked.Add(&canvas, [&canvas] { canvas.OnSkipBtnClicked.Raise(); });
    canvas.tapToContinue = &ui::AddText(controls, {}, ui::TextKind::Title, ui::colors::snow);
    ui::SayForHands(*canvas.tapToContinue, "Tap to continue", "", ""); // the button names the key
    ui::CenterText(*canvas.tapToContinue);
    canvas.tapToContinue->GetComponent<RectTransform>()->Place({0.5f, 0}, {0, (barHeight - 60) / 2}, {700, 60});
    constexpr Vector2 size{260, ui::controlHeight};
    Button& skip = ui::AddButton(controls, "Skip", ui::ButtonKind::Dark, ui::Icon::Forward);
    skip.GetComponent<RectTransform>()->Place({1, 0}, {-40, (barHeight - size.y) / 2}, size);
    ui::AddMenuKey(skip, ui::MenuKey::Yes);
    skip.OnClicked.Add(&canvas, [&canvas] { canvas.OnSkipBtnClicked.Raise(); });
    canvas._group->Show(false);
    return canvas;
}

void CutSceneCanvas::Show(bool isShown) {
    constexpr float in = 0.1f, out = 0.25f, pulse = 0.75f; // seconds
    const auto slide = [isShown](RectTransform& bar, float away) {
        Tweens::KillOf(bar);
        AnchoredMoveYTo(bar, isShown ? 0.0f : away, isShown ? in : out)
            .SetEase(isShown ? Ease::InExpo : Ease::OutExpo)
            .SetUnscaled();
    };
    slide(*topBar, barHeight);
    slide(*bottomBar, -barHeight);
    _group->Show(isShown);
    Tweens::KillOf(*tapToContinue);
    tapToContinue->SetColor(ui::colors::snow.WithAlpha(0.0f));
    if (isShown) {
        FadeTo(*tapToContinue, 1.0f, pulse).SetEase(Ease::InOutSine).SetLoops(-1, LoopKind::PingPong).SetUnscaled();
    }
}

// --- The shots ---

namespace {

// In a yard: metres along the way through it, from the middle of its road, and above the asphalt.
struct YardPlace {
    float along, across, up;
};

struct YardShot {
    YardPlace from, to, lookAt;
    float seconds;
};

// First the whole yard, from above its closed gate. Then the buses in the hall, from beside the footpath: from above it
// the heads of passers-by would fill the picture. At last the bus that waits, seen through the gate.
constexpr YardShot shots[] = {
    {{34, 10, 13}, {24, 17, 8}, {-8, 26, 0}, 3.0f},
    {{0.4f, 29.9f, 2.1f}, {-2.6f, 29.9f, 1.9f}, {-28, 31, 1.5f}, 2.6f},
    {{28, 20.4f, 1.2f}, {24, 20.4f, 1.6f}, {8, 20.4f, 2.0f}, 2.6f},
};

void AddOpening(SceneObject& root, const world::TilePlan& plan, const world::PlannedForecourt& court) {
    SceneObject& object = world::GetStart(root, plan, court).GetObject().AddChild("Opening");
    const auto at = [&](const YardPlace& place) {
        return plan.InYard(court, place.along, place.across) + Vector3{0, place.up, 0};
    };
    auto& timeline = object.AddComponent<cameras::CutsceneTimeline>();
    for (const YardShot& shot : shots) {
        SceneObject& place = object.AddChild("Shot");
        place.SetPose(at(shot.from), Quaternion::LookRotation(at(shot.lookAt) - at(shot.to)));
        auto& camera = place.AddComponent<VirtualCamera>();
        camera.lens.fieldOfView = 46.0f;
        camera.SetEnabled(false);
        timeline.shots.push_back(
            {&camera, shot.seconds, object.GetRotation().Inverse() * (at(shot.to) - at(shot.from))});
    }
    object.AddComponent<cameras::InGameWarehouseCutscene>().timeline = &timeline;
}

} // namespace

void FitDepotOpenings() {
    [[maybe_unused]] static const Token listener = world::FitYards(world::ForecourtKind::Depot, &AddOpening);
}

} // namespace gameflow

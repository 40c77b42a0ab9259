#include "game/menus/career/FestiveParts.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/Theme.h"
#include "game/ui/painting/Festive.h"

#include <algorithm>
#include <cmath>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(FitInside)
COMPONENT_CODE(Sway)
COMPONENT_CODE(Turning)

// --- Room ---

void FitInside::EachLateFrame() {
    const Vector2 room = GetObject().GetParent()->GetComponent<RectTransform>()->GetSize();
    const float scale = std::min({room.x / size.x, room.y / size.y, largest});
    if (std::abs(GetObject().GetLocalScale().x - scale) > 0.001f) {
        GetObject().SetLocalScale({scale, scale, 1});
    }
}

SceneObject& AddStage(SceneObject& root, Vector4 room, Vector2 size) {
    SceneObject& free = root.AddChild("Room");
    free.AddComponent<RectTransform>().Stretch(room.x, room.y, room.z, room.w);
    SceneObject& stage = free.AddChild("Stage");
    stage.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 0}, size);
    stage.AddComponent<FitInside>().size = size;
    return stage;
}

void AddGarland(SceneObject& root) {
    constexpr float width = 1320.0f;
    SceneObject& garland = root.AddChild("Garland");
    garland.AddComponent<RectTransform>().Place({0.5f, 1}, {0, 12}, {2 * width, 210});
    for (const float side : {-1.0f, 1.0f}) {
        AddPainted(garland, "Marigolds", [] { return PaintGarland(static_cast<int>(width)); }, {width, 210})
            .GetComponent<RectTransform>()
            ->Place({0.5f, 1}, {side * width / 2, 0}, {width, 210});
    }
}

// --- Motion ---

void Sway::EachFrame() {
    const float turn = 2.0f * pi * (static_cast<float>(Time::GetNow()) / seconds + phase);
    GetObject().SetLocalRotation(Quaternion::Euler(0, 0, degrees * std::sin(turn)));
}

void Turning::EachFrame() {
    GetObject().SetLocalRotation(GetObject().GetLocalRotation() *
                                 Quaternion::Euler(0, 0, degreesASecond * Time::GetDelta()));
}

Tween& PopIn(SceneObject& object, float delay, float seconds) {
    Tweens::KillOf(object);
    object.SetLocalScale({0, 0, 1});
    return ScaleTo(object, Vector3::One(), seconds).SetDelay(delay).SetEase(Ease::OutBack).SetUnscaled();
}

std::string ToClockText(TimeSpan left) {
    return Format("{0:D2}:{1:D2}:{2:D2}", static_cast<int>(left.GetTotalHours()), left.GetMinutes(), left.GetSeconds());
}

} // namespace menus

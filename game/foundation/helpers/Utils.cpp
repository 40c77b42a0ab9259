#include "game/foundation/helpers/Utils.h"

#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiTweens.h"

using namespace engine;

namespace foundation {

// --- Canvas groups ---

// Fades go on while the world is held: what they show and hide are menus.
Ref<Tween> Utils::CanvasUpdate(Group canvasGroup, float value, float fadeTime) {
    if (!canvasGroup) {
        return {};
    }
    Tweens::KillOf(*canvasGroup);
    canvasGroup->interactable = value != 0.0f;
    canvasGroup->blocksPointers = value != 0.0f;
    return &FadeTo(*canvasGroup, value, fadeTime).SetUnscaled();
}

Ref<Tween> Utils::CanvasUpdate(float value, const Groups& canvasGroups) {
    constexpr float fadeTime = 0.25f;
    Ref<Tween> last;
    for (const Group& group : canvasGroups) {
        last = CanvasUpdate(group, value, fadeTime);
    }
    return last;
}

void Utils::CanvasUpdate_(Group canvasGroup, float value) {
    if (!canvasGroup) {
        return;
    }
    Tweens::KillOf(*canvasGroup);
    canvasGroup->alpha = value;
    canvasGroup->interactable = value == 1.0f;
    canvasGroup->blocksPointers = value == 1.0f;
}

void Utils::CanvasUpdate_(const Groups& canvasGroups, float value) {
    for (const Group& group : canvasGroups) {
        CanvasUpdate_(group, value);
    }
}

// --- Texts ---

std::string Utils::TimeFormat(double seconds) {
    const TimeSpan span = TimeSpan::FromSeconds(seconds);
    const int days = span.GetDays();
    const int hours = span.GetHours();
    const int minutes = span.GetMinutes();
    const int wholeSeconds = span.GetSeconds();
    if (days >= 1) {
        return hours < 1 ? Format("{0}d", days) : Format("{0}d {1}h", days, hours);
    }
    if (hours >= 1) {
        return minutes < 1 ? Format("{0}h", hours) : Format("{0}h {1}m {2}s", hours, minutes, wholeSeconds);
    }
    if (minutes >= 1) {
        return wholeSeconds < 1 ? Format("{0}m", minutes) : Format("{0}m {1}s", minutes, wholeSeconds);
    }
    return wholeSeconds >= 1 ? Format("{0}s", wholeSeconds) : "0";
}

} // namespace foundation

#pragma once
// Utils: canvas groups that fade or switch, and durations as short texts.

#include "engine/animation/Tween.h"

#include <string>
#include <vector>

namespace engine {
class CanvasGroup;
}

namespace foundation {

class Utils {
public:
    using Group = engine::Ref<engine::CanvasGroup>;
    using Groups = std::vector<Group>;

    // Fades the group, in place of fades that run on it. It takes input from now on, unless it goes to 0. Gives none
    // for a missing group.
    static engine::Ref<engine::Tween> CanvasUpdate(Group canvasGroup, float value, float fadeTime);
    // All of them in 0.25 s. Gives the tween of the last one.
    static engine::Ref<engine::Tween> CanvasUpdate(float value, const Groups& canvasGroups);

    // At once; it takes input only at 1.
    static void CanvasUpdate_(Group canvasGroup, float value);
    static void CanvasUpdate_(const Groups& canvasGroups, float value);

    // "1d 4h", "2h 5m 10s", "5m", "12s"; "0" for less than a second.
    static std::string TimeFormat(double seconds);
};

} // namespace foundation

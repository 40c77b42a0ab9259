/*
 * Fades or switches canvas groups, calculates with numbers, fits sprites into a size and scales
 * objects in turn. Both ways of setting a canvas group first end the tweens that run on it, then
 * set its alpha and input through SetCanvasGroupStatus. The versions for several groups call the
 * one for a single group. Motions are handed to the engine's tweens and go on after the call has
 * returned.
 */
#include "game/foundation/helpers/Utils.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/helpers/CanvasGroups.h"
#include "game/foundation/helpers/Numbers.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using namespace engine;

namespace foundation {

// --- Canvas groups ---

// Fades go on while the world is held: what they show and hide are menus.
Ref<Tween> Utils::CanvasUpdate(Group canvasGroup, float value, float fadeTime) {
    if (!canvasGroup) {
        return {};
    }
    Tweens::KillOf(*canvasGroup);
    // Only the input switches here. The alpha keeps its present value, so the tween goes on from
    // there without a jump.
    SetCanvasGroupStatus(canvasGroup, canvasGroup->alpha, value != 0.0f, value != 0.0f);
    return &FadeTo(*canvasGroup, value, fadeTime).SetUnscaled();
}

Ref<Tween> Utils::CanvasUpdate(float value, const Groups& canvasGroups) {
    constexpr float fadeTime = 0.25f;
    Ref<Tween> last;
    for (const Group& group : canvasGroups) {
        // The fades start together. If the last group is missing the result is empty, even though
        // others fade.
        last = CanvasUpdate(group, value, fadeTime);
    }
    return last;
}

void Utils::CanvasUpdate_(Group canvasGroup, float value) {
    if (!canvasGroup) {
        return;
    }
    Tweens::KillOf(*canvasGroup);
    // Compares with exactly 1: a group at 0.5 takes no input here, while CanvasUpdate gives input
    // at any value but 0.
    SetCanvasGroupStatus(canvasGroup, value, value == 1.0f, value == 1.0f);
}

void Utils::CanvasUpdate_(const Groups& canvasGroups, float value) {
    for (const Group& group : canvasGroups) {
        CanvasUpdate_(group, value);
    }
}

// --- Numbers ---

int Utils::RemapInt(float value, float from1, float to1, float from2, float to2) {
    return TruncateToInt(Remap(value, from1, to1, from2, to2));
}

double Utils::GetPercentage(double value, double baseValue) {
    return baseValue == 0.0 ? 0.0 : value / baseValue * 100.0;
}

int Utils::FindClosestIndex(std::span<const float> list, float target) {
    if (list.empty()) {
        throw std::out_of_range("There is no value to be the closest.");
    }
    // Among equals min_element keeps the first: for the values 1 and 3 and a target of 2 the
    // answer is place 0.
    const auto closest = std::ranges::min_element(list, {}, [target](float value) { return std::abs(value - target); });
    return static_cast<int>(closest - list.begin());
}

// --- Lists, pictures, motions ---

void Utils::LogListTooShort() { GameDebug::LogError("List Count Less then _maxCount"); }

void Utils::AssignSprite(Image& image, Ref<Sprite> sprite, float maxSize) {
    if (!sprite) {
        return;
    }
    const Vector2 size = sprite->GetSize();
    image.SetSprite(sprite);
    // One factor for both sides keeps the proportions: 200 x 100 with a maxSize of 50 becomes 50 x
    // 25.
    image.GetComponent<RectTransform>()->SetSizeDelta(size * (maxSize / std::max(size.x, size.y)));
}

void Utils::Scale(std::span<const Ref<SceneObject>> objects, float totalTime, Vector3 target,
                  std::function<void()> onComplete, Ease ease) {
    constexpr float firstStart = 0.1f;
    constexpr float duration = 0.15f;
    // Without a total time the callback runs inside this call, before the first object is given
    // its tween.
    if (onComplete && totalTime == 0.0f) {
        onComplete();
    } else if (onComplete) {
        CallLater(nullptr, totalTime, std::move(onComplete)).SetUnscaled();
    }
    // The time between the first start and the last. For 4 objects in 1 s it is 0.75, so the gap
    // is 0.25: they start at 0.1, 0.35, 0.6 and 0.85, and the last ends at 1.
    const float spread = totalTime - firstStart - duration;
    // One object alone has no gap, and the check keeps the divisor above 0.
    const float gap = objects.size() > 1 ? spread / static_cast<float>(objects.size() - 1) : 0.0f;
    for (std::size_t i = 0; i < objects.size(); ++i) {
        if (objects[i]) {
            ScaleTo(*objects[i], target, duration).SetDelay(firstStart + gap * static_cast<float>(i)).SetEase(ease);
        }
    }
}

} // namespace foundation

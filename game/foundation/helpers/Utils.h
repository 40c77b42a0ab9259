#pragma once
// Utils: a second box of small helpers: canvas groups that fade or switch, places on the screen, numbers, short texts,
// random picks.
//
// What the engine does itself has no second name here: waits are Seconds() and CallLater(), filling images FillTo(),
// the size of a rectangle GetSize(), ids NewGuid().

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "game/foundation/structures/MinMax.h"

#include <algorithm>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Camera;
class CanvasGroup;
class Image;
class RectTransform;
class Sprite;
} // namespace engine

namespace foundation {

GAME_ENUM(ScreenSide, int, Left, Right, Bottom, Top)

class Utils {
public:
    using Group = engine::Ref<engine::CanvasGroup>;
    using Groups = std::vector<Group>;
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;

    // --- Canvas groups; new code uses CanvasGroup::Show and FadeTo ---

    // Fades the group, in place of fades that run on it. It takes input from now on, unless it goes to 0. Gives none
    // for a missing group.
    static engine::Ref<engine::Tween> CanvasUpdate(Group canvasGroup, float value, float fadeTime);
    // All of them in 0.25 s. Gives the tween of the last one.
    static engine::Ref<engine::Tween> CanvasUpdate(float value, const Groups& canvasGroups);

    // At once; it takes input only at 1.
    static void CanvasUpdate_(Group canvasGroup, float value);
    static void CanvasUpdate_(const Groups& canvasGroups, float value);

    // --- Places on the screen, in pixels ---

    // In which half the rectangle lies; one in the middle counts as left and at the bottom.
    static ScreenSide GetScreenSideX(const engine::RectTransform& rect);
    static ScreenSide GetScreenSideY(const engine::RectTransform& rect);
    // The middle of the screen, seen from the rectangle.
    static Vector2 GetScreenPositionFromRect(const engine::RectTransform& rect);
    static Vector2 GetScreenPositionRect(const engine::RectTransform& rect); // its middle
    static bool IsWithinScreenBounds(Vector2 screenPosition);                // edges included

    // The element's anchored position, moved so that all of it lies inside the border.
    static Vector2 GetBoundaryPositionForRect(const engine::RectTransform& border,
                                              const engine::RectTransform& element);
    // Moves a point of the world across the picture by a share of its size. A point behind the camera stays.
    static Vector3 GetWorldPositionOffsetByScreenRelative(engine::Ref<engine::Camera> camera, Vector3 worldPosition,
                                                          Vector2 screenRelativeOffset);

    // --- Points ---

    static Vector3 FindCenterPoint(std::span<const Vector3> points); // of at least one
    // The first of the nearest ones; -1 when there are none.
    static int GetClosestIndex(Vector3 point, std::span<const Vector3> points);
    // Where the point lies along the way from start to end, 0..1.
    static float InverseLerp(Vector3 start, Vector3 end, Vector3 point);
    // Up to `range` metres away along each axis of the ground, and at least `min` unless that is -1. Throws
    // std::invalid_argument when `min` is larger than `range`.
    static Vector3 GetRandomPointInWorld(Vector3 center, float range, float min, float height);

    // --- Numbers ---

    // As Remap, cut to a whole number.
    static int RemapInt(float value, float from1, float to1, float from2, float to2);
    static double GetPercentage(double value, double baseValue); // 0 of nothing
    static double CalculatePercentage(double value, double percentage) { return percentage / 100.0 * value; }
    // The first of the closest ones. Throws std::out_of_range when there are none.
    static int FindClosestIndex(std::span<const float> list, float target);

    // Anywhere in the range, both ends included.
    static float Random(const MinMax<float>& range) {
        return engine::Random::Shared().Range(range.minValue, range.maxValue);
    }

    // --- Texts ---

    // "1d 4h", "2h 5m 10s", "5m", "12s"; "0" for less than a second.
    static std::string TimeFormat(double seconds);
    // "9999", "10K", "999K"; from a million on in lakhs: "12L".
    static std::string CurrencyFormat(std::int64_t count);
    // For labels: the first colour when the condition holds.
    static std::string ColorText(std::string_view text, bool condition, std::string_view color1,
                                 std::string_view color2);
    // Up to 32 hexadecimal digits.
    static std::string RandomString(int count);
    // As a part of an address. Blanks are %20.
    static std::string EscapeURL(std::string_view text);

    // --- Lists, pictures, motions ---

    // Draws `maxCount` items that aren't in `excluded`, each once unless it may repeat. Fewer when there are no more;
    // none, and an error in the log, when the whole list is too short.
    template <class T>
    static std::vector<T> GetRandomItemsInList(const std::vector<T>& list, int maxCount, const std::vector<T>& excluded,
                                               bool canRepeat);

    // In the picture's proportions, with its longer side as long as this. None is ignored.
    static void AssignSprite(engine::Image& image, engine::Ref<engine::Sprite> sprite, float maxSize);

    // Scales one after the other, evenly spread, so that the last one is done after `totalTime` seconds. Missing ones
    // keep their turn. `onComplete` comes by the real clock.
    static void Scale(std::span<const engine::Ref<engine::SceneObject>> objects, float totalTime, Vector3 target,
                      std::function<void()> onComplete = {}, engine::Ease ease = engine::defaultEase);

    // Opens the player's mail with a letter to the support that says what he plays on. False when there is no mail.
    static bool SendSupportEmail();

private:
    static void LogListTooShort();
};

template <class T>
std::vector<T> Utils::GetRandomItemsInList(const std::vector<T>& list, int maxCount, const std::vector<T>& excluded,
                                           bool canRepeat) {
    if (static_cast<int>(list.size()) < maxCount) {
        LogListTooShort();
        return {};
    }
    std::vector<T> eligible = list;
    std::erase_if(eligible, [&](const T& item) { return std::ranges::find(excluded, item) != excluded.end(); });
    std::vector<T> picked;
    while (static_cast<int>(picked.size()) < maxCount && !eligible.empty()) {
        picked.push_back(eligible[engine::Random::Shared().Range(0, static_cast<int>(eligible.size()))]);
        if (!canRepeat) {
            std::erase(eligible, T(picked.back()));
        }
    }
    return picked;
}

} // namespace foundation

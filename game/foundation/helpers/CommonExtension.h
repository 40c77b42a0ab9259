#pragma once
// CommonExtension: small helpers for texts, ranges, tags and rectangles.

#include "engine/core/Object.h"

#include <string>
#include <string_view>

namespace engine {
class RectTransform;
class SceneObject;
} // namespace engine

namespace foundation {

class CommonExtension {
public:
    // From the range from1..from2 to the range to1..to2, never beyond its ends.
    static float Remap(float value, float from1, float from2, float to1, float to2);

    // "Quick Job" -> "quick_job", "MainMenu2Screen" -> "main_menu2_screen", "HUDScreen" -> "hudscreen"
    static std::string ToSnakeCase(std::string_view text);

    // The first below `parent` with this tag, depth first; null when there is none.
    static engine::SceneObject* GetChildWithTag(const engine::SceneObject& parent, std::string_view tag);

    // Moves the rectangle's anchored place into the reference.
    static void SetRectPositionInScreen(engine::RectTransform& rect, const engine::RectTransform& reference);
};

} // namespace foundation

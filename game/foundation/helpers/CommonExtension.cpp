/*
 * Helpers that work on their arguments alone and keep no state between calls.
 */
#include "game/foundation/helpers/CommonExtension.h"

#include "engine/core/Text.h"
#include "engine/ui/RectTransform.h"

#include <cctype>

namespace foundation {

using namespace engine;

// Takes both ends of the source range first, then both of the target, unlike
// CommonFunctions::Remap. Remap(15, 0, 10, 0, 100) stops at 100.
float CommonExtension::Remap(float value, float from1, float from2, float to1, float to2) {
    return Lerp(to1, to2, InverseLerp(from1, from2, value));
}

std::string CommonExtension::ToSnakeCase(std::string_view text) {
    std::string snake;
    char previous = '\0';
    for (const char character : text) {
        const bool isBlank = std::isspace(static_cast<unsigned char>(character));
        const bool isCapital = character >= 'A' && character <= 'Z';
        const bool followsWord = (previous >= 'a' && previous <= 'z') || (previous >= '0' && previous <= '9');
        // A run of blanks gives one underscore, and a capital after a blank adds no second. A
        // capital after another capital adds none either, which keeps "HUD" together.
        if ((isBlank && previous != ' ') || (isCapital && followsWord)) {
            snake += '_';
        }
        if (!isBlank) {
            snake += character;
        }
        previous = isBlank ? ' ' : character;
    }
    return ToLower(snake);
}

SceneObject* CommonExtension::GetChildWithTag(const SceneObject& parent, std::string_view tag) {
    for (SceneObject* child : parent.GetChildren()) {
        if (child->GetTag() == tag) {
            return child;
        }
        if (SceneObject* found = GetChildWithTag(*child, tag)) {
            return found;
        }
    }
    return nullptr;
}

// Borrows the reference as parent so that the anchored position is measured against it, clamps
// that to half its size either way, then restores the old parent. A reference 200 wide allows x
// from -100 to 100.
void CommonExtension::SetRectPositionInScreen(RectTransform& rect, const RectTransform& reference) {
    SceneObject& object = rect.GetObject();
    SceneObject* parent = object.GetParent();
    const Vector2 half = reference.GetSize() * 0.5f;
    object.SetParent(&reference.GetObject());
    const Vector2 place = rect.GetAnchoredPosition();
    rect.SetAnchoredPosition({Clamp(place.x, -half.x, half.x), Clamp(place.y, -half.y, half.y)});
    object.SetParent(parent);
}

} // namespace foundation

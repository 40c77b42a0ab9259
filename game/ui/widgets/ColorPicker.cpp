/*
 * Draws a colour wheel with a material and turns presses, drags and keys into hue, saturation and
 * value. A press decides whether the ring or the square is held, and Take then reads the colour
 * from the place of the finger. Keys change h, s and v directly. Both ways end in ApplyColor,
 * which updates the material and raises OnColorChanged.
 */
#include "game/ui/widgets/ColorPicker.h"

#include "engine/input/Input.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace ui {

COMPONENT_CODE(ColorPicker)

// Shares of the wheel's size, from its middle; its outer edge is at a half.
static constexpr float hueCircleInner = 0.405f;
// Half a side of the square: its corners are about 0.37 from the middle, so they stay within the
// ring, which begins at 0.405.
static constexpr float svSquareSize = 0.262f;

ColorPicker& AddColorWheel(SceneObject& parent, float size) {
    Image& image = parent.AddChild("Color Wheel").AddComponent<Image>();
    // Each wheel needs a material of its own, since the chosen colour is kept in its values.
    image.material = Material::Create("colorpicker", "Color Picker");
    image.material->values.SetFloat("_HueCircleInner", hueCircleInner);
    image.material->values.SetFloat("_SVSquareSize", svSquareSize);
    FixSize(image, {size, size});
    image.box.radius = size / 2; // for whatever is drawn around it
    image.GetObject().AddComponent<Selectable>().pressedColor = Color::White();
    return image.GetObject().AddComponent<ColorPicker>();
}

void ColorPicker::SetColor(Color color) {
    color.ToHsv(h, s, v);
    ApplyColor();
}

void ColorPicker::SetHSVValue(float hue, float saturation, float value) {
    h = hue;
    s = saturation;
    v = value;
    GetComponent<Image>()->material->values.SetVector("_HSV", Vector3{h, s, v});
}

void ColorPicker::ApplyColor() {
    SetHSVValue(h, s, v);
    OnColorChanged.Raise(GetColor(), h, s, v);
}

// --- Keys ---

void ColorPicker::TurnHue(float steps) {
    constexpr float around = 36.0f;
    // A step is a 36th of the circle. The added 1 keeps the sum from going below 0, where fmod
    // would return a negative hue: one step back from 0 gives about 0.972.
    h = std::fmod(h + steps / around + 1.0f, 1.0f);
    ApplyColor();
}

// From the full colour over pale and dark ones to greys.
void ColorPicker::TakeNextShade() {
    static constexpr std::array<Vector2, 9> shades{
        {{1, 1}, {0.6f, 1}, {0.3f, 1}, {1, 0.7f}, {0.6f, 0.7f}, {0.3f, 0.7f}, {1, 0.4f}, {0.5f, 0.4f}, {0, 0.9f}}};
    const auto getDistance = [this](Vector2 shade) { return Distance(shade, {s, v}); };
    // The present colour needn't be one of the shades: the search starts from the closest, so s
    // 0.9 and v 1 count as the first and lead to 0.6 and 1. After the last comes the first again.
    const auto nearest = std::ranges::min_element(shades, {}, getDistance);
    const Vector2 next = nearest + 1 == shades.end() ? shades.front() : *(nearest + 1);
    s = next.x;
    v = next.y;
    ApplyColor();
}

// --- Fingers ---

// The middle is at (0, 0), the edges of the largest square in the rectangle are a half away.
bool ColorPicker::TryFind(const PointerEvent& event, Vector2& place) const {
    const RectTransform& area = *GetComponent<RectTransform>();
    Vector2 local;
    if (!area.ScreenToLocal(event.position, local)) {
        return false;
    }
    const Rect rect = area.GetRect();
    // Dividing by the shorter side keeps the ring round: in an area of 400 by 300, a point 150
    // from the middle is at 0.5 in either direction.
    place = (local - rect.GetCenter()) / std::min(rect.GetSize().x, rect.GetSize().y);
    return true;
}

void ColorPicker::WhenPointerDown(PointerEvent& event) {
    Vector2 place;
    if (!TryFind(event, place)) {
        return;
    }
    const float far = place.Length();
    if (far < 0.5f && far > hueCircleInner) {
        pointerDownLocation = PointerDownLocation::HueCircle;
    } else if (std::fabs(place.x) <= svSquareSize && std::fabs(place.y) <= svSquareSize) {
        pointerDownLocation = PointerDownLocation::SvSqaure;
    } else {
        return;
    }
    Take(place);
}

void ColorPicker::WhenDragged(PointerEvent& event) {
    // The part that was pressed stays the one that is held, so a finger may leave the ring and
    // still turn the hue.
    if (Vector2 place; pointerDownLocation != PointerDownLocation::OutSide && TryFind(event, place)) {
        Take(place);
    }
}

void ColorPicker::WhenPointerUp(PointerEvent& /*event*/) { pointerDownLocation = PointerDownLocation::OutSide; }

void ColorPicker::Take(Vector2 place) {
    if (pointerDownLocation == PointerDownLocation::HueCircle) {
        // atan2 gives half a turn to either side of 0; adding 1 and taking the rest makes that 0
        // to 1, so a quarter turn below 0 becomes 0.75.
        h = std::fmod(std::atan2(place.y, place.x) / (2 * pi) + 1.0f, 1.0f);
    } else {
        // From the left edge to the right one is 0 to 1: an x of 0.131 gives 0.393 / 0.524 = 0.75.
        // Beyond the edges the clamp holds the last value.
        s = Clamp01((place.x + svSquareSize) / (2 * svSquareSize));
        v = Clamp01((place.y + svSquareSize) / (2 * svSquareSize));
    }
    ApplyColor();
}

void ColorPicker::EachFrame() {
    const bool isShadeWished = Input::WasKeyPressed(Key::R) || Input::WasPressed(GamepadButton::West);
    // R may also be a letter that is being typed, and other wheels may be on the screen, so typing
    // and focus are both checked.
    if (isShadeWished && !Input::isTyping && FocusArea::GetFocus() == GetComponent<Selectable>()) {
        TakeNextShade();
    }
    const Vector2 size = GetComponent<RectTransform>()->GetRect().GetSize();
    GetComponent<Image>()->material->values.SetFloat("_AspectRatio", size.x / std::max(size.y, 1.0f));
}

} // namespace ui

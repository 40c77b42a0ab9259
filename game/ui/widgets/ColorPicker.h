#pragma once
// ColorPicker: a ring of all hues with a square of their shades in it, to choose a free colour from.
//
//   ColorPicker& picker = ui::AddColorWheel(paper, 300.0f);
//   picker.SetHSVValue(0.1f, 0.9f, 0.8f);                                 // shows a colour, silently
//   picker.OnColorChanged.AddAuthored(&screen, &Screen::OnColorPicked);   // while the finger moves
//
// Left and right go around it while it has the focus, and R or the gamepad's west button to the next shade. Enter only
// says that he is done.

#include "engine/core/Event.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"

namespace ui {

GAME_ENUM(PointerDownLocation, int, HueCircle, SvSqaure, OutSide)

class ColorPicker : public engine::Component {
    COMPONENT(ColorPicker, Component)

public:
    engine::Color GetColor() const { return engine::Color::FromHsv(h, s, v); }
    void SetColor(engine::Color color); // raises the event, SetHSVValue doesn't
    void SetHSVValue(float hue, float saturation, float value);
    void TurnHue(float steps);
    void TakeNextShade();

    float h = 0.0f;
    float s = 0.0f;
    float v = 0.0f;
    engine::Event<engine::Color, float, float, float> OnColorChanged; // with h, s and v
    PointerDownLocation pointerDownLocation = PointerDownLocation::HueCircle;
    FIELDS(h, s, v, OnColorChanged, pointerDownLocation)

private:
    void WhenPointerDown(engine::PointerEvent& event);
    void WhenDragged(engine::PointerEvent& event);
    void WhenPointerUp(engine::PointerEvent& event);
    void EachFrame();
    bool TryFind(const engine::PointerEvent& event, engine::Vector2& place) const;
    void Take(engine::Vector2 place);
    void ApplyColor();
};

ColorPicker& AddColorWheel(engine::SceneObject& parent, float size);

} // namespace ui

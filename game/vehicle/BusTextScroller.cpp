/*
 * Paints a text once into a texture and then moves it by handing a new place to the material.
 * SetText measures the text and puts it just out of view; EachFrame shifts it and wraps it round
 * by one period, the text's width and the gap. Places are kept in metres and turned into heights
 * of the sign only in ShowPlace.
 */
#include "game/vehicle/BusTextScroller.h"

#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/SurfacePainter.h"

#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(BusTextScroller)

static constexpr float signHeight = 0.235f; // metres; the picture is as high

// Later calls find the component and return it, so the material is exchanged only once. The bus
// must have a "Body/Destination Sign" with a MeshRenderer.
BusTextScroller& BusTextScroller::Of(SceneObject& bus) {
    SceneObject& sign = *bus.FindChild("Body/Destination Sign");
    if (const Ref<BusTextScroller> there = sign.GetComponent<BusTextScroller>()) {
        return *there;
    }
    BusTextScroller& scroller = sign.AddComponent<BusTextScroller>();
    scroller._lamps = Material::Create("bussign", "Bus Sign");
    scroller._lamps->castsShadow = false;
    sign.GetComponent<MeshRenderer>()->materials = {scroller._lamps};
    return scroller;
}

void BusTextScroller::SetText(std::string text) {
    constexpr int pixels = 64;
    constexpr int longest = 32; // heights of the picture
    constexpr float reach = 0.1f;
    // Lines leave room above and below the letters, which a sign can't spare; most of it above.
    constexpr float foot = -0.02f, top = 1.08f;
    displayText = std::move(text);
    // The picture is 2048 by 64 pixels. WriteField works in heights of it, so a width of 10
    // becomes 10 * 0.235 = 2.35 metres.
    world::SurfacePainter painter(pixels * longest, pixels, Color::Clear(), 1);
    const float width = painter.WriteField(displayText, {reach, foot}, {longest - reach, top}, reach);
    _textWidth = width * signHeight;
    _lamps->values.SetTexture("_MainTex", painter.MakeField());
    // The colour is read here alone; a change to textColor shows with the next SetText.
    _lamps->values.SetColor("_Color", textColor);
    // Moving left, the text's left end starts at the sign's right edge; moving right, its right
    // end starts at the left edge.
    _place = scrollDirection < 0.0f ? displayWidth : -_textWidth;
    ShowPlace();
}

void BusTextScroller::SetSpeed(float speed) { scrollSpeed = std::abs(speed); }

// Zero counts as to the right, so the direction is never 0.
void BusTextScroller::SetDirection(float direction) { scrollDirection = direction < 0.0f ? -1.0f : 1.0f; }

void BusTextScroller::ShowPlace() {
    const float period = _textWidth + loopGap;
    _lamps->values.SetVector("_Text", {_place / signHeight, _textWidth / signHeight, period / signHeight, 0});
}

void BusTextScroller::EachFrame() {
    if (!isScrolling || _textWidth <= 0.0f) {
        return;
    }
    _place += scrollSpeed * scrollDirection * Time::GetDelta();
    const float period = _textWidth + loopGap; // to the next copy, which takes the place of one that has left
    // With a text of 2.35 m and a gap of 0.15 m the period is 2.5 m: a place of -2.36 becomes
    // 0.14, just where the next copy stood, so no jump is seen.
    if (scrollDirection < 0.0f && _place < -_textWidth) {
        _place += period;
    } else if (scrollDirection > 0.0f && _place > displayWidth) {
        _place -= period;
    }
    ShowPlace();
}

} // namespace vehicle

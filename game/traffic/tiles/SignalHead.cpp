/*
 * Puts together what drivers see of a signal: a post, three glowing discs and a countdown, all
 * under one head object. AddSignalHead places the post first, hangs the lamps and digits on it,
 * and then ties them to the TrafficSignal through visual components. The disc is painted in code
 * and shared, so that other signs can use it through AddGlowingLamp with a colour and size of
 * their own.
 */
#include "game/traffic/tiles/SignalHead.h"

#include "game/traffic/control/TrafficLightVisualWrapper.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"

namespace traffic {

using engine::Color;
using engine::SceneObject;
using engine::Vector3;
using world::ModelAsset;

namespace {

constexpr float seenFrom = 320.0f; // metres, by those who come
constexpr float glowSize = 3.0f;   // of the lamp's glow, to its glass

// Bright in the middle, with a glow around it.
engine::Picture PaintLamp() {
    constexpr int size = 64;
    auto picture = engine::Picture::Filled(size, size, Color::Clear());
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            const engine::Vector2 place{(static_cast<float>(x) + 0.5f) / size - 0.5f,
                                        (static_cast<float>(y) + 0.5f) / size - 0.5f};
            // Counts in radii of the glass: the middle of the picture's edge is at 0.5 * 2 * 3 =
            // 3, where the glow has faded to nothing. At 2 glow is 0.5 and alpha 0.4 * 0.25 = 0.1.
            // The corners lie beyond 3, and the clamp keeps them clear.
            const float out = place.Length() * 2 * glowSize; // 1 is the edge of the glass
            const float glow = engine::Clamp01((glowSize - out) / (glowSize - 1));
            picture.SetPixel(x, y, Color::White().WithAlpha(out < 1 ? 1.0f : 0.4f * glow * glow));
        }
    }
    return picture;
}

world::Model BuildLamp() {
    // The square is wider than the glass by the same factor that PaintLamp divides by, so the
    // opaque disc just covers the glass. Both must go on using glowSize.
    constexpr float half = world::signalLampRadius * glowSize;
    world::Model model;
    model.levels.emplace_back().AddBox({}, {2 * half, 2 * half, 0}, Color::White(), 0, engine::BoxSides::front);
    return model;
}

std::shared_ptr<engine::Material> MakeLampMaterial() {
    std::shared_ptr<engine::Material> material = engine::Material::Create("unlit", "Signal Lamp");
    // The glow is partly clear and has to blend with what is behind it.
    material->renderQueue = engine::RenderQueue::transparent;
    material->castsShadow = false;
    material->values.SetColor("_Color", {1.6f, 1.6f, 1.6f, 1}); // outshines what the sun lights
    material->values.SetTexture("_MainTex", engine::Texture::FromPicture(PaintLamp()));
    material->values.SetFloat("_FadesWithin", 5.0f); // the view behind a bus passes close to some
    return material;
}

SceneObject& AddLamp(SceneObject& head, float height, Color color) {
    constexpr float beforeGlass = 0.012f; // metres
    return AddGlowingLamp(head, {0, height, world::signalLampFront + beforeGlass}, engine::Quaternion::Identity(), 1,
                          color);
}

} // namespace

SceneObject& AddGlowingLamp(SceneObject& parent, Vector3 position, engine::Quaternion rotation, float scale,
                            Color color) {
    // Made at the first call and kept from then on. Colour and scale belong to each placement, so
    // one white model serves lamps of all colours.
    static const ModelAsset lamp = [] {
        ModelAsset made = ModelAsset::Make("Lamp", BuildLamp(), MakeLampMaterial(), {seenFrom});
        made.castsShadow = false;
        return made;
    }();
    return lamp.PlaceWithoutColliders(parent, position, rotation, scale, color);
}

void AddSignalHead(SceneObject& parent, TrafficSignal& signal, Vector3 foot, engine::Quaternion rotation) {
    // Its last distance is that of the lamps, so that they don't hang in the air without a post.
    static const ModelAsset post =
        ModelAsset::Make("Signal", world::BuildSignal(-1), world::GetTownMaterial(), {40, 100, seenFrom});
    SceneObject& head = post.Place(parent, foot, rotation);
    auto& lamps = head.AddComponent<SignalVisual>();
    lamps.red = {&AddLamp(head, world::GetSignalLampHeight(0), Color::FromHex(0xFF2A18))};
    lamps.yellow = {&AddLamp(head, world::GetSignalLampHeight(1), Color::FromHex(0xFFB020))};
    lamps.green = {&AddLamp(head, world::GetSignalLampHeight(2), Color::FromHex(0x20F070))};
    lamps.timer = {
        &CountdownDigits::Build(head, {0, world::signalCountdownHeight, world::signalLampFront + 0.005f}, 0.34f)};

    auto& visual = head.AddComponent<TrafficLightVisual>();
    visual._signal = &signal;
    visual._updateTimer = true;
    visual._redTimerColor = Color::FromHex(0xFF4030);
    visual._yellowTimerColor = Color::FromHex(0xFFB830);
    visual._greenTimerColor = Color::FromHex(0x40F080);
    head.AddComponent<TrafficLightVisualWrapper>().signalVisual = {&lamps};
}

} // namespace traffic

#include "game/weatherfx/skylife/FestiveDressing.h"

#include "engine/core/DateTime.h"
#include "engine/core/StoredSettings.h"
#include "engine/maths/Maths.h"
#include "game/weatherfx/skylife/FestiveCalendar.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"

#include <array>
#include <cmath>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(FestiveDressing)

void FestiveDressing::SetGlobal(bool on) {
    _global = on;
    _switched.Raise(on);
}

void FestiveDressing::ResetStatics() {
    _global.reset();
    _switched.Clear();
}

void FestiveDressing::ReadSwitch() {
    SetGlobal(StoredSettings::GetInt("zel_render_gate_zel_ff_festive_dressing_enabled", 1) != 0);
}

void FestiveDressing::Apply(bool on) {
    _isOn = on;
    for (const Ref<SceneObject>& part : _parts) {
        if (part && part->IsActiveSelf() != on) {
            part->SetActive(on);
        }
    }
}

void FestiveDressing::WhenEnabled() {
    _switched.Add(this, &FestiveDressing::Apply);
    Apply(_global.value_or(onWhenUnset));
}

void FestiveDressing::WhenDisabled() { _switched.Remove(this, &FestiveDressing::Apply); }

static constexpr float stringLength = 30.0f; // metres

// Coloured bulbs on a wire that sags, along z. From afar they are dots, and nobody sees the wire.
static MeshData BuildStringOfLights(bool isFar) {
    constexpr int bulbs = 30;
    constexpr float sag = 1.3f;
    constexpr Color dim{0.72f, 0.72f, 0.72f, 1}; // or wet roads would mirror them more than vehicles
    constexpr std::array<std::uint32_t, 5> colors{0xFFA020, 0xFF2848, 0x28C858, 0x3890FF, 0xFFD890};
    constexpr std::array<Vector2, 4> bulb{Vector2{0.0f, -0.19f}, {0.055f, -0.14f}, {0.045f, -0.07f}, {0.015f, 0.0f}};
    constexpr std::array<Vector2, 3> dot{Vector2{0.0f, -0.19f}, {0.055f, -0.12f}, {0.0f, 0.0f}};
    MeshData data;
    std::vector<Vector3> wire;
    for (int i = 0; i <= bulbs; ++i) {
        const float share = static_cast<float>(i) / bulbs;
        wire.push_back({0, -4.0f * sag * share * (1.0f - share), share * stringLength});
        const Color color = dim * Color::FromHex(colors[static_cast<std::size_t>(i) % colors.size()]);
        const std::span<const Vector2> outline = isFar ? std::span<const Vector2>(dot) : bulb;
        data.AddLathe(wire.back(), outline, isFar ? 3 : 6, world::Coat(world::Surface::Lamplight, color));
    }
    if (!isFar) {
        constexpr std::array radius{0.012f};
        data.AddTube(wire, radius, 3, world::Coat(world::Surface::Metal, Color::FromHex(0x20262A)));
    }
    return data;
}

static const world::ModelAsset& GetStringOfLights() {
    static const world::ModelAsset asset = [] {
        world::Model model;
        model.levels = {BuildStringOfLights(false), BuildStringOfLights(true)};
        auto made =
            world::ModelAsset::Make("String of lights", std::move(model), world::GetTownMaterial(), {60, infinity});
        made.castsShadow = false;
        return made;
    }();
    return asset;
}

void FestiveDressing::DecorateStreets(SceneObject& tile, const world::TilePlan& plan) {
    constexpr float farthest = 45.0f, height = 6.4f; // metres between two lamps, and above their feet
    if (!FestiveCalendar::IsFestive(WallClock::GetToday())) {
        return;
    }
    SceneObject& lights = tile.AddChild("Festive Lights");
    for (std::size_t i = 1; i < plan.medianLamps.size(); ++i) {
        const Vector3 from = plan.medianLamps[i - 1].position + Vector3{0, height, 0};
        const Vector3 to = plan.medianLamps[i].position + Vector3{0, height, 0};
        if (Distance(from, to) > farthest) {
            continue; // another road, or a crossing between them
        }
        GetStringOfLights()
            .PlaceWithoutColliders(lights, from, Quaternion::LookRotation(to - from))
            .SetLocalScale({1, 1, Distance(from, to) / stringLength});
    }
    auto& dressing = tile.AddComponent<FestiveDressing>();
    dressing._parts.emplace_back(&lights);
    dressing.Apply(_global.value_or(dressing.onWhenUnset));
}

} // namespace weatherfx

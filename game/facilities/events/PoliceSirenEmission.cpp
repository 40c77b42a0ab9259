#include "game/facilities/events/PoliceSirenEmission.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/lamps/LampHalo.h"

#include <algorithm>
#include <array>
#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(PoliceSirenEmission)

namespace {

enum class Motion {
    None,
    SideFlash,
    Together,
    Strobe,
    Sweep,
    CenterOut,
    Pulse,
    Burst
};

struct PatternDef {
    Motion motion = Motion::None;
    int flashes = 0;
    float cycleDuration = 0.6f; // seconds
    float intensity = 1.0f;
    bool smooth = false;  // else hard on and off
    float offGap = 0.15f; // dark share of each flash
};

constexpr std::array<PatternDef, 13> patterns = {{
    {},
    {Motion::SideFlash, 1, 0.6f, 1.0f, false, 0.15f},
    {Motion::SideFlash, 1, 1.6f, 1.0f, true, 0.05f},
    {Motion::SideFlash, 2, 0.9f, 1.0f, false, 0.45f},
    {Motion::SideFlash, 3, 1.1f, 1.0f, false, 0.45f},
    {Motion::SideFlash, 4, 1.0f, 1.0f, false, 0.5f},
    {Motion::Together, 0, 0.7f, 1.0f, false, 0.5f},
    {Motion::Strobe, 0, 0.5f, 1.0f, false, 0.35f},
    {Motion::Sweep, 0, 1.2f, 1.0f, true, 0.0f},
    {Motion::CenterOut, 0, 0.9f, 1.0f, false, 0.3f},
    {Motion::Pulse, 0, 2.4f, 0.7f, true, 0.0f},
    {Motion::Burst, 0, 2.2f, 1.0f, false, 0.45f},
    {},
}};

constexpr std::array cycleSequence = {SirenPattern::Alternate, SirenPattern::DoubleFlash,  SirenPattern::TripleFlash,
                                      SirenPattern::QuadFlash, SirenPattern::Simultaneous, SirenPattern::Sweep,
                                      SirenPattern::Strobe,    SirenPattern::Burst};

static_assert(patterns.size() == engine::memberCount<SirenPattern>);

const PatternDef& GetDefinition(SirenPattern pattern) { return patterns[static_cast<std::size_t>(pattern)]; }

float GetDuty(const PatternDef& pattern) { return std::clamp(1.0f - pattern.offGap, 0.05f, 1.0f); }

// Chance that is the same each time for the same step, 0..1.
float Hash(std::int64_t step, std::uint32_t seed) {
    const auto bits = static_cast<std::uint64_t>(step);
    std::uint32_t h = static_cast<std::uint32_t>(bits) * 0x9E3779B1u ^ static_cast<std::uint32_t>(bits >> 32) ^ seed;
    h = (h ^ (h >> 16)) * 0x85EBCA6Bu;
    h = (h ^ (h >> 13)) * 0xC2B2AE35u;
    h ^= h >> 16;
    return static_cast<float>(h & 0xFFFFFFu) / 16777216.0f;
}

float Flash(const PatternDef& pattern, float place) {
    const float duty = GetDuty(pattern);
    if (place < 0.0f || place >= duty) {
        return 0.0f;
    }
    return pattern.smooth ? std::sin(pi * place / duty) : 1.0f;
}

// Red in the first half of each cycle, blue in the second. Of several flashes the last one is left out.
float FlashSide(const PatternDef& pattern, SirenSide side, float phase) {
    const float place = phase - (side == SirenSide::Red ? 0.0f : 0.5f);
    if (place < 0.0f || place >= 0.5f) {
        return 0.0f;
    }
    const float slot = 0.5f / static_cast<float>(pattern.flashes < 2 ? 1 : pattern.flashes + 1);
    const float number = std::floor(place / slot);
    return number >= static_cast<float>(pattern.flashes) ? 0.0f : Flash(pattern, place / slot - number);
}

float Sweep(const PatternDef& pattern, float position, float phase) {
    const float head = 1.0f - std::abs(2.0f * phase - 1.0f);
    const float away = std::abs(position - head) / (0.8f * GetDuty(pattern) + 0.2f);
    const float wave = std::cos(std::min(away, 1.0f) * pi / 2.0f);
    return pattern.smooth ? wave * wave : away < 0.5f ? 1.0f : 0.0f;
}

// Three to six flashes of all lamps or of one colour, then a rest.
float Burst(const PatternDef& pattern, SirenSide side, double cycles, float phase) {
    constexpr float window = 0.6f;
    const auto cycle = static_cast<std::int64_t>(std::floor(cycles));
    const int who = static_cast<int>(3.0f * Hash(cycle, 0x948BACA3u));
    if (phase >= window || (who != 0 && who != (side == SirenSide::Red ? 1 : 2))) {
        return 0.0f;
    }
    const float slot = window / static_cast<float>(3 + static_cast<int>(4.0f * Hash(cycle, 0xC57D370Bu)));
    return Flash(pattern, phase / slot - std::floor(phase / slot));
}

} // namespace

float PoliceSirenEmission::GetShape(SirenPattern pattern, const std::vector<SirenLight>& lamps, std::size_t lamp,
                                    double cycles) {
    const PatternDef& definition = GetDefinition(pattern);
    const SirenLight& light = lamps[lamp];
    const auto phase = static_cast<float>(cycles - std::floor(cycles));
    switch (definition.motion) {
    case Motion::None:
        return 0.0f;
    case Motion::SideFlash:
        return FlashSide(definition, light.side, phase);
    case Motion::Together:
        return Flash(definition, phase);
    case Motion::Strobe: {
        constexpr double steps = 8.0;
        constexpr float chance = 0.55f;
        const double step = std::floor(cycles * steps);
        const std::uint32_t seed = 0x68E31DA4u + static_cast<std::uint32_t>(lamp) * 0x85EBCA77u;
        return Hash(static_cast<std::int64_t>(step), seed) < chance
                   ? Flash(definition, static_cast<float>(cycles * steps - step))
                   : 0.0f;
    }
    case Motion::Sweep:
        return Sweep(definition, light.position, phase);
    case Motion::CenterOut: {
        const float place = lamps.size() > 2 ? 2.0f * (phase - std::abs(light.position - 0.5f)) : phase;
        return place < 1.0f ? Flash(definition, place) : 0.0f;
    }
    case Motion::Pulse: {
        constexpr float floor = 0.2f;
        return floor + (1.0f - floor) * (0.5f - 0.5f * std::cos(2.0f * pi * phase));
    }
    case Motion::Burst:
        return Burst(definition, light.side, cycles, phase);
    }
    return 0.0f;
}

// --- The switch ---

void PoliceSirenEmission::SetPattern(SirenPattern newPattern) {
    pattern = newPattern;
    Refresh();
}

void PoliceSirenEmission::NextPattern() {
    SetPattern(pattern == SirenPattern::CycleAll ? SirenPattern::Alternate
                                                 : static_cast<SirenPattern>(static_cast<int>(pattern) + 1));
}

void PoliceSirenEmission::SetOn(bool on) {
    sirenOn = on;
    Refresh();
}

void PoliceSirenEmission::Refresh() {
    for (Lamp& lamp : _lamps) {
        lamp.level = -1.0f;
    }
    if (IsActiveAndEnabled()) {
        Show(Time::GetNow());
    }
}

void PoliceSirenEmission::WhenEnabled() {
    _timeOffset = Random::Shared().Range(0.0f, 60.0f);
    Refresh();
}

void PoliceSirenEmission::WhenDisabled() { GoDark(); }

void PoliceSirenEmission::EachFrame() { Show(Time::GetNow()); }

// --- What one sees ---

void PoliceSirenEmission::Show(double now) {
    constexpr double cycleInterval = 4.0; // seconds
    _lamps.resize(lights.size());
    const double time = now + _timeOffset;
    _activePattern = pattern;
    if (pattern == SirenPattern::CycleAll) {
        _activePattern = cycleSequence[static_cast<std::size_t>(time / cycleInterval) % cycleSequence.size()];
    }
    if (!sirenOn || _activePattern == SirenPattern::Off || lights.empty()) {
        GoDark();
        return;
    }
    const PatternDef& definition = GetDefinition(_activePattern);
    const double cycles = time / std::max(definition.cycleDuration, 0.05f);
    std::array<float, 2> brightest{};
    for (std::size_t i = 0; i < lights.size(); ++i) {
        Lamp& lamp = _lamps[i];
        const float shape = GetShape(_activePattern, lights, i, cycles);
        if (shape > 0.5f && lamp.shape <= 0.5f) {
            lamp.popStart = now;
        }
        lamp.shape = shape;
        const auto decay = static_cast<float>(std::exp(-14.0 * (now - lamp.popStart)));
        const float level = shape * definition.intensity;
        ShowLamp(lights[i], lamp, level, decay > 0.01f ? 0.15f * decay : 0.0f);
        float& most = brightest[static_cast<std::size_t>(lights[i].side)];
        most = std::max(most, level);
    }
    ShowLenses(brightest[0], brightest[1]);
}

void PoliceSirenEmission::ShowLamp(const SirenLight& light, Lamp& lamp, float level, float pop) {
    if (lamp.level == level && lamp.pop == pop) {
        return;
    }
    lamp.level = level;
    lamp.pop = pop;
    constexpr float dark = 0.002f;
    const Color color = (light.side == SirenSide::Red ? redColor : blueColor).ToLinear();
    const float size = (1.0f + pop) * (0.4f + 0.6f * Clamp01(lamp.shape)) * 1.1f;
    const auto show = [&](const Ref<MeshRenderer>& halo, float light, float metres) {
        if (halo) {
            halo->isForcedOff = level <= dark;
            halo->tint = {color.r * light * level, color.g * light * level, color.b * light * level, metres};
        }
    };
    show(light.halo, 2.0f, size);
    show(light.outerHalo, 0.4f, 1.7f * size);
}

void PoliceSirenEmission::ShowLenses(float red, float blue) {
    if (red == _lastRed && blue == _lastBlue) {
        return;
    }
    _lastRed = red;
    _lastBlue = blue;
    constexpr float unlit = 0.08f; // coloured glass by day
    for (const Ref<MeshRenderer>& lens : lenses) {
        if (lens) {
            lens->tint = {std::max(red, unlit), std::max(blue, unlit), std::max(blue, unlit), 1.0f};
        }
    }
}

void PoliceSirenEmission::GoDark() {
    for (std::size_t i = 0; i < std::min(lights.size(), _lamps.size()); ++i) {
        _lamps[i].shape = 0.0f;
        ShowLamp(lights[i], _lamps[i], 0.0f, 0.0f);
    }
    ShowLenses(0.0f, 0.0f);
}

// --- The bar ---

PoliceSirenEmission& AddSiren(SceneObject& car, Vector3 place) {
    constexpr float width = 1.3f, height = 0.13f, depth = 0.26f; // metres
    constexpr int lampCount = 8;
    static const world::ModelAsset glass = [] {
        world::Model model;
        MeshData& mesh = model.levels.emplace_back();
        for (const float side : {-1.0f, 1.0f}) {
            mesh.AddBox({side * width / 4.0f, 0, 0}, {width / 2.0f - 0.03f, height, depth},
                        side < 0.0f ? Color{1.0f, 0.0f, 0.0f} : Color{0.0f, 0.3f, 1.0f});
        }
        auto material = Material::Create("unlit", "Siren Lens");
        material->values.SetColor("_Color", {1.6f, 1.6f, 1.6f, 1.0f});
        auto asset = world::ModelAsset::Make("Siren Lens", std::move(model), std::move(material), {260});
        asset.castsShadow = false;
        return asset;
    }();
    SceneObject& bar = glass.PlaceWithoutColliders(car, place, Quaternion::Identity());
    PoliceSirenEmission& siren = car.AddComponent<PoliceSirenEmission>();
    siren.lenses = bar.GetComponentsInChildren<MeshRenderer>();
    for (int i = 0; i < lampCount; ++i) {
        SirenLight& light = siren.lights.emplace_back();
        light.position = static_cast<float>(i) / (lampCount - 1);
        light.side = light.position < 0.5f ? SirenSide::Red : SirenSide::Blue;
        SceneObject& lamp = bar.AddChild("Lamp");
        lamp.SetLocalPosition({(light.position - 0.5f) * (width - 0.16f), 0, 0});
        for (Ref<MeshRenderer>* halo : {&light.halo, &light.outerHalo}) {
            *halo = &world::AddLampHalo(lamp);
        }
    }
    return siren;
}

} // namespace facilities

/*
 * Paints the light of the lamps into two square bands around the camera, side by side in one
 * texture, and draws the glow of lamp heads and of headlamp beams. EachLateFrame compares the
 * camera's place and the lamps' version with those of the last painting: the wide band gathers
 * lamps and rebuilds glows as well, the narrow one reuses the lamps gathered then. Beams take
 * another path: DrawBeams runs from a camera callback and collects them anew at each call. Shaders
 * get the bands through global values.
 */
#include "game/world/lamps/StreetLightManager.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShaderValues.h"
#include "game/world/lamps/LightBeam.h"
#include "game/world/lamps/StreetLamps.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Ref;
using engine::ShaderGlobals;
using engine::Vector3;
using engine::Vector4;

COMPONENT_CODE(StreetLightManager)

static constexpr std::size_t resolution = StreetLightBand::resolution;

// The order counts: narrow band first, then the wide one. Both hold the middle's x and z and one
// over the size; the fourth number is the lowest height in the first and the night in the second,
// so two zero vectors also mean no night.
static void PublishBands(std::vector<Vector4> values) {
    ShaderGlobals::Get().SetVectors("_StreetLightBands", std::move(values));
}

static std::shared_ptr<engine::Material> MakeGlow(const char* shader) {
    auto glow = engine::Material::Create(shader, shader);
    glow->renderQueue = engine::RenderQueue::transparent + 10;
    glow->isTwoSided = true;
    glow->castsShadow = false;
    return glow;
}

void StreetLightManager::WhenEnabled() {
    if (!_map) {
        _pixels.resize(2 * resolution * resolution * 4);
        _map = engine::Texture::Create(2 * resolution, resolution,
                                       {.isSrgb = false, .hasMips = false, .wrap = engine::TextureWrap::Clamp});
        const auto glow = MakeGlow("streetglow");
        _beamMaterial = MakeGlow("headbeam");
        _glows = &GetObject().AddChild("Street Glows").AddComponent<engine::MeshRenderer>();
        _glows->materials = {glow};
        _glows->shadowCasting = engine::ShadowCasting::Off;
    }
    // By day, too. Surfaces read it as soon as headlamps are lit: if it came later, they would need new programs then,
    // and the whole world would be missing for seconds.
    ShaderGlobals::Get().SetTexture("_StreetLightMap", _map);
    // Forces a full repaint at the next dark frame, as lamps and camera may have changed
    // meanwhile.
    _seenVersion = -1;
    engine::Camera::OnBeforeAny.Add(this, &StreetLightManager::DrawBeams);
}

void StreetLightManager::WhenDisabled() {
    engine::Camera::OnBeforeAny.Remove(this, &StreetLightManager::DrawBeams);
    PublishBands({Vector4{}, Vector4{}});
}

float StreetLightManager::GetNight() const {
    return _areLightsEnabled ? ShaderGlobals::Get().GetFloat("_Night") : 0.0f;
}

void StreetLightManager::EachLateFrame() {
    const float night = GetNight();
    const Ref<engine::Camera> camera = engine::Camera::GetMain();
    _glows->SetEnabled(night > 0.0f);
    if (night <= 0.0f || !camera) {
        _seenVersion = -1;
        return PublishBands({Vector4{}, Vector4{}});
    }
    const Vector3 eye = camera->GetObject().GetPosition();
    const bool isCurrent = _seenVersion == StreetLightReference::GetVersion();
    const auto hasLeft = [&](std::size_t band) {
        const Vector3 way = eye - _middles[band];
        return Flat(way).Length() > bands[band].recenterDistance;
    };
    // The wide band must come first: it gathers the lamps, sets the ground height and puts the
    // narrow band's middle at infinity, which makes hasLeft(0) true below. So one upload after the
    // narrow band covers both. isCurrent was read before GatherLamps stores the new version, and
    // still holds the old answer there.
    if (!isCurrent || hasLeft(1)) {
        GatherLamps(eye);
        PaintBand(1, eye);
        BuildGlows(eye);
    }
    if (!isCurrent || hasLeft(0)) {
        PaintBand(0, eye);
        _map->UploadRaw(_pixels);
    }
    PublishBands({{_middles[0].x, _middles[0].z, 1.0f / bands[0].size, _middles[0].y - lampHeightsBelow},
                  {_middles[1].x, _middles[1].z, 1.0f / bands[1].size, night}});
}

void StreetLightManager::GatherLamps(Vector3 eye) {
    // For 1024 m this is 768 m, a little over the 724 m from the middle to a corner.
    const float farthest = 0.75f * bands[1].size; // its corners
    _seenVersion = StreetLightReference::GetVersion();
    _lamps.clear();
    _heads.clear();
    for (const Ref<StreetLightReference>& tile : StreetLightReference::GetAll()) {
        const engine::SceneObject& object = tile->GetObject();
        for (const StreetLamp& lamp : tile->lamps) {
            const Vector3 place = object.TransformPoint(lamp.position);
            if (Distance(place, eye) < farthest) {
                _lamps.push_back({place, lamp.height, lamp.intensity, lamp.range});
            }
            // Heads are kept at whatever distance; BuildGlows picks the near ones. A lamp with an
            // arm gives two, one on each side of its position.
            if (lamp.glows) {
                _heads.push_back(object.TransformPoint(lamp.position + lamp.arm));
            }
            if (lamp.glows && lamp.arm != Vector3::Zero()) {
                _heads.push_back(object.TransformPoint(lamp.position - lamp.arm));
            }
        }
    }
}

static const std::shared_ptr<engine::Mesh>& GetBeamMesh() {
    static const std::shared_ptr<engine::Mesh> mesh = [] {
        engine::MeshData data;
        for (const engine::Vector2 corner : {engine::Vector2{-1, 0}, {-1, 1}, {1, 1}, {1, 0}}) {
            data.AddVertex({Vector3::Zero(), Vector3::Up(), corner});
        }
        data.AddTriangle(0, 1, 2);
        data.AddTriangle(0, 2, 3);
        return engine::Mesh::Create(std::move(data), "Light Beam");
    }();
    return mesh;
}

// Metres from which one sees it; headbeam.glsl has the same.
static float GetBeamReach(const LightBeam& beam) { return std::max(260.0f, 5.0f * beam.length); }

void StreetLightManager::DrawBeams(engine::Camera& camera) {
    constexpr float farthest = 900.0f, firstNight = 0.35f, fullNight = 0.5f;
    // At a night of 0.425 beams have half their strength. With the lights switched off GetNight
    // gives 0, which is below firstNight, so none is drawn.
    const float fade = engine::InverseLerp(firstNight, fullNight, GetNight());
    const Vector3 eye = camera.GetObject().GetPosition();
    _beamPlaces.clear();
    _beamShapes.clear();
    for (const Ref<LightBeam>& beam : LightBeam::GetAll()) {
        const engine::SceneObject& object = beam->GetObject();
        const Vector3 place = object.TransformPoint(beam->lamp);
        if (fade > 0.0f && Distance(place, eye) < GetBeamReach(*beam) && beam->IsLit()) {
            // Place and shape of one beam stand at the same index in both lists, so they have to
            // be added together.
            _beamPlaces.push_back(engine::Matrix4x4::Trs(place, object.GetRotation(), Vector3::One()));
            _beamShapes.push_back({beam->length, beam->startRadius, beam->endRadius, fade * beam->intensity});
        }
    }
    if (!_beamPlaces.empty()) {
        engine::Renderer::Draw({.mesh = GetBeamMesh(),
                                .material = _beamMaterial,
                                .places = _beamPlaces,
                                .tints = _beamShapes,
                                .bounds = {eye, Vector3::One() * farthest},
                                .shadowCasting = engine::ShadowCasting::Off});
    }
}

// Both bands write heights against the same ground, so that shaders need only one.
void StreetLightManager::PaintBand(std::size_t index, Vector3 eye) {
    // Texels are 1 m in the narrow band and 4 m in the wide one: an eye at x = 130.6 gives a
    // middle of 131 or 132.
    const float texel = bands[index].GetTexel(); // whole ones, or light would creep over the road
    const float ground = index == 1 ? eye.y : _middles[1].y;
    _middles[index] = {std::nearbyint(eye.x / texel) * texel, ground, std::nearbyint(eye.z / texel) * texel};
    const std::vector<std::byte> pixels = PaintStreetLights(_lamps, bands[index], _middles[index]);
    constexpr std::size_t row = resolution * 4;
    for (std::size_t i = 0; i < resolution; ++i) {
        // Rows of both bands alternate: row 3 of the wide band begins at byte (2 * 3 + 1) * 1024 =
        // 7168, right after row 3 of the narrow one.
        std::copy_n(pixels.begin() + static_cast<std::ptrdiff_t>(i * row), row,
                    _pixels.begin() + static_cast<std::ptrdiff_t>((2 * i + index) * row));
    }
    if (index == 1) {
        _middles[0] = Vector3::One() * engine::infinity; // it follows
    }
}

// A quad for each head. Its shader turns it to the eye.
void StreetLightManager::BuildGlows(Vector3 eye) {
    // Glows are rebuilt only together with the wide band, so the camera may go 96 m in between:
    // heads within some 324 m of it are there even then.
    constexpr float farthest = 420.0f;
    engine::MeshData data;
    for (const Vector3 head : _heads) {
        if (Distance(head, eye) > farthest) {
            continue;
        }
        // Relative to the eye, with the object moved there below, so that the numbers stay small
        // and precise far from the world's origin.
        const Vector3 place = head - eye;
        const std::uint32_t first = data.AddVertex({place, Vector3::Up(), {-1, 0}});
        data.AddVertex({place, Vector3::Up(), {-1, 1}});
        data.AddVertex({place, Vector3::Up(), {1, 1}});
        data.AddVertex({place, Vector3::Up(), {1, 0}});
        data.AddTriangle(first, first + 1, first + 2);
        data.AddTriangle(first, first + 2, first + 3);
    }
    _glows->GetObject().SetPosition(eye);
    _glows->SetMesh(engine::Mesh::Create(std::move(data), "Street Glows"), _glows->materials.front());
}

} // namespace world

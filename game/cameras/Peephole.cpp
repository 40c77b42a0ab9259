#include "game/cameras/Peephole.h"

#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/Surfaces.h"

using namespace engine;

namespace cameras {

static constexpr const char* keyword = "PEEPHOLE"; // see surface.glsl

void Peephole::Prepare(const SceneObject& bus) {
    Open(bus);
    Close();
}

void Peephole::Show(const SimCameraTarget& bus, std::optional<float> away) {
    constexpr float whole = 2.2f;                    // metres
    constexpr float opensIn = 0.3f, closesIn = 0.5f; // seconds; in a bend somebody may be out of sight for a moment
    constexpr float follows = 8.0f;                  // a second, of the way to another place
    constexpr float height = 0.8f, within = 1.0f;    // metres: the middle of a motorbike
    constexpr float bumper = 0.15f;                  // metres before the nose
    const float time = Time::GetUnscaledDelta();
    if (away) {
        _away = Lerp(_away, *away + within, _radius > 0.0f ? Clamp01(follows * time) : 1.0f);
    }
    _radius = MoveTowards(_radius, away ? whole : 0.0f, whole / (away ? opensIn : closesIn) * time);
    if (_radius <= 0.0f) {
        Close();
        return;
    }
    if (_materials.empty()) {
        Open(bus.GetObject());
    }
    const Vector3 place = bus.GetObject().TransformPoint({0.0f, height, bus.GetLocalBounds().GetMax().z + _away});
    const Vector3 way = bus.GetObject().GetForward();
    ShaderGlobals::Get().SetVector("_Peephole", Vector4{place.x, place.y, place.z, _radius});
    ShaderGlobals::Get().SetVector("_PeepholeWall", Vector4{way.x, way.y, way.z, _away - bumper});
}

// The town has the material of its trim: posts and roofs on this side would have the hole, too.
void Peephole::Open(const SceneObject& bus) {
    const std::shared_ptr<Material> town = world::GetTownMaterial();
    _trim = _trim ? _trim : town->Copy();
    for (const Ref<MeshRenderer>& renderer : bus.GetComponentsInChildren<MeshRenderer>(true)) {
        for (std::shared_ptr<Material>& material : renderer->materials) {
            material = material == town ? _trim : material;
            if (material && !material->HasKeyword(keyword)) {
                material->SetKeyword(keyword, true);
                _materials.push_back(material);
            }
        }
    }
}

void Peephole::Close() {
    _radius = 0.0f;
    for (const std::shared_ptr<Material>& material : _materials) {
        material->SetKeyword(keyword, false);
    }
    _materials.clear();
    ShaderGlobals::Get().SetVector("_Peephole", Vector4{});
}

} // namespace cameras

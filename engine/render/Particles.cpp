#include "engine/render/Particles.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace engine {

COMPONENT_CODE(Particles)

namespace {

const std::shared_ptr<Mesh>& GetSpot() {
    static const std::shared_ptr<Mesh> spot = [] {
        MeshData data;
        data.AddQuad({-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0});
        return Mesh::Create(std::move(data), "Spot");
    }();
    return spot;
}

const std::shared_ptr<Material>& GetMaterial() {
    static const std::shared_ptr<Material> material = [] {
        std::shared_ptr<Material> made = Material::Create("spray", "Particles");
        made->renderQueue = RenderQueue::transparent;
        made->castsShadow = false;
        made->isTwoSided = true;
        return made;
    }();
    return material;
}

// Its own, so that what is only seen changes nothing else.
Random& GetDice() {
    static Random dice(11);
    return dice;
}

float GetAnywhere(float reach) { return GetDice().Range(-reach, reach); }

} // namespace

void Particles::WhenEnabled() { Camera::OnBeforeAny.Add(this, &Particles::Draw); }

void Particles::WhenDisabled() {
    Camera::OnBeforeAny.Remove(this, &Particles::Draw);
    _particles.clear();
}

void Particles::Emit() {
    const SceneObject& object = GetObject();
    const Vector3 place{GetAnywhere(reach.x), GetAnywhere(reach.y), GetAnywhere(reach.z)};
    const Vector3 way = Vector3{GetAnywhere(spread), GetAnywhere(spread), 1.0f} * GetDice().Range(0.7f, 1.0f);
    _particles.push_back({object.TransformPoint(place), object.GetRotation() * way * speed});
}

void Particles::EachFrame() {
    const float time = Time::GetDelta();
    const Vector3 fall{0.0f, -9.81f * gravity * time, 0.0f};
    for (Particle& particle : _particles) {
        particle.age += time;
        particle.velocity += fall;
        particle.position += particle.velocity * time;
    }
    std::erase_if(_particles, [this](const Particle& particle) { return particle.age >= lifetime; });
    for (_due += _isPlaying ? rate * time : 0.0f; _due >= 1.0f; _due -= 1.0f) {
        Emit();
    }
}

// Each turns to the camera; a drop lies along its way.
void Particles::Draw(Camera& camera) {
    if (_particles.empty()) {
        return;
    }
    _places.clear();
    _tints.clear();
    Bounds bounds{_particles.front().position, {}};
    const Vector3 eye = camera.GetObject().GetPosition();
    for (const Particle& particle : _particles) {
        const float share = particle.age / lifetime;
        const float size = Lerp(startSize, endSize, share);
        const Vector3 along = stretch > 0.0f ? particle.velocity : camera.GetObject().GetUp();
        const Quaternion turn = Quaternion::LookRotation(particle.position - eye, along);
        const float length = size + stretch * particle.velocity.Length();
        _places.push_back(Matrix4x4::Trs(particle.position, turn, {size, length, 1.0f}));
        _tints.push_back({color.r, color.g, color.b, color.a * (1.0f - share)});
        bounds.Encapsulate(Bounds{particle.position, Vector3::One() * length});
    }
    Renderer::Draw({.mesh = GetSpot(),
                    .material = GetMaterial(),
                    .places = _places,
                    .tints = _tints,
                    .bounds = bounds,
                    .layer = GetObject().GetLayer(),
                    .shadowCasting = ShadowCasting::Off});
}

} // namespace engine

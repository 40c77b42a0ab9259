#include "engine/render/Particles.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

#include <algorithm>
#include <cmath>
#include <optional>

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

std::shared_ptr<Material> MakeMaterial(const char* shader) {
    std::shared_ptr<Material> made = Material::Create(shader, "Particles");
    made->renderQueue = RenderQueue::transparent;
    made->castsShadow = false;
    made->isTwoSided = true;
    return made;
}

const std::shared_ptr<Material>& GetSpots() {
    static const std::shared_ptr<Material> spots = MakeMaterial("spray");
    return spots;
}

const std::shared_ptr<Material>& GetSparks() {
    static const std::shared_ptr<Material> sparks = MakeMaterial("spark");
    return sparks;
}

const std::shared_ptr<Material>& GetSheets() {
    static const std::shared_ptr<Material> sheets = MakeMaterial("watersheet");
    return sheets;
}

// Its own, so that what is only seen changes nothing else.
Random& GetDice() {
    static Random dice(11);
    return dice;
}

float GetAnywhere(float reach) { return GetDice().Range(-reach, reach); }

} // namespace

void Particles::WhenEnabled() {
    _place = GetObject().GetPosition();
    Camera::OnBeforeAny.Add(this, &Particles::Draw);
}

void Particles::WhenDisabled() {
    Camera::OnBeforeAny.Remove(this, &Particles::Draw);
    _particles.clear();
}

void Particles::Emit(const Start& start) { _particles.push_back({start, start.position, start.velocity}); }

void Particles::EmitAhead() {
    const SceneObject& object = GetObject();
    const Vector3 place{GetAnywhere(reach.x), GetAnywhere(reach.y), GetAnywhere(reach.z)};
    const Vector3 way = Vector3{GetAnywhere(spread), GetAnywhere(spread), 1.0f} * GetDice().Range(0.7f, 1.0f);
    Emit({.position = isLocal ? place : object.TransformPoint(place),
          .velocity = (isLocal ? way : object.GetRotation() * way) * speed + _objectSpeed * carried,
          .lifetime = lifetime,
          .height = GetDice().Range(0.85f, 1.15f)}); // its shader tears each another way
}

void Particles::LeaveTrail(const Particle& particle, float time) const {
    constexpr float carriedAlong = 0.1f; // of the speed
    float due = trailRate * time + GetDice().Range(0.0f, 1.0f);
    for (; due >= 1.0f; due -= 1.0f) {
        const float ago = GetDice().Range(0.0f, time);
        trail->Emit({.position = particle.position - particle.velocity * ago,
                     .velocity = particle.velocity * carriedAlong,
                     .color = particle.start.color,
                     .lifetime = trail->lifetime * GetDice().Range(0.6f, 1.3f)});
    }
}

void Particles::EachFrame() {
    const float time = Time::GetDelta();
    const Vector3 fall{0.0f, -9.81f * gravity * time, 0.0f};
    const float kept = std::exp(-drag * time);
    for (Particle& particle : _particles) {
        particle.age += time;
        particle.velocity = (particle.velocity + fall) * kept;
        particle.position += particle.velocity * time;
        if (trail && trailRate > 0.0f) {
            LeaveTrail(particle, time);
        }
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.start.lifetime; });
    const Vector3 place = GetObject().GetPosition();
    _objectSpeed = time > 0.0f ? (place - _place) / time : Vector3();
    _place = place;
    for (_due += _isPlaying ? rate * time : 0.0f; _due >= 1.0f; _due -= 1.0f) {
        EmitAhead();
    }
}

// Each turns to the camera; a drop lies along its way.
void Particles::Draw(Camera& camera) {
    if (_particles.empty()) {
        return;
    }
    _places.clear();
    _tints.clear();
    const SceneObject& object = GetObject();
    const float scale = isLocal ? object.GetWorldScale().x : 1.0f;
    const Vector3 eye = camera.GetObject().GetPosition();
    std::optional<Bounds> bounds;
    for (const Particle& particle : _particles) {
        const Vector3 place = isLocal ? object.TransformPoint(particle.position) : particle.position;
        const Vector3 velocity = isLocal ? object.TransformVector(particle.velocity) : particle.velocity;
        const float share = particle.age / particle.start.lifetime;
        const float size = Lerp(startSize, endSize, share) * particle.start.size * scale;
        const bool hasWay = particle.start.way != Vector3::Zero();
        const Vector3 along = hasWay ? particle.start.way : stretch > 0.0f ? velocity : camera.GetObject().GetUp();
        const float length = size * particle.start.height + stretch * velocity.Length();
        const Vector3 view = place - eye;
        const Vector3 facing = isFlat ? Vector3::Down() : hasWay ? view - along * Dot(view, along) : view;
        _places.push_back(Matrix4x4::Trs(place, Quaternion::LookRotation(facing, along), {size, length, 1.0f}));
        const Color now = color * particle.start.color * overLife.Evaluate(share);
        _tints.push_back({now.r, now.g, now.b, now.a * (1.0f - share) * std::max(glow, 1.0f)});
        const Bounds box{place, Vector3::One() * length};
        bounds = bounds ? bounds : box;
        bounds->Encapsulate(box);
    }
    Renderer::Draw({.mesh = GetSpot(),
                    .material = isFan         ? GetSheets()
                                : glow > 0.0f ? GetSparks()
                                              : GetSpots(),
                    .places = _places,
                    .tints = _tints,
                    .bounds = *bounds,
                    .layer = object.GetLayer(),
                    .shadowCasting = ShadowCasting::Off});
}

} // namespace engine

#include "game/weatherfx/wet/CollisionRippleManager.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "game/weatherfx/wet/RoadWaterSampler.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(CollisionRippleManager)

static float GetPuddle(float x, float z) {
    return RoadWaterSampler::SampleWorldOnly({x, z}, world::GetRoadMaterial().get(), 1.0f).coverage;
}

void CollisionRippleManager::WhenDisabled() {
    engine::ShaderGlobals::Get().SetFloat("_ColRippleCount", 0.0f);
    engine::ShaderGlobals::Get().SetFloat("_ColWakeSpeed", 0.0f);
}

// Dry roads cost nothing.
void CollisionRippleManager::EachFrame() {
    if (RoadWaterSampler::GetGlobalWetness() <= 0.0f) {
        _last.clear();
        _hasVehicleLast = false;
        WhenDisabled();
        return;
    }
    const auto now = static_cast<float>(std::fmod(Time::GetNow(), 3600.0)); // as shaders count
    for (const Ref<SceneObject>& emitter : emitters) {
        if (emitter) {
            DropRings(emitter, now);
        }
    }
    PublishRings(now);
    PublishWake();
}

void CollisionRippleManager::DropRings(const Ref<SceneObject>& emitter, float now) {
    const float spacing = std::max(dropSpacing, 0.05f);
    const Vector3 position = emitter->GetPosition();
    Vector3& last = _last.try_emplace(emitter, position).first->second;
    const Vector3 way = Flat(position - last);
    const float length = way.Length();
    const int steps = std::min(FloorToInt(length / spacing), 64);
    for (int i = 0; i < steps; ++i) {
        last += way * (spacing / length);
        const float puddle = GetPuddle(last.x, last.z);
        if (puddle >= puddleThreshold) {
            _ripples.insert(_ripples.begin(), {last.x, last.z, now, puddle});
            _ripples.resize(std::min<std::size_t>(_ripples.size(), MAX));
        }
    }
}

// Shaders work each of them out for all wet ground, so that those nobody sees any more go.
void CollisionRippleManager::PublishRings(float now) {
    constexpr float life = 1.5f; // seconds; wet.glsl has the same
    std::erase_if(_ripples, [now](const Vector4& ring) { return std::fabs(now - ring.z) > life; });
    std::vector<Vector4> shown = _ripples;
    shown.resize(MAX);
    engine::ShaderGlobals::Get().SetVectors("_ColRipples", std::move(shown));
    engine::ShaderGlobals::Get().SetFloat("_ColRippleCount", static_cast<float>(Clamp(maxActive, 0, GetCount())));
}

void CollisionRippleManager::PublishWake() {
    const Ref<SceneObject> leader = vehicle ? vehicle : emitters.empty() ? Ref(&GetObject()) : emitters.front();
    const Vector3 position = leader->GetPosition();
    const Vector3 way = std::exchange(_hasVehicleLast, true) ? position - _vehicleLast : Vector3::Zero();
    _vehicleLast = position;
    const Vector2 velocity = FromAbove(way) / std::max(Time::GetDelta(), 1e-4f);
    const float speed = velocity.Length();
    const Vector2 heading = speed > 0.01f ? velocity / speed : Vector2::Zero();
    const bool isInPuddle = GetPuddle(position.x, position.z) >= puddleThreshold;
    engine::ShaderGlobals::Get().SetVector("_ColWake", Vector4{position.x, position.z, heading.x, heading.y});
    engine::ShaderGlobals::Get().SetFloat("_ColWakeSpeed", isInPuddle ? std::min(speed / 6.0f, 1.0f) : 0.0f);
}

} // namespace weatherfx

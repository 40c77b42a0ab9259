#include "game/weatherfx/wet/CollisionRippleManager.h"

#include "engine/core/Time.h"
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
    engine::ShaderGlobals::Get().SetVectors("_ColRipples", {_ripples.begin(), _ripples.end()});
    engine::ShaderGlobals::Get().SetFloat("_ColRippleCount", static_cast<float>(Clamp(maxActive, 0, _count)));
    PublishWake();
}

void CollisionRippleManager::DropRings(const Ref<SceneObject>& emitter, float now) {
    const float spacing = std::max(dropSpacing, 0.05f);
    const Vector3 position = emitter->GetPosition();
    Vector3& last = _last.try_emplace(emitter, position).first->second;
    const Vector3 way{position.x - last.x, 0.0f, position.z - last.z};
    const float length = way.Length();
    const int steps = std::min(FloorToInt(length / spacing), 64);
    for (int i = 0; i < steps; ++i) {
        last += way * (spacing / length);
        const float puddle = GetPuddle(last.x, last.z);
        if (puddle >= puddleThreshold) {
            _ripples[static_cast<std::size_t>(_head)] = {last.x, last.z, now, puddle};
            _head = (_head + 1) % MAX;
            _count = std::min(_count + 1, MAX);
        }
    }
}

void CollisionRippleManager::PublishWake() {
    const Ref<SceneObject> leader = vehicle ? vehicle : emitters.empty() ? Ref(&GetObject()) : emitters.front();
    const Vector3 position = leader->GetPosition();
    const Vector3 way = std::exchange(_hasVehicleLast, true) ? position - _vehicleLast : Vector3::Zero();
    _vehicleLast = position;
    const Vector2 velocity = Vector2{way.x, way.z} / std::max(Time::GetDelta(), 1e-4f);
    const float speed = velocity.Length();
    const Vector2 heading = speed > 0.01f ? velocity / speed : Vector2::Zero();
    const bool isInPuddle = GetPuddle(position.x, position.z) >= puddleThreshold;
    engine::ShaderGlobals::Get().SetVector("_ColWake", Vector4{position.x, position.z, heading.x, heading.y});
    engine::ShaderGlobals::Get().SetFloat("_ColWakeSpeed", isInPuddle ? std::min(speed / 6.0f, 1.0f) : 0.0f);
}

} // namespace weatherfx

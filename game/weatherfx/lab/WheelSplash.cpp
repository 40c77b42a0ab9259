#include "game/weatherfx/lab/WheelSplash.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/scene/Scene.h"
#include "game/weatherfx/wet/CollisionRippleManager.h"
#include "game/weatherfx/wet/RoadWaterSampler.h"
#include "game/world/builders/Surfaces.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace engine;

namespace weatherfx {

COMPONENT_CODE(WheelSplash)

void WheelSplash::WhenStarted() {
    const Ref<CollisionRippleManager> ripples = Scenes::FindFirst<CollisionRippleManager>();
    if (emitters.empty() && ripples) {
        emitters = ripples->emitters;
    }
    for (const Ref<SceneObject>& emitter : emitters) {
        if (!emitter) {
            continue;
        }
        const auto add = [&emitter](const char* name, float gravity, float drag, float startSize, float endSize) {
            auto& layer = emitter->AddChild("WheelSplash_" + std::string(name)).AddComponent<Particles>();
            layer.rate = 0.0f;
            layer.gravity = gravity;
            layer.drag = drag;
            layer.startSize = startSize;
            layer.endSize = endSize;
            return Ref(&layer);
        };
        Point& point = _points.emplace_back();
        point.object = emitter;
        point.spray = add("Spray", 1.3f, 0.8f, 0.7f, 0.15f);
        point.mist = add("Mist", 0.08f, 2.0f, 0.5f, 1.6f);
    }
}

void WheelSplash::EachFrame() {
    if (tierScale <= 0.001f) {
        return;
    }
    const float deltaTime = std::max(Time::GetDelta(), 1e-4f);
    for (Point& point : _points) {
        if (!point.object) {
            continue;
        }
        const Vector3 place = point.object->GetPosition();
        const Vector3 before = std::exchange(point.last, place);
        if (!std::exchange(point.hasLast, true)) {
            continue;
        }
        const Vector3 way = Flat(place - before);
        const float speed = way.Length() / deltaTime;
        const float water =
            speed < minSpeed
                ? 0.0f
                : RoadWaterSampler::SampleWorldOnly(FromAbove(place), world::GetRoadMaterial().get(), 1.0f).coverage;
        if (water < puddleThreshold || water <= 0.0f) {
            point.sprayDue = point.mistDue = 0.0f; // a new run begins from nothing
            continue;
        }
        const float share = Clamp01((speed - minSpeed) / std::max(fullSpeed - minSpeed, 0.01f));
        Splash(point, place, way, tierScale * water * share * deltaTime, share);
    }
}

void WheelSplash::Splash(Point& point, Vector3 place, Vector3 way, float strength, float speedShare) {
    Random& random = Random::Shared();
    const auto chance = [&random](float least, float most) { return random.Range(least, most); };
    const Vector3 ahead = way.Length() > 0.001f ? way.Normalized() : point.object->GetForward();
    const Vector3 side = Cross(Vector3::Up(), ahead);
    const float force = 2.5f + 4.0f * speedShare;
    const float forward = way.Length() / std::max(Time::GetDelta(), 1e-4f) * 0.1f;
    for (point.sprayDue += strength * sprayRate; point.sprayDue >= 1.0f; --point.sprayDue) {
        point.spray->Emit({.position = place + side * chance(-0.07f, 0.07f) + Vector3::Up() * 0.06f,
                           .velocity = ahead * (forward - force * chance(0.9f, 1.5f)) +
                                       Vector3::Up() * (force * chance(0.25f, 0.5f)) +
                                       side * (force * chance(-0.4f, 0.4f)),
                           .color = tint,
                           .lifetime = sprayLife * chance(0.7f, 1.15f),
                           .size = spraySize * chance(0.5f, 1.5f)});
    }
    for (point.mistDue += strength * mistRate; point.mistDue >= 1.0f; --point.mistDue) {
        point.mist->Emit({.position = place + side * chance(-0.12f, 0.12f) + Vector3::Up() * 0.11f,
                          .velocity = Vector3::Up() * chance(0.3f, 1.0f) - ahead * (force * chance(0.1f, 0.35f)) +
                                      side * (force * chance(-0.5f, 0.5f)),
                          .color = tint.WithAlpha(0.5f * tint.a),
                          .lifetime = mistLife * chance(0.8f, 1.3f),
                          .size = mistSize * chance(0.7f, 1.6f)});
    }
}

std::size_t WheelSplash::CountParticles() const {
    std::size_t count = 0;
    for (const Point& point : _points) {
        count += point.spray->GetCount() + point.mist->GetCount();
    }
    return count;
}

} // namespace weatherfx

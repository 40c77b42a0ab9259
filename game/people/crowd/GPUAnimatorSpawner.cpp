#include "game/people/crowd/GPUAnimatorSpawner.h"

#include "engine/core/Random.h"
#include "engine/physics/Physics.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/people/crowd/GPUAnimatorInstance.h"

#include <algorithm>

namespace people {

using engine::Random;
using engine::Ref;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

COMPONENT_CODE(GPUAnimatorSpawner)

void GPUAnimatorSpawner::WhenStarted() {
    for (const Ref<SceneObject>& variant : {manVariant01, manVariant02, manVariant03, manVariant04, manVariant05,
                                            womanVariant01, womanVariant02, womanVariant03}) {
        if (!variant) {
            foundation::GameDebug::LogWarning("[GPUAnimatorSpawner] A template is missing.", this);
            continue;
        }
        for (int i = 0; i < spawnPerVariant; ++i) {
            Spawn(*variant);
        }
    }
}

void GPUAnimatorSpawner::Spawn(const SceneObject& variant) {
    const Vector2 place = FindPlace();
    _taken.push_back(place);
    const auto facing = engine::Quaternion::Euler(0.0f, Random::Shared().Range(0.0f, 360.0f), 0.0f);
    const SceneObject& person = engine::Instantiate(variant, FindGround(place), facing, &GetObject());
    if (const auto instance = person.GetComponent<GPUAnimatorInstance>()) {
        const auto clips = instance->animationData ? std::ssize(instance->animationData->clips) : 0;
        instance->Play(Random::Shared().Range(0, std::max(static_cast<int>(clips), 1)));
        instance->SetTimeOffset(Random::Shared().Value());
    }
}

Vector2 GPUAnimatorSpawner::FindPlace() const {
    const float width = 0.5f * areaWidth, depth = 0.5f * areaDepth;
    Vector2 place;
    for (int i = 0; i < mostTries; ++i) {
        place = {Random::Shared().Range(-width, width), Random::Shared().Range(-depth, depth)};
        if (std::ranges::none_of(_taken, [&](Vector2 other) { return Distance(place, other) < minSpacing; })) {
            break;
        }
    }
    return place;
}

Vector3 GPUAnimatorSpawner::FindGround(Vector2 place) const {
    const Vector3 point = GetObject().GetPosition() + Vector3{place.x, 0.0f, place.y};
    const engine::Ray down{point + Vector3::Up() * groundRayHeight, -Vector3::Up()};
    engine::Hit hit;
    return engine::Physics::Raycast(down, 2.0f * groundRayHeight, hit, {.layers = groundMask}) ? hit.point : point;
}

} // namespace people

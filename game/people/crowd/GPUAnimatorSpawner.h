#pragma once
// GPUAnimatorSpawner: fills a rectangle with people who have no mind: each plays any of his clips, from any moment of
// it on. A GPUACrowdDriver beside it moves them.

#include "engine/physics/Layers.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace people {

class GPUAnimatorSpawner : public engine::Component {
    COMPONENT(GPUAnimatorSpawner, Component)

public:
    static constexpr int mostTries = 50; // for a place; the last one is taken anyway

    // Templates with a GPUAnimatorInstance.
    engine::Ref<engine::SceneObject> manVariant01, manVariant02, manVariant03, manVariant04, manVariant05;
    engine::Ref<engine::SceneObject> womanVariant01, womanVariant02, womanVariant03;
    int spawnPerVariant = 20;
    float areaWidth = 20.0f; // metres, around the object
    float areaDepth = 10.0f;
    float minSpacing = 0.6f;
    float groundRayHeight = 5.0f; // ground is looked for so far above the object and below it
    engine::LayerMask groundMask = engine::allLayers;
    FIELDS(manVariant01, manVariant02, manVariant03, manVariant04, manVariant05, womanVariant01, womanVariant02,
           womanVariant03, spawnPerVariant, areaWidth, areaDepth, minSpacing, groundRayHeight, groundMask)

private:
    void WhenStarted();
    void Spawn(const engine::SceneObject& variant);
    engine::Vector2 FindPlace() const;
    engine::Vector3 FindGround(engine::Vector2 place) const;

    std::vector<engine::Vector2> _taken; // x and z from the object
};

} // namespace people

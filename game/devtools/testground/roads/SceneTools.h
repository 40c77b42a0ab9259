#pragma once
// Small tools for whoever builds a scene. Each is on a page of its own: "test.open spots", "surroundings", "train".

#include "engine/core/Enum.h"
#include "engine/render/Camera.h"

#include <vector>

namespace devtools {

// Puts things down along two rows of spots.
class PrefabSpawnerTool : public engine::Component {
    COMPONENT(PrefabSpawnerTool, Component)

public:
    CLASS_ENUM(SpawnMode, int, SameObject, Random, RuleBased)
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;

    struct Rule {
        std::string ruleName;
        std::vector<int> prefabIndices; // what stands at each spot of its side
        RECORD(Rule, ruleName, prefabIndices)
    };

    Objects leftPositions;
    Objects rightPositions;
    Objects prefabs;
    int prefabIndex = 0; // of SameObject
    SpawnMode currentMode = SpawnMode::SameObject;
    std::vector<Rule> leftRules;
    std::vector<Rule> rightRules;
    int left_ruleIndex = 0;
    int right_ruleIndex = 0;
    engine::Ref<engine::SceneObject> parentObject; // of what it puts down
    FIELDS(leftPositions, rightPositions, prefabs, prefabIndex, currentMode, leftRules, rightRules, left_ruleIndex,
           right_ruleIndex, parentObject)

    // Each rule gets an index for each spot of its side: 0 where one is missing.
    void UpdateRuleLength();
    void Spawn(); // in place of what it put down before

private:
    void SpawnRow(const Objects& spots, const std::vector<Rule>& rules, int rule) const;
};

// Carries something that lies around all, as a sky does, with a camera, and turns itself as that one is turned.
class CamFollow : public engine::Component {
    COMPONENT(CamFollow, Component)

public:
    engine::Ref<engine::Camera> followCam;
    engine::Ref<engine::SceneObject> skyMesh;
    bool isPosition = false;
    bool isAllRot = false;
    bool isX = false; // takes the camera's pitch
    bool isY = false; // stays without yaw
    bool isZ = false; // takes the camera's roll
    FIELDS(followCam, skyMesh, isPosition, isAllRot, isX, isY, isZ)

private:
    void EachFrame();
};

// Turns wheels once for each metre that their object goes.
class WheelRotationScript : public engine::Component {
    COMPONENT(WheelRotationScript, Component)

public:
    std::vector<engine::Ref<engine::SceneObject>> wheels;
    engine::Vector3 rotationAngle{1, 0, 0}; // their axle
    FIELDS(wheels, rotationAngle)

private:
    void WhenCreated() { _lastPso = GetObject().GetPosition(); }
    void EachFrame();

    engine::Vector3 _lastPso; // a frame ago
};

} // namespace devtools

/*
 * Fills rows of spots with copies of prefabs, keeps a surrounding mesh with a camera, and turns
 * wheels by the distance travelled. The three components are independent of each other. Spawning
 * works on demand: it clears the parent, brings the rules to the length of the rows, then fills
 * the left row and the right. The other two work anew each frame from the positions they find, and
 * the wheels also need the position of the frame before.
 */
#include "game/devtools/testground/roads/SceneTools.h"

#include "engine/core/Random.h"

using namespace engine;

namespace devtools {

COMPONENT_CODE(PrefabSpawnerTool)
COMPONENT_CODE(CamFollow)
COMPONENT_CODE(WheelRotationScript)

// --- Along two rows ---

void PrefabSpawnerTool::UpdateRuleLength() {
    // Resizing keeps the choices already made and adds zeros at the end. A row that has become
    // shorter loses the choices beyond its end for good.
    for (Rule& rule : leftRules) {
        rule.prefabIndices.resize(leftPositions.size());
    }
    for (Rule& rule : rightRules) {
        rule.prefabIndices.resize(rightPositions.size());
    }
}

void PrefabSpawnerTool::Spawn() {
    // The child has to be gone at once, because the loop ends only when the count falls to zero.
    // Anything else placed under this parent goes too.
    while (parentObject->GetChildCount() > 0) {
        parentObject->GetChild(0).DestroyNow();
    }
    // This must come before the rows are filled, as SpawnRow reads one index per spot without
    // checking the length.
    UpdateRuleLength();
    SpawnRow(leftPositions, leftRules, left_ruleIndex);
    SpawnRow(rightPositions, rightRules, right_ruleIndex);
}

void PrefabSpawnerTool::SpawnRow(const Objects& spots, const std::vector<Rule>& rules, int rule) const {
    for (std::size_t i = 0; i < spots.size(); ++i) {
        // The rule is looked up only in RuleBased mode, so the other modes work with empty rule
        // lists. A rule or prefab index out of range throws from at().
        const int chosen = currentMode == SpawnMode::SameObject ? prefabIndex
                           : currentMode == SpawnMode::Random
                               ? engine::Random::Shared().Range(0, static_cast<int>(prefabs.size()))
                               : rules.at(static_cast<std::size_t>(rule)).prefabIndices[i];
        const Ref<SceneObject>& prefab = prefabs.at(static_cast<std::size_t>(chosen));
        Instantiate(*prefab, spots[i]->GetPosition(), spots[i]->GetRotation(), &*parentObject).SetActive(true);
    }
}

// --- With a camera ---

void CamFollow::EachFrame() {
    if (!followCam || !skyMesh) {
        return;
    }
    const SceneObject& camera = followCam->GetObject();
    const Vector3 looks = camera.GetEulerAngles();
    Vector3 angles = isAllRot ? looks : GetObject().GetLocalEulerAngles();
    // The single axes are applied after isAllRot and win over it. With the camera at (20, 90, 5),
    // isAllRot and isY together give (20, 0, 5).
    angles = {isX ? looks.x : angles.x, isY ? 0.0f : angles.y, isZ ? looks.z : angles.z};
    GetObject().SetLocalEulerAngles(angles);
    if (isPosition) {
        GetObject().SetPosition(camera.GetPosition());
    }
    // The mesh goes to this object's place even when isPosition is off; then it simply stays with
    // an object that does not follow the camera.
    skyMesh->SetPosition(GetObject().GetPosition());
}

// --- Wheels ---

void WheelRotationScript::EachFrame() {
    const Vector3 place = GetObject().GetPosition();
    // The exchange hands back the last place and stores the new one in the same step. A move of
    // 0.25 metres gives 90 degrees.
    const float degrees = 360.0f * Distance(place, std::exchange(_lastPso, place));
    for (const Ref<SceneObject>& wheel : wheels) {
        // The turn is multiplied on the right, so it goes about the wheel's own axis, however the
        // wheel already stands.
        wheel->SetLocalRotation(wheel->GetLocalRotation() * Quaternion::AngleAxis(degrees, rotationAngle));
    }
}

} // namespace devtools

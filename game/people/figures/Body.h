#pragma once
// Body: the measures of a person, and where its joints are.
//
// Everything that people consist of is modelled on one man of 1.74 m and then brought to the measures of a body, joints
// and clothes alike. So every garment fits everybody.

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

#include <array>

namespace people {

// Fifteen bones. Limbs follow each other from the trunk on, left before right, so that `bone + 1` is the next one down.
struct Bone {
    enum : int {
        Hips,
        Chest,
        Head,
        ArmL,
        ForearmL,
        HandL,
        ArmR,
        ForearmR,
        HandR,
        ThighL,
        ShinL,
        FootL,
        ThighR,
        ShinR,
        FootR,
        count
    };
};

// Which measures a point of the man follows.
enum class Space {
    Trunk,
    Head,
    ArmL,
    ArmR
};

struct Body {
    // Shares of the man's. Lengths:
    float legs = 1, torso = 1, arms = 1, head = 1;
    // Widths:
    float shoulders = 1, waist = 1, hips = 1, limbs = 1;
    float bust = 0, belly = 0; // metres forward
    float stoop = 0;           // degrees
    float step = 1;            // length of steps
    float feetApart = 1;
    bool hasStick = false;

    engine::Vector3 Map(engine::Vector3 p, Space space) const;
    engine::Vector3 GetJoint(int bone) const;
    // Of the crown above the ground, in metres.
    float GetHeight() const { return Map({0, 1.74f, 0}, Space::Head).y; }
};

// Of the man.
const std::array<engine::Vector3, Bone::count>& GetManJoints();

// Where the right arm hangs at rest; mirrored on the left.
inline constexpr engine::Vector3 armDown{0.139f, -0.990f, 0};

} // namespace people

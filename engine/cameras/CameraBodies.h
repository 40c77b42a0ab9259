#pragma once
// Where virtual cameras stand. Damping is in seconds (Damping.h).

#include "engine/cameras/CameraAxis.h"
#include "engine/cameras/VirtualCamera.h"
#include "engine/maths/Spline.h"
#include "engine/physics/Layers.h"

namespace engine {

// Follows a target with damping, in the frame of its heading: the world stays upright however the target leans.
struct TargetTracker {
    Vector3 positionDamping{1, 1, 1}; // along the target's right, up and forward axes
    float rotationDamping = 1.0f;

    Vector3 position;
    Quaternion heading;
    Vector3 lastTarget; // where the target was

    // `seconds` is below 0 when it snaps.
    void Update(const SceneObject& target, float seconds);

    RECORD(TargetTracker, positionDamping, rotationDamping)
};

// Shortens the way from a target to its camera when a wall stands in it.
struct CameraArm {
    LayerMask obstacles = 0;      // none: it reaches through everything
    float width = 0.4f;           // metres that stay free around the camera
    float distanceToWalls = 1.3f; // metres: balconies and awnings stand out from them

    // Where the camera can be, on its way from above the target to where it is wanted.
    Vector3 Reach(Vector3 target, Vector3 wanted, float seconds);

    RECORD(CameraArm, obstacles, width, distanceToWalls)

private:
    float _share = 1.0f; // of the way
};

// At an offset from its target. The player may turn it round the target where its axes have a range.
class FollowBody : public CameraBody {
    COMPONENT(FollowBody, CameraBody)

public:
    Vector3 offset{0, 3, -10};
    CameraAxis horizontal{.name = "Look Orbit X"};
    CameraAxis vertical{.name = "Look Orbit Y"};
    TargetTracker tracker;
    CameraArm arm;

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;
    std::vector<CameraAxis*> GetAxes() override { return {&horizontal, &vertical}; }

    FIELDS(offset, horizontal, vertical, tracker, arm)
};

// Around its target, on a surface through three rings.
class OrbitBody : public CameraBody {
    COMPONENT(OrbitBody, CameraBody)

public:
    struct Ring {
        float radius = 10.0f;
        float height = 3.0f;

        RECORD(Ring, radius, height)
    };

    Ring top;
    Ring middle;
    Ring bottom;
    CameraAxis horizontal{.name = "Look Orbit X", .lowest = -180, .highest = 180, .wraps = true};
    CameraAxis vertical{.name = "Look Orbit Y", .lowest = -5, .highest = 50}; // from the bottom to the top ring
    CameraAxis radial{.name = "Orbit Scale", .value = 1, .center = 1, .lowest = 0.5f, .highest = 2};
    TargetTracker tracker;
    CameraArm arm;

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;
    std::vector<CameraAxis*> GetAxes() override { return {&horizontal, &vertical, &radial}; }

    FIELDS(top, middle, bottom, horizontal, vertical, radial, tracker, arm)

private:
    Ring GetRing() const;
};

// Sits on its target.
class HardLockBody : public CameraBody {
    COMPONENT(HardLockBody, CameraBody)

public:
    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;
};

// Over the shoulder of someone on foot. It looks past posts, and is pulled in where a wall is in the way.
class ShoulderBody : public CameraBody {
    COMPONENT(ShoulderBody, CameraBody)

public:
    Vector3 shoulderOffset{1, 0, 0};
    float verticalArmLength = 0.0f;
    float cameraSide = 0.5f; // 0 left shoulder, 1 right
    float cameraDistance = 4.0f;
    Vector3 damping{0.1f, 0.25f, 0.3f};
    bool avoidsObstacles = true;
    LayerMask obstacleLayers = 1;
    float cameraRadius = 0.2f;
    // Metres. A camera with less room than this behind its target looks from above instead; 0 lets it come as near as
    // it must.
    float leastDistance = 0.0f;

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;
    // Whether it could stay behind somebody there who looks that way, and needn't look from above.
    bool HasRoom(Vector3 target, Quaternion view) const;
    // Whether a post would stand between it and him, which it puts up with while he walks.
    bool IsBehindPost(Vector3 target, Quaternion view) const;

    FIELDS(shoulderOffset, verticalArmLength, cameraSide, cameraDistance, damping, avoidsObstacles, obstacleLayers,
           cameraRadius, leastDistance)

private:
    Vector3 GetOffset(float aside) const;
    float FindSide(Vector3 target, Quaternion view) const;
    Vector3 GetShoulder(Vector3 target, Quaternion view) const;
    Vector3 Reach(Vector3 from, Vector3 wanted, float radius) const;
    Vector3 Reach(Vector3 from, Vector3 wanted) const;
    Vector3 GetBehind(Vector3 shoulder, Quaternion view) const;
    bool SeesPast(Vector3 shoulder, Vector3 camera) const;
    bool IsInside(Vector3 camera, Quaternion view) const;
    Vector3 FindShoulder(Vector3 target, Quaternion view, float seconds);
    void RiseAbove(Vector3 shoulder, CameraPose& pose, float seconds);

    TargetTracker _tracker;
    float _aside = 1.0f; // times the way to the shoulder, gliding
    float _asideVelocity = 0.0f;
    float _room = 0.0f; // metres behind it, gliding
    float _rise = 0.0f; // metres above it, gliding
};

// Along a line.
class DollyBody : public CameraBody {
    COMPONENT(DollyBody, CameraBody)

public:
    std::shared_ptr<const Spline> path;
    float position = 0.0f;     // 0..1
    bool facesForward = false; // along the line, instead of leaving the direction to the aim

    void Apply(const VirtualCamera& camera, CameraPose& pose, float seconds) override;

    FIELDS(path, position, facesForward)
};

} // namespace engine

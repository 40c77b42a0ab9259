#pragma once
// TightSpace: the room round a vehicle where it hardly fits: what the ground there costs, what its body would touch,
// and how much it may keep beside itself. TightWay asks it for each pose, and the driver on his way through asks it,
// too.
//
//   TightSpace space(body, size, limits, line, here);
//   float price = space.GetGroundPrice(pose);
//   bool fits = !space.IsTaken(space.GetBox(pose, space.GetSpare(pose, 0.4f)));
//
// Heights are those of the line, as all poses are as high as the first one.

#include "engine/physics/Physics.h"
#include "game/ai_vehicles/brain/Beside.h"
#include "game/ai_vehicles/brain/TightWay.h"

#include <array>
#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

namespace ai_vehicles {

class TightSpace {
public:
    using Pose = TightWay::Pose;

    static constexpr float leastSpare = 0.08f; // metres beside a vehicle that drives

    // Metres, seen from the rear axle.
    struct Size {
        float nose = 0.0f, tail = 0.0f;
        float halfWidth = 0.0f;
        float wheelBase = 0.0f;
        float wheelsAside = 0.0f; // from the middle
    };

    // What its driver puts up with.
    struct Limits {
        float left = 0.0f, right = 0.0f; // metres beside his line that a wheel may get
        float highestStep = 0.0f;        // metres between the road and the ground beside it
        float spare = 0.0f;              // metres that he wants to keep on each side
        engine::LayerMask obstacles = 0;
        bool mindsMoving = false;                                                   // obstacles that move count, too
        std::function<float(const Beside& there, const engine::Hit& ground)> price; // of a metre with one wheel there
    };

    // A rectangle on the ground.
    struct Box {
        engine::Vector3 middle, forward;
        float halfLength = 0.0f;
        float halfWidth = 0.0f;

        bool Touches(const Box& other) const;
    };

    TightSpace(engine::Ref<engine::Body> body, const Size& size, Limits limits, std::vector<engine::Vector3> line,
               const Pose& start);

    Beside FindBeside(engine::Vector3 place) const { return Beside::Find(_line, place); }

    // It stands there already, so that such ground has to do, however bad it is.
    void AdmitGroundAt(const Pose& pose);
    // Of a metre there; infinite where it can't drive.
    float GetGroundPrice(const Pose& pose);

    // With so much room around it, and before it.
    Box GetBox(const Pose& pose, float margin, float marginAhead) const;
    Box GetBox(const Pose& pose, float margin) const { return GetBox(pose, margin, margin); }
    bool IsTaken(const Box& box) const { return IsTaken(box, _limits.obstacles, _limits.mindsMoving); }
    bool IsTaken(const Box& box, engine::LayerMask layers, bool withMoving = true) const;

    // Metres that are free beside it at the start; below 0 where it touches something.
    float GetSpareAtStart() const { return _spareAtStart; }
    // As much as wanted, but for what it stands too close to at the start: from that it parts bit by bit.
    float GetSpare(const Pose& pose, float wanted) const;

    // Metres until it would scrape along something if its wheels stayed turned as they are, in degrees to the right.
    float FindRoomAsSteered(Pose pose, float wheels, float margin, float step, float farthest) const;

private:
    std::array<engine::Vector3, 4> GetWheels(const Pose& pose) const;
    float GetGroundPrice(engine::Vector3 wheel);
    static bool FindGround(engine::Vector3 wheel, float height, engine::Hit& ground);

    engine::Ref<engine::Body> _body;
    Size _size;
    Limits _limits;
    std::vector<engine::Vector3> _line;
    engine::Vector3 _start;
    float _spareAtStart = 0.0f;
    std::unordered_map<std::int64_t, float> _ground; // prices by place
};

} // namespace ai_vehicles

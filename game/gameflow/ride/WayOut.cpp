#include "game/gameflow/ride/WayOut.h"

#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/ai_vehicles/brain/Directions.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using namespace engine;
using ai_vehicles::Beside;
using ai_vehicles::TightSpace;
using ai_vehicles::TightWay;
using foundation::Layer;

namespace gameflow {

static constexpr float spare = 0.4f; // metres that it wants to keep on each side
static constexpr float halfWidth = 0.5f * world::BusMeasures::width;
static constexpr LayerMask people = foundation::MaskOf({Layer::Pedestrian, Layer::Passenger});
static constexpr LayerMask vehicles = foundation::MaskOf({Layer::AIVehicle});
static constexpr LayerMask obstacles = foundation::wallLayers | vehicles;

static float GetHeading(Vector3 way) { return std::atan2(way.x, way.z); }

// With some play, as the wheels take time to turn.
static float GetSharpestBend(const SceneObject& bus, const world::BusMeasures& measures) {
    constexpr float play = 0.7f;
    const float angle = bus.GetComponent<VehicleController>()->steering.maxAngle * play * degreesToRadians;
    return std::tan(angle) / (measures.frontAxle - measures.rearAxle);
}

static TightSpace::Size GetSize(const world::BusMeasures& measures) {
    return {.nose = measures.front - measures.rearAxle,
            .tail = measures.rearAxle - measures.back,
            .halfWidth = halfWidth,
            .wheelBase = measures.frontAxle - measures.rearAxle,
            .wheelsAside = halfWidth};
}

// Best on the road, if need be over a kerb and a flat verge.
static TightSpace::Limits GetLimits() {
    constexpr float farthest = 7.0f;    // metres from its lane
    constexpr float highestStep = 0.3f; // metres from the road
    constexpr float besideRoad = 1.0f;  // for each wheel
    return {.left = farthest,
            .right = farthest,
            .highestStep = highestStep,
            .spare = spare,
            .obstacles = obstacles,
            .mindsMoving = true,
            .price = [](const Beside&, const Hit& ground) {
                return ground.collider->GetObject().GetTag() == foundation::carriagewayTag ? 0.0f : besideRoad;
            }};
}

WayOut::WayOut(const SceneObject& bus, std::vector<Vector3> lane, bool hasToBackUp)
    : _bus(bus), _measures(bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures), _lane(std::move(lane)),
      _space(bus.GetComponent<Body>(), GetSize(_measures), GetLimits(), _lane, GetPose()), _goal(FindGoal()),
      _search(StandHere(), {.sharpestBend = GetSharpestBend(bus, _measures)},
              hasToBackUp || _space.GetSpareAtStart() < TightSpace::leastSpare, 12.0f,
              [this](const Pose& pose) { return Look(pose); }) {}

// However bad the ground is there.
WayOut::Pose WayOut::StandHere() {
    const Pose here = GetPose();
    _space.AdmitGroundAt(here);
    return here;
}

void WayOut::Search() { _search.Search(60); }

// --- Where it may drive ---

WayOut::Pose WayOut::GetPose() const {
    return {.place = _bus.TransformPoint({0, 0, _measures.rearAxle}), .heading = GetHeading(_bus.GetForward())};
}

// Where the lane is free for the bus, behind what stands there.
float WayOut::FindGoal() const {
    constexpr float step = 2.0f;
    constexpr float farthest = 60.0f;
    constexpr float play = 5.0f;
    const float begin = _space.FindBeside(_bus.TransformPoint({0, 0, _measures.front})).ahead;
    float free = begin;
    float length = 0.0f;
    for (std::size_t i = 0; i + 1 < _lane.size() && length < begin + farthest; ++i) {
        const Vector3 leg = _lane[i + 1] - _lane[i];
        const float whole = leg.Length();
        for (float along = 0.0f; along < whole; along += step) {
            const Vector3 place = _lane[i] + leg * (along / whole);
            const float here = length + along;
            const TightSpace::Box box{place, Flat(leg).Normalized(), 0.5f * step, halfWidth + spare};
            if (here > free && _space.IsTaken(box, obstacles, false)) {
                free = here + step;
            }
            if (here > free + _measures.length + play) {
                return free - _measures.back + _measures.rearAxle;
            }
        }
        length += whole;
    }
    return infinity;
}

WayOut::View WayOut::Look(const Pose& pose) {
    constexpr float backInLane = 0.5f; // metres
    constexpr float backInLine = 0.2f; // radians
    // Backwards it may slide along what it touches.
    const float margin = pose.isBackwards ? std::min(spare, _space.GetSpareAtStart()) : _space.GetSpare(pose, spare);
    View view{.price = _space.GetGroundPrice(pose)};
    if (view.price == infinity ||
        _space.IsTaken(_space.GetBox(pose, margin, pose.isBackwards ? margin : spare), obstacles, false)) {
        return {};
    }
    const Beside there = _space.FindBeside(pose.place);
    const float turned = std::abs(std::remainder(pose.heading - GetHeading(there.way), 2 * pi));
    const float off = std::max(std::abs(there.aside) - backInLane, 0.0f) + std::max(turned - backInLine, 0.0f);
    view.left = std::max(_goal - there.ahead, 0.0f) + off;
    return view;
}

// --- The way that it found ---

static bool IsForwards(const TightWay::Pose& pose) { return !pose.isBackwards; }

float WayOut::GetBackway() const {
    const std::vector<Pose>& poses = _search.GetPoses();
    return TightWay::step * static_cast<float>(std::ranges::count(poses, true, &Pose::isBackwards));
}

std::vector<Vector3> WayOut::GetCourse() const {
    const float wheelBase = _measures.frontAxle - _measures.rearAxle;
    std::vector<Vector3> course;
    for (const Pose& pose : _search.GetPoses()) {
        Vector3 front = pose.place + pose.GetForward() * wheelBase;
        front.y = _space.FindBeside(front).line.y;
        if (pose.isBackwards || course.empty()) {
            course = {front - pose.GetForward() * lead};
        }
        course.push_back(front);
    }
    const float end = _space.FindBeside(course.back()).ahead;
    std::ranges::copy_if(_lane, std::back_inserter(course),
                         [&](Vector3 place) { return _space.FindBeside(place).ahead > end + 3.0f; });
    return course;
}

bool WayOut::HasBackedUp() const {
    const std::vector<Pose>& poses = _search.GetPoses();
    const auto first = std::ranges::find_if(poses, IsForwards);
    return first == poses.begin() || Distance(GetPose().place, std::prev(first)->place) < TightWay::step;
}

float WayOut::GetLength() const {
    return lead + TightWay::step * static_cast<float>(std::ranges::count_if(_search.GetPoses(), IsForwards));
}

float WayOut::FindRoom() const {
    const float room = FindRoomAmongOthers();
    return room < infinity ? room : FindRoomAsSteered();
}

float WayOut::FindRoomAmongOthers() const {
    constexpr float sight = 8.0f;         // metres
    constexpr float ahead = 0.5f * spare; // less than was wanted: it doesn't halt before whom it passes
    const Pose here = GetPose();
    for (const Pose& pose : _search.GetPoses()) {
        const float way = Dot(pose.place - here.place, here.GetForward());
        if (IsForwards(pose) && way > 0.0f && way < sight &&
            _space.IsTaken(_space.GetBox(pose, TightSpace::leastSpare, ahead), vehicles | people)) {
            return way;
        }
    }
    return infinity;
}

// It doesn't keep to its course to a hand's breadth.
float WayOut::FindRoomAsSteered() const {
    constexpr float step = 0.5f, farthest = 3.0f; // metres
    const Pose here = GetPose();
    const bool touchesNow = _space.IsTaken(_space.GetBox(here, TightSpace::leastSpare));
    return touchesNow ? infinity
                      : _space.FindRoomAsSteered(here, _bus.GetComponent<VehicleController>()->steering.GetAngle(),
                                                 TightSpace::leastSpare, step, farthest);
}

} // namespace gameflow

#include "game/gameflow/ride/WayOut.h"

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
using ai_vehicles::Flat;
using ai_vehicles::RightOf;
using ai_vehicles::TightWay;
using foundation::Layer;

namespace gameflow {

static constexpr float spare = 0.4f;       // metres that it wants to keep on each side
static constexpr float leastSpare = 0.08f; // and while it drives
static constexpr float halfWidth = 0.5f * world::BusMeasures::width;
static constexpr LayerMask people = foundation::MaskOf({Layer::Pedestrian, Layer::Passenger});
static constexpr LayerMask vehicles = foundation::MaskOf({Layer::AIVehicle});

static float GetHeading(Vector3 way) { return std::atan2(way.x, way.z); }

// With some play, as the wheels take time to turn.
static float GetSharpestBend(const SceneObject& bus, const world::BusMeasures& measures) {
    constexpr float play = 0.7f;
    const float angle = bus.GetComponent<VehicleController>()->steering.maxAngle * play * degreesToRadians;
    return std::tan(angle) / (measures.frontAxle - measures.rearAxle);
}

WayOut::WayOut(const SceneObject& bus, std::vector<Vector3> lane)
    : _bus(bus), _measures(bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures), _lane(std::move(lane)),
      _start(GetPose()), _spareAtStart(MeasureSpare(_start)), _goal(FindGoal()),
      _search(_start, {.sharpestBend = GetSharpestBend(bus, _measures)}, _spareAtStart < leastSpare, 12.0f,
              [this](const Pose& pose) { return Look(pose); }) {}

void WayOut::Search() { _search.Search(60); }

// --- Where it may drive ---

WayOut::Pose WayOut::GetPose() const {
    return {.place = _bus.TransformPoint({0, 0, _measures.rearAxle}), .heading = GetHeading(_bus.GetForward())};
}

float WayOut::MeasureSpare(const Pose& pose) const {
    constexpr float step = 0.1f;
    float free = spare;
    while (free > -spare && Touches(pose, free, foundation::wallLayers | vehicles, free)) {
        free -= step;
    }
    return free;
}

bool WayOut::Touches(const Pose& pose, float margin, LayerMask layers, float marginAhead) const {
    constexpr float eyeHeight = 1.2f;
    const float front = _measures.front + marginAhead;
    const float back = _measures.back - margin;
    const float middle = 0.5f * (front + back) - _measures.rearAxle;
    const Vector3 place = pose.place + pose.GetForward() * middle;
    return !Physics::IsBoxFree({place.x, FindBeside(place).line.y + eyeHeight, place.z},
                               {halfWidth + margin, 0.5f, 0.5f * (front - back)},
                               Quaternion::LookRotation(pose.GetForward()), {.layers = layers});
}

// Where the lane is free for the bus, behind what stands there.
float WayOut::FindGoal() const {
    constexpr float step = 2.0f;
    constexpr float farthest = 60.0f;
    constexpr float play = 5.0f;
    const float begin = FindBeside(_bus.TransformPoint({0, 0, _measures.front})).ahead;
    float free = begin;
    float length = 0.0f;
    for (std::size_t i = 0; i + 1 < _lane.size() && length < begin + farthest; ++i) {
        const Vector3 leg = _lane[i + 1] - _lane[i];
        const float whole = leg.Length();
        for (float along = 0.0f; along < whole; along += step) {
            const Vector3 place = _lane[i] + leg * (along / whole) + Vector3{0, 1.2f, 0};
            const float here = length + along;
            if (here > free &&
                !Physics::IsBoxFree(place, {halfWidth + spare, 0.5f, 0.5f * step}, Quaternion::LookRotation(Flat(leg)),
                                    {.layers = foundation::wallLayers | vehicles})) {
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
    constexpr float partsBy = 0.1f;    // a metre, from what it stands too close to
    constexpr float backInLane = 0.5f; // metres
    constexpr float backInLine = 0.2f; // radians
    const float margin = std::min(spare, _spareAtStart + partsBy * Distance(pose.place, _start.place));
    View view{.price = 1.0f};
    for (const float along : {0.0f, _measures.frontAxle - _measures.rearAxle}) {
        for (const float side : {-halfWidth, halfWidth}) {
            view.price += GetGroundPrice(pose.place + pose.GetForward() * along + RightOf(pose.GetForward()) * side);
        }
    }
    if (view.price == infinity ||
        Touches(pose, margin, foundation::wallLayers | vehicles, pose.isBackwards ? margin : spare)) {
        return {};
    }
    const Beside there = FindBeside(pose.place);
    const float turned = std::abs(std::remainder(pose.heading - GetHeading(there.way), 2 * pi));
    const float off = std::max(std::abs(there.aside) - backInLane, 0.0f) + std::max(turned - backInLine, 0.0f);
    view.left = std::max(_goal - there.ahead, 0.0f) + off;
    return view;
}

// Best on the road, if need be over a kerb and a flat verge.
float WayOut::GetGroundPrice(Vector3 place) {
    constexpr float cell = 0.5f;        // metres
    constexpr float farthest = 7.0f;    // from its lane
    constexpr float highestStep = 0.3f; // from the road
    constexpr float besideRoad = 1.0f;  // for each wheel
    const auto key = static_cast<std::int64_t>(std::floor(place.x / cell)) << 32 ^
                     (static_cast<std::int64_t>(std::floor(place.z / cell)) & 0xFFFFFFFF);
    const auto [known, isNew] = _ground.try_emplace(key, infinity);
    if (!isNew) {
        return known->second;
    }
    const Beside there = FindBeside(place);
    Hit ground;
    const bool isLevel = std::abs(there.aside) < farthest &&
                         Physics::Raycast({{place.x, there.line.y + 2.0f, place.z}, Vector3::Down()}, 4.0f, ground,
                                          {.layers = foundation::groundLayers}) &&
                         std::abs(ground.point.y - there.line.y) < highestStep;
    if (isLevel) {
        known->second = ground.collider->GetObject().GetTag() == foundation::carriagewayTag ? 0.0f : besideRoad;
    }
    return known->second;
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
        front.y = FindBeside(front).line.y;
        if (pose.isBackwards || course.empty()) {
            course = {front - pose.GetForward() * lead};
        }
        course.push_back(front);
    }
    const float end = FindBeside(course.back()).ahead;
    std::ranges::copy_if(_lane, std::back_inserter(course),
                         [&](Vector3 place) { return FindBeside(place).ahead > end + 3.0f; });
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
    constexpr float sight = 8.0f; // metres
    const Pose here = GetPose();
    for (const Pose& pose : _search.GetPoses()) {
        const float way = Dot(pose.place - here.place, here.GetForward());
        if (IsForwards(pose) && way > 0.0f && way < sight && Touches(pose, leastSpare, vehicles | people, 1.0f)) {
            return way;
        }
    }
    return FindRoomAsSteered(here);
}

// It doesn't keep to its course to a hand's breadth.
float WayOut::FindRoomAsSteered(Pose pose) const {
    constexpr float step = 0.5f;
    constexpr float farthest = 3.0f;
    const float angle = _bus.GetComponent<VehicleController>()->steering.GetAngle() * degreesToRadians;
    const float bend = std::tan(angle) / (_measures.frontAxle - _measures.rearAxle);
    const bool touchesNow = Touches(pose, leastSpare, foundation::wallLayers | vehicles, leastSpare);
    for (float way = step; way <= farthest && !touchesNow; way += step) {
        pose.heading += step * bend;
        pose.place += pose.GetForward() * step;
        if (Touches(pose, leastSpare, foundation::wallLayers | vehicles, leastSpare)) {
            return way - step;
        }
    }
    return infinity;
}

} // namespace gameflow

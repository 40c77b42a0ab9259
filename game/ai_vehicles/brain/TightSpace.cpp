/*
 * Judges single poses of a vehicle that hardly fits: what the ground costs under its four wheels,
 * and whether a box round its body overlaps a collider. Both are measured against the driver's
 * line, which gives the height of the road and how far aside a wheel is. Ground prices are kept
 * per cell and depend on the limits, so whatever changes the limits has to empty them. The
 * constructor measures the room at the start, from which GetSpare derives the margin for later
 * poses.
 */
#include "game/ai_vehicles/brain/TightSpace.h"

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnVehicle.h"
#include "game/foundation/Layers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <utility>

namespace ai_vehicles {

using engine::infinity;
using engine::Physics;

TightSpace::TightSpace(Ref<Body> body, const Size& size, Limits limits, std::vector<Vector3> line, const Pose& start)
    : _body(std::move(body)), _size(size), _limits(std::move(limits)), _line(std::move(line)), _start(start.place),
      _spareAtStart(_limits.spare) {
    constexpr float step = 0.1f; // metres
    // With 0.4 wanted it tries 0.4, 0.3 and so on; below 0 the box is smaller than the vehicle. It
    // gives up at about -0.4. IsTaken reads the line and the limits, so they have to be set by
    // now.
    while (_spareAtStart > -_limits.spare && IsTaken(GetBox(start, _spareAtStart))) {
        _spareAtStart -= step;
    }
}

float TightSpace::GetSpare(const Pose& pose, float wanted) const {
    constexpr float partsBy = 0.1f; // a metre
    // Starting at -0.1 with 0.4 wanted, this gives 0.2 after 3 m and the full 0.4 from 5 m on, so
    // the first poses aren't refused for what was too close already.
    return std::min(wanted, _spareAtStart + partsBy * Distance(pose.place, _start));
}

// --- The ground ---

void TightSpace::AdmitGroundAt(const Pose& pose) {
    constexpr float slack = 0.1f; // metres
    if (GetGroundPrice(pose) < infinity) {
        return;
    }
    // The refused cells are stored as infinite and would stay so under the wider limits.
    _ground.clear();
    for (const Vector3 wheel : GetWheels(pose)) {
        const Beside there = FindBeside(wheel);
        engine::Hit ground;
        if (FindGround(wheel, there.line.y, ground)) {
            // A wheel 1.5 m to the left has an aside of -1.5, which widens the left limit to 1.6.
            _limits.left = std::max(_limits.left, slack - there.aside);
            _limits.right = std::max(_limits.right, slack + there.aside);
            _limits.highestStep = std::max(_limits.highestStep, slack + std::abs(ground.point.y - there.line.y));
        }
    }
}

float TightSpace::GetGroundPrice(const Pose& pose) {
    float price = 1;
    for (const Vector3 wheel : GetWheels(pose)) {
        price += GetGroundPrice(wheel);
    }
    return price;
}

std::array<Vector3, 4> TightSpace::GetWheels(const Pose& pose) const {
    const Vector3 front = pose.place + pose.GetForward() * _size.wheelBase;
    const Vector3 aside = RightOf(pose.GetForward()) * _size.wheelsAside;
    return {pose.place - aside, pose.place + aside, front - aside, front + aside};
}

bool TightSpace::FindGround(Vector3 wheel, float height, engine::Hit& ground) {
    return Physics::Raycast({{wheel.x, height + 2, wheel.z}, Vector3::Down()}, 4, ground,
                            {.layers = foundation::groundLayers});
}

float TightSpace::GetGroundPrice(Vector3 wheel) {
    constexpr float cell = 0.5f; // metres
    // The mask keeps z in the lower half: without it a negative cell, such as -1, would flip the
    // bits of x, too.
    const auto key = static_cast<std::int64_t>(std::floor(wheel.x / cell)) << 32 ^
                     (static_cast<std::int64_t>(std::floor(wheel.z / cell)) & 0xFFFFFFFF);
    // The first wheel to get into a cell sets the price for all of it.
    const auto [known, isNew] = _ground.try_emplace(key, infinity);
    if (!isNew) {
        return known->second;
    }
    const Beside there = FindBeside(wheel);
    engine::Hit ground;
    const bool isOpen = there.aside >= -_limits.left && there.aside <= _limits.right &&
                        FindGround(wheel, there.line.y, ground) &&
                        std::abs(ground.point.y - there.line.y) <= _limits.highestStep;
    if (isOpen) {
        known->second = _limits.price(there, ground);
    }
    return known->second;
}

// --- What is in the way ---

TightSpace::Box TightSpace::GetBox(const Pose& pose, float margin, float marginAhead) const {
    const Vector3 forward = pose.GetForward();
    // With a nose of 9, a tail of 3, a margin of 0.4 and 2.4 ahead, the middle lies 4 m before the
    // axle and the half length is 7.4: from 3.4 m behind the axle to 11.4 m before it.
    return {pose.place + forward * ((_size.nose - _size.tail) / 2 + (marginAhead - margin) / 2), forward,
            (_size.nose + _size.tail) / 2 + (marginAhead + margin) / 2, _size.halfWidth + margin};
}

bool TightSpace::Box::Touches(const Box& other) const {
    const Vector3 way = other.middle - middle;
    const auto reach = [](const Box& box, Vector3 axis) {
        return box.halfLength * std::abs(Dot(box.forward, axis)) +
               box.halfWidth * std::abs(Dot(RightOf(box.forward), axis));
    };
    // Two rectangles are apart exactly if a gap shows along one of their four side directions, so
    // they touch only when all four overlap. Edges that just meet don't count.
    return std::ranges::all_of(
        std::array{forward, RightOf(forward), other.forward, RightOf(other.forward)},
        [&](Vector3 axis) { return std::abs(Dot(way, axis)) < reach(*this, axis) + reach(other, axis); });
}

bool TightSpace::IsTaken(const Box& box, engine::LayerMask layers, bool withMoving) const {
    constexpr float eyeHeight = 1.2f; // above the road
    std::array<Ref<engine::Collider>, 12> found;
    const float height = FindBeside(box.middle).line.y + eyeHeight;
    // The box reaches from 0.7 to 1.7 m above the road, so what is lower, such as a kerb, doesn't
    // count.
    const std::size_t count =
        Physics::OverlapBox({box.middle.x, height, box.middle.z}, {box.halfWidth, 0.5f, box.halfLength},
                            Quaternion::LookRotation(box.forward), found, {.layers = layers, .ignored = _body});
    return std::ranges::any_of(std::span(found).first(count), [&](const Ref<engine::Collider>& each) {
        const Ref<Body> body = each->GetBody();
        // A collider without a body counts even when moving ones are to be left out.
        return !body || (!OwnVehicle::PartOf(body, _body) && (withMoving || !OwnVehicle::BodyMoving(body)));
    });
}

float TightSpace::FindRoomAsSteered(Pose pose, float wheels, float margin, float step, float farthest) const {
    const float bend = std::tan(wheels * engine::degreesToRadians) / _size.wheelBase;
    for (float way = step; way <= farthest; way += step) {
        pose.heading += step * bend;
        pose.place += pose.GetForward() * step;
        if (IsTaken(GetBox(pose, margin))) {
            // The last distance that was still free: 0 if the very first step scrapes.
            return way - step;
        }
    }
    return infinity;
}

} // namespace ai_vehicles

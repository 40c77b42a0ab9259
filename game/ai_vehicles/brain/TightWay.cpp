/*
 * Searches for a drivable row of poses, always going on from the one with the lowest estimate of
 * cost so far plus distance left. The constructor lays out the start and a straight way back, and
 * each of these poses may become the point from which it drives forwards. Search then branches
 * into neighbouring bends, and Add drops poses that were seen before or don't fit. An empty heap
 * means that the search is over, whether Finish has filled the way or nothing was found.
 */
#include "game/ai_vehicles/brain/TightWay.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

namespace {

constexpr int bends = 2;          // on each side, up to the sharpest one
constexpr float turnPrice = 1.5f; // of turning the wheel from one bend to the next, metres
constexpr float backPrice = 2.0f; // of a metre backwards
constexpr float haste = 1.3f;     // above 1 it tries fewer ways, and takes a slightly longer one
constexpr std::size_t mostNodes = 12000;

} // namespace

TightWay::TightWay(const Pose& start, const Shape& shape, bool hasToBackUp, float longestBack, Look look)
    : _shape(shape), _look(std::move(look)) {
    Add({.pose = start});
    if (hasToBackUp) {
        // What has to back up mustn't drive forwards from the start itself, so only the poses
        // behind it are left to go on from.
        _open.clear();
    }
    Pose pose = start;
    pose.isBackwards = true;
    for (float back = step; back <= longestBack; back += step) {
        pose.place = pose.place - pose.GetForward() * step;
        const int before = static_cast<int>(_nodes.size()) - 1;
        Add({.pose = pose, .cost = back * backPrice, .before = before});
        // Add took nothing, so this pose is blocked, and those behind it can't be reached either.
        if (static_cast<int>(_nodes.size()) - 1 == before) {
            return; // no room
        }
    }
}

void TightWay::Search(int poses) {
    for (int i = 0; i < poses && !_open.empty(); ++i) {
        std::pop_heap(_open.begin(), _open.end());
        const int index = _open.back().node;
        _open.pop_back();
        // A copy, as Add appends to the nodes and may move them in memory.
        const Node node = _nodes[static_cast<std::size_t>(index)];
        // The wheel turns by one bend per metre at most: from straight on it takes three metres to
        // get from 0 to the sharpest bend and back to half of it.
        for (int bend = std::max(node.bend - 1, -bends); bend <= std::min(node.bend + 1, bends); ++bend) {
            const float share = static_cast<float>(bend) / bends;
            const Pose pose = Drive(node.pose, share * _shape.sharpestBend, step);
            Add({.pose = pose,
                 .cost = node.cost + turnPrice * static_cast<float>(std::abs(bend - node.bend)),
                 .bend = bend,
                 .before = index});
            if (!_way.empty()) {
                return;
            }
        }
    }
    if (_nodes.size() > mostNodes) {
        // Giving up empties the heap, so that IsSearching ends with no way found.
        _open.clear();
    }
}

void TightWay::Add(const Node& node) {
    // Marked before the look, so that a pose that doesn't fit isn't looked at twice either. The
    // first node in a cell keeps it, even if a cheaper one comes later.
    if (!_seen.insert(GetCell(node)).second) {
        return;
    }
    const View view = _look(node.pose);
    if (view.price == engine::infinity) {
        return;
    }
    _nodes.push_back(node);
    const int index = static_cast<int>(_nodes.size()) - 1;
    if (view.left <= 0) {
        Finish(index);
        return;
    }
    float& cost = _nodes.back().cost;
    cost += view.price * step;
    // With a cost of 10 and 20 m left the estimate is 10 + 1.3 * 20 = 36.
    _open.push_back({cost + haste * view.left, index});
    std::push_heap(_open.begin(), _open.end());
}

// What it tows follows its hitch.
TightWay::Pose TightWay::Drive(Pose pose, float bend, float length) const {
    const float turn = bend * length, middle = pose.heading + turn / 2;
    pose.place += engine::Vector3{std::sin(middle), 0, std::cos(middle)} * length;
    pose.isBackwards = false;
    if (_shape.trailerLength > 0) {
        const float fold = pose.heading - pose.trailer;
        // The fold is taken before the heading changes. At a fold of 0.2, going straight on for 1
        // m with 5 m to the trailer's axle turns the trailer by about 0.04 radians towards the
        // vehicle's heading.
        pose.trailer += (length * std::sin(fold) + turn * _shape.hitch * std::cos(fold)) / _shape.trailerLength;
    }
    pose.heading += turn;
    return pose;
}

void TightWay::Finish(int last) {
    for (int i = last; i >= 0; i = _nodes[static_cast<std::size_t>(i)].before) {
        _way.push_back(_nodes[static_cast<std::size_t>(i)].pose);
    }
    std::ranges::reverse(_way);
    _open.clear();
}

// What lies in one cell, with the wheels turned alike, is as good as the same.
std::uint64_t TightWay::GetCell(const Node& node) {
    constexpr float size = 0.5f, turn = 0.1f; // metres, radians
    const auto count = [](float value, float unit, int bits) {
        const std::int64_t middle = std::int64_t{1} << (bits - 1);
        return static_cast<std::uint64_t>(static_cast<std::int64_t>(std::floor(value / unit)) + middle);
    };
    const Pose& pose = node.pose;
    // From the top: 24 bits of x, 24 of z, 8 of the heading, 3 of the bend and 1 for backwards.
    // Half the range is added so that negative values fit; for the heading that allows about 12.8
    // radians either way.
    return count(pose.place.x, size, 24) << 36 | count(pose.place.z, size, 24) << 12 |
           count(pose.heading, turn, 8) << 4 | static_cast<std::uint64_t>(node.bend + bends) << 1 |
           (pose.isBackwards ? 1u : 0u);
}

} // namespace ai_vehicles

/*
 * Keeps a trace for each texel of a pane that blades sweep. Update turns each blade into a Sweep
 * and a Box around it, then works through the tiles in parallel, reading the previous traces and
 * writing the current ones, and swaps the two. Flags for each tile let those without traces or
 * blades be skipped. Reset has to size the buffers and flags before the first Update.
 */
#include "game/weatherfx/glass/MobileRainWiperMask.h"

#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <array>
#include <cmath>

using engine::Vector2;
using engine::Vector3;

namespace weatherfx {

static constexpr int tileSize = 16;

// Whether a direction lies between two others, ends included.
static bool Between(Vector2 p, Vector2 a, Vector2 b) {
    constexpr float same = 1e-8f;
    if ((a - b).SquareLength() <= same) {
        return (p - a).SquareLength() <= same;
    }
    // The direction must lie on b's side of a and on a's side of b. Between (1, 0) and (0, 1),
    // (0.7, 0.7) passes both tests and (-0.7, -0.7) fails. This holds for angles below 180
    // degrees; exactly opposite ones match at their ends alone.
    return (Cross(p, a) * Cross(b, a) > 0.0f && Cross(p, b) * Cross(a, b) > 0.0f) || (p - a).SquareLength() <= same ||
           (p - b).SquareLength() <= same;
}

// A blade's way since the last update, with what each texel would work out again.
struct MobileRainWiperMask::Sweep {
    MobileWiper blade;
    Vector2 startVec, endVec, prevStartVec, prevEndVec;
    float inner, outer;
    Vector2 line, along, prevLine; // the blade, and its direction
    bool isOutsideNow, isOutsideBefore;
    bool startLeads; // when both ends are turned against each other
    float crossNow, crossBefore;
    float push;

    bool Contains(Vector2 place) const;
    Vector2 GetWayToBlade(Vector2 place) const;
};

MobileRainWiperMask::Sweep MobileRainWiperMask::Prepare(const MobileWiper& blade) {
    Sweep sweep{.blade = blade,
                .startVec = blade.GetStartVec(),
                .endVec = blade.GetEndVec(),
                .prevStartVec = blade.GetPrevStartVec(),
                .prevEndVec = blade.GetPrevEndVec(),
                .inner = blade.GetInnerReach(),
                .outer = blade.GetOuterReach(),
                .line = blade.end - blade.start,
                .along = (blade.end - blade.start).Normalized(),
                .prevLine = blade.prevEnd - blade.prevStart,
                .isOutsideNow = false,
                .isOutsideBefore = false,
                .startLeads = false,
                .crossNow = 0.0f,
                .crossBefore = 0.0f,
                .push = 0.0f};
    // The sign tells which way the start has turned about the hinge. For a blade at rest it is 0,
    // and both flags below stay false.
    const float turn = Cross(sweep.prevStartVec, sweep.startVec);
    // True when the swept area lies on the hinge's side of the blade, so Contains takes places
    // nearer than it. For the old blade the sides are the other way round.
    sweep.isOutsideNow = turn * Cross(sweep.along, sweep.startVec) > 0.0f;
    sweep.isOutsideBefore = turn * Cross(sweep.prevLine.Normalized(), sweep.prevStartVec) > 0.0f;
    // The larger dot marks the closer pair of ends, which bounds the gap between the blades. From
    // 0..10 degrees to 30..40, the new start and the old end are 20 apart and the other pair 40,
    // so the gap is 10..30.
    sweep.startLeads = Dot(sweep.startVec, sweep.prevEndVec) > Dot(sweep.endVec, sweep.prevStartVec);
    sweep.crossNow = Cross(blade.origin - blade.start, sweep.line);
    sweep.crossBefore = Cross(blade.origin - blade.prevStart, sweep.prevLine);
    // The middle term of the quadratic that GetWayToBlade solves. It counts on inner being the
    // distance from the hinge to the blade's start.
    sweep.push = -2.0f * sweep.inner * Dot(sweep.along, (blade.origin - blade.start).Normalized());
    return sweep;
}

bool MobileRainWiperMask::Sweep::Contains(Vector2 place) const {
    const Vector2 away = place - blade.origin;
    const float reach = away.Length();
    if (reach < inner || reach > outer) {
        return false;
    }
    const Vector2 direction = away.Normalized();
    // A blade that starts at its hinge or points straight away from it sweeps a plain sector, so
    // the directions of its ends are enough.
    if (inner <= 1e-4f || (startVec - endVec).SquareLength() <= 1e-8f) {
        return Between(direction, endVec, prevEndVec);
    }
    const bool isBetweenBlades =
        startLeads ? Between(direction, startVec, prevEndVec) : Between(direction, prevStartVec, endVec);
    const bool isOverBlade = Between(direction, startVec, endVec);
    const bool wasOverBlade = Between(direction, prevStartVec, prevEndVec);
    if (!isOverBlade && !wasOverBlade) {
        return isBetweenBlades;
    }
    // How far from the hinge the ray through this place meets the blade's line. The ray may be
    // divided by safely here because its direction lies over one of the blades.
    const float toBlade = reach * std::fabs(crossNow / Cross(line, away));
    const float toBladeBefore = reach * std::fabs(crossBefore / Cross(prevLine, away));
    const bool isPassed = isOutsideNow ? reach <= toBlade : reach >= toBlade;
    const bool isReached = isOutsideBefore ? reach >= toBladeBefore : reach <= toBladeBefore;
    // A direction may lie over both blades after a small turn; the place then has to be behind the
    // new one and ahead of the old one.
    return (!isOverBlade || isPassed) && (!wasOverBlade || isReached);
}

// To where the blade is as far from its hinge.
Vector2 MobileRainWiperMask::Sweep::GetWayToBlade(Vector2 place) const {
    // Finds the point along the blade whose distance from the hinge equals the place's. With inner
    // 1, a blade pointing straight outwards and a place 3 away, push is 2 and root 36, which gives
    // 2 along the blade. Without a solution the way is zero.
    const float root = push * push - 4.0f * (inner * inner - (blade.origin - place).SquareLength());
    return root > 0.0f ? blade.start + along * ((std::sqrt(root) - push) * 0.5f) - place : Vector2::Zero();
}

void MobileRainWiperMask::Reset(Resolution resolution, Vector2 plane) {
    _resolution = resolution;
    _plane = plane;
    // Rounded up, so 100 texels make 7 tiles, the last of them 4 wide.
    _tilesX = (resolution.x + tileSize - 1) / tileSize;
    const int tilesY = (resolution.y + tileSize - 1) / tileSize;
    _previous.assign(static_cast<std::size_t>(resolution.x) * static_cast<std::size_t>(resolution.y), Vector3::Zero());
    _current = _previous;
    _previousTiles.assign(static_cast<std::size_t>(_tilesX) * static_cast<std::size_t>(tilesY), 0);
    _currentTiles = _previousTiles;
}

// What lies between the old blade and the new one.
MobileRainWiperMask::Box MobileRainWiperMask::FindBox(const Sweep& sweep) const {
    constexpr std::array<Vector2, 4> axes{Vector2{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    const std::array<Vector2, 4> rays{sweep.startVec, sweep.endVec, sweep.prevStartVec, sweep.prevEndVec};
    Vector2 low{engine::infinity, engine::infinity}, high{-engine::infinity, -engine::infinity};
    const auto include = [&](Vector2 direction, float reach) {
        const Vector2 place = sweep.blade.origin + direction * reach;
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    };
    for (std::size_t i = 0; i < rays.size(); ++i) {
        include(rays[i], sweep.inner);
        include(rays[i], sweep.outer);
        for (std::size_t j = i + 1; j < rays.size(); ++j) {
            for (const Vector2 axis : axes) {
                // An arc bulges beyond its corners where it crosses an axis: between 45 and 135
                // degrees at reach 1 the corners are 0.71 high, but the top is at 1. Trying all
                // pairs can only enlarge the box, and Contains decides exactly.
                if (Between(axis, rays[i], rays[j])) {
                    include(axis, sweep.outer);
                }
            }
        }
    }
    const auto toTexel = [](float place, float size, int count, auto round) {
        return engine::Clamp(round(place / size * static_cast<float>(count)), 0, count - 1);
    };
    return {toTexel(low.x, _plane.x, _resolution.x, engine::FloorToInt),
            toTexel(high.x, _plane.x, _resolution.x, engine::CeilToInt),
            toTexel(low.y, _plane.y, _resolution.y, engine::FloorToInt),
            toTexel(high.y, _plane.y, _resolution.y, engine::CeilToInt)};
}

void MobileRainWiperMask::Update(std::span<const MobileWiper> blades, float decay) {
    std::vector<Sweep> sweeps;
    std::vector<Box> boxes;
    for (const MobileWiper& blade : blades) {
        sweeps.push_back(Prepare(blade));
        // Boxes and sweeps share their index, on which UpdateTile relies.
        boxes.push_back(FindBox(sweeps.back()));
    }
    engine::ParallelFor(_currentTiles.size(), 8, [&](std::size_t from, std::size_t to) {
        for (std::size_t tile = from; tile < to; ++tile) {
            UpdateTile(tile, sweeps, boxes, decay);
        }
    });
    // Sample reads the buffer that the next Update overwrites, so the two must not run at the same
    // time.
    _previous.swap(_current);
    _previousTiles.swap(_currentTiles);
}

void MobileRainWiperMask::UpdateTile(std::size_t tile, std::span<const Sweep> sweeps, std::span<const Box> boxes,
                                     float decay) {
    constexpr float leastTrace = 0.01f;
    const int x0 = static_cast<int>(tile) % _tilesX * tileSize, y0 = static_cast<int>(tile) / _tilesX * tileSize;
    const int x1 = std::min(x0 + tileSize, _resolution.x) - 1, y1 = std::min(y0 + tileSize, _resolution.y) - 1;
    const auto isTouched = [&](const Box& box) { return box.x0 <= x1 && box.x1 >= x0 && box.y0 <= y1 && box.y1 >= y0; };
    // The current tile counts too: it holds traces from two updates ago, which would come back
    // with the swap unless they were overwritten.
    if (!_previousTiles[tile] && !_currentTiles[tile] && std::ranges::none_of(boxes, isTouched)) {
        return;
    }
    bool holdsTrace = false;
    for (int y = y0; y <= y1; ++y) {
        for (int x = x0; x <= x1; ++x) {
            const auto texel =
                static_cast<std::size_t>(y) * static_cast<std::size_t>(_resolution.x) + static_cast<std::size_t>(x);
            Vector3 trace = _previous[texel];
            trace.z *= decay;
            // The cutoff lets a tile become empty and be skipped. At a decay of 0.9, a full trace
            // is cleared after 44 updates.
            trace = trace.z < leastTrace ? Vector3::Zero() : trace;
            const Vector2 place{static_cast<float>(x) / static_cast<float>(_resolution.x) * _plane.x,
                                static_cast<float>(y) / static_cast<float>(_resolution.y) * _plane.y};
            // Where sweeps overlap, the last blade's trace stays.
            for (std::size_t i = 0; i < sweeps.size(); ++i) {
                const Box& box = boxes[i];
                if (x >= box.x0 && x <= box.x1 && y >= box.y0 && y <= box.y1 && sweeps[i].Contains(place)) {
                    const Vector2 way = sweeps[i].GetWayToBlade(place);
                    trace = {way.x, way.y, 1.0f};
                }
            }
            _current[texel] = trace;
            holdsTrace |= trace.z > 0.0f;
        }
    }
    // One byte for each tile lets threads write neighbouring flags without sharing a memory
    // location.
    _currentTiles[tile] = holdsTrace;
}

Vector3 MobileRainWiperMask::Sample(Vector2 position) const {
    const int x = engine::TruncateToInt(position.x / _plane.x * static_cast<float>(_resolution.x));
    const int y = engine::TruncateToInt(position.y / _plane.y * static_cast<float>(_resolution.y));
    // Before Reset the resolution is 1 by 1 but there are no texels yet, so the bounds alone would
    // not be enough.
    if (x < 0 || x >= _resolution.x || y < 0 || y >= _resolution.y || _current.empty()) {
        return Vector3::Zero();
    }
    return _current[static_cast<std::size_t>(y) * static_cast<std::size_t>(_resolution.x) +
                    static_cast<std::size_t>(x)];
}

} // namespace weatherfx

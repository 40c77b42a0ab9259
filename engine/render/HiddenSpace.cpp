#include "engine/render/HiddenSpace.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {

HiddenSpaceSettings& HiddenSpaceSettings::Get() {
    static HiddenSpaceSettings settings;
    return settings;
}

namespace {

// Points of the picture. The outermost ones lie on its edges, so that each place in it lies between four of them.
constexpr int columns = 256;
constexpr int rows = 144;

// A value that changes evenly from point to point.
struct Slope {
    float start = 0.0f;
    float perColumn = 0.0f;
    float perRow = 0.0f;
};

// Of x and y from -1 to 1 in the picture.
Slope MakeSlope(Vector3 perUnit) {
    constexpr float column = 2.0f / (columns - 1);
    constexpr float row = 2.0f / (rows - 1);
    return {perUnit.z - perUnit.x - perUnit.y, perUnit.x * column, perUnit.y * row};
}

// Seen through a point, a box begins at the farthest of the planes that the camera stands before, and ends at the
// nearest of the others.
struct BoxPlanes {
    std::array<Slope, 3> entries;
    std::array<Slope, 5> exits;
    std::size_t entryCount = 0;
    std::size_t exitCount = 0;

    // `room` is how far inside of the plane the camera stands, and `outwards` how fast a look gets out there.
    void Add(Vector3 outwards, float room) {
        constexpr float least = 1e-4f;
        const float distance = std::abs(room) < least ? least : room;
        const Slope nearness = MakeSlope(outwards / distance);
        if (distance < 0.0f) {
            entries[entryCount++] = nearness;
        } else if (exitCount < exits.size()) {
            exits[exitCount++] = nearness;
        }
    }
};

void FillRow(const BoxPlanes& planes, int row, int left, int right, float* output) {
    std::array<float, 3> entries;
    std::array<float, 5> exits;
    const auto at = [row](const Slope& slope) { return slope.start + slope.perRow * static_cast<float>(row); };
    std::ranges::transform(planes.entries, entries.begin(), at);
    std::ranges::transform(planes.exits, exits.begin(), at);
    for (int column = left; column <= right; ++column) {
        const auto x = static_cast<float>(column);
        float entry = infinity;
        for (std::size_t i = 0; i < entries.size(); ++i) {
            entry = std::min(entry, entries[i] + planes.entries[i].perColumn * x);
        }
        float exit = 0.0f;
        for (std::size_t i = 0; i < exits.size(); ++i) {
            exit = std::max(exit, exits[i] + planes.exits[i].perColumn * x);
        }
        output[column] = std::max(output[column], entry > exit ? entry : 0.0f);
    }
}

} // namespace

void HiddenSpace::Start(const Matrix4x4& offsetToClip) {
    _isEmpty = true;
    _nearness.assign(static_cast<std::size_t>(columns * rows), 0.0f);
    for (int column = 0; column < 4; ++column) {
        _toPicture.At(0, column) = offsetToClip.At(0, column);
        _toPicture.At(1, column) = offsetToClip.At(1, column);
        _toPicture.At(2, column) = offsetToClip.At(3, column);
    }
}

void HiddenSpace::Add(const Bounds& core, const Matrix4x4& place) {
    const Matrix4x4 toPicture = _toPicture * place;
    const Matrix4x4 toCore = toPicture.Inverse();
    const Vector3 camera = toCore.GetPosition();
    BoxPlanes planes;
    for (int axis = 0; axis < 3; ++axis) {
        const Vector3 way{toCore.At(axis, 0), toCore.At(axis, 1), toCore.At(axis, 2)};
        planes.Add(way, core.GetMax()[axis] - camera[axis]);
        planes.Add(-way, camera[axis] - core.GetMin()[axis]);
    }
    if (planes.entryCount == 0) {
        return;
    }
    _isEmpty = false;
    std::fill(planes.entries.begin() + static_cast<std::ptrdiff_t>(planes.entryCount), planes.entries.end(),
              Slope{.start = infinity});
    Area area{};
    if (!TryFindArea(core, toPicture, area)) {
        area = {0, columns - 1, 0, rows - 1, 0.0f};
    }
    for (int row = area.bottom; row <= area.top; ++row) {
        FillRow(planes, row, area.left, area.right, &_nearness[static_cast<std::size_t>(row * columns)]);
    }
}

bool HiddenSpace::Hides(const Bounds& box) const {
    Area area{};
    if (_isEmpty || !TryFindArea(box, _toPicture, area)) {
        return false;
    }
    for (int row = area.bottom; row <= area.top; ++row) {
        const float* nearness = &_nearness[static_cast<std::size_t>(row * columns)];
        bool isSeen = false;
        for (int column = area.left; column <= area.right; ++column) {
            isSeen |= nearness[column] <= area.nearness;
        }
        if (isSeen) {
            return false;
        }
    }
    return true;
}

bool HiddenSpace::TryFindArea(const Bounds& box, const Matrix4x4& toPicture, Area& area) {
    constexpr float nearest = 0.01f; // metres
    const Vector3 center = toPicture.TransformPoint(box.center);
    const Vector3 x = toPicture.GetColumn(0) * box.extents.x;
    const Vector3 y = toPicture.GetColumn(1) * box.extents.y;
    const Vector3 z = toPicture.GetColumn(2) * box.extents.z;
    const float distance = center.z - std::abs(x.z) - std::abs(y.z) - std::abs(z.z);
    if (distance < nearest) {
        return false;
    }
    Vector2 low{infinity, infinity}, high{-infinity, -infinity};
    for (const Vector3& side : {center - x, center + x}) {
        for (const Vector3& edge : {side - y, side + y}) {
            for (const Vector3& corner : {edge - z, edge + z}) {
                const Vector2 point{corner.x / corner.z, corner.y / corner.z};
                low = {std::min(low.x, point.x), std::min(low.y, point.y)};
                high = {std::max(high.x, point.x), std::max(high.y, point.y)};
            }
        }
    }
    const auto toPoint = [](float place, int count) {
        return Clamp((place * 0.5f + 0.5f) * static_cast<float>(count - 1), -1.0f, static_cast<float>(count));
    };
    area.left = std::max(static_cast<int>(toPoint(low.x, columns)), 0);
    area.right = std::min(static_cast<int>(toPoint(high.x, columns) + 1.0f), columns - 1);
    area.bottom = std::max(static_cast<int>(toPoint(low.y, rows)), 0);
    area.top = std::min(static_cast<int>(toPoint(high.y, rows) + 1.0f), rows - 1);
    area.nearness = 1.0f / distance;
    return true;
}

} // namespace engine

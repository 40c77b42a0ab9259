#pragma once
// HiddenSpace: what a camera can't see because something solid stands before it, as most of a city behind the houses of
// a street.
//
// The processor draws the solid cores of meshes (MeshData::core) into a coarse picture of distances and looks boxes up
// in it. What shows is never called hidden, except through a slit between two cores that is narrower than a point of
// this picture.

#include "engine/maths/Matrix4x4.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine {

// Behind what one looks for hidden things, to be tuned on a machine.
struct HiddenSpaceSettings {
    bool isOn = true;
    int mostBlocks = 128;      // the nearest ones
    float leastHeight = 0.08f; // for each metre that a block is away
    float farthest = 1500.0f;  // metres

    static HiddenSpaceSettings& Get();
};

class HiddenSpace {
public:
    // Nothing is hidden until cores are added. `offsetToClip` is for places counted from a camera with perspective.
    void Start(const Matrix4x4& offsetToClip);

    // `place` leads from the core's own space to offsets from the camera. A core around the camera hides nothing.
    void Add(const Bounds& core, const Matrix4x4& place);

    // Whether all of a box is hidden, counted from the camera.
    bool Hides(const Bounds& box) const;

private:
    struct Area { // of points, the last ones included
        int left, right, bottom, top;
        float nearness; // of the nearest corner
    };

    // All points around what a box covers in the picture. False when it reaches behind the camera.
    static bool TryFindArea(const Bounds& box, const Matrix4x4& toPicture, Area& area);

    Matrix4x4 _toPicture;         // from offsets to (x, y, 1) * distance, with x and y from -1 to 1 in the picture
    std::vector<float> _nearness; // 1 / distance of what hides at each point, row by row
    bool _isEmpty = true;
};

} // namespace engine

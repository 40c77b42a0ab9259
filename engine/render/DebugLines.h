#pragma once
// DebugLines: lines for developers, one or two pixels wide at any distance: lanes, paths, what a driver looks at.
//
//   DebugLines::Add(eye, hit, Color::FromHex(0xFF2020)); // each frame anew
//
// They are seen in the pictures of the frame in which they were added, hidden by what stands before them.

#include "engine/maths/Color.h"
#include "engine/maths/Vector.h"

namespace engine {

class DebugLines {
public:
    // From the main thread.
    static void Add(Vector3 from, Vector3 to, Color color);
};

} // namespace engine

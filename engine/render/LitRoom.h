#pragma once
// LitRoom: a closed room with two rows of lamps along its ceiling, as the inside of a bus. Their light stays in there,
// but for what falls through its windows on the ground beside it. There is one at most; it shows only when it is dark
// outside.

#include "engine/maths/Color.h"
#include "engine/maths/Matrix4x4.h"

namespace engine {

struct LitRoom {
    Matrix4x4 fromWorld; // to the room's middle: x goes across, y up, z to the front
    Vector3 halfSize;
    Color color = Color::FromHex(0xFFE2B0);
    float brightness = 0.0f;
    float brightnessInFront = 0.0f; // in the last 3 metres

    static LitRoom& Get() {
        static LitRoom room;
        return room;
    }
};

} // namespace engine

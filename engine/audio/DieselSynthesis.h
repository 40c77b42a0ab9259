#pragma once
// DieselSynthesis: how a diesel sounds at one speed, as a loop. Played at another pitch it turns faster, but then pipe
// and block seem to shrink: for a vehicle that one sits in, draw several and go from one to the next
// (EngineSoundSet.h).
//
// What is heard are pulses from the exhaust valves that run to and fro in the pipe, fuel that knocks at the block as it
// burns, air that rushes in and out with each stroke, and the fan. All of it repeats exactly, so that the loop has no
// seam.

#include "engine/audio/AudioClip.h"

#include <memory>

namespace engine {

struct Diesel {
    int cylinders = 6;
    float pipe = 3.4f;      // metres of exhaust: a long one rumbles
    float muffler = 420.0f; // hertz above which it swallows most
    float block = 1.0f;     // 2 rings an octave higher, as a small one does
    float clatter = 1.0f;   // how hard the fuel knocks
    float uneven = 0.14f;   // how little one cylinder is like the next; this is what lopes
    float misfire = 0.0f;   // how much one of them fails; 1 is a gap in each cycle
    float whine = 0.0f;     // of the gears that drive pump and camshaft
    bool isInside = false;  // heard through floor and walls
};

// `load` is 0 when it only turns, 1 under full throttle. All loops are equally loud.
std::unique_ptr<AudioClip> MakeDieselLoop(const Diesel& diesel, float turnsPerMinute, float load);

} // namespace engine

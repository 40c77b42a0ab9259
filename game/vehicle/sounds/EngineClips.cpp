/*
 * Draws the loops of a bus engine from one of three kinds, scaled by its power. Draw adapts a copy
 * of the kind's Diesel, then has DrawLoops make the same engine twice, for outside and for inside.
 * Each of these sets has two loops for every speed, without load and with full load, and one of a
 * worn engine at half load.
 */
#include "game/vehicle/sounds/EngineClips.h"

#include "engine/audio/DieselSynthesis.h"
#include "engine/audio/SoundRecipes.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

namespace {

struct Kind {
    const char* name;
    Diesel diesel;
    float whistle;   // hertz of its charger, 0 without
    float kilowatts; // of a usual one
};

// An old four that shakes and whines, the six of most coaches, and a big one that purrs in the rear.
constexpr std::array<Kind, 3> kinds = {{
    {"Plain Four",
     {.cylinders = 4, .pipe = 2.6f, .muffler = 520, .block = 1.2f, .clatter = 1.6f, .uneven = 0.2f, .whine = 1.0f},
     0,
     95},
    {"Charged Six",
     {.cylinders = 6, .pipe = 3.5f, .muffler = 430, .block = 1.0f, .clatter = 1.0f, .uneven = 0.14f, .whine = 0.35f},
     3900,
     150},
    {"Strong Six",
     {.cylinders = 6, .pipe = 4.8f, .muffler = 300, .block = 0.74f, .clatter = 0.6f, .uneven = 0.1f, .whine = 0.0f},
     3100,
     230},
}};

// Null for an unknown name. CountCylinders and Draw use the result unchecked, so their callers
// must ask IsKnown first.
const Kind* Find(const std::string& name) {
    const auto found = std::ranges::find(kinds, name, &Kind::name);
    return found == kinds.end() ? nullptr : &*found;
}

EngineClips::Loops DrawLoops(const Diesel& diesel) {
    EngineClips::Loops loops;
    for (std::size_t i = 0; i < EngineClips::speeds.size(); ++i) {
        const auto speed = static_cast<float>(EngineClips::speeds[i]);
        loops.turning[i] = MakeDieselLoop(diesel, speed, 0.0f);
        loops.pulling[i] = MakeDieselLoop(diesel, speed, 1.0f);
    }
    // A copy, so that the wear doesn't get into the caller's engine, which Draw uses again for the
    // inside.
    Diesel worn = diesel;
    worn.misfire = 1.0f;
    worn.uneven *= 2.0f;
    worn.clatter *= 2.0f;
    loops.worn = MakeDieselLoop(worn, EngineClips::wornSpeed, 0.5f);
    return loops;
}

} // namespace

bool EngineClips::IsKnown(const std::string& kind) { return Find(kind) != nullptr; }
int EngineClips::CountCylinders(const std::string& kind) { return Find(kind)->diesel.cylinders; }

std::shared_ptr<const EngineClips> EngineClips::Draw(const std::string& name, float kilowatts) {
    const Kind& kind = *Find(name);
    // A "Charged Six" of 300 kW has twice its usual 150, so size is about 1.41: pipe goes from 3.5
    // to 4.95, muffler from 430 to 304, block from 1 to 0.84, and the whistle from 3900 to about
    // 2758 hertz. The clamp keeps size between 0.71 and 1.41.
    const float size = std::sqrt(std::clamp(kilowatts / kind.kilowatts, 0.5f, 2.0f));
    Diesel diesel = kind.diesel;
    diesel.pipe *= size;
    diesel.muffler /= size;
    diesel.block /= std::sqrt(size);
    const auto clips = std::make_shared<EngineClips>();
    clips->outside = DrawLoops(diesel);
    diesel.isInside = true;
    clips->inside = DrawLoops(diesel);
    if (kind.whistle > 0.0f) {
        clips->charger = MakeWhistle(kind.whistle / size);
    }
    return clips;
}

} // namespace vehicle

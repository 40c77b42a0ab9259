#pragma once
// Pieces: a place with thousands of objects wakes, or goes, piece by piece in the time that the frames have left
// (engine/core/FrameBudget.h). To do it at once would stop the game for a moment.
//
//   const Pieces pieces = PutToSleep(tile);  // while it is being built, before anything of it has woken
//   ...
//   co_await Wake(pieces);
//
// Each piece is an object with all below it, so that what belongs together wakes together.

#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace engine {

using Pieces = std::vector<Ref<SceneObject>>;

// Leaves alone what is inactive: whoever switched it off has a reason.
Pieces PutToSleep(SceneObject& place);

// What is destroyed meanwhile is passed over.
Task<> Wake(Pieces pieces);
Task<> Remove(Pieces pieces);

} // namespace engine

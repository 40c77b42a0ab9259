#pragma once
// Hairpins: where a bus drives in them. In one to the left its nose swings out towards whoever comes along, most of all
// at its end. So it keeps to the left from before it until behind it.

#include "engine/maths/Vector.h"

#include <vector>

namespace gameflow {

void KeepLeftInHairpins(std::vector<engine::Vector3>& lane);

// The lane there is as wide as in hairpins. Within junctions it isn't.
bool IsWideForHairpin(engine::Vector3 place);

} // namespace gameflow

#pragma once
// AccountTab: in the settings, where the player chooses the folder that keeps his progress the same on all his
// machines.

namespace liveops {

void AddAccountTab(); // at start-up

} // namespace liveops

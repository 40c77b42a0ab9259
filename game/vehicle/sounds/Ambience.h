#pragma once
// Ambience: beds of sound that lie under a ride, as loops: "City Dawn", "Country Night" ... Drawing one takes a moment:
// in the background.

#include "engine/audio/AudioClip.h"

#include <memory>
#include <string>

namespace vehicle {

bool IsBed(const std::string& name);
std::unique_ptr<engine::AudioClip> MakeBed(const std::string& name);

// As resources below "Sounds/Ambience", for those who judge them.
void RegisterBeds();

} // namespace vehicle

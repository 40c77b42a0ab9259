#pragma once
// GetPlainSky: a blue day and a dark blue night, when the file with the sky's real colours is missing or refused.

#include "game/sky/SkyProfile.h"

namespace sky {

SkyProfile& GetPlainSky();

} // namespace sky

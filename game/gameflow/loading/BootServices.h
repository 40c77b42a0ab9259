#pragma once
// BootServices: what starts behind the first loading screen, before the menu: the look for a newer version, then all
// plugins, one after the other. None of them can keep the menu from coming.

#include "engine/scene/Routine.h"

namespace gameflow {

engine::Routine StartBootServices();

} // namespace gameflow

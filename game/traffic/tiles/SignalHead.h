#pragma once
// SignalHead: a post with three lamps and a countdown, which shows what a signal says.

#include "game/traffic/control/TrafficSignal.h"

namespace traffic {

// It stands at `foot` and looks along its rotation. Its lamps are dark until the signal lives.
void AddSignalHead(engine::SceneObject& parent, TrafficSignal& signal, engine::Vector3 foot,
                   engine::Quaternion rotation);

} // namespace traffic

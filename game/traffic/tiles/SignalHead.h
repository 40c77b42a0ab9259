#pragma once
// SignalHead: a post with three lamps and a countdown, which shows what a signal says.

#include "engine/maths/Color.h"
#include "game/traffic/control/TrafficSignal.h"

namespace traffic {

// It stands at `foot` and looks along its rotation. Its lamps are dark until the signal lives.
void AddSignalHead(engine::SceneObject& parent, TrafficSignal& signal, engine::Vector3 foot,
                   engine::Quaternion rotation);

// A lit one by itself, of 15 cm, that looks along its rotation. It outshines what the sun lights.
engine::SceneObject& AddGlowingLamp(engine::SceneObject& parent, engine::Vector3 position, engine::Quaternion rotation,
                                    float scale, engine::Color color);

} // namespace traffic

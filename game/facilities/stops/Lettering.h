#pragma once
// Plain letters on the boards of toll plazas, tea stalls and others beside the road.

#include "engine/ui/WorldLabel.h"

#include <string>

namespace facilities {

// Bold letters on a board, their middle at `place`, to be read along the parent's forward axis. The size in metres.
engine::WorldLabel& AddLettering(engine::SceneObject& parent, engine::Vector3 place, float size, std::string text,
                                 engine::Color color = engine::Color::White());

} // namespace facilities

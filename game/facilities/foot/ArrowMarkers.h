#pragma once
// Arrows that hang in the air and point at what somebody on foot looks for.

#include "engine/scene/SceneObject.h"

namespace facilities {

inline constexpr const char* pinkArrow = "Arrow Marker/PinkMarker"; // at a spot of a rest stop
inline constexpr const char* busArrow = "Arrow Marker/Arrow";       // over the player's bus

void RegisterArrowMarkers();

// Below `point`, or without one above and beside `spot`. None without such a template.
engine::Ref<engine::SceneObject> HangArrow(const char* path, engine::Ref<engine::SceneObject> point,
                                           engine::SceneObject& spot);

} // namespace facilities

#pragma once
// Asha, who keeps the company's books and leads newcomers through their first minutes: down to her waist, with the
// ledger under her arm. Closed eyes and an open mouth are painted apart, to be laid over her face while she blinks and
// speaks.

#include "engine/ui/RectTransform.h"
#include "game/ui/painting/Painting.h"

namespace ui {

GAME_ENUM(AshaPart, int, All, ClosedEyes, OpenMouth)
Painting PaintAsha(AshaPart part);

inline constexpr engine::Vector2 ashaSize{640.0f, 800.0f};
inline constexpr engine::Rect ashaFace{{180.0f, 460.0f}, {440.0f, 640.0f}}; // where that is in her picture

} // namespace ui

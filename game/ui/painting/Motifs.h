#pragma once
// What several paintings have in common: colours that get darker towards violet and lighter towards cream, boards, and
// the flowers that are painted onto them.

#include "game/ui/painting/Painting.h"

namespace ui::motifs {

constexpr engine::Color Hex(std::uint32_t rgb) { return engine::Color::FromHex(rgb); }
engine::Color Mix(engine::Color a, engine::Color b, float share);
engine::Color Darker(engine::Color color, float by);
engine::Color Lighter(engine::Color color, float by);

// From a middle, in degrees clockwise from the top.
engine::Vector2 At(float angle, float radius);

void PaintWood(Painting& painting, const Outline& board, engine::Color color, bool isUpright);
// In the lower corners of a painted board.
void PaintLotuses(Painting& painting, float width);

} // namespace ui::motifs

#pragma once
// Wardrobe: the colours that people wear. A row of the table is one look: a colour for each kind of stuff, with the
// pattern that is woven into it as alpha.

#include "engine/render/Picture.h"

namespace people {

// `Figures::looksEach` rows for each figure.
engine::Picture DyeLooks();

} // namespace people

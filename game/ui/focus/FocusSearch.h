#pragma once
// Which controls the focus can go to, and which one lies in a direction.

#include "engine/ui/Selectable.h"

#include <vector>

namespace ui {

using Areas = std::vector<engine::Ref<engine::SceneObject>>;

// It can be used, and a finger would hit it, if need be after its list was scrolled.
bool IsWithinReach(const engine::Selectable& control);
// Where the focus begins: where its area says, else on the one that answers Enter, or the first from the upper left.
// Those with a key of their own needn't be found by it.
engine::Ref<engine::Selectable> FindFirstControl(const Areas& areas);
// The next one that way, where `direction` is up, down, left or right; none at the end.
engine::Ref<engine::Selectable> FindNeighbour(const Areas& areas, const engine::Selectable& from,
                                              engine::Vector2 direction);
// Scrolls lists until it shows.
void ScrollTo(const engine::Selectable& control);

} // namespace ui

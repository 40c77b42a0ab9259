#pragma once
// TakeRoom: gives a card in a column only a share of its own height, 0..1. Called in each frame while the card comes or
// goes, it lets those below glide to their places instead of jumping there.

#include "engine/maths/Maths.h"
#include "engine/ui/Layout.h"

namespace ui {

inline void TakeRoom(const engine::Component& card, float share) {
    const float height = card.GetComponent<engine::RectTransform>()->GetOwnSize().y;
    card.GetComponent<engine::LayoutElement>()->preferredSize.y = height * engine::Clamp01(share);
}

} // namespace ui

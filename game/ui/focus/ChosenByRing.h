#pragma once
// ChosenByRing: on a card beside which a paper tells of the chosen one, as jobs on their board. Where arrows lead to
// it, it is chosen, so that the paper's button takes what the player has last seen marked.

#include "engine/scene/Component.h"

namespace ui {

class ChosenByRing : public engine::Component {
    COMPONENT(ChosenByRing, Component)
};

} // namespace ui

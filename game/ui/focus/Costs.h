#pragma once
// What takes something from the player when it is pressed: cash, gems, keys, or the time for an advertisement. Nobody
// marks it: a thick button shows what it takes, by a picture on its face or in its words, and that is read here.
//
//   AddButton(row, "500", ButtonKind::Primary, Icon::Cash);       // TakesSomething
//   AddButton(row, "Free", ButtonKind::Info, Icon::Ad);           // TakesSomething
//   AddButton(paper, "Next level  <sprite name=Gem> 20");         // TakesSomething
//
// Cards and rows with a price on them only choose, or lead on.

#include "engine/scene/Component.h"
#include "engine/ui/Selectable.h"

#include <string>
#include <string_view>

namespace ui {

bool TakesSomething(const engine::Selectable& control);
bool NamesPrice(std::string_view text);
// All that its face says, with the pictures of what it takes: "Paint <sprite name=Cash> 4,700".
std::string GetOffer(const engine::Selectable& control);

// On what asks before it takes anything. So its press takes nothing, and keys and gamepads begin on it like on others.
class AsksFirst : public engine::Component {
    COMPONENT(AsksFirst, Component)
};

// On the price of what the player puts together himself, as a meal or a tank's filling, or can't get round, as a toll.
// Beside the road, too, nobody is asked who went there, and whoever presses on an amount gets there.
class IsPaidAtOnce : public engine::Component {
    COMPONENT(IsPaidAtOnce, Component)
};

} // namespace ui

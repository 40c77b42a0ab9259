#pragma once
// Which controls the focus can go to, and which one lies in a direction.

#include "engine/ui/Selectable.h"

#include <string>
#include <vector>

namespace ui {

using Areas = std::vector<engine::Ref<engine::SceneObject>>;

// It can be used, and a finger would hit it, if need be after its list was scrolled.
bool IsWithinReach(const engine::Selectable& control);
// It belongs to a list, and isn't seen in it now.
bool IsScrolledAway(const engine::Selectable& control);
// It lies under everything: a tap anywhere is for it.
bool IsCover(const engine::Selectable& control);
// It closes what it belongs to, as Escape does.
bool IsWayOut(const engine::Selectable& control);
// An advertisement comes first.
bool ShowsFilm(const engine::Selectable& control);
// What its face says.
std::string GetWords(const engine::Selectable& control);
// It belongs to what opens by itself as the bus halts.
bool IsUnasked(const engine::Selectable& control);
// It shows while the player drives.
bool IsOverRoad(const engine::Selectable& control);
// The card or ticket of its list whose details the page shows.
bool IsChosen(const engine::Selectable& control);
engine::Ref<engine::Selectable> FindChosen(const Areas& areas);           // the first such one
bool IsOnlyChoice(const Areas& areas, const engine::Selectable& control); // and nothing else is chosen there
// What the page is for: the button that answers Enter.
engine::Ref<engine::Selectable> FindDeed(const Areas& areas);
// What a control is there for, as an amount: the one of its own card, as long as there is one, also if it can't be
// used.
engine::Ref<engine::Selectable> FindDeedOf(const Areas& areas, const engine::Selectable& control);
// The button of a card beside the road that is at work, as while he sleeps: until that is done he can only leave it.
engine::Ref<engine::Selectable> FindAtWork(const Areas& areas);
// Where the focus begins: where its area says, else on the one that answers Enter, on the chosen card, or the first
// from the upper left. On what takes something from the player only if there is nothing else but the way out, and over
// the road not even then.
engine::Ref<engine::Selectable> FindFirstControl(const Areas& areas);
// In pixels.
engine::Vector2 GetMiddle(const engine::Selectable& control);
// Where it goes from something that is gone: nearby, but not to a price; none where there is nothing else. From an
// advertisement to another one.
engine::Ref<engine::Selectable> FindNearest(const Areas& areas, engine::Vector2 from, bool isFilm = false);
// It is switched off as long as an amount is at its end, and what changes that back stands beside it.
bool IsAtItsEnd(const engine::Selectable& control);
// All that can be done there is to go on, for nothing.
bool HasOneWayOn(const Areas& areas);
// Nothing else is left to be done there.
bool HasOnlyWaysOut(const Areas& areas);
// The next one that way, where `direction` is up, down, left or right; none at the end.
engine::Ref<engine::Selectable> FindNeighbour(const Areas& areas, const engine::Selectable& from,
                                              engine::Vector2 direction);
// What lies farthest that way, ways out excepted; none where there is nothing else.
engine::Ref<engine::Selectable> FindOutermost(const Areas& areas, engine::Vector2 direction);
// Scrolls lists until it shows.
void ScrollTo(const engine::Selectable& control);

} // namespace ui

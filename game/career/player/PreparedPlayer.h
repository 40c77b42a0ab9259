#pragma once
// A player who has the first steps behind him: terms agreed, names chosen, the first ride driven and paid. So the game
// and its tests can begin in the company's yard.

namespace career {

// Leaves a player alone who has come that far already.
void PreparePlayer();

} // namespace career

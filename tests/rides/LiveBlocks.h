#pragma once
// LiveBlocks: how many blocks of memory the game holds just now. What grows by some hundred with each ride was
// forgotten by somebody who keeps it in a list.

namespace rides {

int CountLiveBlocks();

} // namespace rides

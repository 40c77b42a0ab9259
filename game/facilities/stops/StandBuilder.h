#pragma once
// StandBuilder: gives every bus yard of a tile its stand: bays, a platform to wait on, and both kinds of stop.

namespace facilities {

// All templates of tiles get theirs from now on.
void RegisterStands();

} // namespace facilities

#pragma once
// FrameBudget: what one frame may spend on things that later frames need: loads, copies, a place built piece by piece.
// All such work shares it, and whoever comes first in a frame gets at least one piece done.
//
//   FrameBudget::StartWatch();
//   while (!pieces.empty() && FrameBudget::HasTimeLeft()) {
//       BuildNext(pieces);
//   }
//
// In a routine, `co_await TimeLeft()` between two pieces does the same (engine/scene/Background.h).

namespace engine {

class FrameBudget {
public:
    // With the last piece, which may go beyond it, a frame of a ride spends less than 4 ms.
    static constexpr double inPlay = 0.002; // seconds

    // Seconds a frame. Without a limit, as it is until one is set, all work that waits is done in one frame: without a
    // player nobody sees the hitch, and each run gives the same result. A loading screen may allow more than a ride.
    static void SetLimit(double seconds);
    static bool HasLimit();

    // In each frame before the first piece: what other code did until now doesn't count.
    static void StartWatch();
    // Counts the time since StartWatch, or since it was last asked.
    static bool HasTimeLeft();
};

} // namespace engine

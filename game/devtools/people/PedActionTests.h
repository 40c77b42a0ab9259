#pragma once
// PedActionTest: something that people of the street do, and what has to be so that somebody can do it at once.
// Benches, stalls and shops he finds from far away.

#include "game/devtools/people/TestCrowd.h"

#include <span>

namespace devtools {

// Somebody, with what he knows.
struct PedStage {
    TestCrowd& crowd;
    people::UtilityPedestrian& ped;
    people::PedestrianNeedsElement& needs;
    people::PedestrianThreatElement& around;

    // Any place on a footpath.
    int FindWaypoint() const;
    engine::Vector3 GetAhead(float metres) const;
    // Somebody else who stands before him; he comes if need be.
    void BringBuddy() const;
};

struct PedActionTest {
    const char* id;
    void (*stage)(const PedStage& stage); // none needs nothing

    // Sees to it that he can do it, and lets him. False when he doesn't.
    bool Force(TestCrowd& crowd, people::UtilityPedestrian& ped) const;
};

std::span<const PedActionTest> GetPedActionTests();

} // namespace devtools

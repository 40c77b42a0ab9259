/*
 * Two tests of a siren. The first asks the static shape function how bright a lamp is at a given
 * point of a pattern, so it needs no scene. The second builds a siren on a car and follows its
 * halos and its pattern through turning off, turning on and stepping to the next pattern.
 */
#include "game/facilities/events/PoliceSirenEmission.h"

#include "engine/World.h"

#include <gtest/gtest.h>

using namespace engine;

namespace facilities {

TEST(Siren, EachPatternFlashesInItsOwnWay) {
    const std::vector<SirenLight> lamps = {{SirenSide::Red, 0, {}, {}}, {SirenSide::Blue, 1, {}, {}}};
    struct Case {
        SirenPattern pattern;
        double cycles;
        float red, blue;
    };
    // Time is counted in cycles and whole cycles don't matter: 7.2 lies in the lit half and 7.7 in
    // the dark one. For DoubleFlash a slot is a sixth of a cycle, so 0.05 and 0.13 share the first
    // slot, lit and then dark.
    for (const Case& each : {
             Case{SirenPattern::Off, 0.1, 0, 0},
             {SirenPattern::Alternate, 1.0 / 6, 1, 0},
             {SirenPattern::Alternate, 4.0 / 6, 0, 1},
             {SirenPattern::Alternate, 0.45, 0, 0},
             {SirenPattern::DoubleFlash, 0.05, 1, 0}, // three slots a side, of which the last is dark
             {SirenPattern::DoubleFlash, 0.13, 0, 0},
             {SirenPattern::DoubleFlash, 0.19, 1, 0},
             {SirenPattern::DoubleFlash, 0.36, 0, 0},
             {SirenPattern::Simultaneous, 7.2, 1, 1},
             {SirenPattern::Simultaneous, 7.7, 0, 0},
             {SirenPattern::Sweep, 0, 1, 0},
             {SirenPattern::Sweep, 0.5, 0, 1},
             {SirenPattern::Pulse, 0, 0.2f, 0.2f},
             {SirenPattern::Pulse, 0.5, 1, 1},
             {SirenPattern::Burst, 3.7, 0, 0},
         }) {
        EXPECT_NEAR(PoliceSirenEmission::GetShape(each.pattern, lamps, 0, each.cycles), each.red, 0.001f)
            << ToText(each.pattern) << " " << each.cycles;
        EXPECT_NEAR(PoliceSirenEmission::GetShape(each.pattern, lamps, 1, each.cycles), each.blue, 0.001f)
            << ToText(each.pattern) << " " << each.cycles;
    }
}

TEST(Siren, GoesDarkAtOnceAndNeverTurnsToOff) {
    PoliceSirenEmission& siren = AddSiren(SceneObject::Create("Car"), {0, 2, 0});
    siren.SetPattern(SirenPattern::Pulse); // never quite dark
    const auto countLit = [&siren] {
        // A lamp counts as lit while its halo isn't forced off, however dim it is.
        return std::ranges::count_if(siren.lights, [](const SirenLight& light) { return !light.halo->isForcedOff; });
    };
    EXPECT_EQ(countLit(), static_cast<long>(siren.lights.size()));
    siren.TurnOff();
    EXPECT_EQ(countLit(), 0);
    siren.TurnOn();
    EXPECT_GT(countLit(), 0);
    siren.SetPattern(SirenPattern::Burst);
    // Stepping on from Burst passes CycleAll and wraps to Alternate, leaving out Off.
    siren.NextPattern();
    EXPECT_EQ(siren.pattern, SirenPattern::CycleAll);
    siren.NextPattern();
    EXPECT_EQ(siren.pattern, SirenPattern::Alternate);
    World::Clear();
}

} // namespace facilities

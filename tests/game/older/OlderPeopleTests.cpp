/*
 * Sends one pedestrian round a ring of eight linked waypoints and checks three times over that he
 * walks, rests and sets off again.
 */
#include "engine/World.h"
#include "engine/core/Time.h"
#include "game/older/people/PlainPedestrians.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace engine;
using namespace traffic;

TEST(OlderPeople, StrollOnAfterARest) {
    constexpr int corners = 8;
    auto& ring = CreateAsset<LocalPathAsset>("ring");
    ring.waypointType = WaypointType::Pedestrian;
    for (int i = 0; i < corners; ++i) {
        const float angle = 2 * pi * static_cast<float>(i) / corners;
        ring.waypoints.push_back(
            {.packedLocalId = i, .localPosition = {3 * std::cos(angle), 0, 3 * std::sin(angle)}, .localEuler = {}});
        // The last corner links back to the first, 7 to 0, so he never comes to a dead end.
        ring.localLinks.push_back({i, (i + 1) % corners});
    }
    const int path = LocalPathCollection::RegisterPlacement(&ring, &SceneObject::Create("Footpath"));
    auto& person = SceneObject::Create("Person").AddComponent<older::Pedestrian>();
    const auto roads = RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    World::Step();
    person.OnSpawned(*roads->TryGetWaypoint(GlobalWaypointIdUtility::Pack(path, 0)), nullptr);
    for (int round = 0; round < 3; ++round) {
        ASSERT_TRUE(person.HasActivePath()) << "round " << round;
        EXPECT_GE(person.GetCurrentPath().size(), 5u);
        // Ends as soon as he has arrived; 60 seconds are only the limit.
        World::StepFor(60, [&] { return !person.HasActivePath(); });
        World::StepFor(4.9);
        EXPECT_FALSE(person.HasActivePath()) << "he doesn't rest";
        // He still rests after 4.9 seconds and must be walking by 9.4, which the next round
        // asserts.
        World::StepFor(4.5);
    }
    // There is no fixture here to clear the world for the next test.
    World::Clear();
}

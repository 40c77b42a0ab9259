/*
 * Checks what a navigation helper tells while a route is driven. The GPS sends its updates to the
 * helper, whose event fills a list; comparing the whole list also reveals repeated or surplus
 * directions, not just the latest one.
 */
#include "game/devtools/testground/roads/GPSNavigationHelper.h"
#include "tests/game/traffic/GpsTest.h"

namespace devtools {
namespace {

using engine::Vector3;

using GpsNavigationTest = traffic::GpsTest;

TEST_F(GpsNavigationTest, TellsTheWayAtSignalsAnewWhenItChangesAndForgetsItBehindThem) {
    using enum NavigationDirection;
    auto& helper = engine::SceneObject::Create("Helper").AddComponent<GPSNavigationHelper>();
    std::vector<NavigationDirection> told;
    helper.OnNavigationHelp.Add(&helper, [&told](NavigationDirection direction) { told.push_back(direction); });
    gps->RegisterGPSUpdateReciver(&helper);
    Lay("city", {});
    Begin({-7.25f, 0, -120});
    gps->SetDestination(Vector3{-7.25f, 0, 400});
    engine::World::Step();
    EXPECT_TRUE(told.empty()) << "without signals there is nothing to tell";
    AddSignal();
    EXPECT_EQ(told, std::vector{Forward});
    gps->SetDestination(Vector3{-400, 0, -7.25f}); // on the road to the left
    engine::World::Step();
    EXPECT_EQ(told, (std::vector{Forward, Left}));
    // The turn isn't finished here, so nothing new may be told; None follows only after the
    // further drive.
    Drive(100);
    EXPECT_EQ(told.size(), 2) << "he still turns";
    Drive(150);
    EXPECT_EQ(told, (std::vector{Forward, Left, None}));
}

} // namespace
} // namespace devtools

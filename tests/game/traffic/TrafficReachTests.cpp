// Every camera of a ride has to agree with traffic how far it reaches.

#include "engine/World.h"
#include "engine/scene/Scene.h"
#include "game/cameras/RideCamera.h"
#include "game/cameras/SimCameraView.h"
#include "game/traffic/TrafficReach.h"

#include <gtest/gtest.h>

namespace traffic {
namespace {

// Vehicles would stand still where the player sees them, or fall where there is no road yet.
static_assert(TrafficReach::aheadFrom < TrafficReach::aheadTo && TrafficReach::behindFrom < TrafficReach::behindTo);
static_assert(TrafficReach::aheadTo < TrafficReach::frozenFrom && TrafficReach::behindTo < TrafficReach::frozenFrom);
static_assert(TrafficReach::frozenFrom < TrafficReach::tilesLoadedTo);
static_assert(TrafficReach::seenWithin < TrafficReach::aheadTo); // else nothing ever appears ahead

TEST(TrafficReachTest, TrafficIsAsDenseInEveryViewOfARide) {
    cameras::BuildRideCamera(engine::SceneObject::Create("Ride Camera"));
    const auto views = engine::Scenes::FindAll<cameras::SimCameraView>(true);
    EXPECT_GT(views.size(), 10u);
    for (const auto& view : views) {
        EXPECT_EQ(view->GetFarClipPlane(), TrafficReach::farPlane) << view->Describe();
    }
    engine::World::Clear();
}

} // namespace
} // namespace traffic

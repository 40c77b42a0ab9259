#include "engine/World.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/OnFoot.h"
#include "engine/navigation/WalkArea.h"
#include "engine/physics/Collider.h"
#include "game/people/boarding/BusInterior.h"
#include "game/people/boarding/BusWays.h"
#include "game/people/boarding/SittingRow.h"
#include "game/people/figures/FigureTable.h"
#include "game/people/passengers/PassengerTemplates.h"
#include "game/world/builders/BusAssembly.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;
using namespace people;

namespace {

constexpr float frame = 1.0f / 30;

// Heels and balls of both feet, where they are in the bus.
std::array<Vector3, 4> GetSoles(const Trip& trip, const people::Body& body, float time) {
    Poser pose(body);
    trip.Pose(pose, time, Motion::Stand, 0);
    std::array<Vector3, 4> soles;
    for (std::size_t i = 0; i < 4; ++i) {
        const int foot = i < 2 ? Bone::FootL : Bone::FootR;
        const float size = body.GetJoint(foot).y / 0.085f;
        const Vector3 point = Vector3{0, -0.085f, i % 2 ? 0.140f : -0.055f} * size;
        soles[i] = trip.GetPlace(time) +
                   Quaternion::Euler(0, trip.GetYaw(time), 0) * (pose.place[foot] + pose.turn[foot] * point);
    }
    return soles;
}

class TripTest : public testing::Test {
protected:
    TripTest() { UseBus({}); }

    void UseBus(const world::BusDesign& design) {
        World::Clear();
        RegisterPassengerTemplates();
        seats.clear();
        SceneObject& bus = SceneObject::Create("Bus");
        AddBusInterior(bus, world::GetBusModel(design));
        ways = bus.GetComponent<BusWays>();
        for (const Ref<SittingRow>& row : bus.GetComponentsInChildren<SittingRow>()) {
            for (const SeatPoint& seat : row->_seatPoints) {
                seats.push_back(seat.point->GetPosition());
            }
        }
    }

    static TripWalker& AddWalker(Figure figure) {
        SceneObject& person = SceneObject::Create("Person");
        person.SetPose({-2.35f, 0.165f, 4.88f}, Quaternion::Euler(0, 90, 0));
        Figures::Add(person, figure);
        return person.AddComponent<TripWalker>();
    }

    static SceneObject& AddGround(Vector3 middle, Vector3 size) {
        SceneObject& ground = SceneObject::Create("Ground");
        ground.AddComponent<BoxCollider>().SetBox(middle, size);
        return ground;
    }

    Ref<BusWays> ways;
    std::vector<Vector3> seats;
};

// Somebody who walks always has a part of a sole on the ground that doesn't move.
TEST_F(TripTest, FeetStandStillOnTheWayToEachSeatAndBack) {
    for (Figure figure : {Figure::Clerk, Figure::Grandmother}) {
        TripWalker& walker = AddWalker(figure);
        if (figure == Figure::Grandmother) { // from farther away, looking elsewhere
            walker.GetObject().SetPose({-3.4f, 0.165f, 4.1f}, Quaternion::Euler(0, 250, 0));
        }
        const people::Body& body = walker.GetBody();
        for (std::size_t i = 0; i < seats.size(); i += 5) {
            for (const auto& trip :
                 {ways->TryPlanWayIn(walker, seats[i]), ways->TryPlanWayOut(walker, seats[i], {-3.2f, 0.165f, 5.5f})}) {
                ASSERT_TRUE(trip);
                float most = 0;
                auto before = GetSoles(*trip, body, 0);
                for (float time = frame; time < trip->GetEnd(); time += frame) {
                    const auto now = GetSoles(*trip, body, time);
                    float least = infinity;
                    for (std::size_t sole = 0; sole < 4; ++sole) {
                        least = std::min(least, Distance(now[sole], before[sole]));
                    }
                    most = std::max(most, trip->IsSitting(time) ? 0 : least);
                    before = now;
                }
                EXPECT_LT(most, 0.004f) << ToText(figure) << ", seat " << i;
            }
        }
    }
}

// The pavement ends between two steps, or below one. Feet stand neither in it nor above the road.
TEST_F(TripTest, WhoGetsInOrOutStandsOnTheGroundThatIsThere) {
    constexpr float height = 0.165f;
    AddGround({0, -0.5f, 0}, {40, 1, 40});
    for (const float kerb : {-1.60f, -1.70f, -1.80f, -1.90f}) {
        SceneObject& pavement = AddGround({kerb - 5, 0, 0}, {10, 2 * height, 40});
        for (const Figure figure : {Figure::Clerk, Figure::Lady, Figure::Grandmother}) {
            TripWalker& walker = AddWalker(figure);
            for (const auto& trip :
                 {ways->TryPlanWayIn(walker, seats[0]), ways->TryPlanWayOut(walker, seats[0], {-3.2f, height, 5.5f})}) {
                ASSERT_TRUE(trip);
                auto before = GetSoles(*trip, walker.GetBody(), 0);
                for (float time = frame; time < trip->GetEnd(); time += frame) {
                    const auto now = GetSoles(*trip, walker.GetBody(), time);
                    for (const std::size_t heel : {0U, 2U}) {
                        float least = infinity; // above the ground; toes may reach over the kerb
                        for (const std::size_t sole : {heel, heel + 1}) {
                            const float above = now[sole].y - (now[sole].x < kerb ? height : 0.0f);
                            const bool isMoving = Distance(now[sole], before[sole]) > 0.001f;
                            const bool isInBus = now[sole].x > -1.45f;
                            least = isMoving || isInBus ? 0 : std::min(least, above);
                        }
                        EXPECT_LT(std::fabs(least), 0.02f) << ToText(figure) << " at " << now[heel].x << " after "
                                                           << time << " s, with the kerb at " << kerb;
                    }
                    before = now;
                }
            }
        }
        pavement.DestroyNow();
    }
}

// Short legs have to climb, too: one of them is always stretched.
TEST_F(TripTest, NobodySquatsOnTheStepsWhetherHeComesFromTheKerbOrTheRoad) {
    SceneObject& pavement = SceneObject::Create("Pavement");
    pavement.AddComponent<WalkArea>().AddRectangle({-6.6f, 0.165f, 0}, {10, 40});
    for (const float ground : {0.165f, 0.0f}) {
        pavement.SetActive(ground > 0);
        for (const Figure figure : {Figure::Clerk, Figure::Lady, Figure::Grandmother, Figure::OldGentleman}) {
            TripWalker& walker = AddWalker(figure);
            walker.GetObject().SetPosition({-2.35f, ground, 4.88f});
            const people::Body& body = walker.GetBody();
            const float leg = body.GetJoint(Bone::ThighR).y - body.GetJoint(Bone::FootR).y;
            const std::optional<Trip> trip = ways->TryPlanWayIn(walker, seats[0]);
            ASSERT_TRUE(trip);
            float least = infinity;
            for (float time = 0; !trip->IsSitting(time); time += frame) {
                Poser pose(body);
                trip->Pose(pose, time, Motion::Stand, 0);
                const float lower = std::min(pose.place[Bone::FootL].y, pose.place[Bone::FootR].y);
                least = std::min(least, (pose.place[Bone::ThighR].y - lower) / leg);
            }
            EXPECT_GT(least, 0.5f) << ToText(figure) << " from " << ground << " m";
        }
    }
}

// However far from the kerb the bus has stopped: hips don't sink below where they are on the lowest ground of the way.
TEST_F(TripTest, NobodySquatsBetweenTheLowestStepAndThePavement) {
    constexpr float height = 0.165f;
    AddGround({0, -0.5f, 0}, {40, 1, 40});
    for (const float kerb : {-1.60f, -1.70f, -1.77f, -1.85f, -1.95f}) {
        SceneObject& pavement = AddGround({kerb - 5, 0, 0}, {10, 2 * height, 40});
        for (const Figure figure : {Figure::Clerk, Figure::Lady, Figure::Grandmother}) {
            TripWalker& walker = AddWalker(figure);
            const people::Body& body = walker.GetBody();
            const float leg = body.GetJoint(Bone::ThighR).y - body.GetJoint(Bone::FootR).y;
            const std::optional<Trip> trip = ways->TryPlanWayOut(walker, seats[0], {-3.2f, height, 5.5f});
            ASSERT_TRUE(trip);
            float hips = infinity, ankles = infinity;
            for (float time = 0; time < trip->GetEnd(); time += frame) {
                Poser pose(body);
                trip->Pose(pose, time, Motion::Stand, 0);
                const float place = trip->GetPlace(time).y;
                hips = std::min(hips, place + pose.place[Bone::ThighR].y);
                ankles = std::min({ankles, place + pose.place[Bone::FootL].y, place + pose.place[Bone::FootR].y});
            }
            EXPECT_GT((hips - ankles) / leg, 0.88f) << ToText(figure) << " with the kerb at " << kerb;
        }
        pavement.DestroyNow();
    }
}

TEST_F(TripTest, NobodyWalksThroughWhoeverStandsBeforeTheDoor) {
    constexpr Vector3 start{-3.6f, 0.165f, 6.0f}, end{-3.2f, 0.165f, 6.6f};
    TripWalker& walker = AddWalker(Figure::Clerk);
    walker.GetObject().SetPosition(start);
    SceneObject& other = SceneObject::Create("Waits");
    OnFoot::Add(other, walker);
    for (const float aside : {-0.1f, 0.02f, 0.15f}) { // of the straight way
        other.SetPosition({-2.9f + aside, 0.165f, 5.5f});
        World::Step();
        for (const auto& trip : {ways->TryPlanWayIn(walker, seats[0]), ways->TryPlanWayOut(walker, seats[0], end)}) {
            ASSERT_TRUE(trip);
            float least = infinity;
            for (float time = 0; time < trip->GetEnd(); time += frame) {
                least = std::min(least, Distance(Flat(trip->GetPlace(time)), Flat(other.GetPosition())));
            }
            EXPECT_GT(least, 0.35f) << "metres, " << aside;
        }
    }
    OnFoot::Remove(other);
}

// Where the trip ends, the clip of somebody lying there goes on.
TEST_F(TripTest, BerthsAreReachedFromTheAisleAndLeftThere) {
    UseBus({.name = "Sleeper",
            .floor = 1.4f,
            .doorWindow = -1,
            .seatsRight = 1,
            .seatPitch = 1.85f,
            .hasBerths = true,
            .hasStraps = false});
    TripWalker& walker = AddWalker(Figure::Lady);
    Poser lying(walker.GetBody());
    MakePose(lying, Motion::Lie, 0);
    const auto findHips = [&](const Trip& trip, float time) {
        Poser pose(walker.GetBody());
        trip.Pose(pose, time, Motion::Stand, 0);
        return trip.GetPlace(time) + Quaternion::Euler(0, trip.GetYaw(time), 0) * pose.place[Bone::Hips];
    };
    for (const Vector3 berth : seats) {
        const std::optional<Trip> in = ways->TryPlanWayIn(walker, berth);
        const std::optional<Trip> out = ways->TryPlanWayOut(walker, berth, {-3.2f, 0.165f, 5.5f});
        ASSERT_TRUE(in && out);
        for (const auto& [trip, time] : {std::pair{*in, in->GetEnd()}, {*out, 0.0f}}) {
            EXPECT_LT(Distance(findHips(trip, time), berth + lying.place[Bone::Hips]), 0.02f);
            EXPECT_LT(std::fabs(trip.GetPlace(time).x), 0.2f) << "walks through the berths";
        }
    }
}

TEST_F(TripTest, WhoFollowsWaitsUntilTheWayIsClear) {
    TripWalker& first = AddWalker(Figure::Clerk);
    TripWalker& second = AddWalker(Figure::Lady);
    first.Begin(*ways->TryPlanWayIn(first, seats[0]), ways->GetObject());
    EXPECT_FALSE(ways->TryPlanWayIn(second, seats[1]));
    for (int i = 0; i < 4 * 60; ++i) {
        World::Step();
    }
    EXPECT_TRUE(ways->TryPlanWayIn(second, seats[1]));
}

} // namespace

#include "engine/World.h"
#include "engine/core/Time.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/OnFoot.h"
#include "engine/navigation/WalkArea.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace engine;

namespace {

class WalkingTest : public testing::Test {
protected:
    WalkingTest() { World::Clear(); }

    // Two halls that a passage of 2 m joins at their right ends, with a wall between them.
    static SceneObject& AddHalls() {
        SceneObject& object = SceneObject::Create("Halls");
        auto& area = object.AddComponent<WalkArea>();
        area.AddRectangle({0, 0, 0}, {20, 4});
        area.AddRectangle({9, 0, 4}, {2, 4});
        area.AddRectangle({0, 0, 8}, {20, 4});
        return object;
    }

    static NavAgent& AddAgent(Vector3 place) {
        SceneObject& object = SceneObject::Create("Agent");
        object.SetPosition(place);
        return object.AddComponent<NavAgent>();
    }
};

TEST_F(WalkingTest, WaysBendRoundCornersAndMoveWithTheirArea) {
    SceneObject& halls = AddHalls();
    for (const Vector3 moved : {Vector3{}, Vector3{1024, 3, -512}}) {
        halls.SetPosition(moved);
        std::vector<Vector3> way;
        ASSERT_TRUE(WalkArea::FindWay(moved + Vector3{-8, 0, 0}, moved + Vector3{-8, 0, 8}, way));
        ASSERT_EQ(way.size(), 3u);
        EXPECT_NEAR(way[0].x - moved.x, 8.25f, 0.01f); // a shoulder's width from the wall's end
        EXPECT_NEAR(way[0].z - moved.z, 2, 0.01f);
        EXPECT_NEAR(way[1].z - moved.z, 6, 0.01f);
        EXPECT_EQ(way[2], moved + Vector3(-8, 0, 8));
    }
}

TEST_F(WalkingTest, FindsGroundNearbyAndTakesFarGroundAsOpen) {
    AddHalls();
    EXPECT_EQ(WalkArea::FindNearest({0, 0.3f, 1}, 0.5f), Vector3(0, 0, 1));
    EXPECT_EQ(WalkArea::FindNearest({0, 0, 3}, 1.5f)->z, 2);
    EXPECT_FALSE(WalkArea::FindNearest({0, 0, 14}, 1));
    EXPECT_EQ(WalkArea::FindNearest({300, 0, 0}, 1), Vector3(300, 0, 0));
}

TEST_F(WalkingTest, AgentsArriveThroughThePassageAndNeverLeaveTheGround) {
    AddHalls();
    NavAgent& agent = AddAgent({-8, 0, 0});
    agent.speed = 1.4f;
    ASSERT_TRUE(agent.SetDestination({-8, 0, 8}));
    float fastest = 0;
    for (int frame = 0; frame < 40 * 60 && agent.HasWay(); ++frame) {
        World::Step();
        const Vector3 place = agent.GetObject().GetPosition();
        ASSERT_NEAR(Distance(*WalkArea::FindNearest(place, 1), place), 0, 0.02f) << "after " << frame << " frames";
        fastest = std::max(fastest, agent.GetVelocity().Length());
    }
    EXPECT_LT(Distance(agent.GetObject().GetPosition(), {-8, 0, 8}), 0.1f);
    EXPECT_NEAR(fastest, 1.4f, 0.01f);
}

TEST_F(WalkingTest, TwoWhoMeetPassEachOther) {
    AddHalls();
    NavAgent& one = AddAgent({-8, 0, 0});
    NavAgent& other = AddAgent({8, 0, 0});
    one.SetDestination({8, 0, 0});
    other.SetDestination({-8, 0, 0});
    float nearest = 100;
    for (int frame = 0; frame < 25 * 60; ++frame) {
        World::Step();
        nearest = std::min(nearest, Distance(one.GetObject().GetPosition(), other.GetObject().GetPosition()));
    }
    EXPECT_GT(nearest, 0.35f);
    EXPECT_LT(Distance(one.GetObject().GetPosition(), {8, 0, 0}), 0.1f);
    EXPECT_LT(Distance(other.GetObject().GetPosition(), {-8, 0, 0}), 0.1f);
}

// Of one row some have agents that rest, as people on a bench, and others are moved by somebody else.
TEST_F(WalkingTest, WhoWalksGoesRoundWhoStandsAndLooksWhereHeGoes) {
    AddHalls();
    std::vector<SceneObject*> standing;
    for (const float x : {-3.0f, 0.0f, 3.0f}) {
        NavAgent& agent = AddAgent({x, 0, 0.1f});
        agent.SetEnabled(false);
        standing.push_back(&agent.GetObject());
    }
    SceneObject& other = SceneObject::Create("Other");
    other.SetPosition({5, 0, -0.1f});
    OnFoot::Add(other, standing.front()->AddComponent<WalkArea>());
    standing.push_back(&other);
    NavAgent& agent = AddAgent({-8, 0, 0});
    SceneObject& self = agent.GetObject();
    self.SetRotation(Quaternion::Euler(0, 250, 0)); // looks away
    ASSERT_TRUE(agent.SetDestination({8, 0, 0}));
    float nearest = infinity, sideways = 0, fastestTurn = 0;
    for (int frame = 0; frame < 20 * 60 && agent.HasWay(); ++frame) {
        const Vector3 place = self.GetPosition();
        const Quaternion rotation = self.GetRotation();
        World::Step();
        fastestTurn = std::max(fastestTurn, Angle(rotation, self.GetRotation()) / Time::GetDelta());
        const Vector3 step = self.GetPosition() - place;
        sideways = std::max(sideways, std::fabs(Dot(step, self.GetRight())) / Time::GetDelta());
        for (const SceneObject* each : standing) {
            nearest = std::min(nearest, Distance(each->GetPosition(), self.GetPosition()));
        }
    }
    OnFoot::Remove(other);
    EXPECT_LT(Distance(self.GetPosition(), {8, 0, 0}), 0.1f);
    EXPECT_GT(nearest, 0.37f);
    EXPECT_LT(fastestTurn, 250.0f);
    EXPECT_LT(sideways, 0.6f);
}

TEST_F(WalkingTest, WhoCantGetPastOthersWaitsAndWhoFindsHisPlaceTakenStopsBesideIt) {
    AddHalls();
    SceneObject* row[] = {nullptr, nullptr, nullptr}; // across the passage
    for (int i = 0; i < 3; ++i) {
        row[i] = &AddAgent({8.35f + 0.65f * static_cast<float>(i), 0, 4}).GetObject();
    }
    NavAgent& agent = AddAgent({8, 0, 0});
    const auto walk = [&](float seconds) {
        float nearest = infinity;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            World::Step();
            for (const SceneObject* other : row) {
                nearest = std::min(nearest, Distance(other->GetPosition(), agent.GetObject().GetPosition()));
            }
        }
        return nearest;
    };
    agent.SetDestination({9, 0, 8});
    EXPECT_GT(walk(12), 0.34f);
    EXPECT_LT(agent.GetObject().GetPosition().z, 4);
    for (SceneObject* other : row) {
        other->SetPosition({-8, 0, 8});
    }
    walk(8);
    EXPECT_LT(Distance(agent.GetObject().GetPosition(), {9, 0, 8}), 0.1f);

    agent.SetDestination({-8, 0, 8});
    EXPECT_GT(walk(20), 0.5f);
    EXPECT_FALSE(agent.HasWay());
}

TEST_F(WalkingTest, WhoWasPushedAsideFindsHisWayAnew) {
    AddHalls();
    NavAgent& agent = AddAgent({9, 0, 6.5f});
    agent.SetDestination({-8, 0, 8});
    World::Step();
    agent.GetObject().SetPosition({8.5f, 0, 3}); // behind the corner again
    for (int frame = 0; frame < 25 * 60; ++frame) {
        World::Step();
    }
    EXPECT_LT(Distance(agent.GetObject().GetPosition(), {-8, 0, 8}), 0.1f);
}

} // namespace

// Who gives way to whom on the ride's screen.

#include "engine/World.h"
#include "engine/scene/SceneObject.h"
#include "game/gameflow/ride/RideScreen.h"

#include <gtest/gtest.h>

using namespace engine;

namespace gameflow {
namespace {

class RideScreenTest : public testing::Test {
protected:
    ~RideScreenTest() override { World::Clear(); }

    // Which of two that are open are hidden.
    std::pair<bool, bool> Show(RidePanel first, RidePanel second) {
        bool isFirstHidden = false, isSecondHidden = false;
        RideScreen& screen = SceneObject::Create("Ride").AddComponent<RideScreen>();
        const auto isOpen = [] { return true; };
        screen.Add(second, isOpen, [&](bool isHidden) { isSecondHidden = isHidden; });
        screen.Add(first, isOpen, [&](bool isHidden) { isFirstHidden = isHidden; });
        World::Step();
        screen.GetObject().Destroy();
        return {isFirstHidden, isSecondHidden};
    }
};

TEST_F(RideScreenTest, GivesEachPlaceToTheMoreImportantOfTwo) {
    using enum RidePanel;
    struct Pair {
        RidePanel stays, leaves;
    };
    for (const Pair& pair :
         std::initializer_list<Pair>{{Standstill, Toll},     {Standstill, Weighing}, {Standstill, Toasts},
                                     {Paper, Toasts},        {Paper, RestMenu},      {Paper, Question},
                                     {Walk, RestMenu},       {RestMenu, Objectives}, {RestMenu, Need},
                                     {Boarding, Objectives}, {Boarding, Detour},     {Film, Question},
                                     {Film, Hint},           {Drawer, Toll},         {Drawer, Objectives},
                                     {Drawer, Question},     {Toll, Question},       {Toll, Objectives},
                                     {Toll, Need},           {Penalty, SeatMap},     {Penalty, Question},
                                     {SeatMap, Question},    {SeatMap, Detour},      {Question, Need},
                                     {Question, Detour},     {Objectives, Need},     {Greeting, Toasts},
                                     {Toasts, Hint},         {Radio, Hint},          {Need, Hint},
                                     {Detour, Hint},         {Meal, Toasts},         {Toll, Speech},
                                     {Film, Speech},         {Obstacle, Lesson},     {Drawer, Lesson},
                                     {Drawer, Toasts},       {Drawer, Speech},       {Drawer, LeftMirror},
                                     {Toll, LeftMirror},     {Need, LeftMirror},     {Question, RightMirror},
                                     {SeatMap, RightMirror}}) {
        SCOPED_TRACE(ToText(pair.stays));
        SCOPED_TRACE(ToText(pair.leaves));
        EXPECT_EQ(Show(pair.stays, pair.leaves), std::pair(false, true));
    }
    EXPECT_EQ(Show(LowerObjectives, Speech), std::pair(false, true)) << "there is room for one objective";
    for (const auto& [one, other] : std::initializer_list<std::pair<RidePanel, RidePanel>>{{RestMenu, Toasts},
                                                                                           {Toll, Toasts},
                                                                                           {Toll, Detour},
                                                                                           {Objectives, Question},
                                                                                           {Walk, Toasts},
                                                                                           {Objectives, Speech},
                                                                                           {Walk, Speech},
                                                                                           {Obstacle, Toasts},
                                                                                           {Objectives, LeftMirror},
                                                                                           {Toasts, RightMirror},
                                                                                           {Hint, LeftMirror},
                                                                                           {Hint, RightMirror},
                                                                                           {Detour, RightMirror}}) {
        SCOPED_TRACE(ToText(one));
        SCOPED_TRACE(ToText(other));
        EXPECT_EQ(Show(one, other), std::pair(false, false)) << "there is room for both";
    }
}

// What is hidden holds no place: with the toll paid the question comes, and the driver's hunger still waits.
TEST_F(RideScreenTest, LeavesNoPlaceToWhatIsHidden) {
    RideScreen& screen = SceneObject::Create("Ride").AddComponent<RideScreen>();
    std::map<RidePanel, bool> isHidden;
    bool isPaid = false;
    const auto add = [&](RidePanel panel, std::function<bool()> isOpen) {
        screen.Add(panel, std::move(isOpen), [&, panel](bool hidden) { isHidden[panel] = hidden; });
    };
    add(RidePanel::Toll, [&] { return !isPaid; });
    add(RidePanel::Question, [] { return true; });
    add(RidePanel::Detour, [] { return true; });
    World::Step();
    EXPECT_TRUE(isHidden[RidePanel::Question]);
    EXPECT_FALSE(isHidden[RidePanel::Detour]);
    isPaid = true;
    World::Step();
    EXPECT_FALSE(isHidden[RidePanel::Question]);
    EXPECT_TRUE(isHidden[RidePanel::Detour]);
}

} // namespace
} // namespace gameflow

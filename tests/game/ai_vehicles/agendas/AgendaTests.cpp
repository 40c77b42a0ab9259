#include "game/ai_vehicles/agendas/BusAgenda.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace ai_vehicles {
namespace {

using testing::ElementsAre;

// Writes down what he is told, and refuses what he is to refuse.
struct NotingDriver : IAgendaContext, IDriverActuator {
    engine::Event<const AgendaEvent&> events;
    std::vector<std::string> orders;
    bool refusesDrives = false;
    bool refusesReverse = false;

    engine::Event<const AgendaEvent&>& GetAgendaEvents() override { return events; }
    bool DriveTo(int waypoint, bool) override {
        orders.push_back("drive " + std::to_string(waypoint));
        return !refusesDrives;
    }
    bool StopAndHold(const StopRequest& request) override {
        orders.push_back("hold " + std::to_string(static_cast<int>(request.MaxHoldSeconds)));
        return true;
    }
    void Release() override { orders.push_back("release"); }
    bool ReverseExit(const ReverseRequest& request) override {
        orders.push_back("reverse " + std::to_string(request.ResumeWaypointId));
        return !refusesReverse;
    }
    void ReturnToAmbient() override { orders.push_back("ambient"); }

    void Tell(AgendaEventKind kind) { events.Raise({kind}); }
};

TEST(BusAgendaTest, ServesItsStopsOneAfterTheOther) {
    NotingDriver driver;
    BusAgenda agenda(
        {{.StopWaypoint = 10, .BoardSeconds = 12},
         {.StopWaypoint = 20, .BoardSeconds = 5, .ReverseExit = true, .ReverseDistance = 8, .ResumeWaypointId = 30}});
    agenda.OnAssigned(driver, driver);
    driver.Tell(AgendaEventKind::StopCompleted); // not yet there: means nothing
    driver.Tell(AgendaEventKind::DestinationReached);
    agenda.Tick(11.5f);
    EXPECT_THAT(driver.orders, ElementsAre("drive 10", "hold 42"));
    agenda.Tick(1);
    agenda.Tick(1);
    driver.Tell(AgendaEventKind::StopCompleted);
    driver.Tell(AgendaEventKind::DestinationReached);
    driver.Tell(AgendaEventKind::StopCompleted);
    EXPECT_EQ(agenda.GetStatus(), AgendaStatus::Running);
    driver.Tell(AgendaEventKind::ReverseExitCompleted);
    EXPECT_EQ(agenda.GetStatus(), AgendaStatus::Completed);
    EXPECT_THAT(driver.orders, ElementsAre("drive 10", "hold 42", "release", "drive 20", "hold 35", "reverse 30",
                                           "ambient", "drive 30"));
}

TEST(BusAgendaTest, LeavesOutWhatItCantReach) {
    struct Case {
        const char* name;
        std::vector<BusAgenda::Stop> stops;
        bool loop;
        AgendaStatus status;
        std::size_t drives;
    };
    for (const Case& c :
         {Case{"one stop", {{.StopWaypoint = 1}}, false, AgendaStatus::Completed, 1},
          Case{"two in a loop", {{.StopWaypoint = 1}, {.StopWaypoint = 2}}, true, AgendaStatus::Failed, 3}}) {
        NotingDriver driver;
        driver.refusesDrives = true;
        BusAgenda agenda(c.stops, c.loop);
        agenda.OnAssigned(driver, driver);
        EXPECT_EQ(agenda.GetStatus(), c.status) << c.name;
        EXPECT_EQ(
            std::ranges::count_if(driver.orders, [](const std::string& order) { return order.starts_with("drive"); }),
            static_cast<std::ptrdiff_t>(c.drives))
            << c.name;
    }
}

TEST(BusAgendaTest, HearsNothingOnceItIsRevoked) {
    NotingDriver driver;
    BusAgenda agenda({{.StopWaypoint = 1}});
    agenda.OnAssigned(driver, driver);
    agenda.OnRevoked();
    driver.Tell(AgendaEventKind::DestinationReached);
    EXPECT_THAT(driver.orders, ElementsAre("drive 1"));
    EXPECT_FALSE(driver.events);
}

} // namespace
} // namespace ai_vehicles

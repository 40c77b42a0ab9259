/*
 * Tests how durations are written and added, and how timers run on a clock the tests can set.
 * TimerTest starts a TickManager, fixes the wall clock at a date in 2024 and uses Restart to play
 * closing the game and opening it later. Tests add timers, hang a Listener on them, step the world
 * and look at the time left. Many of them turn the clock or restart in between, because timers are
 * stored and must neither end early nor run years longer when the clock is wrong.
 */
#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/ElapsedTime.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/time/SteadyClock.h"
#include "game/foundation/time/TickManager.h"
#include "game/foundation/time/TimerManager.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

using namespace engine;
using namespace foundation;

namespace timer_tests {

// --- Time in parts ---

TEST(TimeClassTest, ReadsAsItsLargestUnits) {
    const struct {
        double seconds;
        const char* text;
    } cases[] = {{90061, "1d 1h 1m"}, {86460, "1d"}, {3600, "1h"}, {3661, "1h 1m 1s"}, {3605, "1h"},
                 {61, "1m 1s"},       {120, "2m"},   {59, "59s"},  {0.5, "now"},       {-5, "now"}};
    // Writing starts at the largest unit, stops at the first empty one and takes three at most:
    // 86460 loses its minute because there are no hours, 90061 loses its last second. Below one
    // second the given text is used.
    for (const auto& [seconds, text] : cases) {
        EXPECT_EQ(TimeClass::TimeFormat(seconds, "now"), text) << seconds;
    }
    EXPECT_EQ(TimeClass(0, 30, 5).ToString(), "30m 5s");
    EXPECT_EQ(SerializableTimeSpan(1, 2, 3).ToString(), "01:02:03");
    EXPECT_EQ(TimeSpan(SerializableTimeSpan(1, 2, 3)).GetTotalSeconds(), 3723.0);
}

TEST(TimeClassTest, AddsDurationsToDates) {
    const TimeClass date(23, 30, 0, 31, 1, 2024);
    // A month after 31 January stops at 29 February, and 45 minutes past 23:30 then give 00:15 on
    // 1 March. Adding the minutes first leads to the same date.
    EXPECT_EQ(date + TimeClass(0, 45, 0, 0, 1), TimeClass(0, 15, 0, 1, 3, 2024));
    EXPECT_EQ(date.ToDateTime() + TimeClass(0, 45, 0, 0, 1), TimeClass(0, 15, 0, 1, 3, 2024));
    EXPECT_EQ(date + TimeClass(0, 0, 0, 1, 1), TimeClass(23, 30, 0, 1, 3, 2024));
    EXPECT_EQ(date.ToDateTime() + TimeClass(0, 0, 0, 1, 1), TimeClass(23, 30, 0, 1, 3, 2024));

    // Months and years have fixed lengths here, and twelve months make 31,536,000, not the
    // 31,540,000 of a year.
    EXPECT_EQ(TimeClass(0, 0, 0, 0, 1).ToSeconds(), 2628000.0f);
    EXPECT_EQ(TimeClass(0, 0, 0, 0, 0, 1).ToSeconds(), 31540000.0f);
    // One day and one hour after the start of 1970: 86,400 + 3,600, with the 0.9 seconds dropped.
    EXPECT_EQ(TimeClass::ToFloat({1, 0, 0.9f, 2, 1, 1970}), 90000.0);
    EXPECT_EQ(TimeClass::ToFloat({}), 0.0);
    EXPECT_THROW(TimeClass(0, 0, 0, 31, 2, 2024).ToDateTime(), std::out_of_range);
}

// --- Timers ---

class Listener : public Object {
public:
    int completed = 0;
    bool holds = false;
    std::vector<TimerArg> updates;
    std::function<void()> whenCompleted;

    // Counts before it calls the hook, so a hook that throws still shows as one completion.
    void Complete() {
        ++completed;
        if (whenCompleted) {
            whenCompleted();
        }
    }

    void Update(const TimerArg& arg) { updates.push_back(arg); }
    void Hold(bool& isHeld) { isHeld = holds; }
    void Fail(const TimerArg&) { throw std::runtime_error("no screen"); }
};

class TimerTest : public testing::Test {
protected:
    TimerTest() {
        StoredSettings::Save();
        Restart(0.0);
        WallClock::Set(DateTime::FromDate(2024, 5, 17, 12, 0, 0, ClockKind::Utc));
    }

    // The body runs before the members go, so the world and its timers are cleared while listener
    // still exists.
    ~TimerTest() override {
        World::Clear();
        WallClock::UseSystemClock();
    }

    // Closes the game and opens it again after some time.
    void Restart(double secondsClosed) {
        // Worked out before anything is torn down. The clock is set before TickManager::Init, so
        // the reopened game meets the later time from the start.
        const DateTime opened = WallClock::GetUtcNow().AddSeconds(secondsClosed);
        World::Clear();
        StoredSettings::Reload();
        WallClock::Set(opened);
        TickManager::Init();
    }

    // Asked for anew at each use, because Restart clears the world and a kept reference would
    // outlive the old manager.
    static TimerManager& Timers() { return *TimerManager::GetInstance(); }

    static void Start(std::string_view id, float seconds, bool removeOnComplete = true) {
        Timers().AddTimer(id, TimeClass(WallClock::GetNow()), TimeClass::AddTime({0, 0, seconds}), removeOnComplete);
    }

    Listener listener;
};

TEST_F(TimerTest, CountsDownAndCompletesOnce) {
    Start("trip", 10.0f);
    Timers().AddTimerUpdate("trip", &listener, &Listener::Update);
    Timers().AddTimerComplete("trip", &listener, &Listener::Complete);
    World::StepFor(5.05);
    // About nine updates a second. timeRate is the share still left, 5 of 10 seconds here, and
    // reaches exactly 0 with the last update.
    EXPECT_NEAR(static_cast<double>(listener.updates.size()), 45.0, 6.0);
    EXPECT_NEAR(listener.updates.back().remainingSeconds, 5.0f, 0.15f);
    EXPECT_NEAR(listener.updates.back().timeRate, 0.5f, 0.015f);
    EXPECT_TRUE(Timers().IsTimerActive("trip"));
    EXPECT_EQ(listener.completed, 0);

    World::StepFor(10.0);
    EXPECT_EQ(listener.completed, 1);
    EXPECT_EQ(listener.updates.back().timeRate, 0.0f);
    EXPECT_FALSE(Timers().IsTimerAvailable("trip"));
}

TEST_F(TimerTest, GoesOnWhileTheGameIsClosed) {
    Start("short", 60.0f);
    Start("long", 3600.0f);
    Start("kept", 60.0f, false);
    Timers().StartCountdown("removed", 60.0f);
    Timers().RemoveTimer("removed");

    Restart(600.0);
    EXPECT_FALSE(Timers().IsTimerAvailable("removed"));
    EXPECT_TRUE(Timers().IsTimerAvailableComplete("kept"));
    EXPECT_TRUE(Timers().IsTimerActive("long"));
    // 3600 minus the 600 seconds closed. The timers of 60 seconds ran out meanwhile and still wait
    // for a listener.
    EXPECT_NEAR(Timers().GetSecondsLeft("long"), 3000.0f, 1.0f);

    Timers().AddTimerUpdate("long", &listener, &Listener::Update);
    Timers().AddTimerComplete("kept", &listener, &Listener::Complete);
    World::StepFor(0.5);
    EXPECT_NEAR(listener.updates.back().remainingSeconds, 3000.0f, 1.0f);
    EXPECT_EQ(listener.completed, 1);

    EXPECT_TRUE(Timers().IsTimerAvailableComplete("short")); // it ended unheard: its first listener learns of it
    Timers().AddTimerComplete("short", &listener, &Listener::Complete);
    World::StepFor(0.5);
    EXPECT_EQ(listener.completed, 2);
    Restart(0.0);
    EXPECT_FALSE(Timers().IsTimerAvailable("short"));
}

TEST_F(TimerTest, AnotherTimeZoneMovesNothing) {
    const char* zone = std::getenv("TZ");
    // Copied, since setenv may change the memory that getenv points to.
    const std::string before = zone ? zone : "";
    const auto setZone = [](const std::string& name) {
        name.empty() ? unsetenv("TZ") : setenv("TZ", name.c_str(), 1);
        tzset();
    };
    // The signs in TZ are reversed: this is 5:30 ahead of UTC and EST5 is 5 hours behind. The
    // local clock jumps by 10.5 hours, far more than the timer's one.
    setZone("IST-5:30");
    Start("trip", 3600.0f);
    setZone("EST5");
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3600.0f, 2.0f);
    Restart(600.0);
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3000.0f, 2.0f);
    setZone(before);
}

TEST_F(TimerTest, AClockThatIsSetBackMakesNothingLonger) {
    Start("trip", 3600.0f);
    const DateTime sale = WallClock::GetNow().AddDays(1.0);
    Timers().AddTimer("sale", TimeClass(sale), TimeClass(sale.AddHours(2.0)));
    World::StepFor(1.0);
    WallClock::Set(WallClock::GetUtcNow().AddDays(-3650.0));
    World::StepFor(600.0);
    // The steps alone count: 3600 - 1 - 600 is 2999, although the clock says ten years earlier.
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3000.0f, 1.0f);
    Restart(600.0);
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 2400.0f, 1.0f);
    EXPECT_EQ(Timers().GetStartTime("sale"), TimeClass(sale)) << "it was to begin later, and still is";
}

// However often the clock is set between two starts of the game: nothing is due before its time, and nobody waits for
// years.
TEST_F(TimerTest, TheSteadyClockGoesOnWhileTheOtherOneIsWrong) {
    constexpr double day = 86'400.0;
    const DateTime begin = SteadyClock::GetUtcNow();
    double passed = 0.0;
    for (const double turned : {-800 * day, 0.0, 800 * day, 0.0, 400 * day, -400 * day, 0.0, -3 * day, 3 * day}) {
        StoredSettings::Save();
        Restart(turned + 600.0);
        // The 800 and 3 days forward only undo an earlier turn back, so they must not count. The
        // 400 go beyond every reading so far and are taken as time that passed.
        passed += turned == 400 * day ? turned + 600.0 : 0.0; // it may really have been so long
        const double steady = (SteadyClock::GetUtcNow() - begin).GetTotalSeconds();
        EXPECT_GE(steady, passed) << turned / day;
        EXPECT_LE(steady, passed + 9 * 600.0) << turned / day;
    }
}

TEST_F(TimerTest, SettingTheClockWhileTheGameRunsMovesNoCountdown) {
    Start("trip", 3600.0f);
    World::StepFor(1.0);
    for (const double days : {1.0, -3.0}) {
        TurnWallClock(TimeSpan::FromDays(days));
        World::StepFor(600.0);
    }
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 2400.0f, 2.0f);
    EXPECT_TRUE(Timers().IsTimerActive("trip"));
}

TEST_F(TimerTest, AClockThatIsSetBackWhileTheGameIsClosedDelaysATimerOnce) {
    Start("trip", 3600.0f);
    WallClock::Set(WallClock::GetUtcNow().AddDays(-10.0));
    Restart(0.0);
    // The ten days are not added to the wait; the 600 seconds of the next closing count again.
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3600.0f, 1.0f);
    Restart(600.0);
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3000.0f, 1.0f);
}

TEST_F(TimerTest, AClockThatIsSetWhileTheGameIsClosedBringsNothingSooner) {
    Start("trip", 3600.0f);
    TurnWallClock(TimeSpan::FromDays(1.0));
    Restart(600.0);
    EXPECT_NEAR(Timers().GetSecondsLeft("trip"), 3000.0f, 1.0f);
}

TEST_F(TimerTest, TimersOfOlderVersionsHoldLocalTimes) {
    const auto print = [](DateTime local) { return ToJson(TimeClass(local)).Print(); };
    const DateTime now = WallClock::GetNow();
    // Must be stored before the first call of Timers(), which reads the list. An entry with just
    // these three fields is taken as local time.
    StoredSettings::SetText("TimerData", R"([{"timerId":"old","startTime":)" + print(now) + R"(,"endTime":)" +
                                             print(now.AddSeconds(90.0)) + "}]");
    EXPECT_NEAR(Timers().GetSecondsLeft("old"), 90.0f, 1.0f);
}

TEST_F(TimerTest, ChangesTheEnd) {
    Start("trip", 1800.0f);
    Timers().ReduceTime("trip", {0, 5, 0});
    EXPECT_EQ(Timers().GetEndTime("trip"), Timers().GetStartTime("trip") + TimeClass(0, 25, 0));
    Timers().UpdateTimer("trip", TimeClass::AddTime({1, 0, 0}));
    EXPECT_EQ(Timers().GetEndTime("trip"), Timers().GetStartTime("trip") + TimeClass(1, 0, 0));

    Restart(0.0);
    EXPECT_EQ(Timers().GetEndTime("trip"), Timers().GetStartTime("trip") + TimeClass(1, 0, 0));

    Start("over", 0.0f);
    Timers().ReduceTime("over", {0, 5, 0});
    // The end cannot be moved before the start.
    EXPECT_EQ(Timers().GetEndTime("over"), Timers().GetStartTime("over"));
}

TEST_F(TimerTest, AnUnknownTimerCountsAsComplete) {
    EXPECT_TRUE(Timers().IsTimerComplete("nobody"));
    EXPECT_FALSE(Timers().IsTimerActive("nobody"));
    // Tells a finished timer apart from one that never existed, which IsTimerComplete does not.
    EXPECT_FALSE(Timers().IsTimerAvailableComplete("nobody"));
    EXPECT_EQ(Timers().GetEndTime("nobody"), TimeClass(WallClock::GetNow()));
    Timers().ReduceTime("nobody", {0, 5, 0});
    Timers().AddTimerComplete("nobody", &listener, &Listener::Complete);
    EXPECT_FALSE(Timers().IsTimerAvailable("nobody"));
}

TEST_F(TimerTest, AConditionHoldsTheEnd) {
    Start("trip", 1.0f);
    Timers().AddTimerComplete("trip", &listener, &Listener::Complete);
    Timers().AddTimerCondition("trip", &listener, &Listener::Hold);
    // The end has passed after one second, but the timer waits as long as the condition sets its
    // flag.
    listener.holds = true;
    World::StepFor(2.0);
    EXPECT_EQ(listener.completed, 0);
    listener.holds = false;
    World::StepFor(0.2);
    EXPECT_EQ(listener.completed, 1);
}

TEST_F(TimerTest, ListenersMayStartTheTimerAnewAndFail) {
    const LogRecorder log;
    Start("failing", 1.0f);
    Timers().AddTimerUpdate("failing", &listener, &Listener::Fail);
    Start("shift", 1.0f);
    Timers().AddTimerComplete("shift", &listener, &Listener::Complete);
    listener.whenCompleted = [] {
        // The new timer has the name of the one just ending, and clearing that away must not take
        // it along. The exception is logged with the timer's name and stops no other timer.
        Start("shift", 60.0f);
        throw std::runtime_error("no driver");
    };
    World::StepFor(1.5);
    EXPECT_EQ(listener.completed, 1);
    EXPECT_TRUE(Timers().IsTimerActive("shift"));
    EXPECT_TRUE(log.Contains("the timer failing: no screen"));
    EXPECT_TRUE(log.Contains("the end of the timer shift: no driver"));
}

TEST_F(TimerTest, ATimerThatIsRemovedAtTheLastMomentDoesNotComplete) {
    Listener remover;
    remover.whenCompleted = [] { Timers().RemoveTimer("second"); };
    Start("first", 1.0f);
    Start("second", 1.0f);
    Timers().AddTimerComplete("first", &remover, &Listener::Complete);
    Timers().AddTimerComplete("second", &listener, &Listener::Complete);
    // Both end at the same moment; first is handled before second, whose listener must then stay
    // silent.
    World::StepFor(2.0);
    EXPECT_EQ(remover.completed, 1);
    EXPECT_EQ(listener.completed, 0);
}

TEST_F(TimerTest, WhatCannotBeReadIsSkippedOrSetAside) {
    const std::string time = R"({"Hour":1,"Minute":0,"Seconds":0.0,"Days":1,"Month":1,"Year":2030})";
    const std::string start = R"({"Hour":1,"Minute":0,"Seconds":0.0,"Days":1,"Month":1,"Year":2024})";
    const std::string good = R"({"timerId":"good","startTime":)" + start + R"(,"endTime":)" + time + "}";
    const std::string bad = R"({"timerId":"bad","startTime":)" + time + R"(,"endTime":{"Hour":99}})";
    StoredSettings::SetText("TimerData", "[" + bad + "," + good + "," + good + "]");
    EXPECT_FALSE(Timers().IsTimerAvailable("bad"));
    EXPECT_TRUE(Timers().IsTimerActive("good"));

    // Makes the next Timers() call read the stored text again. One bad entry costs only itself,
    // but text that is no JSON at all is moved to another key and the list starts empty.
    World::Clear();
    StoredSettings::SetText("TimerData", "[{half a");
    EXPECT_FALSE(Timers().IsTimerAvailable("good"));
    EXPECT_EQ(StoredSettings::GetText("TimerData.unreadable"), "[{half a");
    EXPECT_EQ(StoredSettings::GetText("TimerData"), "[]");
}

} // namespace timer_tests

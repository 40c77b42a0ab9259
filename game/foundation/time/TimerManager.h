#pragma once
// TimerManager: countdowns by the clock on the wall, by id. They are stored on the device and go on while the game is
// closed: hired drivers on the road, buses on sale, live events.
//
//   TimerManager& timers = *TimerManager::GetInstance();
//   timers.StartCountdown("driver/12", 1800.0f);
//   timers.AddTimerUpdate("driver/12", this, &DriverCard::ShowTimeLeft);
//   timers.AddTimerComplete("driver/12", this, &DriverCard::ShowArrival);
//
// Listeners are an owner and its method, as for Event. They aren't stored: after a restart screens add theirs again. A
// countdown that ended while the game was closed waits for the first listener to its end. Whatever is asked of an
// unknown id does nothing. All of them go by the SteadyClock.

#include "engine/scene/Component.h"
#include "game/foundation/time/TickGroupAsset.h"
#include "game/foundation/time/TimeClass.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace foundation {

struct TimerArg {
    float remainingSeconds = 0.0f; // below 0 after the end
    float timeRate = 0.0f;         // the share that is left, 0..1
};

struct Timer {
    engine::DateTime startTime; // UTC, so that neither summer time nor a journey moves it
    engine::DateTime endTime;
    bool removeOnComplete = true;
    bool endedWhileClosed = false;

    engine::Event<> onComplete;
    // Asked when the time is over: sets the answer to true to hold the timer a little longer.
    engine::Event<bool&> condition;
    engine::Event<const TimerArg&> onTimeUpdate;

    float GetTimerLength() const { return static_cast<float>((endTime - startTime).GetTotalSeconds()); }
    // Tells the time that is left and returns whether the timer still runs.
    bool TickTime() const;
};

class TimerManager : public engine::Component {
    COMPONENT(TimerManager, Component)

public:
    // Ticks the timers. Without one they tick each 0.1 s of real time.
    engine::Ref<TickGroupAsset> tickGroup;

    FIELDS(tickGroup)

    static bool HasInstance() { return static_cast<bool>(instance); }
    // Made on first use, with the timers that are stored.
    static engine::Ref<TimerManager> GetInstance();

    // From now on, for this many seconds. Replaces a timer of the same id, with its listeners.
    void StartCountdown(std::string_view id, float seconds, bool removeOnComplete = true);
    // 0 when it is over or unknown.
    float GetSecondsLeft(std::string_view id) const;

    // The same for a start and an end on the clock.
    void AddTimer(std::string_view id, const TimeClass& startTime, const TimeClass& endTime,
                  bool removeOnComplete = true);
    void UpdateTimer(std::string_view id, const TimeClass& endTime);
    void ReduceTime(std::string_view id, const TimeClass& timeToReduce);
    void RemoveTimer(std::string_view id);

    bool IsTimerAvailable(std::string_view id) const { return Find(id) != nullptr; }
    bool IsTimerActive(std::string_view id) const;
    bool IsTimerComplete(std::string_view id) const { return !IsTimerActive(id); } // also true for unknown ids
    bool IsTimerAvailableComplete(std::string_view id) const { return IsTimerAvailable(id) && !IsTimerActive(id); }
    TimeClass GetStartTime(std::string_view id) const; // now, for unknown ids
    TimeClass GetEndTime(std::string_view id) const;

    template <class... Listener>
    void AddTimerComplete(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.onComplete.Add(listener...); });
    }

    template <class... Listener>
    void RemoveTimerComplete(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.onComplete.Remove(listener...); });
    }

    template <class... Listener>
    void AddTimerCondition(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.condition.Add(listener...); });
    }

    template <class... Listener>
    void RemoveTimerCondition(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.condition.Remove(listener...); });
    }

    template <class... Listener>
    void AddTimerUpdate(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.onTimeUpdate.Add(listener...); });
    }

    template <class... Listener>
    void RemoveTimerUpdate(std::string_view id, Listener... listener) {
        Change(id, [&](Timer& timer) { timer.onTimeUpdate.Remove(listener...); });
    }

    // At start-up: "timer" lists the timers and starts new ones.
    static void AddConsoleCommands();

private:
    struct Entry {
        std::string id;
        std::shared_ptr<Timer> timer;
    };

    // As it is stored.
    struct Data {
        std::string timerId;
        TimeClass startTime;
        TimeClass endTime;
        bool removeOnComplete = true;
        bool isUtc = false; // those of older versions of the game are local times

        RECORD(Data, timerId, startTime, endTime, removeOnComplete, isUtc)
    };

    void WhenCreated();
    void WhenEnabled();
    void WhenDisabled();

    void TimerRoutine();
    void Complete(const Entry& entry);
    void SetTimer(std::string_view id, std::shared_ptr<Timer> timer);
    void Save() const;
    void Load();
    void LoadTimer(const Data& data);

    Entry* FindEntry(std::string_view id);
    const Timer* Find(std::string_view id) const;

    template <class Function>
    void Change(std::string_view id, Function&& change) {
        if (Entry* entry = FindEntry(id)) {
            change(*entry->timer);
        }
    }

    std::vector<Entry> timers; // in the order in which they were added
    std::unique_ptr<TickGroup> _tickGroup;

    static inline engine::Ref<TimerManager> instance;
};

} // namespace foundation

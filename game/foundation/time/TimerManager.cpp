/*
 * Runs countdowns by name and keeps them while the game is closed. A tick group calls
 * TimerRoutine, which ticks each timer and, when one is over, raises its end and removes it if it
 * is marked so. What counts is the end time against the SteadyClock, so ticks that are missed cost
 * nothing. Methods that change the timers store the whole list at once, and the first manager
 * reads it back when it is created.
 */
#include "game/foundation/time/TimerManager.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/StoredSettings.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/time/SteadyClock.h"

#include <algorithm>

namespace foundation {

using namespace engine;

static constexpr std::string_view settingKey = "TimerData";

COMPONENT_CODE(TimerManager)

// --- Timer ---

bool Timer::TickTime() const {
    const float remaining = static_cast<float>((endTime - SteadyClock::GetUtcNow()).GetTotalSeconds());
    const float length = GetTimerLength();
    // Listeners get the seconds left and their share of the length: 30 of 120 s give 0.25. A
    // length of 0 can't be divided by and gives 0.
    onTimeUpdate.Raise({remaining, length == 0.0f ? 0.0f : Clamp01(remaining / length)});
    bool isHeld = remaining > 0.0f;
    if (!isHeld) {
        // The listener has the last word: if it sets `isHeld`, the timer isn't over yet and asks
        // again at the next tick.
        condition.Raise(isHeld);
    }
    return isHeld;
}

// --- Life ---

Ref<TimerManager> TimerManager::GetInstance() {
    if (instance) {
        return instance;
    }
    // A manager in the scene may not have set `instance` yet; it is taken before a second one is
    // made.
    const Ref<TimerManager> found = Scenes::FindFirst<TimerManager>();
    return found ? found : &MakePersistentService<TimerManager>("TimerManager");
}

void TimerManager::WhenCreated() {
    if (instance) {
        GetObject().Destroy();
        // Without this a second manager would take the place of the first and load the timers
        // again.
        return;
    }
    instance = this;
    Load();
    Scenes::KeepAcrossLoads(GetObject());
}

void TimerManager::WhenEnabled() {
    if (tickGroup) {
        tickGroup->Add(this, &TimerManager::TimerRoutine);
    } else {
        // In real time, so that timers also end while the game is held.
        _tickGroup = std::make_unique<TickGroup>(GroupParams{.name = "TimerManager", .realTime = true});
        _tickGroup->Add(this, &TimerManager::TimerRoutine);
    }
}

void TimerManager::WhenDisabled() {
    if (tickGroup) {
        tickGroup->Remove(this, &TimerManager::TimerRoutine);
    }
    _tickGroup.reset();
}

// --- Timers ---

TimerManager::Entry* TimerManager::FindEntry(std::string_view id) {
    // The pointer holds until `timers` changes, as adding or removing moves the entries.
    const auto found = std::ranges::find(timers, id, &Entry::id);
    return found == timers.end() ? nullptr : &*found;
}

const Timer* TimerManager::Find(std::string_view id) const {
    const auto found = std::ranges::find(timers, id, &Entry::id);
    return found == timers.end() ? nullptr : found->timer.get();
}

void TimerManager::StartCountdown(std::string_view id, float seconds, bool removeOnComplete) {
    // Read once, so that start and end lie exactly `seconds` apart.
    const DateTime now = SteadyClock::GetUtcNow();
    SetTimer(id, std::make_shared<Timer>(now, now.AddSeconds(seconds), removeOnComplete));
}

float TimerManager::GetSecondsLeft(std::string_view id) const {
    const Timer* timer = Find(id);
    const double seconds = timer ? (timer->endTime - SteadyClock::GetUtcNow()).GetTotalSeconds() : 0.0;
    return static_cast<float>(std::max(seconds, 0.0));
}

void TimerManager::AddTimer(std::string_view id, const TimeClass& startTime, const TimeClass& endTime,
                            bool removeOnComplete) {
    // The parts are meant by the wall clock, but timers run by the SteadyClock. If the wall clock
    // was set back two hours, `ahead` is two hours, and moving both ends by it leaves the player
    // the wait that was asked for.
    const TimeSpan ahead = SteadyClock::GetUtcNow() - WallClock::GetUtcNow();
    SetTimer(id, std::make_shared<Timer>(startTime.ToDateTime().ToUtc() + ahead, endTime.ToDateTime().ToUtc() + ahead,
                                         removeOnComplete));
}

void TimerManager::SetTimer(std::string_view id, std::shared_ptr<Timer> timer) {
    if (Entry* old = FindEntry(id)) {
        // A new Timer instead of new times in the old one: TimerRoutine tells by the pointer that
        // it was replaced. The listeners of the old one go with it.
        old->timer = std::move(timer);
    } else {
        timers.push_back({std::string(id), std::move(timer)});
    }
    Save();
}

void TimerManager::UpdateTimer(std::string_view id, const TimeClass& endTime) {
    if (Entry* entry = FindEntry(id)) {
        entry->timer->endTime = endTime.ToDateTime().ToUtc();
        Save();
    }
}

void TimerManager::ReduceTime(std::string_view id, const TimeClass& timeToReduce) {
    Entry* entry = FindEntry(id);
    if (!entry) {
        return;
    }
    if (entry->timer->GetTimerLength() > 0.0f) {
        // Taking off more than is left puts the end into the past, and the next tick finds the
        // timer over.
        entry->timer->endTime = entry->timer->endTime.AddSeconds(-timeToReduce.ToSeconds());
    }
    Save();
}

void TimerManager::RemoveTimer(std::string_view id) {
    if (std::erase_if(timers, [id](const Entry& entry) { return entry.id == id; }) > 0) {
        Save();
    }
}

bool TimerManager::IsTimerActive(std::string_view id) const {
    const Timer* timer = Find(id);
    return timer && timer->endTime > SteadyClock::GetUtcNow();
}

TimeClass TimerManager::GetStartTime(std::string_view id) const {
    const Timer* timer = Find(id);
    // An unknown timer gives the present moment, here and in GetEndTime; ask IsTimerActive to tell
    // the difference.
    return TimeClass(timer ? timer->startTime.ToLocal() : SteadyClock::GetUtcNow().ToLocal());
}

TimeClass TimerManager::GetEndTime(std::string_view id) const {
    const Timer* timer = Find(id);
    return TimeClass(timer ? timer->endTime.ToLocal() : SteadyClock::GetUtcNow().ToLocal());
}

// --- Running ---

void TimerManager::TimerRoutine() {
    // The copy shares the timers, so one that a listener removes stays alive until the round is
    // done.
    const std::vector<Entry> running = timers; // listeners may add, replace and remove timers
    for (const Entry& entry : running) {
        if (entry.timer->endedWhileClosed && !entry.timer->onComplete) {
            continue; // its listener isn't there yet
        }
        // Compares the timer and not just the id, under which a listener may have started another.
        const auto isStillThere = [&] { return Find(entry.id) == entry.timer.get(); };
        bool isOver = false;
        if (isStillThere()) {
            // If a listener throws, `isOver` stays false and the timer is tried again at the next
            // tick.
            Guarded("the timer " + entry.id, [&] { isOver = !entry.timer->TickTime(); });
        }
        if (isOver && isStillThere()) {
            Complete(entry);
        }
    }
}

void TimerManager::Complete(const Entry& entry) {
    Guarded("the end of the timer " + entry.id, [&] { entry.timer->onComplete.Raise(); });
    // A timer that stays in the list is over at each further tick, and would call the same
    // listener every time.
    entry.timer->onComplete = {};
    const auto isThis = [&](const Entry& other) { return other.timer == entry.timer; }; // and none in its place
    if (entry.timer->removeOnComplete && std::erase_if(timers, isThis) > 0) {
        Save();
    }
}

// --- Storage ---

void TimerManager::Save() const {
    // A list from the start, so that even no timers are stored as one, which Load asks for.
    Json list(Json::List{});
    for (const auto& [id, timer] : timers) {
        // The parts don't say which clock they belong to; the last value marks them as universal
        // time for LoadTimer.
        const Data data{id, TimeClass(timer->startTime), TimeClass(timer->endTime), timer->removeOnComplete, true};
        list.Append(ToJson(data));
    }
    StoredSettings::SetText(settingKey, list.Print());
    StoredSettings::Save();
}

void TimerManager::Load() {
    const std::string text = StoredSettings::GetText(settingKey);
    Json list;
    std::string error;
    if (!text.empty() && (!Json::TryParse(text, list, error) || !list.IsList())) {
        Log::Error("[TimerManager] the stored timers can't be read and are set aside: " + error);
        // Kept under another key, since the next Save overwrites the setting.
        StoredSettings::SetText(std::string(settingKey) + ".unreadable", text);
    }
    if (!list.IsList()) {
        Save();
        return;
    }
    for (const Json& element : list.AsList()) {
        // Guarded one by one, so that a record with broken fields or an impossible date doesn't
        // cost the others.
        Guarded("[TimerManager] a stored timer is skipped", [&] {
            Data data;
            if (!FromJson(element, data, error)) {
                throw std::invalid_argument(error);
            }
            LoadTimer(data);
        });
    }
}

void TimerManager::LoadTimer(const Data& data) {
    const auto toUtc = [&data](const TimeClass& time) {
        const DateTime date = time.ToDateTime();
        // ToDateTime calls any parts local. For universal ones the ticks stay and just the kind is
        // changed; ToUtc would turn a stored 12:00 into 10:00 where clocks are two hours ahead.
        return data.isUtc ? DateTime{date.ticks, ClockKind::Utc} : date.ToUtc();
    };
    const auto timer = std::make_shared<Timer>(toUtc(data.startTime), toUtc(data.endTime), data.removeOnComplete);
    // Such a timer would be removed at the first tick, before anyone listens, so it waits. One
    // that stays in the list needs no mark: it is over at each tick, and a late listener is still
    // called.
    timer->endedWhileClosed = timer->removeOnComplete && timer->endTime <= SteadyClock::GetUtcNow();
    if (!IsTimerAvailable(data.timerId)) {
        timers.push_back({data.timerId, timer});
    }
}

// --- Console ---

void TimerManager::AddConsoleCommands() {
    Console::Add("timer", "[ID SECONDS]: starts a countdown, or lists those that run", [](const auto& arguments) {
        TimerManager& manager = *GetInstance();
        if (arguments.size() == 2) {
            const auto seconds = engine::ReadNumber<float>(arguments, 1);
            // Written this way round it also turns away a value that is not a number.
            if (!(seconds > 0.0f)) {
                throw std::invalid_argument("say how many seconds, as in: timer driver 90");
            }
            manager.StartCountdown(arguments[0], seconds);
        }
        std::string list;
        for (const auto& [id, timer] : manager.timers) {
            // Negative once the end has passed; less than a second left is listed as "over" too.
            const double left = (timer->endTime - SteadyClock::GetUtcNow()).GetTotalSeconds();
            list += id + ": " + TimeClass::TimeFormat(left, "over") + "\n";
        }
        return list;
    });
}

} // namespace foundation

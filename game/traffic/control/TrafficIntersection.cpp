/*
 * Runs the signals of a junction in groups, one of which has green at a time. TickControl moves
 * the clock through green, yellow and all red; at the end of all red, RankGroups picks who is
 * next. In actuated mode the demand at the signals can lengthen or end a green, and the player's
 * arrival settles its length for good. The same ranking feeds the timers, so what they show is a
 * forecast that changes with demand. A forced group stops the clock until it is released.
 */
#include "game/traffic/control/TrafficIntersection.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"

#include <cmath>
#include <functional>

namespace traffic {

using engine::Ref;
using engine::Time;

COMPONENT_CODE(TrafficIntersection)

template <class Visit>
void TrafficIntersection::VisitSignals(Visit&& visit) const {
    for (int group = 0; group < CountGroups(); ++group) {
        for (const Ref<TrafficSignal>& signal : _groups[static_cast<std::size_t>(group)].signals) {
            if (signal) {
                visit(*signal, group);
            }
        }
    }
}

void TrafficIntersection::WhenEnabled() {
    std::vector<engine::Vector3> lines;
    VisitSignals([&](const TrafficSignal& signal, int) { lines.push_back(signal.GetStopPosition()); });
    IntersectionCoordinator::Place(_coordinator, GetObject().GetPosition(), _boxRadius, lines);
    _forcedGroup = -1;
    _activeStarved = false;
    // Must have its size before BeginGreen, which shows the timers and so ranks the groups by
    // these times.
    _redSince.assign(_groups.size(), Time::GetNow());
    TrafficControl::WhenEnabled();
    BeginGreen(0);
}

// --- The stages ---

void TrafficIntersection::TickControl(float deltaTime) {
    if (_groups.empty() || _forcedGroup >= 0) {
        return;
    }
    _timer += deltaTime;
    NoteWhoHasRed();
    // Before the check whether the stage is over: a green that has just run out can still be
    // extended in the same tick.
    if (_stage == Stage::Green && _mode == ActuationMode::Actuated) {
        TickActuatedGreen();
    }
    if (IsStageOver()) {
        Advance();
    } else {
        ShowTimers();
    }
}

bool TrafficIntersection::IsStageOver() const { return GetStageTimeRemaining() <= 0 && !IsHeldForClearance(); }

// With 2 s of all red and 5 s of clearance, green comes after 2 s if the box is empty, and after 7
// s at the latest, whoever is still in it.
bool TrafficIntersection::IsHeldForClearance() const {
    return _stage == Stage::AllRed && _timer < _allRedTime + _maxClearanceTime && _coordinator->OtherOccupants(0) > 0;
}

void TrafficIntersection::Advance() {
    if (_stage == Stage::AllRed) {
        // Chosen only now, so that those who came during yellow and all red count too.
        BeginGreen(ChooseNextGroup());
        return;
    }
    _stage = _stage == Stage::Green ? Stage::Yellow : Stage::AllRed;
    _timer = 0.0f;
    ApplyPhases();
}

void TrafficIntersection::BeginGreen(int group) {
    _activeGroup = group;
    _stage = Stage::Green;
    _timer = 0.0f;
    _greenLimit = _greenTime;
    _isSettled = false;
    // Before the phases are applied, so that the timers show the settled length from the start.
    TrySettleGreenForPlayer();
    ApplyPhases();
}

void TrafficIntersection::SetRoadToGreen(int group) {
    if (_groups.empty()) {
        return;
    }
    if (group < 0 || group >= CountGroups()) {
        engine::Log::Warning(engine::Format("[TrafficIntersection] SetRoadToGreen({0}) out of range on '{1}' — it has "
                                            "{2} phase group(s). Ignored.",
                                            group, GetObject().GetName(), CountGroups()));
        return;
    }
    // Set before BeginGreen, which then clears the timers instead of counting down.
    _forcedGroup = group;
    BeginGreen(group);
}

void TrafficIntersection::ClearForcedGreen() {
    if (std::exchange(_forcedGroup, -1) >= 0) {
        // The green that was forced goes on as an ordinary one, from its beginning.
        _timer = 0.0f;
        ShowTimers();
    }
}

// --- Who comes ---

TrafficSignal::Demand TrafficIntersection::GetGroupDemand(int group) const {
    TrafficSignal::Demand sum;
    VisitSignals([&](TrafficSignal& signal, int each) {
        if (each == group) {
            const TrafficSignal::Demand demand = signal.CountApproaching(_demandRange, Time::GetNow());
            sum.agents += demand.agents;
            sum.queued += demand.queued;
            sum.player |= demand.player;
            sum.playerWait = std::max(sum.playerWait, demand.playerWait);
        }
    });
    return sum;
}

// Not the time since the light turned red, but since somebody has waited there without a break.
// Red from 100 s on and a first arrival at 130 s count from 130. Yellow already counts as waiting.
void TrafficIntersection::NoteWhoHasRed() {
    for (int group = 0; group < CountGroups(); ++group) {
        const bool isGreen = _stage == Stage::Green && group == _activeGroup;
        if (isGreen || GetGroupDemand(group).agents == 0) {
            _redSince[static_cast<std::size_t>(group)] = Time::GetNow();
        }
    }
}

bool TrafficIntersection::IsPlayerThere() const {
    bool isThere = false;
    for (int group = 0; group < CountGroups(); ++group) {
        isThere |= GetGroupDemand(group).player;
    }
    return isThere;
}

void TrafficIntersection::TickActuatedGreen() {
    // A settled green isn't touched again, as the player may be reading it. He is looked for
    // before the minimum has passed, so that his timer is right early on.
    if (_isSettled || TrySettleGreenForPlayer() || _timer < _minGreen) {
        return;
    }
    int others = 0, longestQueue = 0;
    for (int group = 0; group < CountGroups(); ++group) {
        if (group != _activeGroup) {
            const TrafficSignal::Demand demand = GetGroupDemand(group);
            others += demand.agents;
            longestQueue = std::max(longestQueue, demand.queued);
        }
    }
    const TrafficSignal::Demand own = GetGroupDemand(_activeGroup);
    // With somebody still coming on the own road, green may grow; with nobody there but others
    // waiting, it ends. With nobody at all it just runs on to its limit.
    if (own.agents > 0) {
        TryExtendGreen(own, longestQueue);
    } else if (others > 0) {
        SettleGreen(_timer);
    }
}

void TrafficIntersection::SettleGreen(float length) {
    _isSettled = true;
    // Never less than what has already passed.
    _greenLimit = std::max(length, _timer);
}

// As soon as he comes to a light: from then on he reads there how long this green lasts. His own is as long as it can
// be, as from the end of a queue he would else just miss it, and wait for all others again.
bool TrafficIntersection::TrySettleGreenForPlayer() {
    if (!MindsPlayer()) {
        return false;
    }
    for (int group = 0; group < CountGroups(); ++group) {
        const TrafficSignal::Demand demand = GetGroupDemand(group);
        if (!demand.player) {
            continue;
        }
        if (group == _activeGroup) {
            SettleGreen(GetLongestGreen());
            PhaseExtended.Raise(group);
            return true;
        }
        // This green began _timer seconds ago, hence the minus. If he may wait 30 s, has waited 10
        // and green has run for 5, its length becomes 30 - 10 + 5 = 25 s: 20 more, which make up
        // his 30.
        const Turn turn{.group = _activeGroup, .isStarved = _activeStarved};
        SettleGreen(GetGreenBeforePlayer(turn, -_timer, demand.playerWait));
        // Raised only if he really cuts the usual green short.
        if (_greenLimit < _greenTime) {
            PlayerPriorityApplied.Raise(group);
        }
        return true;
    }
    return false;
}

// Seconds that a green lasts which begins so many seconds from now, while he waits at another light.
float TrafficIntersection::GetGreenBeforePlayer(const Turn& turn, float begin, float playerWait) const {
    if (GetGroupDemand(turn.group).agents == 0) {
        return _minGreen;
    }
    // For a green that begins in 8 s, with 10 of his 30 s gone, 12 s are left. A starved group
    // keeps its full green even against him, and the minimum holds though he waits longer for it.
    return turn.isStarved ? _greenTime : engine::Clamp(_playerMaxWait - playerWait - begin, _minGreen, _greenTime);
}

void TrafficIntersection::TryExtendGreen(const TrafficSignal::Demand& own, int longestQueue) {
    const float longest = GetLongestGreen();
    // With a ratio of 0.5 and 5 in the longest other queue, at least 3 must be queued here, as 2.5
    // is rounded up. Where nobody queues elsewhere, any demand will do.
    const bool isNeeded = longestQueue == 0 ||
                          static_cast<float>(own.queued) >= std::ceil(_queueRatio * static_cast<float>(longestQueue));
    if (_timer >= GetGreenLimit() && _greenLimit < longest && isNeeded) {
        // The step is at least 0.1 s, so that each extension gets nearer to the longest green.
        _greenLimit = std::min(longest, _greenLimit + std::max(_extendStep, 0.1f));
        PhaseExtended.Raise(_activeGroup);
    }
}

// The group that needs green most comes first, else each in turn. Whoever has just missed his green waits with the
// others, for the turn after the next. Others bear the player's turn between theirs: where there are queues on all
// sides, each of them has soon waited for as long as it usually may.
std::vector<TrafficIntersection::Turn> TrafficIntersection::RankGroups() const {
    constexpr int playerScore = 1000, starvedScore = 10000;
    constexpr float patienceWithPlayer = 2.0f;
    std::vector<Turn> turns;
    // Starvation is judged for the moment when the next green can begin. Somebody who has waited
    // 50 s with 10 s to go counts as 60.
    const double then = Time::GetNow() + GetTimeUntilNextGreen();
    const float longestRed = _maxRedWait * (IsPlayerThere() ? patienceWithPlayer : 1.0f);
    // During green the active group isn't ranked. In yellow and all red it comes last in the
    // circle, so that a junction with a single group still has one to choose.
    const int waiting = CountGroups() - (_stage == Stage::Green ? 1 : 0);
    for (int i = 1; i <= waiting; ++i) {
        const int group = (_activeGroup + i) % CountGroups();
        Turn& turn = turns.emplace_back(Turn{.group = group});
        if (_mode == ActuationMode::Fixed || !_skipEmptyPhases) {
            continue;
        }
        if (const TrafficSignal::Demand demand = GetGroupDemand(group); demand.agents > 0) {
            turn.isStarved = then - _redSince[static_cast<std::size_t>(group)] > longestRed;
            // With 4 agents, 3 of them queued, the score is 10; with the player among them 1010,
            // and starved 10010. So a starved group goes before the player, and he before any
            // ordinary queue.
            turn.score = 2 * demand.queued + demand.agents + (demand.player ? playerScore : 0) +
                         (turn.isStarved ? starvedScore : 0);
        }
    }
    // Stable, so that groups with equal scores keep their turn in the circle.
    std::ranges::stable_sort(turns, std::greater(), &Turn::score);
    // Whoever had green last doesn't get it again at once while there is another group.
    if (turns.size() > 1 && turns.front().group == _activeGroup) {
        std::swap(turns[0], turns[1]);
    }
    return turns;
}

int TrafficIntersection::ChooseNextGroup() {
    // There is a first one: this is reached only from all red, where every group is ranked, and
    // TickControl returns early without groups.
    const Turn best = RankGroups().front();
    const int next = (_activeGroup + 1) % CountGroups();
    _activeStarved = best.isStarved;
    // Only a group without demand is skipped; one that was merely outranked still has its turn to
    // come.
    if (best.group != next && GetGroupDemand(next).agents == 0) {
        PhaseSkipped.Raise(next);
    }
    return best.group;
}

// --- What is shown ---

SignalPhase TrafficIntersection::GetActivePhase() const {
    switch (_stage) {
    case Stage::Green:
        return SignalPhase::Green;
    case Stage::Yellow:
        return SignalPhase::Yellow;
    case Stage::AllRed:
        break;
    }
    return SignalPhase::Red;
}

void TrafficIntersection::ApplyPhases() {
    VisitSignals([this](TrafficSignal& signal, int group) {
        signal.SetPhase(group == _activeGroup ? GetActivePhase() : SignalPhase::Red);
        TrafficEvents::OnSignalPhaseUpdated.Raise(signal.GetControlId(), signal.GetPhase());
    });
    ShowTimers();
}

void TrafficIntersection::ShowTimers() {
    // Ranked once for all signals, so that their timers agree with each other.
    const std::vector<Turn> turns = RankGroups();
    VisitSignals([&](TrafficSignal& signal, int group) {
        if (_forcedGroup >= 0) {
            signal.ClearTimer();
        } else {
            signal.SetTimer(GetTimeRemaining(group, turns));
        }
    });
}

float TrafficIntersection::GetStageTimeRemaining() const {
    const float length = _stage == Stage::Green ? GetGreenLimit() : _stage == Stage::Yellow ? _yellowTime : _allRedTime;
    return std::max(length - _timer, 0.0f);
}

float TrafficIntersection::GetTimeUntilNextGreen() const {
    // With 5 s of green left, 3 of yellow and 2 of all red, that is 10 s. Waiting for the box to
    // clear isn't foreseen, so the timers can stand at their end for a while.
    return GetStageTimeRemaining() + (_stage == Stage::Green    ? _yellowTime + _allRedTime
                                      : _stage == Stage::Yellow ? _allRedTime
                                                                : 0.0f);
}

float TrafficIntersection::GetTimeRemaining(int group, const std::vector<Turn>& turns) const {
    // In all red the active group has no stage of its own left, and is reckoned like the others.
    if (group == _activeGroup && _stage != Stage::AllRed) {
        return GetStageTimeRemaining();
    }
    const auto groupsBefore = std::ranges::find(turns, group, &Turn::group) - turns.begin();
    const float nextGreen = GetTimeUntilNextGreen();
    // If the next green is 10 s away and a full turn takes 20 + 3 + 2 s, a group with two before
    // it reads 60.
    const float usual = nextGreen + static_cast<float>(groupsBefore) * (_greenTime + _yellowTime + _allRedTime);
    const TrafficSignal::Demand demand = GetGroupDemand(group);
    // Only the first green before his is cut. With one turn before him he would read 35; if that
    // green shrinks from 20 s to 10, he reads 25. If he is next himself, there is none to cut.
    const bool endsForPlayer = MindsPlayer() && demand.player && groupsBefore > 0;
    return endsForPlayer ? usual - _greenTime + GetGreenBeforePlayer(turns.front(), nextGreen, demand.playerWait)
                         : usual;
}

} // namespace traffic

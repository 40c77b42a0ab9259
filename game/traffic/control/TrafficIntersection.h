#pragma once
// TrafficIntersection: runs the lights of a junction. Its signals are grouped, and the groups get green one after the
// other. Actuated junctions look who comes: a green lasts longer while its queue is long, ends early when nobody is
// left, unless the player has read how long it lasts, and goes next to those who need it most.
//
//   green -> yellow -> all red, until the middle is clear -> green of the next group

#include "game/traffic/control/IntersectionCoordinator.h"
#include "game/traffic/control/TrafficSignal.h"

#include <algorithm>
#include <memory>

namespace traffic {

// Fixed: each group in turn, for the same time.
GAME_ENUM(ActuationMode, int, Fixed, Actuated)

// Signals that go green together.
struct PhaseGroup {
    std::vector<engine::Ref<TrafficSignal>> signals;
    RECORD(PhaseGroup, signals)
};

class TrafficIntersection : public TrafficControl, public ITrafficControlTickable, public IIntersectionBox {
    COMPONENT(TrafficIntersection, TrafficControl)

public:
    CLASS_ENUM(Stage, int, Green, Yellow, AllRed)

    std::vector<PhaseGroup> _groups;

    // Seconds.
    float _greenTime = 8.0f;
    float _yellowTime = 2.0f;
    float _allRedTime = 1.0f;
    float _maxClearanceTime = 3.0f; // more red, while somebody is still in the middle

    // All below counts for actuated ones only.
    ActuationMode _mode = ActuationMode::Fixed;
    float _minGreen = 3.0f;         // seconds that every green lasts
    float _maxExtendPercent = 0.5f; // of the green, that it may last longer
    float _extendStep = 2.0f;       // seconds
    float _demandRange = 40.0f;     // metres from which on somebody counts
    float _queueRatio = 2.0f;       // of the own queue to the longest one that waits, to last longer
    float _playerMaxWait = 2.0f;    // seconds after which his turn comes; 0 treats him like all others
    bool _skipEmptyPhases = true;   // else the groups keep their order
    float _maxRedWait = 60.0f;      // seconds after which those who wait come before all others

    float _boxRadius = 0.0f; // metres; 0 is worked out from the stop lines
    FIELDS(_groups, _greenTime, _yellowTime, _allRedTime, _maxClearanceTime, _mode, _minGreen, _maxExtendPercent,
           _extendStep, _demandRange, _queueRatio, _playerMaxWait, _skipEmptyPhases, _maxRedWait, _boxRadius)

    int GetActiveGroup() const { return _activeGroup; }
    Stage GetCurrentStage() const { return _stage; }
    float GetStageTimeRemaining() const;
    // Seconds until its light changes, if nobody else came.
    float GetGroupTimeRemaining(int group) const { return GetTimeRemaining(group, RankGroups()); }

    // Keeps a group green until it is let go. One that isn't there is refused, which is logged.
    void SetRoadToGreen(int group);
    void ClearForcedGreen();

    engine::Event<int> PhaseExtended; // the group
    engine::Event<int> PhaseSkipped;
    engine::Event<int> PlayerPriorityApplied;

    engine::Ref<IntersectionCoordinator> GetCoordinator() const override { return _coordinator.get(); }
    void TickControl(float deltaTime) override;

protected:
    void WhenEnabled() override;

private:
    int CountGroups() const { return static_cast<int>(_groups.size()); }
    float GetGreenLimit() const { return _isSettled ? _greenLimit : std::max(_greenTime, _greenLimit); }
    float GetLongestGreen() const { return _greenTime * (1 + _maxExtendPercent); }
    SignalPhase GetActivePhase() const;
    TrafficSignal::Demand GetGroupDemand(int group) const;
    void NoteWhoHasRed();
    bool IsPlayerThere() const; // before one of the signals
    template <class Visit>
    void VisitSignals(Visit&& visit) const; // with their groups

    bool IsStageOver() const;
    bool IsHeldForClearance() const;
    void Advance();
    void BeginGreen(int group);
    void TickActuatedGreen();
    void SettleGreen(float length);
    bool TrySettleGreenForPlayer();
    void TryExtendGreen(const TrafficSignal::Demand& own, int longestQueue);
    struct Turn {
        int group = 0;
        int score = 0;          // how much it needs its green
        bool isStarved = false; // it has waited for too long
    };
    std::vector<Turn> RankGroups() const; // those that wait, in the order in which they get green
    int ChooseNextGroup();
    bool MindsPlayer() const { return _mode == ActuationMode::Actuated && _playerMaxWait > 0; }
    float GetTimeUntilNextGreen() const;
    float GetGreenBeforePlayer(const Turn& turn, float begin, float playerWait) const;
    float GetTimeRemaining(int group, const std::vector<Turn>& turns) const;

    void ApplyPhases();
    void ShowTimers();

    std::unique_ptr<IntersectionCoordinator> _coordinator;
    int _activeGroup = 0;
    Stage _stage = Stage::Green;
    float _timer = 0.0f;         // seconds in this stage
    float _greenLimit = 0.0f;    // seconds
    bool _isSettled = false;     // this green ends then: the player reads so, or nobody is left
    bool _activeStarved = false; // got its green because it had waited for too long
    int _forcedGroup = -1;
    std::vector<double> _redSince; // on the game's clock, by group: for those who are there
};

} // namespace traffic

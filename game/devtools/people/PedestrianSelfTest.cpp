// What a pedestrian needs to live: footpaths, a way, senses, fear, and that he is forgotten when he goes.

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/devtools/people/PedestrianSystemTester.h"
#include "game/traffic/movers/MoverManager.h"

#include <algorithm>

using namespace engine;
using people::PedState;
using people::UtilityPedestrian;

namespace devtools {

// Each result goes two ways: as one line to the log, an error when it failed, and into _results
// for whoever shows them. The line is built first, because name and detail are moved from at the
// end. Without a detail the brackets are left out too.
void PedestrianSystemTester::Record(std::string name, bool pass, std::string detail) {
    const std::string line =
        Format("[PedTester] {0} — {1}", pass ? "PASS" : "FAIL", name) + (detail.empty() ? "" : "  (" + detail + ")");
    pass ? Log::Info(line) : Log::Error(line);
    _results.push_back({std::move(name), pass, std::move(detail)});
}

// A call during a run does nothing, so two runs never fill _results or move the same people at
// once.
void PedestrianSystemTester::StartSelfTest() {
    if (!_testRunning) {
        StartRoutine(RunSelfTest());
    }
}

Routine PedestrianSystemTester::RunSelfTest() {
    // Also when the test is stopped.
    struct Running {
        // The assignment in the initialiser yields _testRunning itself, so this reference is bound
        // to the member. The destructor clears it at the early co_return as well as at the end.
        bool& isRunning;
        ~Running() { isRunning = false; }
    } running{_testRunning = true};

    _results.clear();
    // Comes before the count of places, because Spawn prepares the crowd and gives it the focus
    // around which places are sought.
    const TestCrowd::Ped ped = _crowd.Spawn();
    const std::size_t places = _crowd.GetSpawnPoints().size();
    Record("Path graph has pedestrian waypoints", places > 0, Format("{0} waypoints", places));
    // Nobody to test: the run ends with this one result and no summary.
    if (!ped) {
        co_return;
    }
    // Kept as a number, since the last check asks for it when the pedestrian himself is gone.
    const int moverId = ped->GetMoverId();
    co_await NextFrame();
    CheckParts(*ped);
    co_await CheckWay(ped);
    const TestCrowd::Ped buddy = _crowd.Spawn();
    co_await CheckSenses(ped, buddy);
    co_await CheckDistances(ped);
    _crowd.Despawn(ped);
    _crowd.Despawn(buddy);
    co_await NextFrame();
    Record("Despawn unregisters mover", !traffic::MoverManager::Knows(moverId));
    // Counts the results whose pass is true. A run that gets this far has recorded 12, so a good
    // one says "12/12 passed".
    Log::Info(Format("[PedTester] Self-test: {0}/{1} passed.", std::ranges::count(_results, true, &Result::pass),
                     _results.size()));
}

// Looks at what must be there without any waiting. The sensor manager and the context are tested
// before use, so a missing one is recorded as FAIL and the run goes on.
void PedestrianSystemTester::CheckParts(const UtilityPedestrian& ped) {
    const Ref<people::PedSensorManager> sensors = people::PedSensorManager::GetInstance();
    const Ref<foundation::AIContext> context = ped.GetContext();
    Record("Spawn pedestrian", ped.GetObject().IsActive(), Format("moverId {0}", ped.GetMoverId()));
    Record("Registered with MoverManager", traffic::MoverManager::Knows(ped.GetMoverId()));
    Record("Registered with sensor", sensors && sensors->GetActiveCount() > 0);
    Record("Utility-AI initialized", ped.IsInitialized() && context);
    Record("AI elements present (Context/Move/Needs/Threat)",
           context && context->TryGet<people::PedestrianContextElement>() &&
               context->TryGet<people::PedestrianMovementElement>() &&
               context->TryGet<people::PedestrianNeedsElement>() && context->TryGet<people::PedestrianThreatElement>());
}

// The Ped is taken by value, so the routine holds its own reference over the frames it waits. The
// way is the straight distance from the start, not the length walked.
Routine PedestrianSystemTester::CheckWay(TestCrowd::Ped ped) {
    constexpr double patience = 5.0; // seconds: somebody may stand in his way
    constexpr float someSteps = 0.3f;
    const Vector3 start = ped->GetCurrentPosition();
    ped->ForceAction("ped_wander");
    co_await NextFrame();
    Record("Pathfinding produced a path", ped->HasActivePath(), Format("len {0}", ped->GetCurrentPath().size()));
    const auto getWay = [&] { return Distance(ped->GetCurrentPosition(), start); };
    // Ends as soon as he is more than 0.3 m away, so the 5 seconds are spent only if he is held
    // up. Somebody 0.35 m away after half a second passes at once.
    for (const double end = Time::GetNow() + patience; Time::GetNow() < end && getWay() <= someSteps;) {
        co_await NextFrame();
    }
    Record("Pedestrian moves along path", getWay() > someSteps, Format("moved {0:F2} m", getWay()));
}

Routine PedestrianSystemTester::CheckSenses(TestCrowd::Ped ped, TestCrowd::Ped buddy) {
    const Ref<people::PedestrianThreatElement> around = ped->GetContext()->TryGet<people::PedestrianThreatElement>();
    TestCrowd::PutBefore(*ped, *buddy);
    // An older sighting would pass the check by itself, so the flag must be raised anew within 2.5
    // seconds.
    around->HasNearbyNPC = false;
    double start = Time::GetNow();
    while (!around->HasNearbyNPC && Time::GetNow() < start + 2.5) {
        co_await NextFrame();
    }
    Record("Sensor detects nearby NPC", around->HasNearbyNPC, Format("after {0:F1}s", Time::GetNow() - start));

    // As a bus does that comes too near. A pedestrian on the road goes on to the other side first, so the threat lasts
    // until he flees.
    const auto flees = [&] {
        // State is tested as a set of flags: he counts as fleeing whatever else is set beside it.
        return HasAnyOf(ped->GetContext()->TryGet<people::PedestrianContextElement>()->State, PedState::Fleeing);
    };
    for (start = Time::GetNow(); !flees() && Time::GetNow() < start + 5.0;) {
        // Put to zero before each report, so that every frame's threat starts from the same level.
        // It comes from just behind him, against his forward direction.
        around->ThreatLevel = 0.0f;
        ped->OnThreat(0.95f, ped->GetCurrentPosition() - ped->GetObject().GetForward());
        co_await NextFrame();
    }
    Record("High threat triggers Flee action", flees(), Format("State after {0:F1}s", Time::GetNow() - start));
    // His fear is taken back before the distance check goes on with the same pedestrian.
    around->ThreatLevel = 0.0f;
    around->alertState = people::AlertState::Calm;
}

Routine PedestrianSystemTester::CheckDistances(TestCrowd::Ped ped) {
    // Goes with the test, and the crowd's focus counts again.
    struct Probe {
        // Read before the constructor body overwrites the override. The destructor puts it back
        // first and destroys the probe afterwards, so the override doesn't point to a destroyed
        // object.
        Ref<SceneObject> before = foundation::UtilityAIController::LodFocusOverride;
        SceneObject& object = SceneObject::Create("[lod-probe]");
        Probe() { foundation::UtilityAIController::LodFocusOverride = &object; }
        ~Probe() {
            foundation::UtilityAIController::LodFocusOverride = before;
            object.Destroy();
        }
    } probe;

    // The 25 m beyond the middle band leave room for what he walks meanwhile: with a
    // lodMidDistance of 60 the probe stands 85 m off.
    const Vector3 farAway{ped->lodMidDistance + 25, 0, 0};
    probe.object.SetPosition(ped->GetCurrentPosition() + farAway);
    // The band is read from his context, not worked out here, so his controller gets two frames to
    // take in the new distance. The same holds for the way back.
    co_await NextFrame();
    co_await NextFrame();
    const bool isFar = ped->GetContext()->LodBand == foundation::AILodBand::Far;
    probe.object.SetPosition(ped->GetCurrentPosition());
    co_await NextFrame();
    co_await NextFrame();
    const bool isNear = ped->GetContext()->LodBand == foundation::AILodBand::Near;
    Record("Distance LOD bands switch (Far & Near)", isFar && isNear, Format("far={0} near={1}", isFar, isNear));
}

} // namespace devtools

#pragma once
// PedestrianSystemTester: tries the people of the street one by one. It lets the selected one do any of the things that
// people do, follows him with the camera, and checks by itself that all that makes somebody live works together:
// "people.selftest" on the console. PedTesterPanel shows it.

#include "game/devtools/people/TestCrowd.h"

#include <string>
#include <vector>

namespace devtools {

class PedestrianSystemTester : public engine::Component {
    COMPONENT(PedestrianSystemTester, Component)

public:
    struct Result {
        std::string name;
        bool pass;
        std::string detail;
    };

    engine::Vector3 _followOffset{0, 5, -7}; // metres from whom the camera follows, or so far on another side
    float _followSmoothing = 8.0f;           // 1/s
    FIELDS(_followOffset, _followSmoothing)

    TestCrowd& GetCrowd() { return _crowd; }

    void SendToRandom(people::UtilityPedestrian& ped);
    void WanderAll();
    void StopAll();

    // By its place among GetPedActionTests. False when he doesn't do it, or nobody is selected.
    bool ForceSelected(int index);
    const std::string& GetLastForce() const { return _lastForce; } // how that went

    // Takes about ten seconds. A check that fails is an error in the log, too.
    void StartSelfTest();
    bool IsTestRunning() const { return _testRunning; }
    const std::vector<Result>& GetResults() const { return _results; }

    void ToggleFollow() { SetFollowing(!_follow); }
    bool IsFollowing() const { return _follow; }

private:
    void WhenDisabled() { SetFollowing(false); }
    void WhenDestroyed();
    void EachLateFrame();
    void SetFollowing(bool follow);
    engine::Vector3 FindEye(engine::Vector3 person) const;

    // PedestrianSelfTest.cpp
    engine::Routine RunSelfTest();
    engine::Routine CheckWay(TestCrowd::Ped ped);
    engine::Routine CheckSenses(TestCrowd::Ped ped, TestCrowd::Ped buddy);
    engine::Routine CheckDistances(TestCrowd::Ped ped);
    void CheckParts(const people::UtilityPedestrian& ped);
    void Record(std::string name, bool pass, std::string detail = {});

    // All made at run time.
    TestCrowd _crowd;
    std::string _lastForce;
    std::vector<Result> _results;
    bool _testRunning = false;
    bool _follow = false;
    engine::Ref<engine::SceneObject> _camera; // while it follows
    engine::Vector3 _savedCamPos;
    engine::Quaternion _savedCamRot;
};

} // namespace devtools

#pragma once
// TestLabGameLoop: plays whole rides by itself, from the job board back to the menu. It begins with the ride that was
// left, if there is one, and ends the game when all are done, or at the first that stands still, and says which:
//
//   ./play --headless --console "rides.play 3" --fail-on-error
//   ...
//   [TestLab] ride-summary: ride 3: paid 8,400, 311 s of game in 14 s, mem=402MB
//   [TestLab] exit: result=0
//
// What went wrong is logged as an error: also money that isn't what was shown, and passengers who got lost.

#include "engine/scene/Component.h"
#include "game/devtools/testlab/Receipts.h"
#include "game/devtools/testlab/RideSteps.h"

#include <chrono>
#include <string>

namespace gameflow {
class RideDriver;
}

namespace devtools {

class TestLabGameLoop : public engine::Component, protected RideSteps {
    COMPONENT(TestLabGameLoop, Component)

public:
    static constexpr int executionOrder = -32000;

    enum class Result {
        Complete = 0,
        NoMenu = 1, // or the run took too long
        RideFailed = 2
    };

    // Begins a run of so many rides; the component outlives all scenes. They are quick jobs of the board, its
    // "contracts", or what a command begins, as "ride.curated 5" or "ride.start Chennai Salem". With the plan of the
    // skies they are driven by day, in rain, by night and by day again, whatever the job has.
    static void Play(int rides, std::string rideCommand = "", bool followsSkyPlan = false);
    // Both from a command: "[RIDES [contracts | ROUTE | CITY CITY]]".
    static std::pair<int, std::string> ReadRides(const std::vector<std::string>& arguments);

    float heartbeatSeconds = 30.0f;  // between two lines on how the game runs
    float watchdogSeconds = 1500.0f; // of the real clock, for each ride
    FIELDS(heartbeatSeconds, watchdogSeconds)

protected:
    // For one of any kind; throws when somebody plays already.
    static engine::SceneObject& AddPlayer();
    void Begin(int rides, std::string rideCommand);

    virtual void WhenStarted();
    virtual void EachFrame();
    virtual void WhenDestroyed();

    // --- What a kind of its own adds ---

    virtual engine::Routine ChooseJob() { co_return; }           // on the open board
    virtual bool WantsToHalt() { return false; }                 // asked in each frame on the way
    virtual engine::Routine Halt() { co_return; }                // until the bus may go on
    virtual engine::Routine WhilePassengersRest() { co_return; } // the driver has time for himself
    virtual void HandleRideDone() {}                             // it is paid
    virtual bool WantsAnotherRide() const { return false; }      // after the last one
    virtual void CheckSession() const {}                         // throws when the whole run lacks something

    engine::Routine Rest(); // of the passengers, at whose stop the bus stands

    // Made at run time, as all below.
    int _ride = 0;
    engine::Ref<gameflow::RideDriver> _driver;
    Receipts _receipts; // of this ride

private:
    using Clock = std::chrono::steady_clock;

    engine::Routine Run();
    engine::Routine Heartbeat();
    engine::Routine Watchdog();
    void Finish(Result result);

    // --- A ride, in the order in which it is played ---

    engine::Routine PlayRide();
    engine::Routine BeginRide();
    engine::Routine ChooseFromBoard(std::string tab);
    engine::Routine TakePremiumJob();
    void CheckPremiumPay() const;
    void SetSky() const;
    void TakeWheel();
    engine::Routine Drive();
    engine::Routine DriveWithHalts(std::string step, Condition isDone);
    bool IsAdDue() const;
    engine::Routine WatchAd();
    engine::Routine CollectPay();
    engine::Routine ClaimLevel(); // also before the first ride, if he wasn't told of it yet
    void NoteToll();
    void CheckPassengers(const char* where) const;
    static ShownPay ReadEndScreen();
    void CheckReceipts(const ShownPay& pay) const;
    void RideSummary(int pay, double seconds, Clock::time_point began) const;

    int _rides = 1;
    std::string _rideCommand;
    bool _followsSkyPlan = false;
    std::string _premiumOffer;     // as it was shown; empty for a job without an advertisement
    float _promisedSeconds = 0.0f; // by the job's card; 0 without one
    int _levelBefore = 1;          // this ride
    bool _hasWatchedAd = false;    // half way
    bool _isFinished = false;

    Clock::time_point _lastFrame = Clock::now();
    double _fpsTime = 0.0; // seconds of the machine since the last line
    int _fpsFrames = 0;
    int _stalls = 0; // frames that took longer than a second
};

// "rides.play": whole rides, unattended.
void AddTestLabCommand();

} // namespace devtools

#pragma once
// RideSteps: a ride as its player plays it, by what he sees and taps. Robot players and tests are made of these steps,
// and check what comes of each:
//
//   co_await TakeJob();
//   co_await AwaitRide();
//   co_await StartEngine();
//   gameflow::RideDriver::TakeWheel();                                     // the bus drives by itself
//   co_await Board();
//   co_await DriveUntil("the bus stands at the last stand", &HasArrived);
//   co_await OpenDoor();
//   co_await AwaitPay();
//   co_await TakePay();
//
// A step that doesn't come to its end throws, and says what it waited for.

#include "engine/scene/Routine.h"
#include "game/ui/ride/RideKeys.h"

#include <functional>
#include <string>
#include <string_view>

namespace vehicle {
class BusController;
}

namespace devtools {

class RideSteps {
public:
    using Condition = std::function<bool()>;

    // --- In the menu ---

    static engine::Routine AwaitMenu(); // at home, or back at the job board
    static engine::Routine OpenJobBoard();
    static engine::Routine SkipLengthQuestion();
    static engine::Routine ConfirmJob(); // what is asked after "Take Job"; he watches no advertisement for it
    static engine::Routine TakeJob();    // the first one of the board, with both steps above
    static engine::Routine AwaitRide();  // until it has loaded

    // --- From stand to stand. The bus drives by itself, and rests while its door is open. ---

    static engine::Routine StartEngine();
    static engine::Routine Board(); // at the first stand, with the next three steps
    static engine::Routine AwaitFirstStand();
    static engine::Routine OpenDoor();
    static engine::Routine SetOut(); // as soon as all are aboard

    // A bus that gets no farther for long is put back onto the road, as a player can ask for in the pause.
    static engine::Routine DriveUntil(std::string step, Condition isDone);
    static bool IsAtRestStop(); // and may open its door
    static bool HasArrived();   // at the last stand, as well

    static engine::Routine AwaitCommission(); // of a rest stop, once the passengers are back
    static engine::Routine TakeCommission();
    static engine::Routine AwaitPay();
    static engine::Routine TakePay(); // leads back to the menu

    // --- What all of them are made of ---

    static bool Sees(std::string_view words);
    static engine::Routine Await(std::string step, double limit, Condition isDone); // in seconds of the real clock
    static engine::Routine Press(ui::RideKey key);

    // One line of what robot players report.
    static void Log(const std::string& phase, const std::string& detail);

    static engine::Ref<vehicle::BusController> FindBus(); // of the ride; none without one
    static std::string DescribeRide();
};

// "ride.board": the passengers of the first stand get in, and the bus sets out.
void AddBoardCommand();

} // namespace devtools

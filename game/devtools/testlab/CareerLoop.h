#pragma once
// CareerLoop: plays a career by itself: rides of all lengths, and on the way whatever a player needs: a full tank, a
// meal and some sleep, a wash, a repair, the tow service. In the end it says whether everything was had at least once.
//
//   ./play --headless --seed 1 --console "career.play 10" --fail-on-error

#include "engine/ui/Button.h"
#include "game/devtools/testlab/TestLabGameLoop.h"

#include <optional>
#include <set>

namespace devtools {

class CareerLoop : public TestLabGameLoop {
    COMPONENT(CareerLoop, TestLabGameLoop)

public:
    static void Play(int rides, std::string rideCommand = "");

protected:
    engine::Routine ChooseJob() override;
    bool WantsToHalt() override;
    engine::Routine Halt() override;
    engine::Routine WhilePassengersRest() override;
    void HandleRideDone() override;
    bool WantsAnotherRide() const override;
    void CheckSession() const override;

private:
    struct Errand {
        const char* name = "";
        engine::Routine (CareerLoop::*run)(engine::Vector3 place) = nullptr;
        engine::Vector3 place = {}; // where it is known
    };

    // What is near enough to turn off for, and wanted.
    std::optional<Errand> FindErrand() const;
    bool IsWanted(const char* what, int price) const;
    std::vector<std::string> GetMissing() const;

    engine::Routine FillUp(engine::Vector3 pump);
    engine::Routine Wash(engine::Vector3 bay);
    engine::Routine Mend(engine::Vector3 bay);
    engine::Routine CallTow(engine::Vector3 place);
    engine::Routine AskForRest(engine::Vector3 place);
    engine::Routine TakeBus();
    engine::Routine PayRepair();
    engine::Routine Buy(std::string what, engine::Ref<engine::Button> button); // once it can be pressed

    std::optional<Errand> _errand;
    double _nextLook = 0.0;     // real time
    std::set<std::string> _had; // on earlier rides, by the names of receipts
};

// "career.play": a whole career, unattended.
void AddCareerCommand();

} // namespace devtools

#pragma once
// AutopilotCinematicLink: the bus drives on by itself while cameras film it. Key Y, and a switch in the drawer, begin
// it; whoever steers, brakes or taps has the wheel again. It also ends when the bus has arrived, or halts at a shelter
// where people wait for it, and when something else needs the driver; a photo or a pause only holds it. Meanwhile he
// sees the next stop and the time, and is told once that he is hungry or tired.

#include "engine/vehicle/VehicleInput.h"
#include "game/gameflow/ride/RideSystem.h"

#include <optional>
#include <string>

namespace cameras {
enum class SimViewId : int;
}

namespace gameflow {

class RideDriver;

class AutopilotCinematicLink : public RideSystem {
    COMPONENT(AutopilotCinematicLink, RideSystem)

public:
    // Says so when the bus can't drive on from where it is. While a shot shows how its engine starts, it waits for
    // that.
    void Begin();
    void End();
    bool IsOn() const { return !!_driver; }
    // What the bus does is its driver's own doing: he has driven it for some way since it last drove by itself.
    bool IsDrivenByHim() const;
    engine::Event<> OnRefused;

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    std::string FindRefusal() const; // empty when it can drive
    void ForgetWhatHeLetGo();
    bool IsTouched() const;
    bool HasArrived() const;
    bool MustEnd() const;
    void HaltForPeople();
    void TellNeeds();
    void AnswerDoorKey();

    engine::Ref<RideDriver> _driver;
    engine::VehicleInputValues _held; // by the player since before it began
    cameras::SimViewId _returnTo{};
    bool _knowsNeeds = false;  // he has been told
    double _wantedUntil = 0.0; // game time; a shot is shown
    std::optional<engine::Vector3> _gaveBackAt;
    std::optional<engine::Vector3> _passes; // those who wait there, and he has been told
};

} // namespace gameflow

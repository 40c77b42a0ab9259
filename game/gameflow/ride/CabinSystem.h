#pragma once
// CabinSystem: how the passengers fare in the bus, and what they say.

#include "game/gameflow/ride/RideSystem.h"

namespace people {
class PassengerVoiceSystem;
}

namespace gameflow {

class CabinSystem : public RideSystem {
    COMPONENT(CabinSystem, RideSystem)

public:
    engine::Ref<people::PassengerVoiceSystem> voices; // made at run time, once there is a bus

protected:
    void Bind() override;
    void Unbind() override;

private:
    void LetPassengersSpeak();
};

} // namespace gameflow

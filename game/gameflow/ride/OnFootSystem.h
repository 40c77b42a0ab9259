#pragma once
// OnFootSystem: at a rest stop the driver can get out, too: he eats at the stall, sleeps on the string bed, and
// fetches the company's share from the cash box. The way back leads to the door of his bus.

#include "game/gameflow/ride/RideSystem.h"

namespace facilities {
class BaseInteraction;
class PlayerCharacterController;
class PlayerTruckExitPoint;
} // namespace facilities

namespace gameflow {

class OnFootSystem : public RideSystem {
    COMPONENT(OnFootSystem, RideSystem)

public:
    engine::Ref<facilities::PlayerCharacterController> character;
    FIELDS(character)

    void OnTruckExit();          // he gets out, where the bus stands
    void OnPlayerEnteredTruck(); // he is back at the wheel

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    bool IsOfUse(const engine::Ref<facilities::BaseInteraction>& spot) const;
    void OfferSpots();
    void Use(engine::Ref<facilities::BaseInteraction> spot);
    // His passengers have spent something: it waits in the cash box until he fetches it or is back.
    void ExpectCash();
    void TakeCash();
    void ShowPanel() const;

    engine::Ref<facilities::PlayerTruckExitPoint> _exitPoint;
    bool _isOnFoot = false;
    bool _isServed = false; // he eats or sleeps
    bool _isCashDue = false;
};

} // namespace gameflow

#pragma once
// DriverSystem: how hungry and tired the driver is. He eats and sleeps at rest stops, and is led to one when he needs
// it and there is one before him. A ride that is gone on with finds him as he was; how rested he is also counts for the
// next, but nobody sets out tired.

#include "game/gameflow/ride/RideSystem.h"

namespace facilities {
enum class PlayerParameterType : int;
class PlayerParameter;
class RestStopMenu;
} // namespace facilities

namespace gameflow {

enum class GameState : int;

class DriverSystem : public RideSystem {
    COMPONENT(DriverSystem, RideSystem)

public:
    engine::Ref<facilities::PlayerParameter> needs;
    engine::Ref<facilities::RestStopMenu> restMenu;
    FIELDS(needs, restMenu)

    void HandleAtRestStop(bool isThere);

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void BeginRide();
    void EndRide();
    void HandleStateChanged(GameState previous, GameState current);
    void AskForRestStop();
    void HandleWarning();
    void HandleStartTrip();
    void HandleFilled();
    void HandleAnswer(facilities::PlayerParameterType type, float amount, bool shouldReduceCash);

    double _leftAloneUntil = 0.0;
};

} // namespace gameflow

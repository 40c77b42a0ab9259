#pragma once
// CommonPassengerAgent: a passenger's trip: which bus, how far, which seat. PlayerPassengerAgent adds what only
// players' passengers have: luggage, and stops on the way at which they first ask for the fare.

#include "game/people/boarding/SittingRow.h"
#include "game/people/passengers/NPCElements.h"
#include "game/vehicle/passengers/IBus.h"

namespace facilities {
class IntermediatePoint;
}

namespace people {

class CommonPassengerAgent;
class Luggage;

struct PassengerParam {
    engine::Ref<vehicle::IBus> bus;
    engine::Ref<CommonPassengerAgent> passengerAgent;
};

class CommonPassengerAgent : public foundation::AbstractAIElement, public vehicle::IPassenger {
public:
    static constexpr float USE_RESTROOM_THRESHOLD = 0.001f; // growth a second

    using AbstractAIElement::AbstractAIElement;

    bool needToUseRestStop = true;
    PassengerState state = PassengerState::None;
    float useRestroom = 0.25f;
    engine::Ref<vehicle::IBus> bus; // that he waits for or rides in

    engine::Event<const PassengerParam&> OnBoardBus;
    engine::Event<const PassengerParam&> OnLeaveBus;

    bool Has(PassengerState wanted) const { return HasState(state, wanted); }
    bool IsBusThere(vehicle::BusState wanted) const;
    // It stands with an open door near to this place, not at another stop of its way.
    bool IsBusBoardingAt(engine::Vector3 place) const;
    // The bus stands at its end or at a rest stop with the door open, or he wants to get out.
    bool ShouldLeaveSeat() const;

    // --- His seat ---

    engine::Ref<SittingRow> sittingRow;
    // Null without one.
    const SeatPoint* GetSeat() const { return sittingRow ? _seatPoint : nullptr; }
    // Takes a free one, if he has none. False when there is none.
    bool TryClaimSeat();
    void FreeSeat();

    // --- In and out at once, without a step ---

    virtual void ForceEnterBus();
    virtual void ForeceLeaveBus(engine::Vector3 position);

    // He is gone, wherever he was.
    void ReturnToPool();

    // What he tells when he has got in or out by himself.
    void BoardBus(engine::Ref<vehicle::IBus> boarded) { OnBoardBus.Raise({boarded, this}); }
    void LeaveBus(engine::Ref<vehicle::IBus> left) { OnLeaveBus.Raise({left, this}); }

    void Update(float deltaTime) override;
    void Reset() override;

private:
    SeatPoint* _seatPoint = nullptr; // belongs to the row
};

class PlayerPassengerAgent : public CommonPassengerAgent {
public:
    PlayerPassengerAgent(foundation::AIContext& context, engine::Ref<engine::SceneObject> hand,
                         engine::Ref<engine::SceneObject> spine2, engine::Ref<engine::SceneObject> rightShoulder);

    engine::Ref<LuggageContainer> luggageContainer; // of the bus in whose hold his luggage lies
    bool keepsLuggage = false;                      // it lies under his seat
    bool isIntermediatePassenger = false;
    engine::Ref<facilities::IntermediatePoint> intermediatePoint;

    // An intermediate passenger stands before the door, and waits to be told whether he gets in.
    engine::Event<engine::Ref<PlayerPassengerAgent>> OnReachedDoor;
    engine::Event<bool> OnDecisionMade;

    engine::Ref<Luggage> GetLuggage() const { return _luggage; }
    bool HasHandLuggage() const { return _hasHandLuggage; }
    // Takes it along; it goes when he does.
    void SetLuggage(engine::Ref<Luggage> luggage);
    void ToggleLuggage(bool shown);
    // On the ground beside his right foot when he sits on a bench; and up again to where he carries it.
    void PutLuggageDown(bool isDown);
    // It isn't in the hold yet. Whoever gets in on the way, or finds no hold, keeps it.
    bool MustStowLuggage() const;
    bool MustFetchLuggage() const { return _luggage && luggageContainer; }
    void StowLuggage(); // once a trip, without a step, if there is room

    void ForceEnterBus() override;
    void Reset() override;

private:
    engine::Ref<engine::SceneObject> GetCarryingBone() const;
    void HoldArmStill(bool isHeld);

    engine::Ref<engine::SceneObject> _hand;
    engine::Ref<engine::SceneObject> _spine2;
    engine::Ref<engine::SceneObject> _rightShoulder;
    engine::Ref<Luggage> _luggage;
    bool _hasHandLuggage = false;
};

} // namespace people

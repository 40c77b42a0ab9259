#pragma once
// PassengerComfortSystem: keeps the ledger of a ride, and tells whoever shows the driver how his passengers feel.

#include "engine/scene/Component.h"
#include "game/gameflow/score/TripScoreLedger.h"

namespace gameflow {

class PassengerComfortSystem : public engine::Component {
    COMPONENT(PassengerComfortSystem, Component)

public:
    engine::Event<float> OnComfortChanged; // 0..100
    FIELDS(OnComfortChanged)

    void ResetTrip(float satisfaction = 100.0f, std::vector<NoticedComfort> noticed = {});
    const TripScoreLedger& GetLedger() const { return _ledger; }

private:
    void WhenEnabled();
    void WhenDisabled();
    void RecordEvent(engine::Ref<ComfortEventSO> event);

    TripScoreLedger _ledger;
};

} // namespace gameflow

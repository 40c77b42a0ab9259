#pragma once
// PassengerComfortSystem: keeps the ledger of a ride, and tells whoever shows the driver how his passengers feel.

#include "engine/scene/Component.h"
#include "game/gameflow/score/EndOfTripReport.h"

namespace gameflow {

class PassengerComfortSystem : public engine::Component {
    COMPONENT(PassengerComfortSystem, Component)

public:
    engine::Event<float> OnComfortChanged; // 0..100
    FeedbackCompositionMode _compositionMode = FeedbackCompositionMode::ShowAllTriggered;
    int _cardCount = 5; // of the report
    FeedbackRatingMode _ratingMode = FeedbackRatingMode::PerEventImpact;
    FIELDS(OnComfortChanged, _compositionMode, _cardCount, _ratingMode)

    void ResetTrip(float satisfaction = 100.0f, std::vector<NoticedComfort> noticed = {});
    const TripScoreLedger& GetLedger() const { return _ledger; }
    EndOfTripReport GenerateFinalReport() const {
        return BuildReport(_ledger, _cardCount, _ratingMode, _compositionMode);
    }

private:
    void WhenEnabled();
    void WhenDisabled();
    void RecordEvent(engine::Ref<ComfortEventSO> event);

    TripScoreLedger _ledger;
};

} // namespace gameflow

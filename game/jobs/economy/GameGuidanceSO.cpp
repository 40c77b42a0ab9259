/*
 * Finds what passengers say to a price, either by the type of feedback or by the relative height
 * of the price, which is first turned into a type.
 */
#include "game/jobs/economy/GameGuidanceSO.h"

#include "engine/assets/Resources.h"

#include <algorithm>

namespace jobs {

DATA_ASSET_CODE(GameGuidanceSO)

const GameGuidanceSO& GameGuidanceSO::Get() { return *engine::Resources::Load<GameGuidanceSO>("Jobs/Guidance"); }

const GameGuidance* GameGuidanceSO::GetGameGuidance(PassengerFeedbackType feedbackType) const {
    const auto found = std::ranges::find(passengerFeedbacks, feedbackType, &GameGuidance::feedbackType);
    return found != passengerFeedbacks.end() ? &*found : nullptr;
}

// Both limits belong to the lower step: 0.35 is still Positive and 0.65 still Neutral. Values
// outside 0 to 1 fall into the outer steps.
const GameGuidance* GameGuidanceSO::GetGameGuidanceText(float value) const {
    return GetGameGuidance(value <= 0.35f   ? PassengerFeedbackType::Positive
                           : value <= 0.65f ? PassengerFeedbackType::Neutral
                                            : PassengerFeedbackType::Negative);
}

} // namespace jobs

#pragma once
// GameGuidanceSO: what passengers say to the price of a ticket: the data asset "Jobs/Guidance".

#include "engine/assets/DataAsset.h"

#include <string>
#include <vector>

namespace jobs {

GAME_ENUM(PassengerFeedbackType, int, None, Positive, Negative, Neutral)

struct GameGuidance {
    PassengerFeedbackType feedbackType = PassengerFeedbackType::None;
    std::string feedbackMessage;
    RECORD(GameGuidance, feedbackType, feedbackMessage)
};

class GameGuidanceSO : public engine::DataAsset {
    DATA_ASSET(GameGuidanceSO, DataAsset)

public:
    std::vector<GameGuidance> passengerFeedbacks; // one of each type but None
    FIELDS(passengerFeedbacks)

    static const GameGuidanceSO& Get();

    const GameGuidance* GetGameGuidance(PassengerFeedbackType feedbackType) const; // or null
    // By where the price lies between the lowest one, 0, and the highest one, 1.
    const GameGuidance* GetGameGuidanceText(float value) const;
};

} // namespace jobs

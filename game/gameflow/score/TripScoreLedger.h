#pragma once
// TripScoreLedger: how comfortable the passengers find the ride so far. Each thing that they notice takes or gives some
// of 100 points, up to so many times.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "game/gameflow/score/RideSoFar.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace gameflow {

// What passengers notice.
class ComfortEventSO : public engine::DataAsset {
    DATA_ASSET(ComfortEventSO, DataAsset)

public:
    std::string eventName;
    float scoreImpact = 0.0f;     // points each time
    int occurrenceCap = 0;        // how often it counts; below 1 is always
    float selectionWeight = 1.0f; // the heaviest are told of first
    std::vector<std::string> passengerQuotes;
    FIELDS(eventName, scoreImpact, occurrenceCap, selectionWeight, passengerQuotes)

    bool IsPositive() const { return scoreImpact >= 0.0f; }
    std::string GetRandomQuote() const; // "..." when there is none
};

struct TripScoreEvents {
    static inline engine::Event<engine::Ref<ComfortEventSO>> OnScored;
};

// One of them, during one ride.
struct ComfortTally {
    engine::Ref<ComfortEventSO> eventData;
    int occurrenceCount = 0;
    float totalImpact = 0.0f;
};

class TripScoreLedger {
public:
    // At the start of a ride, or of the rest of one.
    void Reset(float satisfaction = 100.0f, std::vector<NoticedComfort> noticed = {}) {
        _satisfaction = satisfaction;
        _noticed = std::move(noticed);
        _tripLog.clear();
    }
    void Record(engine::Ref<ComfortEventSO> event);
    const std::vector<NoticedComfort>& GetNoticed() const { return _noticed; } // since the ride began

    float GetSatisfaction() const { return _satisfaction; } // 0..100
    float GetRating() const { return _satisfaction / 20.0f; }
    int GetStars() const;
    std::string_view GetRatingLabel() const; // "Excellent" to "Very Poor"
    const std::vector<ComfortTally>& GetTallies() const { return _tripLog; }

private:
    float _satisfaction = 100.0f;
    std::vector<NoticedComfort> _noticed;
    std::vector<ComfortTally> _tripLog;
};

} // namespace gameflow

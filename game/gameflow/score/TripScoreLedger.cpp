#include "game/gameflow/score/TripScoreLedger.h"

#include "game/foundation/helpers/ExtensionMethods.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace gameflow {

DATA_ASSET_CODE(ComfortEventSO)

std::string ComfortEventSO::GetRandomQuote() const {
    return passengerQuotes.empty() ? "..." : foundation::ExtensionMethods::GetRandomElement(passengerQuotes);
}

void TripScoreLedger::Record(engine::Ref<ComfortEventSO> event) {
    if (!event) {
        return;
    }
    auto noticed = std::ranges::find(_noticed, event->eventName, &NoticedComfort::eventName);
    if (noticed == _noticed.end()) {
        noticed = _noticed.insert(noticed, {.eventName = event->eventName});
    }
    if (event->occurrenceCap >= 1 && noticed->count >= event->occurrenceCap) {
        return;
    }
    ++noticed->count;
    auto tally = std::ranges::find(_tripLog, event, &ComfortTally::eventData);
    if (tally == _tripLog.end()) {
        tally = _tripLog.insert(tally, {.eventData = event});
    }
    ++tally->occurrenceCount;
    tally->totalImpact += event->scoreImpact;
    _satisfaction = std::clamp(_satisfaction + event->scoreImpact, 0.0f, 100.0f);
}

int TripScoreLedger::GetStars() const { return static_cast<int>(std::nearbyint(GetRating())); }

std::string_view TripScoreLedger::GetRatingLabel() const {
    constexpr std::array<std::string_view, 5> labels{"Very Poor", "Poor", "Good", "Great", "Excellent"};
    return labels[std::min<std::size_t>(static_cast<std::size_t>(GetRating()), labels.size() - 1)];
}

} // namespace gameflow

#pragma once
// EndOfTripReport: what the passengers found comfortable on a ride, and what not: a score, and so many cards of what
// they say. Which events get a card, and how many stars each shows, is a designer's choice of PassengerComfortSystem.

#include "game/gameflow/score/TripScoreLedger.h"

namespace gameflow {

// Which events get a card. ShowAllTriggered: praise first. RatingSplit: praise for the share that the rating is of five
// stars. StarTable: one card of praise more than there are whole stars.
GAME_ENUM(FeedbackCompositionMode, int, ShowAllTriggered, RatingSplit, StarTable)
// How many stars a card shows. DistributedAverage: by its event, so that all together average the rating.
GAME_ENUM(FeedbackRatingMode, int, DistributedAverage, PerEventImpact, SameAsFinalRating)

struct ComfortCard {
    ComfortTally tally;
    std::string quote;
    float displayRating = 0.0f; // stars
};

struct EndOfTripReport {
    int finalScore = 100;
    float finalRating = 5.0f;           // stars
    int stars = 5;                      // the same, whole ones
    std::string_view label;             // the same in words
    std::vector<ComfortCard> feedbacks; // as many as were asked for; none when nothing was noticed
};

EndOfTripReport BuildReport(const TripScoreLedger& ledger, int cardCount, FeedbackRatingMode ratingMode,
                            FeedbackCompositionMode compositionMode);

} // namespace gameflow

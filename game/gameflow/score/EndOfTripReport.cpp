#include "game/gameflow/score/EndOfTripReport.h"

#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace gameflow {

namespace {

constexpr float mostStars = 5.0f;

using Pool = std::vector<ComfortTally>;

// What matters most comes first.
Pool Sort(const std::vector<ComfortTally>& tallies, bool isPositive) {
    Pool pool;
    std::ranges::copy_if(tallies, std::back_inserter(pool),
                         [&](const ComfortTally& tally) { return tally.eventData->IsPositive() == isPositive; });
    std::ranges::stable_sort(pool, std::greater(), [](const ComfortTally& tally) {
        return std::tuple(tally.eventData->selectionWeight, tally.occurrenceCount, std::abs(tally.totalImpact));
    });
    return pool;
}

// A short pool begins anew, with other words.
void Fill(const Pool& pool, int count, std::vector<ComfortCard>& cards) {
    for (int i = 0; i < count && !pool.empty(); ++i) {
        const ComfortTally& tally = pool[static_cast<std::size_t>(i) % pool.size()];
        cards.push_back({.tally = tally, .quote = tally.eventData->GetRandomQuote()});
    }
}

std::vector<ComfortCard> ChooseCards(const TripScoreLedger& ledger, int count, FeedbackCompositionMode mode) {
    Pool praise = Sort(ledger.GetTallies(), true);
    const Pool blame = Sort(ledger.GetTallies(), false);
    std::vector<ComfortCard> cards;
    if (mode == FeedbackCompositionMode::ShowAllTriggered) {
        praise.insert(praise.end(), blame.begin(), blame.end());
        Fill(praise, count, cards);
        return cards;
    }
    const float rating = ledger.GetRating();
    const float wanted = mode == FeedbackCompositionMode::RatingSplit
                             ? std::nearbyint(static_cast<float>(count) * rating / mostStars)
                             : std::floor(rating) + 1.0f;
    const int praised = std::clamp(static_cast<int>(wanted), 0, count);
    Fill(praise, praised, cards);
    Fill(blame, count - praised, cards);
    Fill(praise.empty() ? blame : praise, count - static_cast<int>(cards.size()), cards);
    return cards;
}

float GetImpactRating(const ComfortCard& card) {
    return engine::Lerp(0.0f, mostStars, engine::InverseLerp(-10.0f, 10.0f, card.tally.totalImpact));
}

// Moves all of them until they average the rating; those at an end of the scale stay there.
void DistributeAroundMean(std::vector<ComfortCard>& cards, float rating) {
    constexpr int passes = 12;
    constexpr float enough = 0.0005f;
    const auto measure = [&] { // what is missing in all
        float missing = 0.0f;
        for (const ComfortCard& card : cards) {
            missing += rating - card.displayRating;
        }
        return missing;
    };
    const auto move = [](ComfortCard& card, float by) {
        card.displayRating = std::clamp(card.displayRating + by, 0.0f, mostStars);
    };
    const float shift = measure() / static_cast<float>(cards.size());
    std::ranges::for_each(cards, [&](ComfortCard& card) { move(card, shift); });
    for (int pass = 0; pass < passes; ++pass) {
        const float missing = measure();
        const auto canMove = [&](const ComfortCard& card) {
            return missing > 0.0f ? card.displayRating < mostStars : card.displayRating > 0.0f;
        };
        const auto movable = std::ranges::count_if(cards, canMove);
        if (std::abs(missing) < enough || movable == 0) {
            return;
        }
        for (ComfortCard& card : cards) {
            move(card, canMove(card) ? missing / static_cast<float>(movable) : 0.0f);
        }
    }
}

} // namespace

EndOfTripReport BuildReport(const TripScoreLedger& ledger, int cardCount, FeedbackRatingMode ratingMode,
                            FeedbackCompositionMode compositionMode) {
    EndOfTripReport report{.finalScore = static_cast<int>(std::nearbyint(ledger.GetSatisfaction())),
                           .finalRating = ledger.GetRating(),
                           .stars = ledger.GetStars(),
                           .label = ledger.GetRatingLabel(),
                           .feedbacks = ChooseCards(ledger, cardCount, compositionMode)};
    for (ComfortCard& card : report.feedbacks) {
        card.displayRating =
            ratingMode == FeedbackRatingMode::SameAsFinalRating ? report.finalRating : GetImpactRating(card);
    }
    if (ratingMode == FeedbackRatingMode::DistributedAverage && !report.feedbacks.empty()) {
        DistributeAroundMean(report.feedbacks, report.finalRating);
    }
    return report;
}

} // namespace gameflow

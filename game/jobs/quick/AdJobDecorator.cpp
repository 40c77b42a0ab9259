/*
 * Turns one card of a board into an ad job. Apply picks the card with the highest or lowest
 * reward, lets MakeAd raise its pay while it is still among the others, and then moves it to
 * another place.
 */
#include "game/jobs/quick/AdJobDecorator.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

namespace jobs {

void AdJobDecorator::MakeAd(JobLevelData& card, const Board& cards, const AdJobBoostConfig& config,
                            JobRewardRounding rounding) {
    // Starts with the card's own reward, so it counts even if the card isn't in cards.
    float highest = card.reward;
    for (const JobLevelData& each : cards) {
        highest = std::max(highest, each.GetRewardWithoutAd());
    }
    card.isAdJob = true;
    // Must be kept before the next line overwrites the reward.
    card.preAdReward = card.reward;
    card.reward = config.GetReward(card.preAdReward, highest, rounding);
    foundation::GameDebug::Log(engine::Format(
        "[AdJobDecorator] {0} — pick={1} rule={2} x{3} | reward {4:0} -> {5:0}", engine::ToText(card.distanceType),
        engine::ToText(config.pick), engine::ToText(config.rule), config.multiplier, card.preAdReward, card.reward));
}

bool AdJobDecorator::Apply(Board& cards, const AdJobBoostConfig& config, JobRewardRounding rounding) {
    const auto mayPick = [](const JobLevelData& card) { return !card.isAdJob && card.curatedSOIndex < 0; };
    auto picked = cards.end();
    for (auto card = cards.begin(); card != cards.end(); ++card) {
        // The test for end() also guards the access to picked. Equal rewards keep the earlier
        // card.
        const bool isBetter =
            picked == cards.end() || (config.pick == AdJobPickMode::HighestReward ? card->reward > picked->reward
                                                                                  : card->reward < picked->reward);
        picked = mayPick(*card) && isBetter ? card : picked;
    }
    if (picked == cards.end()) {
        return false;
    }
    MakeAd(*picked, cards, config, rounding);
    // Moved out first, because erase invalidates picked.
    JobLevelData ad = std::move(*picked);
    cards.erase(picked);
    // Starts at 1 to keep the first card in front; a lone card goes back to 0.
    const int place = cards.empty() ? 0 : engine::Random::Shared().Range(1, static_cast<int>(cards.size()) + 1);
    cards.insert(cards.begin() + place, std::move(ad));
    return true;
}

} // namespace jobs

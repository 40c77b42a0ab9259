#include "game/jobs/contracts/ContractAds.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/jobs/requirements/OwnedBuses.h"

#include <algorithm>

using engine::Format;
using engine::Random;
using garage::BusType;

namespace jobs {

namespace {

using Board = std::vector<JobLevelData>;
using Cards = std::vector<JobLevelData*>;

bool IsOpen(const JobLevelData* card) { return !card->jobRequirementInfo || !card->jobRequirementInfo->isLocked; }

BusType ClassOf(const JobLevelData& card) {
    return card.vehicleType.empty() ? BusType::None : card.vehicleType.front();
}

class AdChoice {
public:
    AdChoice(Board& board, std::size_t target) : _board(board), _target(std::min(target, board.size())) {}

    Cards Choose(BusType dominant) {
        Cards candidates = GetCards(dominant);
        std::ranges::stable_partition(candidates, IsOpen);
        if (_owned.OwnsBusOfType(dominant)) {
            for (JobLevelData* card : candidates) {
                Take(card);
            }
        } else if (!candidates.empty()) {
            Take(candidates[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(candidates.size())))]);
            Take(FindNextLowerOwnedClassJob(dominant));
        }
        Cards rest = GetCards(BusType::None);
        std::ranges::stable_partition(rest, IsOpen);
        std::ranges::stable_partition(
            rest, [this](const JobLevelData* card) { return _owned.OwnsBusOfType(ClassOf(*card)); });
        for (JobLevelData* card : rest) {
            Take(card);
        }
        EnsureOnePlayable();
        return _chosen;
    }

    Cards GetCards(BusType busType) const { // None is all
        Cards cards;
        for (JobLevelData& card : _board) {
            if (busType == BusType::None || ClassOf(card) == busType) {
                cards.push_back(&card);
            }
        }
        return cards;
    }

private:
    void Take(JobLevelData* card) {
        if (card && _chosen.size() < _target && std::ranges::count(_chosen, card) == 0) {
            _chosen.push_back(card);
        }
    }

    JobLevelData* FindNextLowerOwnedClassJob(BusType dominant) const {
        for (int lower = static_cast<int>(dominant) - 1; lower > static_cast<int>(BusType::None); --lower) {
            Cards cards = GetCards(static_cast<BusType>(lower));
            std::ranges::stable_partition(cards, IsOpen);
            if (!cards.empty() && _owned.OwnsBusOfType(static_cast<BusType>(lower))) {
                return cards.front();
            }
        }
        return nullptr;
    }

    // Nobody is asked for more than a bus of the class then.
    void EnsureOnePlayable() const {
        if (std::ranges::any_of(_chosen, IsOpen)) {
            return;
        }
        const auto own = std::ranges::find_if(
            _chosen, [this](const JobLevelData* card) { return _owned.OwnsBusOfType(ClassOf(*card)); });
        if (own != _chosen.end()) {
            JobRequirementInfo& info = *(*own)->jobRequirementInfo;
            std::erase_if(info.requirementTypeWithState, [](const RequirementLockedState& state) {
                return state.jobRequirementType != JobRequirementType::BusClass;
            });
            info.isLocked = false;
            info.message.clear();
        }
    }

    Board& _board;
    std::size_t _target;
    OwnedBuses _owned;
    Cards _chosen;
};

// The second, third or fourth of its class, as far as plain jobs go.
void Place(Board& board, const std::string& id) {
    const auto found = std::ranges::find(board, id, &JobLevelData::id);
    JobLevelData ad = std::move(*found);
    board.erase(found);
    std::vector<std::ptrdiff_t> places;
    for (auto card = board.begin(); card != board.end(); ++card) {
        if (!card->isAdJob && ClassOf(*card) == ClassOf(ad)) {
            places.push_back(card - board.begin());
        }
    }
    std::ptrdiff_t place = std::ssize(board);
    if (!places.empty()) {
        const int behind = Random::Shared().Range(1, std::min<int>(static_cast<int>(places.size()), 3) + 1);
        place = places[static_cast<std::size_t>(behind - 1)] + 1;
    }
    board.insert(board.begin() + place, std::move(ad));
}

} // namespace

void ContractAds::Apply(Board& board, const ContractJobConfigSO& config, BusType loadBandClass) {
    const int count = config.GetEffectiveAdJobCount();
    if (board.empty() || count < 1) {
        return;
    }
    BusType dominant{};
    config.TryGetDominantClass(loadBandClass, dominant);
    AdChoice choice(board, static_cast<std::size_t>(count));
    Cards reference = choice.GetCards(dominant);
    reference = reference.empty() ? choice.GetCards(BusType::None) : reference;
    const float highest = std::ranges::max(reference, {}, &JobLevelData::reward)->reward;

    std::vector<std::string> chosen;
    for (JobLevelData* card : choice.Choose(dominant)) {
        card->isAdJob = true;
        card->preAdReward = card->reward;
        card->reward = config.adReward.GetReward(card->preAdReward, highest, config.rounding);
        chosen.push_back(card->id);
    }
    for (const std::string& id : chosen) {
        Place(board, id);
    }
    foundation::GameDebug::Log(Format("[ContractJobGenerationSystem] Ad jobs — dominant={0}, {1}/{2} applied.",
                                      engine::ToText(dominant), chosen.size(), count));
}

} // namespace jobs

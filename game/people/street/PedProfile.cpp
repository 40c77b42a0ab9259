#include "game/people/street/PedProfile.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"

#include <algorithm>

namespace people {

using engine::Random;
using engine::Ref;

DATA_ASSET_CODE(PedDialogueBank)
DATA_ASSET_CODE(PedProfile)
DATA_ASSET_CODE(PedProfileSet)
COMPONENT_CODE(PedProfileFeeder)

bool PedDialogueBank::TryGetRandomLine(PedLine& line) {
    if (!HasLines()) {
        line = {};
        return false;
    }
    if (_order.empty()) {
        std::ranges::transform(lines, std::back_inserter(_order), [](const PedLine& each) { return &each; });
        Random::Shared().Shuffle(_order);
    }
    line = *_order[_next++ % _order.size()];
    return true;
}

bool PedProfile::Speaks(const Ref<PedDialogueBank>& bank, PedGender speaker, PedLineCategory category) {
    return bank && bank->category == category && bank->HasLines() &&
           (bank->gender == PedGender::Unspecified || bank->gender == speaker);
}

bool PedProfile::TryGetLine(PedGender speaker, PedLineCategory category, PedLine& line) const {
    std::vector<Ref<PedDialogueBank>> speaking;
    std::ranges::copy_if(dialogueBanks, std::back_inserter(speaking),
                         [&](const auto& bank) { return Speaks(bank, speaker, category); });
    line = {};
    return !speaking.empty() &&
           speaking[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(speaking.size())))]
               ->TryGetRandomLine(line);
}

Ref<PedProfile> PedProfileSet::GetRandom() const {
    const auto getWeight = [](const Entry& entry) { return Usable(entry) ? std::max(entry.percent, 1) : 0; };
    int total = 0;
    for (const Entry& entry : profiles) {
        total += getWeight(entry);
    }
    int drawn = total > 0 ? Random::Shared().Range(0, total) : 0;
    for (const Entry& entry : profiles) {
        drawn -= getWeight(entry);
        if (drawn < 0) {
            return entry.profile;
        }
    }
    return {};
}

void PedProfileFeeder::WhenCreated() {
    if (!_profiles) {
        engine::Log::Error(
            "[PedProfileFeeder] No PedProfileSet assigned: pedestrians fall back to the profile of their "
            "own template.");
        return;
    }
    Active = _profiles;
}

void PedProfileFeeder::WhenDestroyed() {
    if (Active == _profiles) {
        Active = nullptr;
    }
}

} // namespace people

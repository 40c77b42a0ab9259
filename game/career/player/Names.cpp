#include "game/career/player/Names.h"

#include "engine/core/Random.h"
#include "engine/core/Text.h"

#include <algorithm>

namespace career {

DATA_ASSET_CODE(DefaultNamesData)
DATA_ASSET_CODE(WordFilterSO)

const std::string& DefaultNamesData::GetRandom() const {
    return _defaultNames.at(
        static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(_defaultNames.size()))));
}

bool WordFilterSO::IsCurseWord(const std::string& text) const {
    const std::string lower = engine::ToLower(text);
    return std::ranges::any_of(curseWord, [&](const std::string& word) {
        return !word.empty() && lower.find(engine::ToLower(word)) != std::string::npos;
    });
}

} // namespace career

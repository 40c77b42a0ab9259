#pragma once
// Names: what the naming screens suggest, and words that a name should not hold.

#include "engine/assets/DataAsset.h"

#include <string>
#include <vector>

namespace career {

// The data assets "Career/NamesOfMen", "Career/NamesOfWomen" and "Career/CompanyNames". Companies are of at most seven
// letters, as the home screen cuts longer ones, and get "Travels" behind them.
class DefaultNamesData : public engine::DataAsset {
    DATA_ASSET(DefaultNamesData, DataAsset)

public:
    std::vector<std::string> _defaultNames;
    FIELDS(_defaultNames)

    const std::string& GetRandom() const; // any of them; there must be one
};

// The data asset "Career/WordFilter".
class WordFilterSO : public engine::DataAsset {
    DATA_ASSET(WordFilterSO, DataAsset)

public:
    std::vector<std::string> curseWord;
    FIELDS(curseWord)

    // Holds one, in letters of any case. Whole words count: Harshit is a name.
    bool IsCurseWord(const std::string& text) const;
};

// Why nothing may be called that, as a sentence for the player; empty for a good name.
std::string GetFaultOfName(const std::string& name);

} // namespace career

#include "game/career/player/Names.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "engine/text/FontFace.h"

#include <algorithm>

namespace career {

DATA_ASSET_CODE(DefaultNamesData)
DATA_ASSET_CODE(WordFilterSO)

const std::string& DefaultNamesData::GetRandom() const {
    return _defaultNames.at(
        static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(_defaultNames.size()))));
}

// Its words with a blank before and behind each. Letters of other scripts are letters, too.
static std::string GetWords(const std::string& text) {
    std::string words = " ";
    for (const char letter : engine::ToLower(text)) {
        const bool isLetter = (letter >= 'a' && letter <= 'z') || static_cast<unsigned char>(letter) >= 0x80;
        if (isLetter || words.back() != ' ') {
            words += isLetter ? letter : ' ';
        }
    }
    return words.back() == ' ' ? words : words + ' ';
}

bool WordFilterSO::IsCurseWord(const std::string& text) const {
    const std::string words = GetWords(text);
    return std::ranges::any_of(curseWord, [&](const std::string& curse) {
        return !curse.empty() && words.find(GetWords(curse)) != std::string::npos;
    });
}

// Blanks, and what only joins or turns others, need no picture.
static bool CanBeDrawn(char32_t letter) {
    const bool isSign = letter > U' ' && (letter < 0x7F || letter > 0xA0);
    const bool isHelper = (letter >= 0x200B && letter <= 0x200F) || (letter >= 0xFE00 && letter <= 0xFE0F);
    return !isSign || isHelper || engine::FontFace::FindWith(letter, engine::FontStyle::Regular);
}

std::string GetFaultOfName(const std::string& name) {
    if (engine::Resources::Load<WordFilterSO>("Career/WordFilter")->IsCurseWord(name)) {
        return "Nobody wants to read that on a bus. Please choose another name";
    }
    const std::u32string letters = engine::ToUtf32(name);
    return std::ranges::all_of(letters, &CanBeDrawn) ? ""
                                                     : "Some of these letters can't be painted. Please choose others";
}

} // namespace career

/*
 * Finds the wording of boards in two steps: a state leads to a language through
 * "World/StateLanguages", and a name with that language leads to a regional name through the
 * tables of "World/Names". DescribeWay joins both steps into one line of text. An empty string
 * from GetRegionalName stands for "show the English name only", and callers have to test for it.
 */
#include "game/world/names/LocalizationManager.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>
#include <cctype>
#include <set>

namespace world {

using engine::Resources;

DATA_ASSET_CODE(LocalizationSO)
DATA_ASSET_CODE(LocalizationInfo)
DATA_ASSET_CODE(StateLanguagesSO)

const EnglishKeyLocalizationValue* LocalizationSO::TryGetLocalizationValue(std::string_view englishName) const {
    auto value = std::ranges::find(localizationValues, englishName, &EnglishKeyLocalizationValue::englishName);
    // The exact match comes first, so a longer name higher up can't win over it. Among longer
    // names the first in the table wins: with "Agra Fort" above "Agra Cantt", "Agra" finds "Agra
    // Fort".
    if (value == localizationValues.end() && languageType == LanguageType::Hindi) {
        value = std::ranges::find_if(localizationValues, [&](const EnglishKeyLocalizationValue& each) {
            return each.englishName.find(englishName) != std::string::npos;
        });
    }
    return value == localizationValues.end() ? nullptr : &*value;
}

LanguageType LocalizationManager::GetLanguage(StateID state) {
    const auto table = Resources::Load<StateLanguagesSO>("World/StateLanguages");
    const auto spoken = std::ranges::find_if(table->stateLanguages, [state](const StateLanguages& each) {
        return std::ranges::find(each.stateIDs, state) != each.stateIDs.end();
    });
    // The Default state gets English even when a row lists it.
    return spoken == table->stateLanguages.end() || state == StateID::Default ? LanguageType::English : spoken->languge;
}

static const EnglishKeyLocalizationValue* Find(std::string_view englishName, LanguageType language) {
    for (const auto& table : Resources::Load<LocalizationInfo>("World/Names")->localizationSOs) {
        if (table->languageType == language) {
            // The first table of the language decides; a second one for the same language isn't
            // asked.
            return table->TryGetLocalizationValue(englishName);
        }
    }
    return nullptr;
}

std::string LocalizationManager::GetRegionalName(std::string_view englishName, LanguageType language) {
    if (language == LanguageType::English) {
        return "";
    }
    if (const EnglishKeyLocalizationValue* value = Find(englishName, language)) {
        return value->regionalName;
    }
    static std::set<std::string> missing;
    std::string text =
        engine::Format("LocalizationManager: \"{0}\" has no name in {1}; boards show the English one. See World/Names.",
                       englishName, language);
    // The text holds name and language, so a name that is missing in two languages is logged once
    // for each.
    if (missing.insert(text).second) {
        foundation::GameDebug::LogWarning(text);
    }
    return "";
}

std::string LocalizationManager::GetEnglishName(CityID city) {
    std::string name;
    for (const char letter : engine::ToText(city)) {
        // The test for a space at the end keeps "New_Delhi" from getting two.
        if (std::isupper(static_cast<unsigned char>(letter)) && !name.empty() && name.back() != ' ') {
            name += ' ';
        }
        name += letter == '_' ? ' ' : letter;
    }
    return name;
}

std::string LocalizationManager::DescribeWay(CityID from, CityID to) {
    const State* state = nullptr;
    RegionSO::Get().TryGetState(static_cast<int>(from), state);
    const LanguageType language = GetLanguage(state ? static_cast<StateID>(state->stateID) : StateID::Default);
    // Looked up by the text of the id, not by the spaced name of GetEnglishName, so the tables
    // have to be spelled that way.
    const std::string start = GetRegionalName(engine::ToText(from), language);
    const std::string end = GetRegionalName(engine::ToText(to), language);
    // Both names or neither: one missing name drops the whole local part, so a line is never half
    // translated.
    const std::string local = start.empty() || end.empty() ? "" : start + " – " + end + "  •  ";
    return local + engine::ToUpper(GetEnglishName(from) + " – " + GetEnglishName(to)) + "  •";
}

} // namespace world

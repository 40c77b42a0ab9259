#pragma once
// LocalizationManager: what is written on the boards of a state beside the English name: each city in the language of
// the state in which the board stands, wherever the city lies.
//
// Names stand in content/World/Names, a file for each language, and which states speak it in
// content/World/StateLanguages.json. Everywhere else boards are in English only.

#include "engine/assets/DataAsset.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <string_view>
#include <vector>

namespace world {

GAME_ENUM(LanguageType, int, Tamil, Hindi, Telugu, English, Kannada, Malayalam, Marathi, Gujarati, Bengali, Odia,
          Punjabi)

struct EnglishKeyLocalizationValue {
    std::string englishName;
    std::string regionalName;
    RECORD(EnglishKeyLocalizationValue, englishName, regionalName)
};

class LocalizationSO : public engine::DataAsset {
    DATA_ASSET(LocalizationSO, DataAsset)

public:
    LanguageType languageType = LanguageType::English;
    std::vector<EnglishKeyLocalizationValue> localizationValues;
    FIELDS(languageType, localizationValues)

    // Null when there is none. In Hindi a longer name that contains this one will do.
    const EnglishKeyLocalizationValue* TryGetLocalizationValue(std::string_view englishName) const;
};

class LocalizationInfo : public engine::DataAsset {
    DATA_ASSET(LocalizationInfo, DataAsset)

public:
    std::vector<engine::Ref<LocalizationSO>> localizationSOs;
    FIELDS(localizationSOs)
};

struct StateLanguages {
    LanguageType languge = LanguageType::English;
    std::vector<StateID> stateIDs;
    RECORD(StateLanguages, languge, stateIDs)
};

class StateLanguagesSO : public engine::DataAsset {
    DATA_ASSET(StateLanguagesSO, DataAsset)

public:
    std::vector<StateLanguages> stateLanguages;
    FIELDS(stateLanguages)
};

class LocalizationManager {
public:
    static LanguageType GetLanguage(StateID state);
    // Empty in English, and for a name that isn't in the language's table, which is logged once.
    static std::string GetRegionalName(std::string_view englishName, LanguageType language);
    static std::string GetEnglishName(CityID city); // as people write it: "Khadak Sukene"
    // As buses show it: in the language of the state where the way begins, and then in Latin capitals.
    static std::string DescribeWay(CityID from, CityID to);
};

} // namespace world

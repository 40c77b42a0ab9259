/*
 * Checks two conversions of names: Unicode Hindi into the character codes of a legacy font, and a
 * pair of cities into the text on a bus board.
 */
#include "game/world/map/WorldMap.h"
#include "game/world/names/LocalizationManager.h"
#include "game/world/names/UnicodeToLegacyHindi.h"

#include <gtest/gtest.h>

using namespace world;

TEST(UnicodeToLegacyHindi, PutsLettersWhereTheFontHasThemInTheOrderInWhichItDrawsThem) {
    // Codes follow drawing order, not typing order. In \"कि\" the vowel sign is typed last but
    // drawn first, so its f precedes the d. The leading र् of a cluster becomes a Z behind the
    // syllable, even after its vowel sign, as in cdkZ.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"कि", "fd"},
        {"स्कि", "fLd"},
        {"किस्कि", "fdfLd"},
        {"र्क", "j~d"}, // nothing stands before it
        {"कर्क", "ddZ"},
        {"बर्का", "cdkZ"},
        {"बर्द्धमान", "c)Zeku"},
        {"कर्", "dj~"},
        {"चंडीगढ़", "paMhx<+"},
        {"‘क’ 'क' \"क\"", "^d* ^d* ßdÞ"},
        {"०१२३४५६७८९", "åƒ„…†‡ˆ‰Š‹"},
        {"\u093Fक 'Ö€漢", "\u093Fd 'Ö€漢"}, // a sign without a letter, a quote without a partner, unknown characters
    };
    for (const auto& [unicode, legacy] : cases) {
        EXPECT_EQ(UnicodeToLegacyHindi::ConvertToLegacyHindi(unicode), legacy) << unicode;
    }
}

TEST(LocalizationManager, BusesTellTheirWayInTheScriptOfTheStateWhereItBegins) {
    WorldMap::RegisterResources();
    // The local names come first, then the English ones in capitals, and a bullet closes each
    // part.
    const std::tuple<CityID, CityID, const char*> cases[] = {
        {CityID::Chennai, CityID::Salem, "சென்னை – சேலம்  •  CHENNAI – SALEM  •"},
        {CityID::Mumbai, CityID::Pune, "मुंबई – पुणे  •  MUMBAI – PUNE  •"},
        {CityID::Srinagar, CityID::Jammu, "SRINAGAR – JAMMU  •"}, // boards are in English there
    };
    for (const auto& [from, to, text] : cases) {
        EXPECT_EQ(LocalizationManager::DescribeWay(from, to), text);
    }
}

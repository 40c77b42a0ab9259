#include "game/liveops/cloud/Belongings.h"

#include "engine/core/Text.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/garage/record/GarageSaveData.h"

#include <algorithm>

namespace liveops {

Belongings Belongings::Count() {
    Belongings all;
    for (const garage::GarageSaveData::Bus& bus : garage::GarageSaveData::Instance()->truckSaveDatas) {
        all._buses[bus->uniqueID] = bus->truckName;
    }
    all._offices = company::HeadQuartersSaveData::GetBoughtTerrainID();
    const auto player = career::PlayerData::Instance();
    all._cash = player->cash;
    all._gems = player->gems;
    all._keys = player->keys;
    return all;
}

// "a", "a and b", "a, b and c".
static std::string List(std::vector<std::string> things) {
    const std::string last = things.back();
    things.pop_back();
    return things.empty() ? last : engine::Join(things, ", ") + " and " + last;
}

std::string Belongings::AskAboutLoss() const {
    const Belongings left = Count();
    std::vector<std::string> sold;
    for (const auto& [id, name] : _buses) {
        if (!left._buses.contains(id)) {
            sold.push_back(name);
        }
    }
    for (const world::TerrainID city : _offices) {
        if (std::ranges::count(left._offices, city) == 0) {
            sold.push_back("the office in " + career::GetCityInfo(city).cityName);
        }
    }
    std::vector<std::string> spent;
    const auto compare = [&spent](std::int64_t before, std::int64_t now, const char* unit) {
        if (now < before - now) {
            spent.push_back(foundation::CashFormatUtility::ToCashFormat(static_cast<double>(before - now)) + unit);
        }
    };
    compare(_cash, left._cash, "");
    compare(_gems, left._gems, " gems");
    compare(_keys, left._keys, " keys");
    std::vector<std::string> done;
    if (!sold.empty()) {
        done.push_back("sold " + List(sold));
    }
    if (!spent.empty()) {
        done.push_back("spent " + List(spent));
    }
    return done.empty() ? "" : "Your other machine " + List(done) + ". Take that over?";
}

} // namespace liveops

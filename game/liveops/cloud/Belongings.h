#pragma once
// Belongings: what no file in the cloud's folder takes from the player without his yes: a bus, an office, or more than
// half of his money. Nobody can sign those files, so whoever writes one may call anything sold or spent.

#include "game/company/HeadQuartersSaveData.h"

#include <map>
#include <string>

namespace liveops {

class Belongings {
public:
    static Belongings Count(); // what he has now

    // "Your other machine sold Kaveri and spent 4,00,000. Take that over?", if so much is gone by now. Else empty.
    std::string AskAboutLoss() const;

private:
    std::map<std::string, std::string> _buses; // their names, by id
    std::vector<world::TerrainID> _offices;
    std::int64_t _cash = 0;
    std::int64_t _gems = 0;
    std::int64_t _keys = 0;
};

} // namespace liveops

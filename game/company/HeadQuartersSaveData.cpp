#include "game/company/HeadQuartersSaveData.h"

#include "engine/core/Log.h"

namespace company {

std::shared_ptr<HeadQuartersSaveData> HeadQuartersSaveData::Instance() {
    static const auto instance = std::make_shared<HeadQuartersSaveData>();
    return instance;
}

void HeadQuartersSaveData::AnnounceStandIn() {
    engine::Log::Info("HeadQuartersSaveData is a stand-in: the headquarters' level begins anew at each start.");
}

} // namespace company

#include "game/company/PreparedCompany.h"

#include "engine/core/Log.h"
#include "game/company/HeadQuartersSaveData.h"

namespace company {

void PrepareCompany() {
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() > 0) {
        return;
    }
    engine::Log::Info("PreparedCompany is a stand-in: a new company has its first office in Chennai.");
    HeadQuartersSaveData::InOneWrite([] {
        HeadQuartersSaveData::SetSelectedRegionType(world::RegionType::SouthIndia);
        HeadQuartersSaveData::RegisterCities({world::TerrainID::Chennai});
        HeadQuartersSaveData::SetBranchOfficeAsBought(world::TerrainID::Chennai);
    });
}

} // namespace company

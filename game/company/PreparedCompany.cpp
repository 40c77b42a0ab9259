#include "game/company/PreparedCompany.h"

#include "game/company/HeadQuartersSaveData.h"

namespace company {

void PrepareCompany() {
    if (HeadQuartersSaveData::GetBoughtBranchOfficeCount() > 0) {
        return;
    }
    HeadQuartersSaveData::InOneWrite([] {
        HeadQuartersSaveData::SetSelectedRegionType(world::RegionType::SouthIndia);
        HeadQuartersSaveData::RegisterCities({world::TerrainID::Chennai});
        HeadQuartersSaveData::SetBranchOfficeAsBought(world::TerrainID::Chennai);
    });
}

} // namespace company

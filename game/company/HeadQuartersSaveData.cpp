#include "game/company/HeadQuartersSaveData.h"

#include "engine/core/Format.h"
#include "game/company/offices/BranchOffices.h"
#include "game/company/slots/HeadQuatersLevelUpData.h"

#include <algorithm>

using world::TerrainID;

namespace company {

// Null when the city isn't registered. Good until the record is loaded again or gets more cities.
static BranchOfficeSaveItem* Find(TerrainID city) {
    auto& offices = HeadQuartersSaveData::Instance()->branchOfficies;
    const auto office = std::ranges::find(offices, city, &BranchOfficeSaveItem::branchOfficeID);
    return office != offices.end() ? &*office : nullptr;
}

void HeadQuartersSaveData::Check(foundation::RecordCheck& check) {
    check.Member("headQuartersID", headQuartersID, TerrainID::None);
    check.Member("selectedRegionType", selectedRegionType, world::RegionType::Default);
    check.Range("currentLevel", currentLevel, 1, HeadQuatersLevelUpData::Get().headQuartersLevelUpItems.back().level);
    check.Range("branchOfficeBoughtCount", branchOfficeBoughtCount, 0);
    check.Range("branchOfficeCountLimit", branchOfficeCountLimit, 10);
    for (BranchOfficeSaveItem& office : branchOfficies) {
        check.Range("branch office's currentLevel", office.currentLevel, 1);
    }
    const auto first = std::ranges::find(branchOfficies, true, &BranchOfficeSaveItem::isBought);
    if (headQuartersID == TerrainID::None && first != branchOfficies.end()) {
        headQuartersID = first->branchOfficeID;
        check.Report("headQuartersID", "none", engine::ToText(headQuartersID));
    }
}

std::string HeadQuartersSaveData::GetSaleName(std::int32_t level) { return engine::Format("headquarters {0}", level); }

std::vector<std::string> HeadQuartersSaveData::GetSaleNames() const {
    std::vector<std::string> names;
    for (int level = 2; level <= currentLevel; ++level) {
        names.push_back(GetSaleName(level));
    }
    for (const BranchOfficeSaveItem& office : branchOfficies) {
        if (!office.isBought) {
            continue;
        }
        const CityTier tier = BranchOfficeHelper::GetCityTier(office.branchOfficeID);
        const int highest = BranchOfficeEconomyLookUpTable::Get().GetHighestLevel(tier);
        for (int level = 1; level <= std::min(office.currentLevel, highest); ++level) {
            names.push_back(BranchOfficeHelper::GetSaleName(office.branchOfficeID, level));
        }
    }
    return names;
}

void HeadQuartersSaveData::UpdateHQLevel() {
    ++Instance()->currentLevel;
    Save();
}

// --- Offices ---

void HeadQuartersSaveData::RegisterCities(const std::vector<TerrainID>& cities) {
    const auto company = Instance();
    const std::size_t before = company->branchOfficies.size();
    for (const TerrainID city : cities) {
        if (!Find(city)) {
            company->branchOfficies.push_back({.branchOfficeID = city});
        }
    }
    if (company->branchOfficies.size() != before) {
        Save();
    }
}

bool HeadQuartersSaveData::TryGetBranchOfficeSaveData(TerrainID city, BranchOfficeSaveItem& office) {
    const BranchOfficeSaveItem* found = Find(city);
    office = found ? *found : BranchOfficeSaveItem();
    return found != nullptr;
}

bool HeadQuartersSaveData::IsBranchOfficeBought(TerrainID city) {
    const BranchOfficeSaveItem* office = Find(city);
    return office && office->isBought;
}

std::vector<TerrainID> HeadQuartersSaveData::GetBoughtTerrainID() {
    std::vector<TerrainID> bought;
    for (const BranchOfficeSaveItem& office : Instance()->branchOfficies) {
        if (office.isBought) {
            bought.push_back(office.branchOfficeID);
        }
    }
    return bought;
}

// Only the first list of offices asks this.
bool HeadQuartersSaveData::CanBuy() { return Instance()->branchOfficeBoughtCount < Instance()->branchOfficeCountLimit; }

void HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID city) {
    BranchOfficeSaveItem* office = Find(city);
    if (!office || office->isBought) {
        return;
    }
    const auto company = Instance();
    office->isBought = true;
    ++company->branchOfficeBoughtCount;
    if (company->headQuartersID == TerrainID::None) {
        company->headQuartersID = city;
    }
    Save();
}

void HeadQuartersSaveData::UpgradeBranchOffice(TerrainID city) {
    BranchOfficeSaveItem* office = Find(city);
    if (office && office->isBought) {
        ++office->currentLevel;
        Save();
    }
}

void HeadQuartersSaveData::SetBranchOfficeAsDiscovered(TerrainID city) {
    BranchOfficeSaveItem* office = Find(city);
    if (office && office->isBought && !office->isDiscovered) {
        office->isDiscovered = true;
        Save();
    }
}

void HeadQuartersSaveData::AddBranchOfficeCount() {
    Instance()->branchOfficeCountLimit += 10;
    Save();
}

// --- The rest ---

bool HeadQuartersSaveData::TryGetSelectedRegion(world::RegionType& region) {
    region = Instance()->selectedRegionType;
    return region != world::RegionType::Default;
}

void HeadQuartersSaveData::SetSelectedRegionType(world::RegionType region) {
    Instance()->selectedRegionType = region;
    Save();
}

void HeadQuartersSaveData::AddLootBoxCount(CityLootBoxType type) {
    auto& counts = Instance()->lootBoxOpenCountDatas;
    const auto row = std::ranges::find(counts, type, &LootBoxOpenCountData::cityLootBoxType);
    if (row != counts.end()) {
        ++row->count;
    }
    Save();
}

void HeadQuartersSaveData::ValidateOnlineData(const HeadQuartersSaveData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    HeadQuartersSaveData& own = *Instance();
    own.headQuartersID = cloudCopy->headQuartersID;
    own.currentLevel = cloudCopy->currentLevel;
    own.selectedRegionType = cloudCopy->selectedRegionType;
    own.branchOfficeBoughtCount = cloudCopy->branchOfficeBoughtCount;
    own.branchOfficeCountLimit = std::max(own.branchOfficeCountLimit, cloudCopy->branchOfficeCountLimit);
    own.branchOfficies = cloudCopy->branchOfficies;
    Save();
}

} // namespace company

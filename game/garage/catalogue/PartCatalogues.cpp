#include "game/garage/catalogue/PartCatalogues.h"

#include "engine/core/Log.h"
#include "game/garage/catalogue/Rows.h"

#include <stdexcept>

using engine::Log;
using engine::ToText;

namespace garage {

DATA_ASSET_CODE(EngineInfo)
DATA_ASSET_CODE(GearBoxInfo)
DATA_ASSET_CODE(ChasisInfo)
DATA_ASSET_CODE(CabinInfo)
DATA_ASSET_CODE(BrandInfoSO)

template <class Id>
static bool Missing(const char* what, Id id) {
    Log::Error(what + std::string(ToText(id)));
    return false;
}

template <class Row, class Table, class Id>
static void RefuseDuplicates(const std::vector<Row>& rows, Id Table::* field) {
    for (const Row& row : rows) {
        if (std::ranges::count(rows, row.*field, field) > 1) {
            throw std::invalid_argument("two rows have the id " + std::string(ToText(row.*field)));
        }
    }
}

template <class Row>
static auto OpensBy(int level) {
    return [level](const Row& row) { return row.unLocksAtPlayerLevel <= level; };
}

template <class Row>
static auto OpensFrom(int level) {
    return [level](const Row& row) { return row.unLocksAtPlayerLevel >= level; };
}

// --- Engines ---

void EngineInfo::WhenLoaded() { RefuseDuplicates(engineSOs, &EngineSO::engineID); }

std::vector<const EngineSO*> EngineInfo::GetEngineSOs(const std::vector<EngineID>& ids) const {
    return SelectRows(engineSOs, [&ids](const EngineSO& row) { return std::ranges::count(ids, row.engineID) > 0; });
}

std::vector<const EngineSO*> EngineInfo::GetLowPowerEngineSO() const {
    return SelectRows(engineSOs, [](const EngineSO& row) { return row.tier == 0; });
}

std::vector<const EngineSO*> EngineInfo::GetLevelBasedEngineSOs(int level) const {
    return SelectRows(engineSOs, OpensBy<EngineSO>(level));
}

std::vector<const EngineSO*> EngineInfo::GetHigherLevelEngineSOs(int level) const {
    return SelectRows(engineSOs, OpensFrom<EngineSO>(level));
}

bool EngineInfo::TryGetEngineSO(EngineID id, const EngineSO*& engine) const {
    return FindRow(engineSOs, &EngineSO::engineID, id, engine) ||
           Missing("[EngineInfo/TryGetEngineSO]: No EngineSO found for ID : ", id);
}

// --- Gearboxes ---

void GearBoxInfo::WhenLoaded() { RefuseDuplicates(gearBoxSOs, &GearBoxSO::gearBoxID); }

std::vector<const GearBoxSO*> GearBoxInfo::GetGearBoxSOs(const std::vector<GearBoxID>& ids) const {
    return SelectRows(gearBoxSOs, [&ids](const GearBoxSO& row) { return std::ranges::count(ids, row.gearBoxID) > 0; });
}

std::vector<const GearBoxSO*> GearBoxInfo::GetLowestGearBoxSO() const {
    return SelectRows(gearBoxSOs, [](const GearBoxSO& row) { return row.tier != 2; });
}

std::vector<const GearBoxSO*> GearBoxInfo::GetLevelBasedGearBoxSOs(int level) const {
    return SelectRows(gearBoxSOs, OpensBy<GearBoxSO>(level));
}

std::vector<const GearBoxSO*> GearBoxInfo::GetHigherLevelGearBoxSOs(int level) const {
    return SelectRows(gearBoxSOs, OpensFrom<GearBoxSO>(level));
}

bool GearBoxInfo::TryGetGearBoxSO(GearBoxID id, const GearBoxSO*& gearBox) const {
    return FindRow(gearBoxSOs, &GearBoxSO::gearBoxID, id, gearBox) ||
           Missing("[GearBoxInfo/TryGetGearBoxSO]: No GearBox SO found for ID : ", id);
}

// --- Chassis, cabins, brands ---

void ChasisInfo::WhenLoaded() { RefuseDuplicates(chasisSOs, &ChasisSO::chasisID); }

std::vector<const ChasisSO*> ChasisInfo::GetLowestChasisSOs() const {
    return SelectRows(chasisSOs, [](const ChasisSO& row) { return row.tier == Tier::Low; });
}

std::vector<const ChasisSO*> ChasisInfo::GetLevelBasedChasisSOs(int level) const {
    return SelectRows(chasisSOs, OpensBy<ChasisSO>(level));
}

std::vector<const ChasisSO*> ChasisInfo::GetHigherLevelChasisSOs(int level) const {
    return SelectRows(chasisSOs, OpensFrom<ChasisSO>(level));
}

bool ChasisInfo::TryGetChasis(ChasisID id, const ChasisSO*& chasis) const {
    return FindRow(chasisSOs, &ChasisSO::chasisID, id, chasis);
}

bool CabinInfo::TryGetCabin(CabinID id, const CabinSO*& cabin) const {
    return FindRow(cabinSOs, &CabinSO::cabinID, id, cabin);
}

bool BrandInfoSO::TryGetBrandSO(BrandID id, const BrandSO*& brand) const {
    return FindRow(brandSOs, &BrandSO::brandID, id, brand) ||
           Missing("[BrandInfo/TryGetBrandSO]: No brandSO found for ID : ", id);
}

bool BrandInfoSO::TryGetBrandSO(VehicleID model, const BrandSO*& brand) const {
    const auto row = std::ranges::find_if(
        brandSOs, [model](const BrandSO& one) { return std::ranges::count(one.truckIDs, model) > 0; });
    brand = row != brandSOs.end() ? &*row : nullptr;
    return brand != nullptr;
}

} // namespace garage

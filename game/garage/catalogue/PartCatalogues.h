#pragma once
// The parts of which buses are put together: engines, gearboxes, chassis, cabins, and the brands that build them. Each
// catalogue is one table below "Garage", which tools/make-garage-tables writes.
//
//   const EngineSO* engine = nullptr;
//   if (GarageInfo::Get().engineInfo->TryGetEngineSO(EngineID::Engine_KARO, engine)) ...
//
// Rows live as long as the game. What a part costs on a certain model says that model (VehicleSO).

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/career/currencies/ItemBuyValue.h"
#include "game/garage/VehicleBuild.h"
#include "game/ui/widgets/PlayerLevelLock.h"
#include "game/vehicle/PowertrainValues.h"

#include <string>
#include <vector>

namespace garage {

GAME_ENUM(Tier, int, Low, Medium, High, Max)

struct EngineSO : ui::IRequiredPlayerLevel {
    std::string engineName;
    EngineID engineID = EngineID::None;
    std::int32_t tier = 0; // 0 is the weakest
    engine::Ref<engine::Sprite> icon;
    std::int32_t unLocksAtPlayerLevel = 1;
    career::ItemBuyValueData priceData;
    float engineValueInUI = 0.0f;         // horsepower
    float healthReduceFactorPerKM = 0.0f; // see PartsSaveData
    float maxHealthReduceFactorPerKM = 0.0f;
    vehicle::EngineValues engineValue;
    RECORD(EngineSO, engineName, engineID, tier, icon, unLocksAtPlayerLevel, priceData, engineValueInUI,
           healthReduceFactorPerKM, maxHealthReduceFactorPerKM, engineValue)

    int GetRequiredLevel() const override { return unLocksAtPlayerLevel; }
};

class EngineInfo : public engine::DataAsset {
    DATA_ASSET(EngineInfo, DataAsset)

public:
    std::vector<EngineSO> engineSOs;
    FIELDS(engineSOs)

    bool TryGetEngineSO(EngineID id, const EngineSO*& engine) const; // a missing one is logged

    // For menus that offer some of them, in the order of the catalogue.
    std::vector<const EngineSO*> GetEngineSOs(const std::vector<EngineID>& ids) const;
    std::vector<const EngineSO*> GetLowPowerEngineSO() const;              // of the lowest tier
    std::vector<const EngineSO*> GetLevelBasedEngineSOs(int level) const;  // open at this level
    std::vector<const EngineSO*> GetHigherLevelEngineSOs(int level) const; // that open at it or later

protected:
    void WhenLoaded() override; // refuses two of one id, as the other catalogues do
};

struct GearBoxSO : ui::IRequiredPlayerLevel {
    GearBoxID gearBoxID = GearBoxID::None;
    std::int32_t tier = 0;
    engine::Ref<engine::Sprite> icon;
    std::int32_t unLocksAtPlayerLevel = 1;
    career::ItemBuyValueData priceData;
    std::string gearBoxName;
    std::string gearsTypeText; // "6 forward, 1 reverse"
    float healthReduceFactorPerKM = 0.0f;
    float maxHealthReduceFactorPerKM = 0.0f;
    vehicle::TransmissionValue transmissionValue;
    RECORD(GearBoxSO, gearBoxID, tier, icon, unLocksAtPlayerLevel, priceData, gearBoxName, gearsTypeText,
           healthReduceFactorPerKM, maxHealthReduceFactorPerKM, transmissionValue)

    int GetRequiredLevel() const override { return unLocksAtPlayerLevel; }
};

class GearBoxInfo : public engine::DataAsset {
    DATA_ASSET(GearBoxInfo, DataAsset)

public:
    std::vector<GearBoxSO> gearBoxSOs;
    FIELDS(gearBoxSOs)

    bool TryGetGearBoxSO(GearBoxID id, const GearBoxSO*& gearBox) const; // a missing one is logged

    std::vector<const GearBoxSO*> GetGearBoxSOs(const std::vector<GearBoxID>& ids) const;
    std::vector<const GearBoxSO*> GetLowestGearBoxSO() const; // all but those of tier 2
    std::vector<const GearBoxSO*> GetLevelBasedGearBoxSOs(int level) const;
    std::vector<const GearBoxSO*> GetHigherLevelGearBoxSOs(int level) const;

protected:
    void WhenLoaded() override;
};

struct ChasisSO : ui::IRequiredPlayerLevel {
    Tier tier = Tier::Low;
    ChasisID chasisID = ChasisID::None;
    std::string chasisName;
    std::string chasisIDString; // its axles: "4x2"
    engine::Ref<engine::Sprite> icon;
    std::int32_t unLocksAtPlayerLevel = 1;
    career::ItemBuyValueData priceData;
    std::vector<EngineID> compatableEngineIDs;
    RECORD(ChasisSO, tier, chasisID, chasisName, chasisIDString, icon, unLocksAtPlayerLevel, priceData,
           compatableEngineIDs)

    int GetRequiredLevel() const override { return unLocksAtPlayerLevel; }
};

class ChasisInfo : public engine::DataAsset {
    DATA_ASSET(ChasisInfo, DataAsset)

public:
    std::vector<ChasisSO> chasisSOs;
    FIELDS(chasisSOs)

    bool TryGetChasis(ChasisID id, const ChasisSO*& chasis) const;

    std::vector<const ChasisSO*> GetLowestChasisSOs() const;
    std::vector<const ChasisSO*> GetLevelBasedChasisSOs(int level) const;
    std::vector<const ChasisSO*> GetHigherLevelChasisSOs(int level) const;

protected:
    void WhenLoaded() override;
};

struct CabinSO {
    CabinID cabinID = CabinID::None;
    std::string cabinModel;
    engine::Ref<engine::Sprite> icon;
    career::ItemBuyValueData priceData;
    RECORD(CabinSO, cabinID, cabinModel, icon, priceData)
};

class CabinInfo : public engine::DataAsset {
    DATA_ASSET(CabinInfo, DataAsset)

public:
    std::vector<CabinSO> cabinSOs;
    FIELDS(cabinSOs)

    bool TryGetCabin(CabinID id, const CabinSO*& cabin) const;
};

struct BrandSO : ui::IRequiredPlayerLevel {
    std::string brandName;
    BrandID brandID = BrandID::None;
    engine::Ref<engine::Sprite> icon;
    engine::Ref<engine::Sprite> brandNameIcon;
    std::vector<VehicleID> truckIDs; // its models
    std::int32_t requiredLevel = 1;
    RECORD(BrandSO, brandName, brandID, icon, brandNameIcon, truckIDs, requiredLevel)

    int GetRequiredLevel() const override { return requiredLevel; }
};

class BrandInfoSO : public engine::DataAsset {
    DATA_ASSET(BrandInfoSO, DataAsset)

public:
    std::vector<BrandSO> brandSOs;
    FIELDS(brandSOs)

    bool TryGetBrandSO(BrandID id, const BrandSO*& brand) const; // a missing one is logged
    bool TryGetBrandSO(VehicleID model, const BrandSO*& brand) const;
};

} // namespace garage

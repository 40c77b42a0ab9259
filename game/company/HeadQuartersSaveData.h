#pragma once
// HeadQuartersSaveData: the record of the player's company: where its headquarters are, in which cities it has offices,
// and in which region it works.
//
//   if (HeadQuartersSaveData::IsBranchOfficeBought(TerrainID::Salem)) ...
//   HeadQuartersSaveData::SetBranchOfficeAsBought(TerrainID::Salem);      // saves it, too
//
// It knows the cities that somebody has told it of: code that lists cities calls RegisterCities first.

#include "game/foundation/saving/SaveRecord.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace company {

GAME_ENUM(CityLootBoxType, int, Classic, Epic, Premium)

struct BranchOfficeSaveItem {
    world::TerrainID branchOfficeID = world::TerrainID::None;
    std::int32_t currentLevel = 1;
    bool isBought = false;
    bool isDiscovered = false; // a ride from or to the city has begun since it was bought
    RECORD(BranchOfficeSaveItem, branchOfficeID, currentLevel, isBought, isDiscovered)
};

struct LootBoxOpenCountData {
    CityLootBoxType cityLootBoxType = CityLootBoxType::Classic;
    std::int32_t count = 0;
    RECORD(LootBoxOpenCountData, cityLootBoxType, count)
};

struct HeadQuartersSaveData : foundation::SaveRecord<HeadQuartersSaveData> {
    static constexpr RecordFile file{Slot::HeadQuartersSaveData, 2022, "a new company"};

    world::TerrainID headQuartersID = world::TerrainID::None;
    world::RegionType selectedRegionType = world::RegionType::Default; // none chosen yet
    std::int32_t currentLevel = 1;                                     // of the headquarters
    std::int32_t branchOfficeBoughtCount = 0;
    std::int32_t branchOfficeCountLimit = 10;
    std::vector<BranchOfficeSaveItem> branchOfficies; // at most one a city
    std::vector<LootBoxOpenCountData> lootBoxOpenCountDatas{
        {CityLootBoxType::Classic, 0}, {CityLootBoxType::Epic, 0}, {CityLootBoxType::Premium, 0}};
    RECORD(HeadQuartersSaveData, headQuartersID, selectedRegionType, currentLevel, branchOfficeBoughtCount,
           branchOfficeCountLimit, branchOfficies, lootBoxOpenCountDatas)

    void Check(foundation::RecordCheck& check);

    static std::string GetSaleName(std::int32_t level); // of the headquarters: see career::SaleNotes
    std::vector<std::string> GetSaleNames() const;      // of all that is bought, offices included

    static void UpdateHQLevel(); // one up

    // --- Offices ---

    static void RegisterCities(const std::vector<world::TerrainID>& cities);
    static bool TryGetBranchOfficeSaveData(world::TerrainID city, BranchOfficeSaveItem& office);
    static bool IsBranchOfficeBought(world::TerrainID city);
    static std::vector<world::TerrainID> GetBoughtTerrainID();
    static int GetBoughtBranchOfficeCount() { return static_cast<int>(GetBoughtTerrainID().size()); }
    static bool CanBuy();
    // Only of a city that is registered. The first one becomes the headquarters.
    static void SetBranchOfficeAsBought(world::TerrainID city);
    static void UpgradeBranchOffice(world::TerrainID city);         // one level up, of a bought one
    static void SetBranchOfficeAsDiscovered(world::TerrainID city); // only a bought one
    static void AddBranchOfficeCount();                             // ten more may be bought

    // --- The rest ---

    static bool TryGetSelectedRegion(world::RegionType& region);
    static void SetSelectedRegionType(world::RegionType region);
    static void AddLootBoxCount(CityLootBoxType type);

    // Takes over what another device of the same player has reached. Null changes nothing.
    static void ValidateOnlineData(const HeadQuartersSaveData* cloudCopy);
};

} // namespace company

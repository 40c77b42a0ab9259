#pragma once
// CompetitorInfoData: the other bus companies, the data asset "Jobs/Companies": whose buses quick jobs lend, and whose
// tickets the player's are compared with.
//
//   const CompetitorInfoItem* company = nullptr;
//   BusSkin* skin = nullptr;
//   if (CompetitorInfoData::Get().TryGetCompetitorInfo(job.quickJobContractorName, company) &&
//       company->TryGetBusSkin(job.quickJobTruck, skin)) { Paint(skin->livery); }

#include "engine/assets/DataAsset.h"
#include "engine/ui/Sprite.h"
#include "game/garage/GarageInfo.h"

#include <string>
#include <string_view>
#include <vector>

namespace jobs {

// The paint of a company's buses: a data asset below "Jobs/Liveries".
class BusSkin : public engine::DataAsset {
    DATA_ASSET(BusSkin, DataAsset)

public:
    world::BusLivery livery;
    FIELDS(livery)
};

struct CompetitorSkinData {
    garage::VehicleID vehicleID = garage::VehicleID::None;
    std::string skinTexturePath; // of a BusSkin
    RECORD(CompetitorSkinData, vehicleID, skinTexturePath)
};

struct CompetitorInfoItem {
    std::string competitorName; // the key
    std::int32_t competitorRating = 3;
    engine::Ref<engine::Sprite> competitorIcon = {};
    engine::Ref<engine::Sprite> companyLogo = {};
    std::vector<CompetitorSkinData> competitorSkins; // its buses
    RECORD(CompetitorInfoItem, competitorName, competitorRating, competitorIcon, companyLogo, competitorSkins)

    bool TryGetBusSkin(garage::VehicleID vehicle, BusSkin*& skin) const;
};

// What a competitor asks for a ticket, by how much better the player's company is.
struct CompetitorTicketPrice {
    float ratingDifference = 0.0f;  // -2, -1.5 ... 2
    float minimumPercentage = 0.0f; // above the player's price; below 0 is cheaper
    float maximumPercentage = 0.0f;
    RECORD(CompetitorTicketPrice, ratingDifference, minimumPercentage, maximumPercentage)
};

// A bus that quick jobs may lend.
struct QuickJobFleetEntry {
    std::string competitorName;
    std::string busSkinTexturePath; // one of that company's
    RECORD(QuickJobFleetEntry, competitorName, busSkinTexturePath)
};

class QuickJobFleetInfoSO : public engine::DataAsset {
    DATA_ASSET(QuickJobFleetInfoSO, DataAsset)

public:
    std::vector<QuickJobFleetEntry> entries;
    FIELDS(entries)
};

class CompetitorInfoData : public engine::DataAsset {
    DATA_ASSET(CompetitorInfoData, DataAsset)

public:
    std::vector<CompetitorInfoItem> competitorInfos;
    engine::Ref<QuickJobFleetInfoSO> quickJobFleet;
    std::vector<CompetitorTicketPrice> ticketPrices;
    FIELDS(competitorInfos, quickJobFleet, ticketPrices)

    static CompetitorInfoData& Get();

    bool TryGetCompetitorInfo(std::string_view competitorName, const CompetitorInfoItem*& company) const;

    // In percent above the player's own price, drawn anew each time. 5 and false for a difference without a row.
    bool TryGetCompetitorTicketPercentage(float ratingDifference, float& percentage) const;

    // --- The fleet of quick jobs ---

    bool TryResolveQuickJobFleetEntry(const QuickJobFleetEntry& entry, const garage::VehicleInfoSO& vehicles,
                                      const CompetitorInfoItem*& company, engine::Ref<garage::VehicleSO>& model) const;
    // Those with a bus of this class.
    std::vector<QuickJobFleetEntry> CollectFleetEntriesForClass(garage::BusType busType,
                                                                const garage::VehicleInfoSO& vehicles) const;
    bool TryGetQuickJobFleetEntry(std::string_view competitorName, garage::VehicleID vehicle,
                                  const QuickJobFleetEntry*& entry) const;
    // True when nothing is wrong with it; else one text a problem.
    bool ValidateQuickJobFleet(const garage::VehicleInfoSO& vehicles, std::vector<std::string>& problems) const;
};

} // namespace jobs

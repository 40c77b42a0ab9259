#pragma once
// CuratedQuickJobs: jobs over routes that were made by hand. Each stays on the board until the player has ridden it
// once, and is then gone for good. The data asset "Jobs/CuratedJobs" says which of them are offered, and who lends the
// bus.

#include "engine/assets/DataAsset.h"
#include "game/garage/VehicleIds.h"
#include "game/jobs/quick/QuickJobConfigSO.h"
#include "game/jobs/records/JobLevelData.h"

#include <vector>

namespace jobs {

struct CuratedCardBinding {
    std::int32_t indexData = 0; // of the route, from 1 on
    std::string title;          // "The toll road"
    std::string companyName;    // a competitor, in whose paint the bus drives
    garage::VehicleID vehicleID = garage::VehicleID::None;
    RECORD(CuratedCardBinding, indexData, title, companyName, vehicleID)
};

class CuratedBindingSO : public engine::DataAsset {
    DATA_ASSET(CuratedBindingSO, DataAsset)

public:
    std::vector<CuratedCardBinding> bindings;
    FIELDS(bindings)

    static const CuratedBindingSO& Get();
    const CuratedCardBinding* TryGetBinding(int indexData) const; // or null

    // What is wrong: routes that don't exist, and buses that their company doesn't lend.
    std::vector<std::string> Validate() const;
};

// What can put cards of its own on the board, before the rest of it is made.
class IJobCardExtension {
public:
    virtual ~IJobCardExtension() = default;
    virtual bool IsEnabled() const = 0;
    // All that it would like to see there, without cities: the board chooses them by the card's length.
    virtual std::vector<JobLevelData> CreateCards(const QuickJobConfigSO& config) const = 0;
};

class CuratedQuickJobExtension : public IJobCardExtension {
public:
    bool IsEnabled() const override; // can be switched off from afar
    std::vector<JobLevelData> CreateCards(const QuickJobConfigSO& config) const override;
};

} // namespace jobs

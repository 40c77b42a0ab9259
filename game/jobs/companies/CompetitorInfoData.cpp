/*
 * Answers questions about the competing companies: who they are, how their buses are painted, what
 * their tickets cost and which of their buses quick jobs may use. A fleet entry names only a
 * company and a texture; the model follows from the company's skin with that texture.
 * TryResolveQuickJobFleetEntry makes this step for both the selection by class and the validation.
 * Lookups report success by their return value and hand results out through references.
 */
#include "game/jobs/companies/CompetitorInfoData.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/maths/Maths.h"

#include <algorithm>
#include <cmath>
#include <set>

using engine::Ref;
using engine::Resources;
using garage::VehicleID;

namespace jobs {

DATA_ASSET_CODE(BusSkin)
DATA_ASSET_CODE(QuickJobFleetInfoSO)
DATA_ASSET_CODE(CompetitorInfoData)

bool CompetitorInfoItem::TryGetBusSkin(VehicleID vehicle, BusSkin*& skin) const {
    const auto own = std::ranges::find(competitorSkins, vehicle, &CompetitorSkinData::vehicleID);
    // The end check must come first, since own is dereferenced after it. An empty path counts as
    // no skin.
    const bool hasPath = own != competitorSkins.end() && !own->skinTexturePath.empty();
    const Ref<BusSkin> loaded = hasPath ? Resources::Load<BusSkin>(own->skinTexturePath) : nullptr;
    skin = loaded.Get();
    return skin != nullptr;
}

CompetitorInfoData& CompetitorInfoData::Get() { return *Resources::Load<CompetitorInfoData>("Jobs/Companies"); }

bool CompetitorInfoData::TryGetCompetitorInfo(std::string_view competitorName,
                                              const CompetitorInfoItem*& company) const {
    const auto found = std::ranges::find(competitorInfos, competitorName, &CompetitorInfoItem::competitorName);
    // An empty name finds nothing, even if a row has an empty key.
    company = found != competitorInfos.end() && !competitorName.empty() ? &*found : nullptr;
    return company != nullptr;
}

bool CompetitorInfoData::TryGetCompetitorTicketPercentage(float ratingDifference, float& percentage) const {
    // Set first, so that the caller has a usable figure even when no row fits.
    percentage = 5.0f;
    // Doubling, rounding and halving snaps to steps of a half: 1.3 becomes 2.6, then 3, then 1.5.
    // Differences beyond 2 use the outermost rows.
    const float nearest = static_cast<float>(engine::RoundToInt(std::clamp(ratingDifference, -2.0f, 2.0f) * 2)) / 2;
    const auto row = std::ranges::find_if(ticketPrices, [nearest](const CompetitorTicketPrice& price) {
        return std::abs(price.ratingDifference - nearest) <= 1e-6f * std::max(1.0f, std::abs(nearest));
    });
    if (row == ticketPrices.end()) {
        return false;
    }
    const float drawn = engine::Random::Shared().Range(row->minimumPercentage, row->maximumPercentage);
    // Whole percents only: a draw of 4.6 gives 5.
    percentage = static_cast<float>(engine::RoundToInt(drawn));
    return true;
}

// --- The fleet of quick jobs ---

bool CompetitorInfoData::TryResolveQuickJobFleetEntry(const QuickJobFleetEntry& entry,
                                                      const garage::VehicleInfoSO& vehicles,
                                                      const CompetitorInfoItem*& company,
                                                      Ref<garage::VehicleSO>& model) const {
    model = nullptr;
    if (entry.busSkinTexturePath.empty() || !TryGetCompetitorInfo(entry.competitorName, company)) {
        // With an empty texture path the company lookup is skipped, so the caller's old pointer
        // has to be cleared here.
        company = nullptr;
        return false;
    }
    const auto skin =
        std::ranges::find(company->competitorSkins, entry.busSkinTexturePath, &CompetitorSkinData::skinTexturePath);
    // The company stays set when this last step fails, so callers must go by the return value and
    // not by the pointer.
    return skin != company->competitorSkins.end() && vehicles.TryGetTruckSO(skin->vehicleID, model);
}

std::vector<QuickJobFleetEntry> CompetitorInfoData::CollectFleetEntriesForClass(
    garage::BusType busType, const garage::VehicleInfoSO& vehicles) const {
    // Works on a copy, because the filter below would otherwise delete rows from the shared asset.
    // Without a fleet the result is empty.
    std::vector<QuickJobFleetEntry> fleet = quickJobFleet ? quickJobFleet->entries : std::vector<QuickJobFleetEntry>();
    std::erase_if(fleet, [&](const QuickJobFleetEntry& entry) {
        const CompetitorInfoItem* company = nullptr;
        Ref<garage::VehicleSO> model;
        // model may be read only after the entry has resolved, so the order of the two tests
        // matters.
        return !TryResolveQuickJobFleetEntry(entry, vehicles, company, model) || model->truckType != busType;
    });
    return fleet;
}

bool CompetitorInfoData::TryGetQuickJobFleetEntry(std::string_view competitorName, VehicleID vehicle,
                                                  const QuickJobFleetEntry*& entry) const {
    entry = nullptr;
    const CompetitorInfoItem* company = nullptr;
    if (!quickJobFleet || !TryGetCompetitorInfo(competitorName, company)) {
        return false;
    }
    // A company can have several paints for one model. The entry counts only if its own texture
    // belongs to a skin of that very model, and the first such entry wins.
    const auto found = std::ranges::find_if(quickJobFleet->entries, [&](const QuickJobFleetEntry& each) {
        return each.competitorName == competitorName && !each.busSkinTexturePath.empty() &&
               std::ranges::any_of(company->competitorSkins, [&](const CompetitorSkinData& skin) {
                   return skin.vehicleID == vehicle && skin.skinTexturePath == each.busSkinTexturePath;
               });
    });
    entry = found != quickJobFleet->entries.end() ? &*found : nullptr;
    return entry != nullptr;
}

// Gathers all problems instead of stopping at the first. One entry can add several: without a
// company name it is reported for that and again for not resolving.
bool CompetitorInfoData::ValidateQuickJobFleet(const garage::VehicleInfoSO& vehicles,
                                               std::vector<std::string>& problems) const {
    problems.clear();
    if (!quickJobFleet || quickJobFleet->entries.empty()) {
        problems.emplace_back("quickJobFleet is empty.");
        return false;
    }
    std::set<std::pair<std::string, std::string>> seen;
    for (std::size_t i = 0; i < quickJobFleet->entries.size(); ++i) {
        const QuickJobFleetEntry& entry = quickJobFleet->entries[i];
        const std::string label = engine::Format("quickJobFleet[{0}]", i);
        if (entry.competitorName.empty()) {
            problems.push_back(label + " has no competitor name.");
        }
        if (entry.busSkinTexturePath.empty()) {
            problems.push_back(label + " has no runtime texture.");
        }
        // emplace refuses a pair that is already there, so the first of two equal rows passes and
        // the second is reported.
        if (!seen.emplace(entry.competitorName, entry.busSkinTexturePath).second) {
            problems.push_back(label + " duplicates an earlier competitor/texture row.");
        }
        const CompetitorInfoItem* company = nullptr;
        Ref<garage::VehicleSO> model;
        if (!TryResolveQuickJobFleetEntry(entry, vehicles, company, model)) {
            problems.push_back(label + " ('" + entry.competitorName +
                               "') does not resolve to a competitor-owned texture and valid vehicle.");
        }
    }
    return problems.empty();
}

} // namespace jobs

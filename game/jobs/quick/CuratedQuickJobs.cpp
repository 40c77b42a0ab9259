/*
 * Turns routes made by hand into job cards for the board. The bindings asset pairs a route's index
 * with a company and a bus; FindRoute resolves that index, and CreateCards builds a card when
 * route and bus are found and the player hasn't finished the job yet. The index travels on in the
 * card as curatedSOIndex, the same number that is looked up among the finished jobs. IsEnabled is
 * a separate switch that CreateCards doesn't ask, so that is up to the caller.
 */
#include "game/jobs/quick/CuratedQuickJobs.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/companies/CompetitorInfoData.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/services/remote/ABTestingManager.h"
#include "game/world/routes/CuratedTerrainGeneration.h"

#include <algorithm>

using engine::Format;
using engine::Ref;

namespace jobs {

DATA_ASSET_CODE(CuratedBindingSO)

const CuratedBindingSO& CuratedBindingSO::Get() {
    return *engine::Resources::Load<CuratedBindingSO>("Jobs/CuratedJobs");
}

// The pointer leads into bindings itself, so it holds only until that vector changes. Among
// duplicates the first one wins.
const CuratedCardBinding* CuratedBindingSO::TryGetBinding(int indexData) const {
    const auto binding = std::ranges::find(bindings, indexData, &CuratedCardBinding::indexData);
    return binding != bindings.end() ? &*binding : nullptr;
}

// Both callers test the returned Ref itself to notice a missing route.
static Ref<world::CuratedTerrainGenerationSO> FindRoute(int indexData) {
    Ref<world::CuratedTerrainGenerationSO> route;
    world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(indexData, route);
    return route;
}

std::vector<std::string> CuratedBindingSO::Validate() const {
    std::vector<std::string> problems;
    for (const CuratedCardBinding& each : bindings) {
        const QuickJobFleetEntry* entry = nullptr;
        if (each.indexData < 1 || !FindRoute(each.indexData)) {
            problems.push_back(Format("[CuratedBindingSO] There is no route of indexData={0}.", each.indexData));
        }
        // The count includes the entry itself, so 1 is normal. Two bindings with index 7 give two
        // messages, one at each of them.
        if (std::ranges::count(bindings, each.indexData, &CuratedCardBinding::indexData) > 1) {
            problems.push_back(Format("[CuratedBindingSO] Duplicate indexData={0}.", each.indexData));
        }
        if (!CompetitorInfoData::Get().TryGetQuickJobFleetEntry(each.companyName, each.vehicleID, entry)) {
            problems.push_back(Format("[CuratedBindingSO] indexData={0}: '{1}' lends no {2}.", each.indexData,
                                      each.companyName, engine::ToText(each.vehicleID)));
        }
    }
    return problems;
}

bool CuratedQuickJobExtension::IsEnabled() const {
    bool isOn = true;
    services::ABTestingManager::Instance().TryGetValue("curated_quick_jobs_enabled", isOn, true);
    return isOn;
}

std::vector<JobLevelData> CuratedQuickJobExtension::CreateCards(const QuickJobConfigSO& config) const {
    const std::vector<std::int32_t>& finished = JobSaveData::Instance()->finishedCuratedJob;
    std::vector<JobLevelData> cards;
    for (const CuratedCardBinding& binding : CuratedBindingSO::Get().bindings) {
        const Ref<world::CuratedTerrainGenerationSO> route = FindRoute(binding.indexData);
        Ref<garage::VehicleSO> model;
        // A binding that can't be used is left out without a message; it is Validate that reports
        // missing routes.
        if (!route || std::ranges::count(finished, binding.indexData) > 0 ||
            !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(binding.vehicleID, model)) {
            continue;
        }
        JobLevelData& card = cards.emplace_back();
        card.curatedSOIndex = binding.indexData;
        card.noOfTerrains = static_cast<int>(route->curatedTerrainGenerationDatas.size());
        // Needs the noOfTerrains set just above, and goes by the table in force, so bands set from
        // afar can move a route to another length.
        card.distanceType = config.GetBandTable().Classify(card.noOfTerrains);
        card.reward =
            static_cast<float>(JobRewardUtils::ApplyRounding(static_cast<float>(route->levelReward), config.rounding));
        card.hasRestStop = route->needToVisitRestStop;
        card.needToSpawnFromDepot = route->needToSpawnFromDepot;
        card.quickJobContractorName = binding.companyName;
        card.quickJobTruck = binding.vehicleID;
        card.vehicleType = {model->truckType};
    }
    return cards;
}

} // namespace jobs

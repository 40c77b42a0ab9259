#include "game/jobs/contracts/ContractJobGenerationSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/contracts/ContractJobConfigSO.h"
#include "game/jobs/economy/JobRewardUtils.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/requirements/JobRequirementController.h"

#include <algorithm>
#include <tuple>

using company::HeadQuartersSaveData;
using engine::Format;
using engine::Random;
using engine::Ref;
using engine::Resources;
using engine::StoredSettings;
using foundation::GameDebug;

namespace jobs {

COMPONENT_CODE(ContractJobGenerationSystem)

ContractJobGenerationSystem& ContractJobGenerationSystem::Add(engine::SceneObject& object,
                                                              Ref<world::RouteInfo> routeInfo) {
    ContractJobGenerationSystem& generator = object.AddComponent<ContractJobGenerationSystem>();
    generator._routeInfo = routeInfo;
    return generator;
}

// --- When ---

void ContractJobGenerationSystem::WhenStarted() {
    const Board& board = JobSaveData::Instance()->jobLevelDatas;
    if (board.empty() || !std::ranges::all_of(board, [this](const JobLevelData& card) { return IsPlayable(card); })) {
        RefreshFreightJobs();
    }
}

// The map and the catalogue may have changed since.
bool ContractJobGenerationSystem::IsPlayable(const JobLevelData& card) const {
    Ref<garage::VehicleSO> model;
    return card.jobRequirementInfo && garage::GarageInfo::Get().truckInfo->TryGetTruckSO(card.quickJobTruck, model) &&
           JobWays::IsGood(card, ContractJobConfigSO::Get().bandTable, *_routeInfo);
}

void ContractJobGenerationSystem::RefreshFreightJobs() {
    const int masterLevel = career::PlayerData::Instance()->gameLevel;
    const Pool pool = BuildPool();
    Board board;
    for (const JobRequirementInfo& requirements : JobRequirementController().GetJobRequirements(masterLevel)) {
        if (JobLevelData card; TryCreateCard(requirements, pool, board, card)) {
            board.push_back(std::move(card));
        }
    }
    if (board.empty()) {
        GameDebug::LogWarning("[ContractJobGenerationSystem] Every slot failed to materialize — previous market kept.");
        return;
    }
    GameDebug::Log(Format("[ContractJobGenerationSystem] Final freight market: {0} cards, masterLevel={1}",
                          board.size(), masterLevel));
    JobSaveData::Instance()->jobLevelDatas = std::move(board);
    JobSaveData::Save();
}

// The ride may have taken it off the board already.
void ContractJobGenerationSystem::RemoveFreightJob() {
    JobSaveData::RemoveJob(StoredSettings::GetText("FreightJobID"));
    StoredSettings::DeleteKey("FreightJobID");
    StoredSettings::Save();
    const auto wishes = JobRequirementController().GetJobRequirements(career::PlayerData::Instance()->gameLevel);
    const auto open = std::ranges::find(wishes, false, &JobRequirementInfo::isLocked);
    Board& board = JobSaveData::Instance()->jobLevelDatas;
    if (JobLevelData card; open != wishes.end() && TryCreateCard(*open, BuildPool(), board, card)) {
        board.insert(board.begin(), std::move(card));
        JobSaveData::Save();
    }
}

// --- One card ---

ContractJobGenerationSystem::Pool ContractJobGenerationSystem::BuildPool() const {
    Pool pool = RegionJobPoolBuilder::Build(*_routeInfo, ContractJobConfigSO::Get().bandTable);
    std::erase_if(pool, [](const QuickJobPoolEntry& pair) {
        return !HeadQuartersSaveData::IsBranchOfficeBought(pair.source) &&
               !HeadQuartersSaveData::IsBranchOfficeBought(pair.destination);
    });
    return pool;
}

DistanceType ContractJobGenerationSystem::RollBand(int masterLevel) {
    float shortShare = 1.0f;
    float mediumShare = 0.0f;
    float longShare = 0.0f;
    Resources::Load<JobGenerationInputSO>("Jobs/Contracts")
        ->TryGetContractBandPercentages(masterLevel, shortShare, mediumShare, longShare);
    const float drawn = Random::Shared().Value();
    return drawn < shortShare                 ? DistanceType::Short
           : drawn < shortShare + mediumShare ? DistanceType::Medium
                                              : DistanceType::Long;
}

// What the offices cost that the player still lacks for this way.
static float GetMissingOffices(const QuickJobPoolEntry& pair) {
    float price = 0.0f;
    for (const world::TerrainID city : {pair.source, pair.destination}) {
        career::CityInfoData info;
        if (!HeadQuartersSaveData::IsBranchOfficeBought(city) && career::CityInfo::Get().TryGetCityInfo(city, info)) {
            price += info.buyingPrice;
        }
    }
    return price;
}

// What the player's buses are good for leads between his offices, or to where one costs least. The rest invites him to
// other places.
bool ContractJobGenerationSystem::TryCreateCard(const JobRequirementInfo& requirements, const Pool& pool,
                                                const Board& others, JobLevelData& card) const {
    std::vector<Ref<garage::VehicleSO>> models;
    if (pool.empty() || !garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(requirements.busType, models)) {
        return false;
    }
    const int masterLevel = career::PlayerData::Instance()->gameLevel;
    const DistanceType band = RollBand(masterLevel);
    Pool choice = pool;
    Random::Shared().Shuffle(choice);
    const auto getRank = [&](const QuickJobPoolEntry& pair) {
        const auto repeated = std::ranges::count_if(others, [&pair](const JobLevelData& card) {
            return card.sourceID == pair.source && card.destinationID == pair.destination;
        });
        return std::tuple(requirements.isLocked ? 0.0f : GetMissingOffices(pair), repeated, pair.band != band);
    };
    const QuickJobPoolEntry& pair = *std::ranges::min_element(choice, {}, getRank);
    JobWays::SetRoute(card, pair, *_routeInfo);
    const auto trip = TripEarningsCalculator::Calculate(*models.front(), {}, card.distanceInMeters / 1000.0f);
    if (!trip || trip->netFinal <= 0) {
        return false;
    }
    const foundation::MinMax<float>& spread = Resources::Load<JobGenerationInputSO>("Jobs/Contracts")->rewardMultiplier;
    card.jobType = JobType::Freight;
    card.hasRestStop = true;
    card.vehicleType = {requirements.busType};
    card.jobRequirementInfo = requirements;
    card.quickJobTruck =
        models[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(models.size())))]->vehicleID;
    card.reward = static_cast<float>(JobRewardUtils::RoundToNearestHundreds(
        static_cast<float>(trip->netFinal) * Random::Shared().Range(spread.minValue, spread.maxValue)));
    card.xpCount = career::LevelSystemSO::Get().GetCurrentSPRewardPerRide();
    card.durationInSeconds = world::RouteInfo::GetTravelTimeForDistance(card.distanceInMeters);
    return true;
}

} // namespace jobs

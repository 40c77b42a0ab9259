#include "game/jobs/quick/QuickJobGenerationSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/WeightedRandom.h"
#include "game/jobs/quick/QuickJobRewardEngine.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/world/routes/CuratedTerrainGeneration.h"

#include <algorithm>
#include <limits>
#include <ranges>

using namespace engine;
using foundation::GameDebug;
using garage::BusType;
using world::TerrainID;

namespace jobs {

COMPONENT_CODE(QuickJobGenerationSystem)

void QuickJobGenerationSystem::AnnounceStandIn() {
    Log::Info("QuickJobGenerationSystem is a stand-in: the board has one quick job for each length, and no offers.");
}

QuickJobGenerationSystem& QuickJobGenerationSystem::Add(SceneObject& object, Ref<world::RouteInfo> routeInfo) {
    QuickJobGenerationSystem& generator = object.AddComponent<QuickJobGenerationSystem>();
    generator._config = Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    generator._routeInfo = routeInfo;
    return generator;
}

// --- When ---

void QuickJobGenerationSystem::WhenStarted() {
    const Board& board = JobSaveData::Instance()->quickJobsData;
    if (IsHealthy(board)) {
        LogBoard(board);
    } else {
        RegenerateWholeBoard();
    }
}

void QuickJobGenerationSystem::RefreshQuickJobs() {
    const std::string playedId = StoredSettings::GetText("QuickJobID");
    StoredSettings::DeleteKey("QuickJobID");
    StoredSettings::Save();
    if (!TryReplaceSingleCard(playedId)) {
        RegenerateWholeBoard();
    }
}

bool QuickJobGenerationSystem::IsHealthy(const Board& board) const {
    return std::ranges::all_of(_config->categories,
                               [&](const QuickJobCategorySettings& settings) {
                                   return std::ranges::count(board, settings.category, &JobLevelData::distanceType) ==
                                          settings.cardCount;
                               }) &&
           std::ranges::all_of(board, [this](const JobLevelData& card) { return IsPlayable(card); });
}

// The map, the companies and the garage may have changed since.
bool QuickJobGenerationSystem::IsPlayable(const JobLevelData& card) const {
    const QuickJobFleetEntry* entry = nullptr;
    return JobWays::IsGood(card, _config->GetBandTable(), *_routeInfo) &&
           CompetitorInfoData::Get().TryGetQuickJobFleetEntry(card.quickJobContractorName, card.quickJobTruck, entry);
}

bool QuickJobGenerationSystem::TryReplaceSingleCard(const std::string& playedId) {
    Board& board = JobSaveData::Instance()->quickJobsData;
    const auto played = std::ranges::find(board, playedId, &JobLevelData::id);
    if (played == board.end() || !IsHealthy(board)) {
        return false;
    }
    Board others = board;
    others.erase(others.begin() + (played - board.begin()));
    JobLevelData card;
    if (!TryCreateCard(played->distanceType, others, card)) {
        return false;
    }
    *played = std::move(card);
    JobSaveData::Save();
    LogBoard(board);
    return true;
}

// An incomplete board never takes the place of the one before.
void QuickJobGenerationSystem::RegenerateWholeBoard() {
    Board board;
    for (const QuickJobCategorySettings& settings : _config->categories) {
        for (int i = 0; i < settings.cardCount; ++i) {
            if (JobLevelData card; TryCreateCard(settings.category, board, card)) {
                board.push_back(std::move(card));
            }
        }
    }
    if (std::ssize(board) != _config->GetTotalCardCount()) {
        GameDebug::LogError(Format("[QuickJobGenerationSystem] Strict city-band matching produced {0}/{1} cards. "
                                   "Returning an empty result so persistence keeps the previous complete board.",
                                   board.size(), _config->GetTotalCardCount()));
        return;
    }
    JobSaveData::Instance()->quickJobsData = std::move(board);
    JobSaveData::Save();
    LogBoard(JobSaveData::Instance()->quickJobsData);
}

void QuickJobGenerationSystem::LogBoard(const Board& board) {
    std::string text = Format("[QuickJobGenerationSystem] Board — {0} cards", board.size());
    for (const JobLevelData& card : board) {
        text += Format(" | {0}: {1} -> {2}, {3} tiles, {4:0} cash, {5} of {6}", ToText(card.distanceType),
                       ToText(card.sourceID), ToText(card.destinationID), card.noOfTerrains, card.reward,
                       ToText(card.quickJobTruck), card.quickJobContractorName);
    }
    Log::Info(text);
}

// --- One card ---

// The first ride pays within five minutes: it leads over tiles chosen for it, past no signals, in a small bus, and few
// people wait for it.
static bool IsFirstRide(DistanceType category) {
    return category == DistanceType::Short && career::PlayerData::Instance()->isFirstTime;
}

static bool TryGetFirstRide(const RegionJobPoolBuilder::Pool& pool, QuickJobPoolEntry& pair, int& level) {
    constexpr int firstRide = 3;
    Ref<world::CuratedTerrainGenerationSO> tiles;
    if (!world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(firstRide, tiles)) {
        return false;
    }
    const auto& way = tiles->curatedTerrainGenerationDatas;
    const auto found = std::ranges::find_if(pool, [&way](const QuickJobPoolEntry& each) {
        return each.source == way.front().terrainID && each.destination == way.back().terrainID;
    });
    if (found == pool.end()) {
        return false;
    }
    pair = *found;
    level = firstRide;
    return true;
}

bool QuickJobGenerationSystem::TryCreateCard(DistanceType category, const Board& others, JobLevelData& card) const {
    QuickJobPoolEntry pair;
    if (!TryPickPair(category, others, pair, card.curatedSOIndex) || !TryAssignQuickJobFleet(card, others)) {
        return false;
    }
    JobWays::SetRoute(card, pair, *_routeInfo);
    card.hasRestStop = _config->bandTable.ShouldHaveRestStop(pair.noOfTerrains);
    card.reward = static_cast<float>(
        QuickJobRewardEngine(*_config, QuickJobRewardMode::Tiered).ComputeTieredReward(category, pair.noOfTerrains));
    card.durationInSeconds = _config->RollFinishTimeSeconds(category);
    constexpr int soonAboard = 16;
    for (int tries = 0; IsFirstRide(category) && card.GetPassengerCount() > soonAboard && tries < 100; ++tries) {
        card.id = JobWays::NewJobId(); // which decides how many wait
    }
    return true;
}

static int CountSeats(const QuickJobFleetEntry& entry) {
    const garage::GarageInfo& garage = garage::GarageInfo::Get();
    const CompetitorInfoItem* company = nullptr;
    Ref<garage::VehicleSO> model;
    const garage::VehicleSeatsSO* seats = nullptr;
    const bool isKnown =
        CompetitorInfoData::Get().TryResolveQuickJobFleetEntry(entry, *garage.truckInfo, company, model) &&
        garage.vehicleSeatsInfo->TryGetVehicleSeatsSO(model->vehicleID, seats);
    return isKnown ? seats->GetTotalSeats() : std::numeric_limits<int>::max();
}

// One of the pairs that share the fewest cities with the rest of the board.
bool QuickJobGenerationSystem::TryPickPair(DistanceType category, const Board& others, QuickJobPoolEntry& pair,
                                           int& curatedRoute) const {
    RegionJobPoolBuilder::Pool pool = RegionJobPoolBuilder::Build(*_routeInfo, _config->bandTable);
    std::erase_if(pool, [&](const QuickJobPoolEntry& each) { return each.band != category; });
    if (pool.empty()) {
        GameDebug::LogWarning(Format("[QuickJobGenerationSystem] No measured city pair exists for {0} in the player's "
                                     "region. Cross-band fallback is disabled, so this card is not generated.",
                                     ToText(category)));
        return false;
    }
    if (IsFirstRide(category) && TryGetFirstRide(pool, pair, curatedRoute)) {
        return true;
    }
    const auto countShared = [&](const QuickJobPoolEntry& each) {
        int shared = 0;
        for (const JobLevelData& card : others) {
            for (const TerrainID city : {card.sourceID, card.destinationID}) {
                shared += city == each.source || city == each.destination;
            }
        }
        return shared;
    };
    Random::Shared().Shuffle(pool);
    pair = *std::ranges::min_element(pool, {}, countShared);
    return true;
}

// A bus of a class drawn by weight, and of a company that lends none yet where there is one.
bool QuickJobGenerationSystem::TryAssignQuickJobFleet(JobLevelData& card, const Board& others) const {
    QuickJobBusWeight drawn{BusType::Economy};
    foundation::WeightedRandom::TryPick(_config->busTypeWeights, [](const auto& row) { return row.weight; }, drawn);
    const CompetitorInfoData& companies = CompetitorInfoData::Get();
    const CompetitorInfoItem* company = nullptr;
    Ref<garage::VehicleSO> model;
    std::vector<QuickJobFleetEntry> fleet = companies.quickJobFleet->entries;
    std::erase_if(fleet, [&](const QuickJobFleetEntry& entry) {
        return !companies.TryResolveQuickJobFleetEntry(entry, *garage::GarageInfo::Get().truckInfo, company, model) ||
               model->truckType != drawn.busType;
    });
    if (fleet.empty()) {
        GameDebug::LogWarning(Format("[QuickJobGenerationSystem] No valid quick-job fleet entry for {0} (or Economy "
                                     "fallback). Card was not generated.",
                                     ToText(drawn.busType)));
        return false;
    }
    if (IsFirstRide(card.distanceType)) {
        const int fewest = std::ranges::min(fleet | std::views::transform(CountSeats));
        std::erase_if(fleet, [&](const QuickJobFleetEntry& each) { return CountSeats(each) > fewest; });
    }
    Random::Shared().Shuffle(fleet);
    const QuickJobFleetEntry& entry = *std::ranges::min_element(fleet, {}, [&](const QuickJobFleetEntry& each) {
        return std::ranges::count(others, each.competitorName, &JobLevelData::quickJobContractorName);
    });
    companies.TryResolveQuickJobFleetEntry(entry, *garage::GarageInfo::Get().truckInfo, company, model);
    card.quickJobTruck = model->vehicleID;
    card.quickJobContractorName = entry.competitorName;
    card.vehicleType = {model->truckType};
    _config->RollLoanerStartState(card);
    return true;
}

} // namespace jobs

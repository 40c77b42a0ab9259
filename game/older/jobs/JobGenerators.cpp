/*
 * Makes job boards in two ways, by the player's level or around one state, and offers both through
 * a table of function pointers. Contracts go from demands through length targets to a
 * ContractMaker, which fills one card at a time and is given the cards already on the board. Quick
 * jobs are picked from a ready pool or filled one by one by a QuickJobMaker. Ads are set last,
 * once the cards of a board are settled. Player level, preferred state and headquarters come from
 * shared save data.
 */
#include "game/older/jobs/JobGenerators.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/contracts/ContractAds.h"
#include "game/jobs/contracts/ContractMaker.h"
#include "game/jobs/quick/AdJobDecorator.h"
#include "game/jobs/quick/QuickJobMaker.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/requirements/JobRequirementController.h"
#include "game/jobs/rules/JobLengthRule.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>
#include <map>

using namespace jobs;
using world::RouteInfo;
using world::StateID;
using world::TerrainID;

namespace older {

using Board = BoardGenerator::Board;
using Pool = RegionJobPoolBuilder::Pool;
using Lengths = std::map<JobLength, int>; // how many jobs there should be of each

// The table is built on the first call and then kept, so the returned reference stays valid.
const std::vector<BoardGenerator>& GetJobGenerators() {
    static const std::vector<BoardGenerator> generators{
        {"By level", &BusJobGenerationSystem::GetNewQuickJobs, &BusJobGenerationSystem::GetNewContractJobs},
        {"By state", &NewJobGenerationSystem::GetNewQuickJobs, &NewJobGenerationSystem::GetNewFreightMarketJobs}};
    return generators;
}

static const QuickJobConfigSO& GetQuickJobs() { return *engine::Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs"); }

static JobLength GetLength(const JobLevelData& card) { return JobLengthRule::Classify(card.noOfTerrains); }

// The length that lacks most; the shorter one of two.
static JobLength PickLengthToFill(const Lengths& targets, const Board& board) {
    // Deficit is the target less the cards of that length on the board. With targets of 2 short, 1
    // medium and 1 long, an empty board gives 2, 1, 1 and picks short; one short card leaves 1, 1,
    // 1, and the first of equals is short again; then 0, 1, 1 picks medium, and long comes last.
    const auto getDeficit = [&board](const auto& target) {
        return target.second - std::ranges::count(board, target.first, &GetLength);
    };
    return std::ranges::max_element(targets, {}, getDeficit)->first;
}

// --- By level ---

static void KeepOneAd(Board& board) {
    // Cards may come with an ad already, so reward and mark are first taken back on each one. The
    // decorator then starts from plain rewards.
    for (JobLevelData& card : board) {
        card.reward = card.GetRewardWithoutAd();
        card.isAdJob = false;
    }
    const QuickJobConfigSO& config = GetQuickJobs();
    AdJobDecorator::Apply(board, config.GetAdRewardFor(QuickJobRewardMode::Tiered), config.rounding);
}

Board BusJobGenerationSystem::GetNewQuickJobs(RouteInfo& map) {
    constexpr std::size_t cardCount = 4;
    static const Lengths targets{{JobLength::Short, 2}, {JobLength::Medium, 1}, {JobLength::Long, 1}};
    Board all = QuickJobMaker(GetQuickJobs(), map).GetNewQuickJobs(CuratedQuickJobExtension());
    Board board;
    // Up to three cards made by hand come first, and they count towards the length targets too.
    // After them, or for the last place, a card of the length that lacks most is sought among the
    // others. The loop ends early if the pool runs out, so the board can be shorter than four.
    while (board.size() < cardCount && !all.empty()) {
        const bool isLast = board.size() + 1 == cardCount; // which isn't made by hand, so that it can be the ad job
        auto next = std::ranges::find_if(
            all, [isLast](const JobLevelData& card) { return card.curatedSOIndex >= 0 && !isLast; });
        if (next == all.end()) {
            next = std::ranges::find_if(all, [length = PickLengthToFill(targets, board)](const JobLevelData& card) {
                return GetLength(card) == length && card.curatedSOIndex < 0;
            });
        }
        // If neither search found a card, the first one left is taken whatever its length. This
        // keeps the iterator valid for the two lines below and shrinks the pool in each round.
        next = next != all.end() ? next : all.begin();
        board.push_back(std::move(*next));
        all.erase(next);
    }
    KeepOneAd(board);
    return board;
}

// Of so many contracts, by the shares of the player's level.
static Lengths ComputeContractTargets(int count) {
    float shortShare = 0.5f;
    float mediumShare = 0.0f;
    float longShare = 1.0f / 6.0f;
    engine::Resources::Load<JobGenerationInputSO>("Jobs/Contracts")
        ->TryGetContractBandPercentages(career::PlayerData::Instance()->gameLevel, shortShare, mediumShare, longShare);
    // Medium gets what the other two leave, not its own share, so that rounding doesn't lose a
    // contract. With the starting shares and 6 contracts, short gets 3, long 1 and medium 6 - 3 -
    // 1 = 2. Long is at least 1 and medium at least 0, even for a count of 0.
    const int shortCount = engine::RoundToInt(shortShare * static_cast<float>(count));
    const int longCount = std::max(1, engine::RoundToInt(longShare * static_cast<float>(count)));
    return {{JobLength::Short, shortCount},
            {JobLength::Medium, std::max(0, count - shortCount - longCount)},
            {JobLength::Long, longCount}};
}

static bool TryMakeContract(const ContractMaker& maker, const JobRequirementInfo& demand, const Board& others,
                            JobLevelData& card) {
    std::vector<engine::Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(demand.busType, models);
    // The card is reset for each try, so nothing of an earlier draw stays on it. The first model
    // that fits the demand becomes its truck; without a model the maker isn't asked at all.
    card = {};
    card.jobRequirementInfo = demand;
    card.quickJobTruck = models.empty() ? garage::VehicleID::None : models.front()->vehicleID;
    return !models.empty() && maker.TryReplaceCard(card, others);
}

// Lengths are drawn: after some draws another one will do.
static void AddContract(const ContractMaker& maker, const JobRequirementInfo& demand, JobLength length, Board& board) {
    constexpr int draws = 12;
    JobLevelData card;
    bool isMade = false;
    // Ends at the first card of the wanted length. After twelve draws the last card is taken in
    // another length, and PickLengthToFill makes up for it with the next demand.
    for (int i = 0; i < draws && (!isMade || GetLength(card) != length); ++i) {
        isMade = TryMakeContract(maker, demand, board, card);
    }
    if (isMade) {
        board.push_back(std::move(card));
    }
}

static Board MakeContracts(const ContractMaker& maker, std::vector<JobRequirementInfo> demands) {
    // Demands that aren't locked come first and so get the first choice of lengths; within both
    // groups the order stays. The list is taken by value because it is reordered here.
    std::ranges::stable_partition(demands, [](const JobRequirementInfo& demand) { return !demand.isLocked; });
    const Lengths targets = ComputeContractTargets(static_cast<int>(demands.size()));
    Board board;
    for (const JobRequirementInfo& demand : demands) {
        AddContract(maker, demand, PickLengthToFill(targets, board), board);
    }
    return board;
}

static std::vector<JobRequirementInfo> GetDemands() {
    return JobRequirementController().GetJobRequirements(career::PlayerData::Instance()->gameLevel);
}

// Few offices have no long way between them: then the shortest contract leads far beyond them.
static void EnsureAtLeastOneLongJob(RouteInfo& map, Board& board) {
    // An empty board must leave here, since there would be no shortest card to refer to below.
    if (board.empty() || std::ranges::count(board, JobLength::Long, &GetLength) > 0) {
        return;
    }
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    Pool ways = RegionJobPoolBuilder::Build(map, config.bandTable);
    // With nothing but long ways in its pool, the maker can't draw a short one again for this
    // card.
    std::erase_if(ways, [](const QuickJobPoolEntry& way) { return way.band != DistanceType::Long; });
    JobLevelData& shortest = *std::ranges::min_element(board, {}, &JobLevelData::noOfTerrains);
    ContractMaker(config, map, std::move(ways)).TryReplaceCard(shortest, board);
}

Board BusJobGenerationSystem::GetNewContractJobs(RouteInfo& map) {
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    Board board = MakeContracts(ContractMaker(config, map), GetDemands());
    EnsureAtLeastOneLongJob(map, board);
    // Ads come after the long job is ensured, because that step may still replace a card.
    ContractAds::Apply(board, config, ContractMaker::GetJobLoadBandClass());
    return board;
}

// --- By state ---

static StateID GetState(TerrainID city, RouteInfo& map) {
    world::CityID id{};
    const world::State* state = nullptr;
    const bool isKnown = map.TryGetCityId(city, id) && world::RegionSO::Get().TryGetState(static_cast<int>(id), state);
    return isKnown ? static_cast<StateID>(state->stateID) : StateID::Default;
}

static StateID GetPreferredState(RouteInfo& map) {
    // The wish counts only with a bought permit; otherwise the state of the headquarters is used.
    const StateID wish = JobSaveData::Instance()->prefferdState;
    return career::StatePermitData::IsStatePermitBought(wish)
               ? wish
               : GetState(company::HeadQuartersSaveData::Instance()->headQuartersID, map);
}

// Between the cities of the state, or from them to others.
static Pool GetStateWays(RouteInfo& map, const JobBandTable& bands, bool isInterState) {
    const StateID state = GetPreferredState(map);
    Pool ways = RegionJobPoolBuilder::Build(map, bands);
    // A way must start in the state. For work between states a destination inside gives false !=
    // true and is removed, while one outside gives true != true and stays; for work within the
    // state it is the other way round.
    std::erase_if(ways, [&](const QuickJobPoolEntry& way) {
        return GetState(way.source, map) != state || (GetState(way.destination, map) != state) != isInterState;
    });
    return ways;
}

Board NewJobGenerationSystem::GetNewQuickJobs(RouteInfo& map) {
    constexpr std::size_t cardCount = 6;
    const QuickJobConfigSO& config = GetQuickJobs();
    const Pool ways = GetStateWays(map, config.GetBandTable(), false);
    const QuickJobMaker maker(config, map, ways);
    Board board;
    while (board.size() < cardCount && !ways.empty()) {
        JobLevelData card;
        // The way is drawn for its band alone, so bands with many ways come up more often: if 2 of
        // 10 ways are long, a long card is asked for in about 2 of 10 draws.
        card.distanceType =
            ways[static_cast<std::size_t>(engine::Random::Shared().Range(0, static_cast<int>(ways.size())))].band;
        if (!maker.TryReplaceCard(card, board)) {
            // One card that can't be made gives up the whole board, so callers get six cards or
            // none.
            return {};
        }
        board.push_back(std::move(card));
    }
    KeepOneAd(board);
    return board;
}

Board NewJobGenerationSystem::GetNewFreightMarketJobs(RouteInfo& map) {
    constexpr std::size_t interStateShare = 4; // one of so many
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    std::vector<JobRequirementInfo> demands = GetDemands();
    // Whole-number division: of 10 demands 2 lead to other states and 8 stay inside, and with
    // fewer than four none leads out. Both parts get their own length targets and their own order
    // of locked and unlocked demands.
    const auto border = demands.begin() + static_cast<std::ptrdiff_t>(demands.size() / interStateShare);
    Board board =
        MakeContracts(ContractMaker(config, map, GetStateWays(map, config.bandTable, true)), {demands.begin(), border});
    std::ranges::move(
        MakeContracts(ContractMaker(config, map, GetStateWays(map, config.bandTable, false)), {border, demands.end()}),
        std::back_inserter(board));
    ContractAds::Apply(board, config, ContractMaker::GetJobLoadBandClass());
    return board;
}

} // namespace older

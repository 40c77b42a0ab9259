/*
 * Fills the contract board with cards that match the player's offices, buses and level. The
 * constructor sorts the ways into two pools once, so an office bought afterwards counts only in a
 * new object. For a board, each requirement slot goes through TryCreateCard, which draws a way,
 * prices it and picks the bus to show. The cards made so far are passed along, so that new ones
 * spread over other ways. Permit filter and advertisements then work on the whole board, while a
 * single replacement takes the same path through TryCreateCard.
 */
#include "game/jobs/contracts/ContractMaker.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/places/CityInfo.h"
#include "game/career/player/PlayerData.h"
#include "game/company/CompanyDeals.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/helpers/Numbers.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/contracts/ContractAds.h"
#include "game/jobs/economy/TripEarningsCalculator.h"
#include "game/jobs/quick/AdJobDecorator.h"
#include "game/jobs/requirements/JobRequirementController.h"

#include <algorithm>
#include <limits>
#include <tuple>

using company::HeadQuartersSaveData;
using engine::Format;
using engine::Random;
using engine::Ref;
using engine::ToText;
using foundation::GameDebug;
using garage::BusType;

namespace jobs {

// What the offices cost that the player still lacks for this way.
static float GetMissingOffices(const QuickJobPoolEntry& way) {
    // Stays 0 when both ends have an office. A city without info adds nothing to the sum.
    float price = 0.0f;
    for (const world::TerrainID city : {way.source, way.destination}) {
        career::CityInfoData info;
        if (!HeadQuartersSaveData::IsBranchOfficeBought(city) && career::CityInfo::Get().TryGetCityInfo(city, info)) {
            price += info.buyingPrice;
        }
    }
    return price;
}

ContractMaker::ContractMaker(const ContractJobConfigSO& config, world::RouteInfo& routeInfo)
    : ContractMaker(config, routeInfo, RegionJobPoolBuilder::Build(routeInfo, config.bandTable)) {}

// Config and route info are kept as references, so both must outlive this object.
ContractMaker::ContractMaker(const ContractJobConfigSO& config, world::RouteInfo& routeInfo, Pool ways)
    : _config(config), _routeInfo(routeInfo), _pool(std::move(ways)) {
    // Every way that stays lacks one office at most, so the prices compared below are 0 or that of
    // a single office.
    std::erase_if(_pool, [](const QuickJobPoolEntry& way) {
        return !HeadQuartersSaveData::IsBranchOfficeBought(way.source) &&
               !HeadQuartersSaveData::IsBranchOfficeBought(way.destination);
    });
    // One pass keeps all ways that share the lowest price. With 500, 300, 300 the list restarts at
    // the first 300 and ends with two ways; a 0 after them would clear it again. Starting from the
    // largest float lets the first way in, so _ownPool has an entry whenever _pool has one.
    // TryCreateCard depends on that.
    float lowest = std::numeric_limits<float>::max();
    for (const QuickJobPoolEntry& way : _pool) {
        const float missing = GetMissingOffices(way);
        if (missing < lowest) {
            lowest = missing;
            _ownPool.clear();
        }
        if (missing == lowest) {
            _ownPool.push_back(way);
        }
    }
}

// The set is sorted, so its last element is the greatest value. This makes the order of BusType
// matter: better classes must come later.
BusType ContractMaker::GetJobLoadBandClass() {
    const std::set<BusType> classes = OwnedBuses().GetClasses();
    return classes.empty() ? BusType::None : *classes.rbegin();
}

static void ApplyStatePermitFilter(ContractMaker::Board& board) {
    const std::vector<world::StateID> permitted = career::StatePermitData::GetPermitedStates();
    if (permitted.empty()) {
        GameDebug::LogWarning("[ContractJobGenerationSystem] Permit filter enabled but the player owns zero permits — "
                              "filter skipped so the market isn't emptied.");
        return;
    }
    // Looks at the state of the card itself, and runs after all cards are made, so the board can
    // end up smaller than the number of slots.
    const std::size_t removed =
        std::erase_if(board, [](const JobLevelData& card) { return !company::CompanyDeals::HasPermit(card.stateID); });
    if (removed > 0) {
        GameDebug::Log(Format("[ContractJobGenerationSystem] Permit filter removed {0} jobs outside the {1} permitted "
                              "states.",
                              removed, permitted.size()));
    }
}

ContractMaker::Board ContractMaker::GetNewContractJobs() const {
    const int masterLevel = career::PlayerData::Instance()->gameLevel;
    // A player without a bus gets None here and is raised to Economy, so the slots below are still
    // asked for a real class.
    const BusType best = std::max(GetJobLoadBandClass(), BusType::Economy);
    Board board;
    if (_pool.empty()) {
        GameDebug::Log("[ContractJobGenerationSystem] No bought branch offices — nothing to generate.");
        return board;
    }
    int playable = 0;
    for (const JobRequirementInfo& slot : JobRequirementController().GetJobRequirements(masterLevel, _config, best)) {
        // With a target of 3, five open slots and two locked ones, the first three open slots draw
        // from _ownPool and the other four from _pool. A slot whose card fails isn't counted, so
        // the next open one takes its place.
        const bool isForNow = !slot.isLocked && playable < _config.playableJobTarget;
        if (JobLevelData card; TryCreateCard(slot, isForNow ? _ownPool : _pool, board, card)) {
            board.push_back(std::move(card));
            playable += isForNow;
        }
    }
    if (_config.filterByStatePermits) {
        ApplyStatePermitFilter(board);
    }
    // Comes after the permit filter, so that no advertisement goes to a card that is about to be
    // removed.
    ContractAds::Apply(board, _config, best);
    GameDebug::Log(Format("[ContractJobGenerationSystem] Final freight market: {0} cards (playable {1}), for {2}, "
                          "masterLevel={3}",
                          board.size(), playable, ToText(best), masterLevel));
    return board;
}

bool ContractMaker::TryReplaceCard(JobLevelData& card, const Board& others) const {
    JobLevelData made;
    // The order of the checks matters: the requirements are dereferenced only when they exist, and
    // a filled _pool guarantees the filled _ownPool that TryCreateCard needs. The new card is
    // built apart, so on failure the old one stays as it was.
    if (!card.jobRequirementInfo || _pool.empty() || !TryCreateCard(*card.jobRequirementInfo, _ownPool, others, made)) {
        return false;
    }
    // Overwrites the model that TryCreateCard has just drawn, so the replacement shows the same
    // bus as before.
    made.quickJobTruck = card.quickJobTruck;
    if (card.isAdJob) {
        AdJobDecorator::MakeAd(made, others, _config.adReward, _config.rounding);
    }
    card = std::move(made);
    return true;
}

// --- One card ---

// Of the length that is drawn for the class, where there is such a way, and not where another one leads already.
bool ContractMaker::TryCreateCard(const JobRequirementInfo& requirements, const Pool& pool, const Board& others,
                                  JobLevelData& card) const {
    const DistanceType band = _config.RollBandForClass(requirements.busType);
    // A copy, because the pool is shared by all cards and must keep its order. Shuffling decides
    // between equals: min_element returns the first of the lowest ranks, which would otherwise be
    // the same way each time.
    Pool choice = pool;
    Random::Shared().Shuffle(choice);
    const auto getRank = [&](const QuickJobPoolEntry& way) {
        const auto repeated = std::ranges::count_if(others, [&way](const JobLevelData& other) {
            return other.sourceID == way.source && other.destinationID == way.destination;
        });
        // Tuples compare from the left and false is less than true, so the length outweighs
        // repetition: a way of the drawn band with two cards, (false, 2), beats a fresh one of
        // another band, (true, 0). If no way has the band, the least repeated one wins. The way
        // back counts as a different way.
        return std::tuple(way.band != band, repeated);
    };
    // The pool must not be empty, as the result is dereferenced unchecked. The route has to be set
    // before the reward, which is worked out from its distance. When the reward fails, the card is
    // left half filled and callers drop it.
    JobWays::SetRoute(card, *std::ranges::min_element(choice, {}, getRank), _routeInfo);
    if (!TrySetReward(requirements.busType, card)) {
        return false;
    }
    card.jobType = JobType::Freight;
    card.hasRestStop = true; // all contracts have one
    card.needToSpawnFromDepot = true;
    card.vehicleType = {requirements.busType};
    card.jobRequirementInfo = requirements;
    // Needs at least one model of the class, which the successful TrySetReward above has proved.
    card.quickJobTruck = PickModel(requirements.busType);
    card.xpCount = career::LevelSystemSO::Get().GetCurrentSPRewardPerRide();
    card.durationInSeconds = world::RouteInfo::GetTravelTimeForDistance(card.distanceInMeters);
    return true;
}

// What a plain bus of the class would earn there, more or less.
bool ContractMaker::TrySetReward(BusType busType, JobLevelData& card) const {
    std::vector<Ref<garage::VehicleSO>> models;
    garage::GarageInfo::Get().truckInfo->TryGetTruckSOList(busType, models);
    const auto trip = models.empty()
                          ? std::nullopt
                          : TripEarningsCalculator::TryCalculate(*models.front(), {}, card.distanceInMeters / 1000.0f);
    // A class without models, a failed calculation and a trip that earns nothing all end here, so
    // no card offers zero or negative pay.
    if (!trip || trip->netFinal <= 0) {
        GameDebug::LogWarning(Format("[ContractJobGenerationSystem] Ideal-net reward could not be computed for "
                                     "busType={0}. Jobs of this class are SKIPPED this refresh.",
                                     ToText(busType)));
        return false;
    }
    // Rounding comes after the random factor, so that the final figure is the round one.
    card.reward = static_cast<float>(JobRewardUtils::ApplyRounding(
        static_cast<float>(trip->netFinal) * _config.GetRandomRewardMultiplier(), _config.rounding));
    return true;
}

// The bus that the card shows to whoever has none of the class. The plainest one is the most common, less so for the
// experienced.
garage::VehicleID ContractMaker::PickModel(BusType busType) {
    constexpr float percentAtFirst = 80.0f;
    constexpr float percentAtNextClass = 50.0f;
    const garage::VehicleInfoSO& catalogue = *garage::GarageInfo::Get().truckInfo;
    std::vector<Ref<garage::VehicleSO>> models;
    catalogue.TryGetTruckSOList(busType, models);
    int nextLevel = 0;
    catalogue.TryGetNextBusClassLevel(busType, nextLevel);
    // The chance of the plainest model falls evenly between the two levels. For a class from level
    // 5 with the next at 11, a player at level 8 is halfway and gets 65 percent; below 5 it stays
    // at 80, above 11 at 50.
    const float percent = foundation::RemapClamped(static_cast<float>(career::PlayerData::Instance()->gameLevel),
                                                   static_cast<float>(catalogue.GetRequiredLevelFor(busType)),
                                                   static_cast<float>(nextLevel), percentAtFirst, percentAtNextClass);
    Random& random = Random::Shared();
    const int last = static_cast<int>(models.size()) - 1;
    // A single model is taken without a draw. Otherwise the rest share what is left evenly: with
    // four models and 65 percent, indices 1 to 3 get about 11.7 percent each. The bound is last +
    // 1 because the upper end is excluded.
    return models[static_cast<std::size_t>(
                      last < 1 || random.Range(0.0f, 100.0f) < percent ? 0 : random.Range(1, last + 1))]
        ->vehicleID;
}

} // namespace jobs

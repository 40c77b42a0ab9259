/*
 * Fills a board of job cards, one distance category after another, or makes a single card to take
 * another's place. City pairs from a pool prepared once in the constructor get a route and a bus,
 * then a reward, and the ad step comes last. The pickers of pairs and buses are handed the cards
 * placed so far and lean towards cities and companies that occur least among them, so the order in
 * which cards are added shapes the result. A step that can't succeed returns false or an empty
 * board to its caller, and GetNewQuickJobs drops a board of the wrong size whole.
 */
#include "game/jobs/quick/QuickJobMaker.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/structures/WeightedRandom.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/quick/AdJobDecorator.h"
#include "game/world/routes/CuratedTerrainGeneration.h"

#include <algorithm>
#include <limits>
#include <ranges>

using engine::Format;
using engine::Random;
using engine::Ref;
using engine::ToText;
using foundation::GameDebug;
using garage::BusType;
using world::TerrainID;

namespace jobs {

// Delegates to the constructor below with a pool built from the route info and the band table, so
// both ways in get the same clamping of tiles.
QuickJobMaker::QuickJobMaker(const QuickJobConfigSO& config, world::RouteInfo& routeInfo, QuickJobRewardMode mode)
    : QuickJobMaker(config, routeInfo, RegionJobPoolBuilder::Build(routeInfo, config.GetBandTable()), mode) {}

// Config and route info are kept as references and must outlive the maker. The ways are moved into
// _pool, so the body works on _pool and no longer on the parameter.
QuickJobMaker::QuickJobMaker(const QuickJobConfigSO& config, world::RouteInfo& routeInfo,
                             RegionJobPoolBuilder::Pool ways, QuickJobRewardMode mode)
    : _config(config), _routeInfo(routeInfo), _mode(mode), _rewards(config, mode), _pool(std::move(ways)) {
    // Brings each tile count into the configured range: with limits 3 and 12, a way of 15 tiles
    // counts as 12. The band of the way stays as it was, and TryPickPair filters by that band, not
    // by the tiles.
    for (QuickJobPoolEntry& way : _pool) {
        way.noOfTerrains =
            engine::Clamp(way.noOfTerrains, config.GetEffectiveMinTerrains(), config.GetEffectiveMaxTerrains());
    }
}

// --- Boards ---

QuickJobMaker::Board QuickJobMaker::GetNewQuickJobs(const IJobCardExtension& extension) const {
    // A disabled extension counts as one without cards. Taking the smaller of the two sizes means
    // that resize can only cut the list and never pads it with blank cards.
    Board curated = extension.IsEnabled() ? extension.CreateCards(_config) : Board();
    curated.resize(std::min(curated.size(), static_cast<std::size_t>(_config.maxExtensionCardCount)));
    Board board;
    // The board so far goes in as the others, so each category avoids the cities and companies of
    // those before it. The order of the categories in the config therefore matters, also for which
    // one gets the job from home.
    for (const QuickJobCategorySettings& settings : _config.categories) {
        std::ranges::move(CreateCategory(settings, curated, board), std::back_inserter(board));
    }
    // A category that couldn't be filled comes back empty, which leaves the board short here.
    // Nothing partial leaves this method.
    if (std::ssize(board) != _config.GetTotalCardCount()) {
        GameDebug::LogError(Format("[QuickJobGenerationSystem] Strict city-band matching produced {0}/{1} cards. "
                                   "Returning an empty result so persistence keeps the previous complete board.",
                                   board.size(), _config.GetTotalCardCount()));
        return {};
    }
    return board;
}

// At least one of a length isn't made by hand, so that there is one to become an ad job.
QuickJobMaker::Board QuickJobMaker::CreateCategory(const QuickJobCategorySettings& settings, const Board& curated,
                                                   const Board& others) const {
    // A negative count is taken as 0 before the cast, which would otherwise turn it into a huge
    // unsigned number.
    const auto count = static_cast<std::size_t>(std::max(settings.cardCount, 0));
    Board cards;
    // Holds the rest of the board and this category's own cards, so that the pickers also spread
    // cities and companies within the category. The add function keeps it in step with cards.
    Board all = others;
    const auto add = [&](JobLevelData card) {
        all.push_back(card);
        cards.push_back(std::move(card));
    };
    // Goes first, while the category is still empty, so it takes one of the counted slots. If it
    // can't be made, the loops below fill that slot like any other.
    if (JobLevelData card; settings.category == DistanceType::Short && career::PlayerData::Instance()->isFirstTime &&
                           TryCreateFirstRide(all, card)) {
        add(std::move(card));
    }
    // One slot is held back for a filler card: with a count of 3, curated cards are placed while
    // there are 0 or 1 cards, so the third slot stays free. A first ride uses up one of those two
    // places. Work is done on a copy, because the curated list is shared by all categories.
    for (const JobLevelData& each : curated) {
        JobLevelData card = each;
        if (card.distanceType == settings.category && cards.size() + 1 < count && TryPlaceCuratedCard(all, card)) {
            add(std::move(card));
        }
    }
    // One filler card that fails gives up the whole category, cards already placed included, and
    // with it the board.
    while (cards.size() < count) {
        JobLevelData card;
        if (!TryCreateFillerCard(settings.category, all, card)) {
            return {};
        }
        add(std::move(card));
    }
    // Rewards are set before the ad step, so that the decorator gets cards which already have
    // their normal pay.
    SetRewards(settings.category, cards);
    // Runs at least once, even where the config asks for 0 ads.
    for (int i = 0; i < std::max(1, _config.GetEffectiveAdsPerCategory()); ++i) {
        AdJobDecorator::Apply(cards, _config.GetAdRewardFor(_mode), _config.rounding);
    }
    return cards;
}

// The new card is built in a board of one, because SetRewards works on boards. The old card is
// overwritten at the very end, so on failure it is unchanged. It also supplies the length and
// whether the new one must be an ad job.
bool QuickJobMaker::TryReplaceCard(JobLevelData& card, const Board& others) const {
    Board made(1);
    if (!TryCreateFillerCard(card.distanceType, others, made.front())) {
        return false;
    }
    SetRewards(card.distanceType, made);
    if (card.isAdJob) {
        // The ad step is given just the cards of the same length to compare with, while the
        // pickers above had looked at the entire board.
        Board sameLength = others;
        std::erase_if(sameLength, [&](const JobLevelData& each) { return each.distanceType != card.distanceType; });
        AdJobDecorator::MakeAd(made.front(), sameLength, _config.GetAdRewardFor(_mode), _config.rounding);
    }
    card = std::move(made.front());
    return true;
}

// --- One card ---

// The first ride pays within five minutes: it leads over tiles chosen for it, past no signals, in a small bus, and few
// people wait for it.
bool QuickJobMaker::TryCreateFirstRide(const Board& others, JobLevelData& card) const {
    // This number both selects the tile set and is stored on the card as curatedSOIndex, so the
    // two have to stay the same.
    constexpr int firstRide = 3;
    constexpr int soonAboard = 16;
    Ref<world::CuratedTerrainGenerationSO> tiles;
    if (!world::CuratedTerrainGenerationInfo::Load()->TryGetCuratedTerrainGenerationSOByIndexData(firstRide, tiles)) {
        return false;
    }
    const auto& way = tiles->curatedTerrainGenerationDatas;
    // The tiles must run between two cities that the pool has as a pair, in the same direction.
    // The search covers all bands, and without a match there is no first ride.
    const auto pair = std::ranges::find_if(_pool, [&way](const QuickJobPoolEntry& each) {
        return each.source == way.front().terrainID && each.destination == way.back().terrainID;
    });
    if (pair == _pool.end() || !TryAssignQuickJobFleet(card, others, true)) {
        return false;
    }
    // The route goes in before the finish time, which is drawn for the distanceType of the card.
    JobWays::SetRoute(card, *pair, _routeInfo);
    card.curatedSOIndex = firstRide;
    card.durationInSeconds = _config.RollFinishTimeSeconds(card.distanceType);
    // Passenger numbers follow from the id, so a new id is a new draw. A bus of 20 seats gets 8 to
    // 18 people and soon falls to 16 or fewer, but one of 50 seats never has fewer than 20. The
    // cap of 100 tries ends the loop then, and the last id stays.
    for (int tries = 0; card.GetPassengerCount() > soonAboard && tries < 100; ++tries) {
        card.id = JobWays::NewJobId(); // which decides how many wait
    }
    return true;
}

// Makes a card from nothing but the pool and the fleet. The pair is picked before the bus, and
// either one failing ends it. DrawStop comes after SetRoute because it looks up the band by the
// distanceType of the card.
bool QuickJobMaker::TryCreateFillerCard(DistanceType category, const Board& others, JobLevelData& card) const {
    QuickJobPoolEntry pair;
    if (!TryPickPair(category, others, pair) || !TryAssignQuickJobFleet(card, others)) {
        return false;
    }
    JobWays::SetRoute(card, pair, _routeInfo);
    DrawStop(card);
    card.durationInSeconds = _config.RollFinishTimeSeconds(category);
    return true;
}

// It keeps the tiles of its own route, and counts as far as any other ride between its cities.
bool QuickJobMaker::TryPlaceCuratedCard(const Board& others, JobLevelData& card) const {
    QuickJobPoolEntry pair;
    if (!TryPickPair(card.distanceType, others, pair)) {
        return false;
    }
    // SetRoute brings the tile count of the picked pair, so the card's own count is put aside and
    // written back afterwards.
    const int tiles = card.noOfTerrains;
    JobWays::SetRoute(card, pair, _routeInfo);
    card.noOfTerrains = tiles;
    // Other cards get this roll in TryAssignQuickJobFleet, which isn't called here, since a
    // curated card keeps the bus it came with.
    _config.RollLoanerStartState(card);
    card.durationInSeconds = _config.RollFinishTimeSeconds(card.distanceType);
    return true;
}

// One job of the board begins where the company has its home, the shortest one that there is.
static void PreferHome(const QuickJobMaker::Board& others, RegionJobPoolBuilder::Pool& pool) {
    const TerrainID home = company::HeadQuartersSaveData::Instance()->headQuartersID;
    const auto isFromHome = [home](const QuickJobPoolEntry& each) { return each.source == home; };
    // Narrows the pool only if no other card starts at home and some pair does. Otherwise the pool
    // is left alone, so this can't empty it.
    if (!std::ranges::count(others, home, &JobLevelData::sourceID) && std::ranges::any_of(pool, isFromHome)) {
        std::erase_if(pool, [&](const QuickJobPoolEntry& each) { return !isFromHome(each); });
    }
}

// One of the pairs that share the fewest cities with the rest of the board.
bool QuickJobMaker::TryPickPair(DistanceType category, const Board& others, QuickJobPoolEntry& pair) const {
    // A copy, since the filters below remove entries and _pool must stay complete for the next
    // card.
    RegionJobPoolBuilder::Pool pool = _pool;
    std::erase_if(pool, [&](const QuickJobPoolEntry& each) { return each.band != category; });
    if (pool.empty()) {
        GameDebug::LogWarning(Format("[QuickJobGenerationSystem] No measured city pair exists for {0} in the player's "
                                     "region. Cross-band fallback is disabled, so this card is not generated.",
                                     ToText(category)));
        return false;
    }
    PreferHome(others, pool);
    // Both ends of each card count, so one card adds 0, 1 or 2. For a pair A to B, a card A to C
    // adds 1 and a card B to A adds 2, which makes 3.
    const auto countShared = [&](const QuickJobPoolEntry& each) {
        int shared = 0;
        for (const JobLevelData& card : others) {
            for (const TerrainID city : {card.sourceID, card.destinationID}) {
                shared += city == each.source || city == each.destination;
            }
        }
        return shared;
    };
    // min_element returns the first of equal entries, so without the shuffle ties would always go
    // to the same pair.
    Random::Shared().Shuffle(pool);
    pair = *std::ranges::min_element(pool, {}, countShared);
    return true;
}

// It begins at a depot, or has a rest stop, never both. The band's chances are weights between the two.
void QuickJobMaker::DrawStop(JobLevelData& card) const {
    const JobBandEntry* band = _config.GetBandTable().TryGetBand(card.distanceType);
    // With a rest stop chance of 0.3 and a depot chance of 0.1, the sum is 0.4 and the depot is
    // drawn at 0.25, leaving 0.75 for the rest stop. When the sum is above 0, exactly one of the
    // two flags is set. With no band or two zeros the card isn't touched.
    const float all = band ? band->restStopChance + band->depotSpawnChance : 0.0f;
    if (all > 0.0f) {
        card.needToSpawnFromDepot = JobBandTable::Draw(band->depotSpawnChance / all);
        card.hasRestStop = !card.needToSpawnFromDepot;
    }
}

// An entry whose model or seats can't be found counts as the largest int, so it loses against any
// known bus in the search for the smallest. The model is looked at only after the first lookup
// succeeded.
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

// A bus of a class drawn by weight, and of a company that lends few others where there is one.
bool QuickJobMaker::TryAssignQuickJobFleet(JobLevelData& card, const Board& others, bool isSmall) const {
    // Starts as Economy, so that class stands if the pick writes nothing. A small bus ignores the
    // draw.
    QuickJobBusWeight drawn{BusType::Economy};
    foundation::WeightedRandom::TryPick(_config.busTypeWeights, [](const auto& row) { return row.weight; }, drawn);
    const BusType busType = isSmall ? BusType::Economy : drawn.busType;
    const garage::VehicleInfoSO& models = *garage::GarageInfo::Get().truckInfo;
    const CompetitorInfoData& companies = CompetitorInfoData::Get();
    std::vector<QuickJobFleetEntry> fleet = companies.CollectFleetEntriesForClass(busType, models);
    // Economy itself is left out here, since asking for it again would give the same empty list.
    if (fleet.empty() && busType != BusType::Economy) {
        GameDebug::LogWarning(Format("[QuickJobGenerationSystem] {0} quick-job fleet is empty - falling back to "
                                     "Economy.",
                                     ToText(busType)));
        fleet = companies.CollectFleetEntriesForClass(BusType::Economy, models);
    }
    if (fleet.empty()) {
        GameDebug::LogWarning(Format("[QuickJobGenerationSystem] No valid quick-job fleet entry for {0} (or Economy "
                                     "fallback). Card was not generated.",
                                     ToText(busType)));
        return false;
    }
    if (isSmall) {
        // Every entry that ties for the fewest seats stays, so the list can't become empty and the
        // choice of company below still has room.
        const int fewest = std::ranges::min(fleet | std::views::transform(CountSeats));
        std::erase_if(fleet, [&](const QuickJobFleetEntry& each) { return CountSeats(each) > fewest; });
    }
    Random::Shared().Shuffle(fleet);
    // Picks the company with the fewest cards among the others: if one has 2, one has 1 and one
    // has none, the last is taken. The shuffle before it decides ties.
    const QuickJobFleetEntry& entry = *std::ranges::min_element(fleet, {}, [&](const QuickJobFleetEntry& each) {
        return std::ranges::count(others, each.competitorName, &JobLevelData::quickJobContractorName);
    });
    const CompetitorInfoItem* company = nullptr;
    Ref<garage::VehicleSO> model;
    companies.TryResolveQuickJobFleetEntry(entry, models, company, model);
    card.quickJobTruck = model->vehicleID;
    // This name is what the count above compares for later cards, so it must be set before the
    // card joins the others.
    card.quickJobContractorName = entry.competitorName;
    card.vehicleType = {model->truckType};
    _config.RollLoanerStartState(card);
    return true;
}

// Routes made by hand say what they pay.
void QuickJobMaker::SetRewards(DistanceType category, Board& cards) const {
    std::vector<int> tiles;
    // Cards that keep their own reward are listed too, so that rewards[i] belongs to cards[i].
    std::ranges::transform(cards, std::back_inserter(tiles), &JobLevelData::noOfTerrains);
    const std::vector<int> rewards = _rewards.BuildCategoryRewards(category, tiles);
    for (std::size_t i = 0; i < cards.size(); ++i) {
        JobLevelData& card = cards[i];
        // Bonuses exist only in Tiered mode, and a depot start is looked at before a rest stop. A
        // computed 1200 with a bonus of 200 pays 1400, while a card that already has a reward
        // above 0 gets no bonus.
        const int bonus = _mode != QuickJobRewardMode::Tiered ? 0
                          : card.needToSpawnFromDepot         ? _config.GetEffectiveYardStartBonus()
                          : card.hasRestStop                  ? _config.GetEffectiveRestStopBonus()
                                                              : 0;
        card.reward = card.reward > 0.0f ? card.reward : static_cast<float>(rewards[i] + bonus);
    }
}

} // namespace jobs

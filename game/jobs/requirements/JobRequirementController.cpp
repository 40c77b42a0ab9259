/*
 * Draws a board of contract requirements. Each public call reads the player's buses into _owned
 * and works out tiers, which say how many jobs each class gets. Draw then turns the possibility
 * rows of each class into a shuffled pool, judged against level and buses, and deals the board
 * from these pools. Two corrections follow, first for liveries, then for too few open jobs; both
 * take replacements from the same pools, and sorting comes last. The Evaluate methods read _owned
 * and _masterLevel, so both must be set before a pool is filled.
 */
#include "game/jobs/requirements/JobRequirementController.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/maths/Maths.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/jobs/rules/JobMasterLevelGate.h"

#include <algorithm>
#include <set>
#include <stdexcept>

using engine::Format;
using engine::Random;
using engine::ToText;
using foundation::GameDebug;
using garage::AmenityType;
using garage::BusType;

namespace jobs {

JobRequirementController::Board JobRequirementController::GetJobRequirements(int masterLevel) {
    if (!jobRequirementPossibilitySO) {
        GameDebug::LogError("[JobRequirementController] JobRequirementPossibilitySO is null.");
        return {};
    }
    // Must come before GetTiers: when no row fits the level, the classes are ordered around the
    // buses in _owned.
    _owned = OwnedBuses();
    const Tiers tiers = GetTiers(masterLevel);
    const bool goesByLevel = _jobGenerationInputSO && _jobGenerationInputSO->TryGetContractTierCounts(masterLevel);
    // The set is sorted, so its last element is the best class owned. Without a row for the level,
    // GetTiersAround has already put the favoured class in front.
    const BusType playerTier =
        goesByLevel && !_owned.GetClasses().empty() ? *_owned.GetClasses().rbegin() : tiers.front().busType;
    constexpr int minUnlocked = 4;
    return Draw(masterLevel, tiers, playerTier, minUnlocked);
}

JobRequirementController::Board JobRequirementController::GetJobRequirements(int masterLevel,
                                                                             const ContractJobConfigSO& config,
                                                                             BusType loadBandClass) {
    // Without counts for this class each tier gets 0 and the board comes out empty. A tier of 0
    // still gets a pool in Draw, from which EnsureMinUnlocked may borrow open jobs.
    const ContractJobLoadBand* counts = config.TryGetTierCounts(loadBandClass);
    Tiers tiers;
    for (const BusType type : {BusType::Economy, BusType::Comfort, BusType::Premium, BusType::Luxury}) {
        tiers.push_back({type, counts ? counts->GetCount(type) : 0});
    }
    _owned = OwnedBuses();
    return Draw(masterLevel, tiers, loadBandClass, config.minUnlockedRequirementCount);
}

JobRequirementController::Board JobRequirementController::Draw(int masterLevel, const Tiers& tiers, BusType playerTier,
                                                               int minUnlocked) {
    // CreateJobRequirementInfo judges levels by this member, so it is set before the first pool is
    // filled.
    _masterLevel = masterLevel;
    Pools pools;
    Board board;
    for (const Tier& tier : tiers) {
        const JobRequirementData* data = jobRequirementPossibilitySO->TryGetJobRequirementDatas(tier.busType);
        Board& pool = pools[tier.busType];
        // A class may stand in two tiers, as GetTiersAround makes them; its pool is filled and
        // shuffled only the first time. Without data the pool stays empty and the tier adds no
        // jobs.
        if (data && pool.empty()) {
            for (const JobRequirementPossibilityData& row : data->jobRequirementPossibilityDatas) {
                pool.push_back(CreateJobRequirementInfo(*data, row));
            }
            Random::Shared().Shuffle(pool);
        }
        // Goes round the pool when it is smaller than the count: 8 jobs from a pool of 3 take
        // entries 0, 1, 2, 0, 1, 2, 0, 1. Repeated jobs are exact copies, with the same drawn
        // level or amenity.
        for (int i = 0; i < tier.count && !pool.empty(); ++i) {
            board.push_back(pool[static_cast<std::size_t>(i) % pool.size()]);
        }
    }
    // Liveries go first, because a replacement may be locked; the open jobs are counted only after
    // that. A player without a bus gets no jobs opened for him.
    CapLiveries(pools, board);
    if (!_owned.IsEmpty()) {
        EnsureMinUnlocked(pools, playerTier, minUnlocked, board);
    }
    // Ranks by the first tier of the class, then open before locked, as false sorts before true. A
    // class with two tiers thus stays together. The sort has to follow EnsureMinUnlocked, which
    // can change a job's class.
    const auto getRank = [&tiers](const JobRequirementInfo& info) {
        return std::pair(std::ranges::find(tiers, info.busType, &Tier::busType) - tiers.begin(), info.isLocked);
    };
    std::ranges::stable_sort(board, {}, getRank);
    LogBoard(board, masterLevel);
    return board;
}

// --- How many of which class ---

JobRequirementController::Tiers JobRequirementController::GetTiers(int masterLevel) const {
    const ContractTierBracket* bracket =
        _jobGenerationInputSO ? _jobGenerationInputSO->TryGetContractTierCounts(masterLevel) : nullptr;
    return bracket ? Tiers{{BusType::Economy, bracket->economyCount},
                           {BusType::Comfort, bracket->comfortCount},
                           {BusType::Premium, bracket->premiumCount},
                           {BusType::Luxury, bracket->luxuryCount}}
                   : GetTiersAround(masterLevel);
}

// The best class that the player owns comes first, then his others, then those above. Without a bus it is the best one
// that his level opens, then those below, then those above. What is left of the jobs goes to the first class again.
JobRequirementController::Tiers JobRequirementController::GetTiersAround(int masterLevel) const {
    std::set<BusType> classes;
    BusType base = BusType::None;
    for (const JobRequirementData& row : jobRequirementPossibilitySO->jobRequirementPossibilityDatas) {
        classes.insert(row.busType);
        // Keeps the highest class whose level is reached. It stays None when no row is open yet,
        // and then the highest class of the table is taken below, unless the player owns a bus.
        base = row.unlockedAtMasterLevel <= masterLevel ? std::max(base, row.busType) : base;
    }
    classes.erase(BusType::None);
    if (classes.empty()) {
        return {};
    }
    const std::set<BusType> owned = _owned.GetClasses();
    base = !owned.empty() ? *owned.rbegin() : base == BusType::None ? *classes.rbegin() : base;
    std::vector<BusType> order{base};
    // Classes below the base come from what he owns, or from the whole table if he owns none;
    // those above come from the table in either case. If the classes rank Economy, Comfort,
    // Premium, Luxury, an owner of Economy and Premium gets Premium, Economy, Luxury, and Comfort
    // is left out.
    const std::set<BusType>& familiar = owned.empty() ? classes : owned;
    std::copy_if(familiar.rbegin(), familiar.rend(), std::back_inserter(order),
                 [base](BusType type) { return type < base; });
    std::ranges::copy_if(classes, std::back_inserter(order), [base](BusType type) { return type > base; });
    constexpr int counts[] = {8, 4, 2, 1};
    // Fills up with the base class, or cuts off what is beyond four. Premium, Economy, Luxury
    // becomes Premium 8, Economy 4, Luxury 2, Premium 1, so Premium gets 9 of the 15 jobs.
    order.resize(std::size(counts), base);
    Tiers tiers;
    for (std::size_t i = 0; i < order.size(); ++i) {
        tiers.push_back({order[i], counts[i]});
    }
    return tiers;
}

// --- One job ---

static void Lock(JobRequirementInfo& info, RequirementLockedState& state, const std::string& message) {
    state.isLocked = true;
    // The first failed requirement keeps its message, so the order of types in the row decides
    // what the player reads; only EvaluateBusClass overrides it.
    if (info.message.empty()) {
        info.message = message;
    }
}

JobRequirementInfo JobRequirementController::CreateJobRequirementInfo(const JobRequirementData& data,
                                                                      const JobRequirementPossibilityData& row) const {
    JobRequirementInfo info;
    info.busType = data.busType;
    for (const JobRequirementType type : row.jobRequirementTypes) {
        RequirementLockedState state{.jobRequirementType = type, .requirement = {}};
        switch (type) {
        case JobRequirementType::BusClass:
            EvaluateBusClass(row, info, state);
            break;
        case JobRequirementType::Level:
            EvaluateLevel(data, info, state);
            break;
        case JobRequirementType::Rating:
            // Each state keeps its own text, while info.requirement ends with that of the last
            // type that sets one.
            state.requirement = info.requirement = Format("{0}", row.rating);
            if (!_owned.MeetsRating(info.busType, row.rating)) {
                Lock(info, state, Format("Need {0} rating to Drive This Job", row.rating));
            }
            break;
        case JobRequirementType::Amenities:
            EvaluateAmenities(row, info, state);
            break;
        default:
            break;
        }
        // One locked requirement locks the whole job. The flag is read before the state is moved
        // away. Types without a case of their own, such as Livery, are listed too, which HasLivery
        // relies on.
        info.isLocked |= state.isLocked;
        info.requirementTypeWithState.push_back(std::move(state));
    }
    return info;
}

// Without the right bus nothing else matters, so this message takes the place of others.
void JobRequirementController::EvaluateBusClass(const JobRequirementPossibilityData& row, JobRequirementInfo& info,
                                                RequirementLockedState& state) const {
    // A row for a specific bus wants that very model; otherwise one bus of the class is enough.
    state.isLocked =
        !(row.isSpecificBus ? _owned.OwnsModel(info.busType, row.busId) : _owned.OwnsBusOfType(info.busType));
    if (state.isLocked) {
        info.message =
            Format("Need {0} Bus to Drive This Job", row.isSpecificBus ? ToText(row.busId) : ToText(info.busType));
    }
}

void JobRequirementController::EvaluateLevel(const JobRequirementData& data, JobRequirementInfo& info,
                                             RequirementLockedState& state) const {
    int level = 0;
    // When no level can be drawn, the requirement stays listed without a text and locks nothing.
    if (!jobRequirementPossibilitySO->GetRandomLevel(data, _masterLevel, level)) {
        return;
    }
    state.requirement = info.requirement = std::to_string(level);
    if (JobMasterLevelGate::IsLocked(_masterLevel, level)) {
        Lock(info, state, Format("Need Master Level {0} to Drive This Job", level));
    }
}

// Each bus of the class is asked for an amenity of its own; the last one asked decides.
void JobRequirementController::EvaluateAmenities(const JobRequirementPossibilityData& row, JobRequirementInfo& info,
                                                 RequirementLockedState& state) const {
    // Writes the amenity into both info and state on each call, so they show the last one asked
    // for, which the message below then names.
    const auto ask = [&](AmenityType& amenity) {
        const bool isDrawn = jobRequirementPossibilitySO->TryGetRandomAmenity(row.busType, amenity);
        info.amenityType = amenity;
        state.requirement = info.requirement = ToText(amenity);
        return isDrawn;
    };
    AmenityType amenity{};
    for (const OwnedBuses::Known& owned : _owned._buses) {
        if (owned.model->truckType != row.busType) {
            continue;
        }
        const garage::VehicleAmenitiesSaveItem* item = ask(amenity) ? owned.TryGetAmenity(amenity) : nullptr;
        // An amenity that the bus has no item for locks the job, but the next bus is still asked
        // and may unlock it. One that is listed but not bought ends the loop with the job locked.
        state.isLocked = !item || !item->isBought;
        if (item && !item->isBought) {
            break;
        }
    }
    // Without a bus of this class one amenity is still drawn, so that the message can name it; the
    // job is locked if the draw succeeds.
    if (!_owned.OwnsBusOfType(row.busType)) {
        state.isLocked = ask(amenity);
    }
    if (state.isLocked) {
        Lock(info, state, Format("Need {0} to drive this job", GetPlainName(ToText(info.amenityType))));
    }
}

// --- The whole board ---

static bool HasLivery(const JobRequirementInfo& info) {
    return info.TryGetRequirement(JobRequirementType::Livery) != nullptr;
}

// At most a fifth of the jobs asks for a livery. The others get something else of their class, once each.
void JobRequirementController::CapLiveries(const Pools& pools, Board& board) {
    std::vector<std::size_t> withLivery;
    for (std::size_t i = 0; i < board.size(); ++i) {
        if (HasLivery(board[i])) {
            withLivery.push_back(i);
        }
    }
    // With 15 jobs this is 3. If 5 of them ask for a livery, the loop runs for i = 0 and 1 and
    // stops at 2, where 5 - 2 is no longer above 3. The shuffle makes it chance which ones change.
    const int most = engine::RoundToInt(static_cast<float>(board.size()) * 0.2f);
    Random::Shared().Shuffle(withLivery);
    // Holds addresses of pool entries, which works because the pools don't change here. A job
    // whose class has no unused entry without a livery stays as it is.
    std::set<const JobRequirementInfo*> used;
    for (std::size_t i = 0; static_cast<int>(withLivery.size() - i) > most; ++i) {
        JobRequirementInfo& info = board[withLivery[i]];
        const Board& pool = pools.at(info.busType);
        const auto other = std::ranges::find_if(
            pool, [&](const JobRequirementInfo& each) { return !HasLivery(each) && !used.contains(&each); });
        if (other != pool.end()) {
            used.insert(&*other);
            info = *other;
        }
    }
}

void JobRequirementController::EnsureMinUnlocked(const Pools& pools, BusType playerTier, int minUnlocked,
                                                 Board& board) {
    // With a minimum of 4 and 2 open jobs, 2 are missing and the first two candidates are
    // replaced. Zero or less means that nothing is to be done.
    int missing = minUnlocked - static_cast<int>(std::ranges::count(board, false, &JobRequirementInfo::isLocked));
    std::vector<JobRequirementInfo*> candidates;
    for (JobRequirementInfo& info : board) {
        if (info.isLocked) {
            candidates.push_back(&info);
        }
    }
    // Locked jobs of the player's class are opened first. The pointers lead into the board, so its
    // size must not change until the loop is done.
    std::ranges::stable_partition(candidates, [&](const auto* info) { return info->busType == playerTier; });
    const auto collect = [](const Board& pool, std::vector<const JobRequirementInfo*>& open) {
        for (const JobRequirementInfo& info : pool) {
            if (!info.isLocked) {
                open.push_back(&info);
            }
        }
    };
    for (JobRequirementInfo* candidate : candidates) {
        std::vector<const JobRequirementInfo*> open;
        collect(pools.at(candidate->busType), open);
        // A replacement comes from the same class where possible, which keeps the counts of the
        // tiers. Only if that class has nothing open do all pools serve, and the job may change
        // its class.
        if (open.empty()) {
            for (const auto& [type, pool] : pools) {
                collect(pool, open);
            }
        }
        if (missing <= 0 || open.empty()) {
            break;
        }
        *candidate = *open[static_cast<std::size_t>(Random::Shared().Range(0, static_cast<int>(open.size())))];
        --missing;
    }
    // Also reached when the board has fewer jobs than the minimum, as jobs are replaced but never
    // added.
    if (missing > 0) {
        GameDebug::LogWarning(Format(
            "[JobRequirementController] Could not satisfy minimum unlocked jobs. Remaining deficit: {0}", missing));
    }
}

void JobRequirementController::LogBoard(const Board& board, int masterLevel) {
    std::string text = "[JobRequirementController] result built:";
    for (const auto& [type, name] : {std::pair(BusType::Economy, "Eco"), std::pair(BusType::Comfort, "Comfort"),
                                     std::pair(BusType::Premium, "Premium"), std::pair(BusType::Luxury, "Luxury")}) {
        const auto isLocked = [type](const JobRequirementInfo& info) { return info.busType == type && info.isLocked; };
        text += Format(" {0}={1}({2} locked)", name, std::ranges::count(board, type, &JobRequirementInfo::busType),
                       std::ranges::count_if(board, isLocked));
    }
    GameDebug::Log(text + Format(" masterLevel={0}", masterLevel));
}

// Takes exactly two arguments and throws when the class is missing or unknown. The class picks the
// counts and whose jobs are opened first; locks still go by the player's own buses.
static std::string DescribeRequirements(const std::vector<std::string>& arguments) {
    const auto best = arguments.size() == 2 ? engine::FromText<BusType>(arguments[1]) : std::nullopt;
    if (!best) {
        throw std::invalid_argument("it needs a level and a class: 5 Comfort");
    }
    const int level = engine::ReadNumber<int>(arguments, 0);
    std::string text;
    // The board is returned by value, so it outlives the temporary controller that drew it.
    for (const JobRequirementInfo& info :
         JobRequirementController().GetJobRequirements(level, ContractJobConfigSO::Get(), *best)) {
        text += std::string(ToText(info.busType)) + ":";
        for (const RequirementLockedState& state : info.requirementTypeWithState) {
            text += Format(" {0} {1}{2}", ToText(state.jobRequirementType), state.requirement,
                           state.isLocked ? " (locked)" : "");
        }
        text += "\n";
    }
    return text;
}

void JobRequirementController::AddCommands() {
    engine::Console::Add("jobs.requirements",
                         "LEVEL CLASS: what a board of contracts asks for at this level, of whom this class of buses "
                         "is the best",
                         DescribeRequirements);
}

} // namespace jobs

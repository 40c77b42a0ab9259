#include "game/jobs/contracts/ContractJobGenerationSystem.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/JobEvents.h"
#include "game/career/player/PlayerData.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/contracts/ContractLocks.h"
#include "game/jobs/contracts/ContractMaker.h"
#include "game/jobs/generation/JobPersistenceWriter.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/TakenJobs.h"
#include "game/world/regions/RegionSO.h"

#include <algorithm>
#include <functional>
#include <tuple>

using engine::Format;
using engine::StoredSettings;
using engine::ToText;
using foundation::GameDebug;

namespace jobs {

COMPONENT_CODE(ContractJobGenerationSystem)

static constexpr const char* refreshPending = "ContractBoardRefreshPending";
static constexpr const char* schemaVersion = "ContractBoardSchemaVersion";
static constexpr const char* madeFor = "ContractBoardMadeFor";
static constexpr const char* wantedContract = "ContractWanted";

ContractJobGenerationSystem& ContractJobGenerationSystem::Add(engine::SceneObject& object,
                                                              engine::Ref<world::RouteInfo> routeInfo) {
    ContractJobGenerationSystem& generator = object.AddComponent<ContractJobGenerationSystem>();
    generator._routeInfo = routeInfo;
    return generator;
}

// The best bus and the level.
static std::string DescribePlayer() {
    return Format("{0} {1}", ToText(ContractMaker::GetJobLoadBandClass()), career::PlayerData::Instance()->gameLevel);
}

// --- When ---

void ContractJobGenerationSystem::HealStaleBoard() {
    const Board& board = JobSaveData::Instance()->jobLevelDatas;
    if (board.empty() && company::HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0) {
        return; // nothing to begin from
    }
    if (const std::string fault = FindFault(board); !fault.empty()) {
        GameDebug::Log("[ContractJobGenerationSystem] Saved freight board is stale — rebuilding it once: " + fault);
        TakenJobs::TakeId(TakenJobs::contract);
        RegenerateWholeBoard();
    }
}

void ContractJobGenerationSystem::RefreshFreightMarket() {
    if (JobSaveData::Instance()->jobLevelDatas.size() <= 1 || StoredSettings::GetText(madeFor) != DescribePlayer()) {
        return WidenBoard(world::StateID::Default);
    }
    GameDebug::Log("[ContractJobGenerationSystem] Full refresh MARKED — the board rebuilds after the next completed "
                   "ride.");
    StoredSettings::SetInt(refreshPending, 1);
    StoredSettings::Save();
}

bool ContractJobGenerationSystem::IsBoardRefreshPending() { return StoredSettings::GetInt(refreshPending) == 1; }

// One that the player has driven himself is off the board already, and others come. For a driver's only its card
// changes, also when others are due: those come after a ride, and the player may have chosen one for himself. Without
// any, the board was made anew since.
void ContractJobGenerationSystem::RemoveFreightJob() {
    const std::string takenId = TakenJobs::TakeId(TakenJobs::contract);
    if (takenId.empty() ? IsBoardRefreshPending() : !TryReplaceSingleFreightCard(takenId)) {
        RegenerateWholeBoard();
    }
}

// --- The board ---

std::string ContractJobGenerationSystem::FindFault(const Board& board) const {
    if (board.empty()) {
        return "it is empty";
    }
    if (const std::string player = StoredSettings::GetText(madeFor); player != DescribePlayer()) {
        return Format("the player was {0}, and is {1}", player, DescribePlayer());
    }
    return FindFaultOfCards(board);
}

std::string ContractJobGenerationSystem::FindFaultOfCards(const Board& board) const {
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    if (const int version = StoredSettings::GetInt(schemaVersion); version != config.boardSchemaVersion) {
        return Format("it was built under schema version {0}, not {1}", version, config.boardSchemaVersion);
    }
    std::string elsewhere;
    if (!JobBoardRegionCheck::BoardMatchesPlayerRegion(board, *_routeInfo, elsewhere)) {
        return "it belongs to another region, " + elsewhere;
    }
    for (const JobLevelData& card : board) {
        engine::Ref<garage::VehicleSO> model;
        if (!card.jobRequirementInfo || !JobWays::IsGood(card, config.bandTable, *_routeInfo) ||
            !garage::GarageInfo::Get().truckInfo->TryGetTruckSO(card.quickJobTruck, model)) {
            return Format("{0} -> {1} can't be driven any more", ToText(card.sourceID), ToText(card.destinationID));
        }
    }
    return {};
}

static void ReportAdJobs(const std::vector<JobLevelData>& board) {
    for (std::size_t i = 0; i < board.size(); ++i) {
        if (board[i].isAdJob) {
            analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
                analytics::AdJobOfferedEventArgs{.curatedJobId = -1,
                                                 .visibleWindowIds = "-1,-1,-1,-1",
                                                 .positionInWindow = static_cast<int>(i),
                                                 .jobBoard = "contract",
                                                 .surface = "board"});
        }
    }
}

void ContractJobGenerationSystem::Want(const std::string& contractID) {
    StoredSettings::SetText(wantedContract, contractID);
}

bool ContractJobGenerationSystem::LeadsTo(world::StateID state, const JobLevelData& card) const {
    world::CityID city{};
    return card.stateID == state ||
           (_routeInfo->TryGetCityId(card.destinationID, city) &&
            world::RegionSO::Get().IsCityOftheState(static_cast<int>(city), static_cast<int>(state)));
}

// One of the last board, in place of a new one: of that which leads the same way, or else of that which is most like it
// and brings no work to the state that has just opened.
void ContractJobGenerationSystem::Keep(const JobLevelData& card, const Board& last, Board& board,
                                       world::StateID opened) const {
    const auto isOn = [](const Board& cards, const JobLevelData& one) {
        return std::ranges::find(cards, one.id, &JobLevelData::id) != cards.end();
    };
    std::vector<JobLevelData*> others;
    for (JobLevelData& other : board) {
        if (!isOn(last, other)) {
            others.push_back(&other);
        }
    }
    if (others.empty() || isOn(board, card) || !FindFaultOfCards({card}).empty()) {
        return;
    }
    const auto getDifference = [&](const JobLevelData* other) {
        return std::tuple(other->sourceID != card.sourceID || other->destinationID != card.destinationID,
                          LeadsTo(opened, *other), other->vehicleType != card.vehicleType,
                          other->isAdJob != card.isAdJob,
                          ContractLocks::Find(*other).has_value() != ContractLocks::Find(card).has_value(),
                          ContractLocks::GetPay(*other));
    };
    **std::ranges::min_element(others, {}, getDifference) = card;
}

// What pays best of what he can drive stays.
void ContractJobGenerationSystem::WidenBoard(world::StateID opened) {
    Board best = JobSaveData::Instance()->jobLevelDatas;
    std::erase_if(best, [](const JobLevelData& card) { return ContractLocks::Find(card).has_value(); });
    std::ranges::sort(best, std::greater(), [](const JobLevelData& card) { return ContractLocks::GetPay(card); });
    best.resize((best.size() + 1) / 2);
    JobPersistenceWriter::MakeBoard("GenFreightJobs", [&] { MakeWholeBoard(best, opened); });
}

void ContractJobGenerationSystem::RegenerateWholeBoard() {
    JobPersistenceWriter::MakeBoard("GenFreightJobs", [this] { MakeWholeBoard(); });
}

void ContractJobGenerationSystem::MakeWholeBoard(const Board& kept, world::StateID opened) {
    const ContractJobConfigSO& config = ContractJobConfigSO::Get();
    const std::vector<std::string> problems = config.Validate();
    for (const std::string& problem : problems) {
        GameDebug::LogWarning("[ContractJobGenerationSystem] " + problem);
    }
    if (!problems.empty()) {
        return;
    }
    const ContractMaker maker(config, *_routeInfo);
    Board board = maker.GetNewContractJobs();
    const Board& last = JobSaveData::Instance()->jobLevelDatas;
    const auto wanted = std::ranges::find(last, StoredSettings::GetText(wantedContract), &JobLevelData::id);
    if (wanted != last.end()) { // whoever saves for a bus that a contract needs finds it again
        Keep(*wanted, last, board, opened);
    }
    for (const JobLevelData& card : kept) {
        Keep(card, last, board, opened);
    }
    if (!maker.HasOffices() || // a newcomer
        !JobPersistenceWriter::TrySaveContractJobs(std::move(board), "ContractJobGenerationSystem")) {
        return;
    }
    StoredSettings::DeleteKey(refreshPending);
    StoredSettings::SetInt(schemaVersion, config.boardSchemaVersion);
    StoredSettings::SetText(madeFor, DescribePlayer());
    StoredSettings::Save();
    ReportAdJobs(JobSaveData::Instance()->jobLevelDatas);
}

bool ContractJobGenerationSystem::TryReplaceSingleFreightCard(const std::string& takenId) {
    Board& board = JobSaveData::Instance()->jobLevelDatas;
    const auto taken = std::ranges::find(board, takenId, &JobLevelData::id);
    if (taken == board.end()) {
        return false;
    }
    Board others = board;
    others.erase(others.begin() + (taken - board.begin()));
    if (!ContractMaker(ContractJobConfigSO::Get(), *_routeInfo).TryReplaceCard(*taken, others)) {
        return false;
    }
    JobSaveData::Save();
    GameDebug::Log(Format("[ContractJobGenerationSystem] Single-slot refresh — replaced the completed {0} card with a "
                          "fresh {1} job; the other {2} are untouched.",
                          ToText(taken->jobRequirementInfo->busType), ToText(taken->distanceType), others.size()));
    return true;
}

} // namespace jobs

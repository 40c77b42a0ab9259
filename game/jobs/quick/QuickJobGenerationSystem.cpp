/*
 * Decides when the stored board of quick jobs is kept, mended in one place or made anew. At the
 * start HealStaleBoard looks for a fault and rebuilds the board if there is one; after a ride
 * RefreshQuickJobs tries to swap the played card and otherwise rebuilds too. Both ways resolve the
 * remote bands before judging the board, since FindFault compares it with the table in force.
 * QuickJobMaker makes the cards, and the signature stored beside a saved board lets a later start
 * see that the bands have changed.
 */
#include "game/jobs/quick/QuickJobGenerationSystem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/Scene.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/GarageInfo.h"
#include "game/jobs/generation/JobPersistenceWriter.h"
#include "game/jobs/quick/QuickJobMaker.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/jobs/records/TakenJobs.h"

#include <algorithm>

using engine::Format;
using engine::StoredSettings;
using engine::ToText;
using foundation::GameDebug;

namespace jobs {

COMPONENT_CODE(QuickJobGenerationSystem)

static constexpr const char* boardBandSignature = "QuickJobBandSignature";

QuickJobGenerationSystem& QuickJobGenerationSystem::Add(engine::SceneObject& object, Ref<world::RouteInfo> routeInfo) {
    QuickJobGenerationSystem& generator = object.AddComponent<QuickJobGenerationSystem>();
    // WhenStarted leads to code that uses both references, so they have to be set before the
    // component starts.
    generator._config = engine::Resources::Load<QuickJobConfigSO>("Jobs/QuickJobs");
    generator._routeInfo = routeInfo;
    return generator;
}

// --- When ---

// A company without a city has no board yet: it gets one when the player first looks for it.
void QuickJobGenerationSystem::HealStaleBoard() {
    Board& board = JobSaveData::Instance()->quickJobsData;
    if (board.empty() && company::HeadQuartersSaveData::GetBoughtBranchOfficeCount() == 0) {
        return;
    }
    // Saved at once, even if the board turns out to be fine. Otherwise the next start would find
    // the values missing again and roll others, and the same bus would change its state between
    // visits.
    if (BackfillLoanerStartState(board)) {
        JobSaveData::Save();
    }
    // Has to come before FindFault, which reads the signature and the bands from the resolved
    // table.
    _config->ResolveBandOverride();
    if (const std::string fault = FindFault(board); !fault.empty()) {
        GameDebug::Log("[QuickJobGenerationSystem] Saved quick board is stale — rebuilding it once: " + fault);
        // The id isn't needed here: a board made anew has no place left that belongs to a played
        // card.
        TakenJobs::TakeId(TakenJobs::quickJob);
        RegenerateWholeBoard();
    }
}

// The whole board is the fallback whenever a single swap isn't possible: the id isn't on the
// board, the content has problems, the board has a fault, or the maker finds no replacement.
void QuickJobGenerationSystem::RefreshQuickJobs() {
    if (!TryReplaceSingleCard(TakenJobs::TakeId(TakenJobs::quickJob))) {
        RegenerateWholeBoard();
    }
}

// --- What is wrong with a stored board ---

// Boards of older versions don't know in what state a bus is lent.
bool QuickJobGenerationSystem::BackfillLoanerStartState(Board& board) const {
    bool hasChanged = false;
    for (JobLevelData& card : board) {
        // If one of the two is missing, both are rolled. RollPercent gives at least 1, so a card
        // that was filled here isn't touched again.
        if (card.quickJobStartCondition <= 0.0f || card.quickJobStartCleanliness <= 0.0f) {
            _config->RollLoanerStartState(card);
            hasChanged = true;
        }
    }
    return hasChanged;
}

// The map, the companies and the garage may have changed since it was made.
std::string QuickJobGenerationSystem::FindFault(const Board& board) const {
    const std::string signature = StoredSettings::GetText(boardBandSignature);
    // A board without a stored signature isn't rejected for that; the checks below still apply to
    // it.
    if (!signature.empty() && signature != _config->GetBandSignature()) {
        return Format("it was built under different bands ('{0}' -> '{1}')", signature, _config->GetBandSignature());
    }
    for (const QuickJobCategorySettings& settings : _config->categories) {
        const auto count = std::ranges::count(board, settings.category, &JobLevelData::distanceType);
        // Needs the exact number, so a surplus is a fault as well: with a cardCount of 4, both 3
        // and 5 short jobs lead to a rebuild. An empty board fails here too, which is how a
        // company with its first branch office gets its cards.
        if (count != settings.cardCount) {
            return Format("{0} jobs are {1}, not {2}", count, ToText(settings.category), settings.cardCount);
        }
    }
    std::string elsewhere;
    if (!JobBoardRegionCheck::BoardMatchesPlayerRegion(board, *_routeInfo, elsewhere)) {
        return "it belongs to another region, " + elsewhere;
    }
    for (const JobLevelData& card : board) {
        const QuickJobFleetEntry* entry = nullptr;
        if (!JobWays::IsGood(card, _config->GetBandTable(), *_routeInfo)) {
            return Format("{0} -> {1} is no longer {2}", ToText(card.sourceID), ToText(card.destinationID),
                          ToText(card.distanceType));
        }
        // Only the answer counts here; entry is just there because the call asks for it.
        if (!CompetitorInfoData::Get().TryGetQuickJobFleetEntry(card.quickJobContractorName, card.quickJobTruck,
                                                                entry)) {
            return Format("{0} lends no {1}", card.quickJobContractorName, ToText(card.quickJobTruck));
        }
    }
    return {};
}

// --- New ones ---

bool QuickJobGenerationSystem::TryReplaceSingleCard(const std::string& playedId) {
    Board& board = JobSaveData::Instance()->quickJobsData;
    const auto played = std::ranges::find(board, playedId, &JobLevelData::id);
    // Resolved before the test below, because FindFault relies on it. The test itself asks first
    // whether the card was found, and so spares the other checks when there is nothing to replace.
    _config->ResolveBandOverride();
    if (played == board.end() || !ValidateWiring() || !FindFault(board).empty()) {
        return false;
    }
    _config->ResolveRewardOverride();
    // The maker gets the remaining cards as a copy, while the new card is written over the played
    // one in the saved board, so its position stays the same. The iterator belongs to board, hence
    // the detour by index: a card at place 2 is erased at others.begin() + 2.
    Board others = board;
    others.erase(others.begin() + (played - board.begin()));
    if (!QuickJobMaker(*_config, *_routeInfo).TryReplaceCard(*played, others)) {
        return false;
    }
    // The signature isn't written again: FindFault has just accepted the board under the bands in
    // force.
    JobSaveData::Save();
    GameDebug::Log("[QuickJobGenerationSystem] Replaced the played card, the rest stays — " + DescribeBoard({*played}));
    return true;
}

void QuickJobGenerationSystem::RegenerateWholeBoard() {
    JobPersistenceWriter::MakeBoard("GenQuickJobs", [this] { MakeWholeBoard(); });
}

// If the content has problems, this returns before anything is stored, and the old board stays as
// it was.
void QuickJobGenerationSystem::MakeWholeBoard() {
    if (!ValidateWiring()) {
        return;
    }
    // Both have to be resolved before the maker runs, as it reads its bands and its pay from this
    // config.
    _config->ResolveBandOverride();
    _config->ResolveRewardOverride();
    Board board = QuickJobMaker(*_config, *_routeInfo).GetNewQuickJobs(CuratedQuickJobExtension());
    // Described before the next step, which moves the cards out of board.
    GameDebug::Log("[QuickJobGenerationSystem] Board — " + DescribeBoard(board));
    if (JobPersistenceWriter::TrySaveQuickJobs(std::move(board), "QuickJobGenerationSystem")) {
        // Written only once the board is saved. If saving failed and the new signature were stored
        // anyway, the old board would pass for one made under the new bands.
        StoredSettings::SetText(boardBandSignature, _config->GetBandSignature());
        _config->StoreActiveVariants();
    }
}

// Gathers the problems of the config, of the companies' fleets and of the two together, and logs
// them all, so that one run shows everything there is to mend. A single problem is enough to make
// the result false.
bool QuickJobGenerationSystem::ValidateWiring() const {
    const garage::VehicleInfoSO& models = *garage::GarageInfo::Get().truckInfo;
    const CompetitorInfoData& companies = CompetitorInfoData::Get();
    std::vector<std::string> problems = _config->Validate();
    std::vector<std::string> ofFleet;
    companies.ValidateQuickJobFleet(models, ofFleet);
    std::ranges::move(ofFleet, std::back_inserter(problems));
    for (const QuickJobBusWeight& row : _config->busTypeWeights) {
        // A class with weight 0 may lack buses, since it takes no part in the draw. One with a
        // positive weight could be drawn, and then there would be no bus to lend.
        if (row.weight > 0.0f && companies.CollectFleetEntriesForClass(row.busType, models).empty()) {
            problems.push_back(Format("{0} has weight {1} but zero valid quick-job fleet rows. Aborting.",
                                      ToText(row.busType), row.weight));
        }
    }
    for (const std::string& problem : problems) {
        GameDebug::LogWarning("[QuickJobGenerationSystem] " + problem);
    }
    return problems.empty();
}

// --- For developers ---

std::string QuickJobGenerationSystem::DescribeBoard(const Board& board) {
    std::string text = Format("{0} cards", board.size());
    for (const JobLevelData& card : board) {
        text += Format(" | {0}: {1} -> {2}, {3} tiles, {4:0} cash{5}, {6} of {7}", ToText(card.distanceType),
                       ToText(card.sourceID), ToText(card.destinationID), card.noOfTerrains, card.reward,
                       card.isAdJob ? " for an ad" : "", ToText(card.quickJobTruck), card.quickJobContractorName);
    }
    return text;
}

// The command shows a board without saving it, so the player's own cards, signature and variants
// stay as they are. It doesn't resolve remote values itself but uses those that the config holds
// at the time.
void QuickJobGenerationSystem::AddCommands() {
    const auto makeBoard = [](const std::vector<std::string>& arguments) {
        // Looked up at each call and not captured, so the command can be added before the menu's
        // scene exists.
        const auto generator = engine::Scenes::FindFirst<QuickJobGenerationSystem>();
        if (!generator) {
            throw std::invalid_argument("there is no board of quick jobs here");
        }
        auto variant = QuickJobExperimentVariant::Tiered;
        if (!arguments.empty() && !QuickJobExperiment::TryParse(arguments[0], variant)) {
            throw std::invalid_argument("it needs equal, tiered or nothing");
        }
        if (!generator->ValidateWiring()) {
            throw std::invalid_argument("no board can be made from content/Jobs: the log says why");
        }
        const auto mode =
            variant == QuickJobExperimentVariant::Equal ? QuickJobRewardMode::Equal : QuickJobRewardMode::Tiered;
        // The mode is passed on here, so that "equal" can be tried out; the boards that are saved
        // leave it to the maker's default.
        const QuickJobMaker maker(*generator->_config, *generator->_routeInfo, mode);
        // The variant named at the end is the stored one, which may differ from the one asked for.
        return Format("{0}; the player's board is {1}",
                      DescribeBoard(maker.GetNewQuickJobs(CuratedQuickJobExtension())),
                      QuickJobExperiment::ToRemoteValue(QuickJobExperiment::GetActive()));
    };
    engine::Console::Add("jobs.quick", "[equal]: what a new board of quick jobs could look like; in the menu",
                         makeBoard);
}

} // namespace jobs

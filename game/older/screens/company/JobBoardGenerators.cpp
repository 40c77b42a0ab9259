/*
 * Shows a board of jobs and can save it as the one on offer. Tab 0 holds the saved board and each
 * further tab belongs to one generator, while the list decides between quick jobs and contracts.
 * OnTab fills _board, Describe draws from it, and Act saves that same _board, so what is stored is
 * what was on show and not a newly made one.
 */
#include "game/older/screens/company/JobBoardGenerators.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/jobs/generation/JobPersistenceWriter.h"
#include "game/jobs/records/JobSaveData.h"
#include "game/ui/messages/Toast.h"

using namespace engine;
using jobs::GetPlainName;
using jobs::JobLevelData;

namespace older {

COMPONENT_CODE(JobBoardGenerators)

static const BoardGenerator& GetGenerator(int tab) { return GetJobGenerators().at(static_cast<std::size_t>(tab - 1)); }

void JobBoardGenerators::OnTab() {
    const auto today = jobs::JobSaveData::Instance();
    if (IsToday()) {
        // The board is a copy, so later changes to the saved jobs show only when OnTab runs again.
        _board = IsOfContracts() ? today->jobLevelDatas : today->quickJobsData;
        return;
    }
    // Today takes up tab 0, so tab 3 means generator 2. GetGenerator would throw for tab 0, which
    // is why Today returns above.
    const BoardGenerator& generator = GetGenerator(GetTab());
    world::RouteInfo& map = *gameflow::MainMenuController::GetInstance()->routeInfo;
    _board = IsOfContracts() ? generator.makeContracts(map) : generator.makeQuickJobs(map);
}

static std::string GetWay(const JobLevelData& job) {
    return GetPlainName(ToText(job.sourceID)) + " – " + GetPlainName(ToText(job.destinationID));
}

static std::string GetPay(const JobLevelData& job) {
    return GetPriceText(career::ItemBuyValueData::Cash(RoundToInt(job.reward)));
}

OlderView JobBoardGenerators::Describe() const {
    OlderView view{.tabs = {"Today"},
                   .lists = {"Quick jobs", "Contracts"},
                   .heading = "Job boards",
                   .facts = {{"Jobs", Format("{0}", _board.size())}}};
    // The names follow "Today" in the generators' own order, as GetGenerator finds a generator by
    // its tab less one.
    for (const BoardGenerator& generator : GetJobGenerators()) {
        view.tabs.emplace_back(generator.name);
    }
    for (const JobLevelData& job : _board) {
        view.cards.push_back({.picture = job.isAdJob       ? ui::Icon::Play
                                         : IsOfContracts() ? ui::Icon::Ticket
                                                           : ui::Icon::Job,
                              .title = GetWay(job),
                              .note = GetPay(job)});
    }
    // With no card chosen, or one beyond the end of a shorter board, the heading and the number of
    // jobs stay as set above.
    if (GetCard() >= 0 && static_cast<std::size_t>(GetCard()) < _board.size()) {
        JobLevelData job = _board[static_cast<std::size_t>(GetCard())];
        view.heading = GetWay(job);
        view.facts = {{"Length", GetPlainName(ToText(job.distanceType))},
                      {"Distance", Format("{0:F0} km", job.distanceInMeters / 1000.0f)},
                      {"Bus", std::string(ToText(job.GetAllowedTruckType()))},
                      {"Begins at a depot", job.needToSpawnFromDepot ? "yes" : "no"}};
        view.sum = GetPay(job);
    }
    view.text = _board.empty() ? "There is no work like this for your company." : "";
    view.action = IsToday() ? "" : "Put on the board";
    view.canAct = !_board.empty();
    return view;
}

void JobBoardGenerators::Act() {
    // Needs a generator's tab; Describe leaves the action text empty on Today. The toast comes
    // only if the writer reports success.
    const char* name = GetGenerator(GetTab()).name;
    if (IsOfContracts() ? jobs::JobPersistenceWriter::TrySaveContractJobs(_board, name)
                        : jobs::JobPersistenceWriter::TrySaveQuickJobs(_board, name)) {
        ui::ShowToast("The job board offers these now");
    }
}

} // namespace older

#include "game/career/CareerCommands.h"

#include "engine/core/Console.h"
#include "engine/core/ReadNumber.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/player/PlayerData.h"
#include "game/career/topbar/TopBarMenu.h"

#include <stdexcept>

using engine::Console;

namespace career {

using Arguments = std::vector<std::string>;

static constexpr float countSeconds = 1.5f;

static std::string ShowPlayer() {
    const auto player = PlayerData::Instance();
    for (const engine::Ref<TopBarMenu>& bar : engine::Scenes::FindAll<TopBarMenu>()) {
        bar->CountCash(player->cash, countSeconds);
        bar->WritePlayerGems(player->gems);
    }
    return player->ToString();
}

static std::string AddMoney(const Arguments& arguments) {
    const auto currency = arguments.size() == 2 ? engine::FromText<ItemBuyValue>(arguments[0]) : std::nullopt;
    if (!currency) {
        throw std::invalid_argument("it needs a currency, as Cash, Gems or Key, and an amount");
    }
    const int amount = engine::ReadNumber<int>(arguments, 1);
    const ResourceArg arg = ResourceArg::ItemType("Console");
    if (amount < 0) {
        CurrencyHelper::Buy({{amount, *currency}}, arg);
    } else {
        CurrencyHelper::Add({{amount, *currency}}, arg);
    }
    return ShowPlayer();
}

static std::string AddExperience(const Arguments& arguments) {
    if (arguments.size() != 1) {
        throw std::invalid_argument("it needs an amount");
    }
    LevelSystemSO::Get().AddExp(engine::ReadNumber<int>(arguments, 0), true, "Console");
    return ShowPlayer();
}

static std::string ReportTask(const Arguments& arguments) {
    const auto task = arguments.size() == 2 ? engine::FromText<TaskType>(arguments[0]) : std::nullopt;
    if (!task) {
        throw std::invalid_argument("it needs what was done and how often, as CompleteJob 2");
    }
    MilestoneManager::OnTaskCompleted.Raise(*task, engine::ReadNumber<int>(arguments, 1));
    return "";
}

void AddCareerCommands() {
    Console::Add("milestone.report", "TASK AMOUNT: as if the player had done it, as \"milestone.report CompleteJob 2\"",
                 &ReportTask);
    Console::Add("player.add", "CURRENCY AMOUNT: gives the player money, or takes it, as \"player.add Cash 5000\"",
                 &AddMoney);
    Console::Add("player.exp", "AMOUNT: gives the player experience", &AddExperience);
    Console::Add("player.show", "shows what the player has", [](const Arguments&) { return ShowPlayer(); });
}

} // namespace career

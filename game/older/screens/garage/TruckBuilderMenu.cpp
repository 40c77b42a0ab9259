#include "game/older/screens/garage/TruckBuilderMenu.h"

#include "engine/core/Format.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/player/PlayerData.h"
#include "game/career/rewards/CreditReward.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/deals/BusDeals.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/YardBus.h"
#include "game/menus/garage/NewGarageScreen.h"
#include "game/ui/messages/Toast.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using garage::BuilderItem;
using garage::BuilderStageID;
using garage::GarageSaveData;
using menus::BringNewBus;
using menus::YardBus;

namespace older {

COMPONENT_CODE(TruckBuilderMenu)

static constexpr const char* stageNames[] = {"Brand", "Chassis", "Engine", "Gearbox", "Cabin"};

static BuilderStageID GetStage(std::size_t place) { return static_cast<BuilderStageID>(place + 1); }

void TruckBuilderMenu::Begin() {
    _builder = {};
    ShowStage();
}

static OlderCard MakeCard(const BuilderItem& item) {
    const bool isLocked = career::PlayerData::Instance()->gameLevel < item.requiredLevel;
    return {.picture = item.icon,
            .title = item.name,
            .note = isLocked                     ? Format("Level {0}", item.requiredLevel)
                    : item.price.buyingValue > 0 ? GetPriceText(item.price)
                                                 : ""};
}

OlderView TruckBuilderMenu::Describe() const {
    OlderView view{.tabs = {std::begin(stageNames), std::end(stageNames)},
                   .heading = "Your own bus",
                   .price = _builder.GetTotalPrice(),
                   .action = _builder.IsComplete() ? "Buy" : "Next"};
    std::ranges::transform(_builder.GetItems(), std::back_inserter(view.cards), &MakeCard);
    for (std::size_t i = 0; i < std::size(stageNames); ++i) {
        const BuilderItem* item = _builder.GetSelected(GetStage(i));
        view.facts.push_back({stageNames[i], item ? item->name : "-"});
    }
    if (const BuilderItem* chosen = _builder.GetSelected(_builder.GetStage())) {
        view.text = chosen->spec;
    }
    return view;
}

// Its tab and what is chosen there. Without any, when only the name is missing.
void TruckBuilderMenu::ShowStage() {
    ChooseTab(static_cast<int>(_builder.GetStage()) - 1);
    const std::vector<BuilderItem> items = _builder.GetItems();
    const BuilderItem* selected = _builder.GetSelected(_builder.GetStage());
    ChooseCard(selected ? static_cast<int>(std::ranges::find(items, *selected) - items.begin()) : 0);
    if (!selected && !items.empty()) {
        OnCard();
    }
}

void TruckBuilderMenu::OnTab() {
    if (!_builder.GoTo(GetStage(static_cast<std::size_t>(GetTab())))) {
        TellWhatIsMissing();
    }
    ShowStage();
}

void TruckBuilderMenu::TellWhatIsMissing() const {
    const std::optional<int> level = _builder.GetMissingLevel();
    ShowToast(level ? Format("Reach Master Level {0} to unlock this.", *level) : "Choose the parts before it first");
}

void TruckBuilderMenu::OnCard() {
    _builder.Select(_builder.GetItems().at(static_cast<std::size_t>(GetCard())));
    if (const Ref<YardBus> yard = Scenes::FindFirst<YardBus>()) {
        yard->Show(_builder.GetBuild());
    }
}

void TruckBuilderMenu::Act() {
    if (_builder.IsComplete()) {
        return Buy();
    }
    if (!_builder.Confirm()) {
        return TellWhatIsMissing();
    }
    ShowStage();
}

void TruckBuilderMenu::Buy() {
    if (!GarageSaveData::CanBuy()) {
        return ShowToast("Your garage is full of buses, unlock more slots.");
    }
    std::vector<RewardData> cards =
        garage::BusDeals::Buy(*_builder.GetModel(), _builder.GetBuild(), _builder.GetTotalPrice(),
                              *gameflow::MainMenuController::GetInstance(), {});
    if (cards.empty()) {
        return;
    }
    career::ShowReward(*GetScreenController(), std::move(cards));
    StartRoutine(BringNewBus(this));
}

} // namespace older

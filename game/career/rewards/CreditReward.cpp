#include "game/career/rewards/CreditReward.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"
#include "game/career/currencies/CurrencyHelper.h"
#include "game/career/currencies/CurrencyInfoSO.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

namespace career {

ui::RewardData MakeMoneyCard(const ItemBuyValueData& amount, int before) {
    const auto currencies = engine::Resources::Load<CurrencyInfoSO>("Career/Currencies");
    const engine::Ref<CurrencyItemInfo> currency = currencies->GetCurrencyItemInfo(amount.itemBuyValue);
    const bool isCash = amount.itemBuyValue == ItemBuyValue::Cash;
    const bool isGems = amount.itemBuyValue == ItemBuyValue::Gems;
    return {.rewardHeader = "Your Reward",
            .rewardType = isCash   ? ui::RewardType::Cash
                          : isGems ? ui::RewardType::Gem
                                   : ui::RewardType::Consumable,
            .rewardName = foundation::CashFormatUtility::ToCashFormat(amount.buyingValue),
            .rewardIcon = currency ? currency->GetIcon() : nullptr,
            .metaData = {.id = CurrencyHelper::GetCurrencyString(amount.itemBuyValue),
                         .startCount = before,
                         .endCount = CurrencyHelper::GetCurrency(amount.itemBuyValue)},
            .collectionSound = isGems ? ui::SoundType::GemCollect : ui::SoundType::CashCollect};
}

Credited CreditReward(const Reward& reward) {
    LevelSystemSO& levels = LevelSystemSO::Get();
    ExpAddEventData gained;
    Credited credited;
    PlayerData::InOneWrite([&] {
        if (reward.alongside) {
            reward.alongside(*PlayerData::Instance());
        }
        for (const ItemBuyValueData& amount : reward.amounts) {
            const int before = CurrencyHelper::GetCurrency(amount.itemBuyValue);
            CurrencyHelper::Add({amount}, reward.arg);
            credited.cards.push_back(MakeMoneyCard(amount, before));
        }
        for (const Gift& thing : reward.things) {
            if (std::optional<ui::RewardData> card = Gifts::Give(thing)) {
                credited.cards.push_back(std::move(*card));
            }
        }
        if (reward.experience != 0) {
            gained = levels.GainExp(reward.experience, reward.experienceSource);
        }
    });
    if (reward.experience != 0) {
        levels.Announce(gained, reward.openLevelupScreen); // what it opens finds everything written
    }
    credited.isLevelUp = gained.isLevelUp;
    return credited;
}

// The coins count it.
static void RememberBalances() {
    if (const engine::Ref<TopBarMenu> bar = engine::Scenes::FindFirst<TopBarMenu>()) {
        bar->SetPlayerCash(PlayerData::Instance()->cash);
        bar->SetPlayerGem(PlayerData::Instance()->gems);
    }
}

void ShowReward(ui::CanvasScreenControllerSO& screens, std::vector<ui::RewardData> cards) {
    if (cards.empty()) {
        return;
    }
    RememberBalances();
    screens.UpdateScreen(ui::screens::rewards, ui::ScreenParameter::OpenAndFocus().SetData(std::move(cards)));
}

void FlyReward(std::vector<ui::RewardData> cards, engine::SceneObject& origin) {
    for (ui::RewardData& card : cards) {
        card.metaData.orgin = &origin;
        engine::Resources::Load<ui::FlyAnimationEventSO>("Events/Fly")->RaiseEvent(card.metaData);
    }
    RememberBalances();
}

} // namespace career

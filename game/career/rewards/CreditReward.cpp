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

static ui::RewardData MakeCard(const ItemBuyValueData& amount, int before) {
    const auto currencies = engine::Resources::Load<CurrencyInfoSO>("Career/Currencies");
    const engine::Ref<CurrencyItemInfo> currency = currencies->GetCurrencyItemInfo(amount.itemBuyValue);
    const bool isCash = amount.itemBuyValue == ItemBuyValue::Cash;
    const bool isGems = amount.itemBuyValue == ItemBuyValue::Gems;
    ui::RewardData card = {.rewardHeader = "Your Reward",
                           .rewardType = isCash   ? ui::RewardType::Cash
                                         : isGems ? ui::RewardType::Gem
                                                  : ui::RewardType::Consumable,
                           .rewardName = foundation::CashFormatUtility::ToCashFormat(amount.buyingValue),
                           .rewardIcon = currency ? currency->GetIcon() : nullptr,
                           .collectionSound = isGems ? ui::SoundType::GemCollect : ui::SoundType::CashCollect};
    if (isCash || isGems) { // the top bar has no others
        card.metaData = {.id = CurrencyHelper::GetCurrencyString(amount.itemBuyValue),
                         .startCount = before,
                         .endCount = CurrencyHelper::GetCurrency(amount.itemBuyValue)};
    }
    return card;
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
            credited.cards.push_back(MakeCard(amount, before));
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

void ShowReward(ui::CanvasScreenControllerSO& screens, std::vector<ui::RewardData> cards) {
    if (cards.empty()) {
        return;
    }
    if (const engine::Ref<TopBarMenu> bar = engine::Scenes::FindFirst<TopBarMenu>()) {
        bar->SetPlayerCash(PlayerData::Instance()->cash); // the coins count it
        bar->SetPlayerGem(PlayerData::Instance()->gems);
    }
    screens.UpdateScreen(ui::screens::rewards, ui::ScreenParameter::OpenAndFocus().SetData(std::move(cards)));
}

} // namespace career

/*
 * Changes the demo's cash, gems and keys and shows the change. MakeRequest alters the balance in
 * PlayerData at once and notes the count before and after. The request then goes to the fly
 * animation through Play, or inside a RewardData to the rewards screen through Give. Both also
 * pass the new cash and gems to the top bar, so a TopBarMenu has to be in the scene.
 */
#include "game/devtools/demo/DemoRewards.h"

#include "engine/assets/Resources.h"
#include "engine/scene/Scene.h"
#include "game/career/player/PlayerData.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/ui/Icons.h"
#include "game/ui/badges/NotificationDataSO.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

#include <algorithm>

using namespace engine;
using namespace ui;
using career::PlayerData;
using career::TopBarMenu;
using ui::RewardType;

namespace devtools {

namespace {

// Takes the balance by reference and changes it, so calling this is the payment: 125400 with a
// change of 850 gives the counts 125400 and 126250, and 126250 is already stored.
UIAnimationData MakeRequest(std::string currency, std::int32_t& balance, int change, Ref<SceneObject> origin = {}) {
    const int before = balance;
    balance += change;
    return {.id = std::move(currency), .startCount = before, .endCount = balance, .orgin = origin};
}

// The numbers on the bar change when the amounts arrive.
void RememberBalances() {
    TopBarMenu& bar = *Scenes::FindFirst<TopBarMenu>();
    // OpenWallet uses the Write methods instead, as nothing flies there that the numbers could
    // wait for.
    bar.SetPlayerCash(PlayerData::Instance()->cash);
    bar.SetPlayerGem(PlayerData::Instance()->gems);
}

void Play(const UIAnimationData& request) {
    Resources::Load<FlyAnimationEventSO>("Events/Fly")->RaiseEvent(request);
    RememberBalances();
}

// The amount is credited when the reward is made, not when it is collected, so make it once and
// only to give it. The name is the text shown for the amount and has to be kept in step with it by
// hand.
RewardData MakeCash(int amount, std::string name) {
    return {.rewardType = RewardType::Cash,
            .rewardName = std::move(name),
            .rewardIcon = GetIcon(Icon::Cash),
            .metaData = MakeRequest("Cash", PlayerData::Instance()->cash, amount),
            .collectionSound = SoundType::CashCollect};
}

RewardData MakeGems(int amount, std::string name) {
    return {.rewardType = RewardType::Gem,
            .rewardName = std::move(name),
            .rewardIcon = GetIcon(Icon::Gem),
            .metaData = MakeRequest("Gems", PlayerData::Instance()->gems, amount),
            .collectionSound = SoundType::GemCollect};
}

void Give(CanvasScreenControllerSO& controller, std::vector<RewardData> rewards) {
    // The rewards were made before this call, so PlayerData already holds the new balances that
    // are passed on here.
    RememberBalances();
    controller.UpdateScreen(screens::rewards, ScreenParameter::OpenAndFocus().SetData(std::move(rewards)));
}

} // namespace

void OpenWallet() {
    const auto player = PlayerData::Instance();
    // Overwrites the balances that PlayerData held before, so the demo starts with the same
    // amounts on each run.
    player->cash = 125400;
    player->gems = 320;
    TopBarMenu& bar = *Scenes::FindFirst<TopBarMenu>();
    bar.WritePlayerCash(player->cash);
    bar.WritePlayerGems(player->gems);
}

void EarnCash(int amount, Ref<SceneObject> origin) {
    Play(MakeRequest("Cash", PlayerData::Instance()->cash, amount, origin));
}

void SpendGems(CanvasScreenControllerSO&) {
    const auto player = PlayerData::Instance();
    // Spends 15 or what is left, so the balance can't fall below 0: 320 becomes 305, and 8 becomes
    // 0. With no gems the change is 0, and the request still goes out.
    Play(MakeRequest("Gems", player->gems, -std::min(player->gems, 15)));
}

// The count is raised in PlayerData like the others, but RememberBalances passes no keys to the
// bar.
void FindKey(CanvasScreenControllerSO&) { Play(MakeRequest("Key", PlayerData::Instance()->keys, 1)); }

void ShowNewCity(CanvasScreenControllerSO& controller) {
    // City and bus carry no metaData: they are just shown, and the balances grow by the 2,500 cash
    // and 10 gems alone.
    RewardData city = {.rewardHeader = "Welcome to Madurai",
                       .rewardHeaderSubText = "The city greets your company with gifts",
                       .rewardType = RewardType::City,
                       .rewardName = "Madurai",
                       .rewardDescription = "You can drive to Madurai now",
                       .rewardIcon = GetIcon(Icon::Company),
                       .isNew = true,
                       .animationSound = SoundType::CityReward};
    RewardData bus = {.rewardType = RewardType::Bus,
                      .rewardName = "City bus",
                      .rewardDescription = "A new bus waits in your garage",
                      .rewardIcon = GetIcon(Icon::Bus),
                      .isNew = true};
    Give(controller, {std::move(city), std::move(bus), MakeCash(2500, "2,500"), MakeGems(10, "10")});
}

void ShowDailyReward(CanvasScreenControllerSO& controller) {
    // Switched off when the reward is opened, before anything is collected. The card on the home
    // screen's "Features" button uses the same asset.
    Resources::Load<NotificationDataSO>("Badges/DailyReward")->SetHasNotification(false);
    RewardData cash = MakeCash(1200, "1,200");
    cash.rewardHeader = "Day 3";
    cash.rewardHeaderSubText = "Come back tomorrow for more";
    cash.isCollectionScreen = true;
    Give(controller, {std::move(cash), MakeGems(5, "5")});
}

} // namespace devtools

/*
 * Fills a two-list page with the skills of the tree and the levels ahead, and carries out what its
 * button offers. Describe builds a fresh view from the saved data and the level tables, and Act
 * reads the same list and card again to decide what to buy or claim. A skill's card number is its
 * index in GetAllSkillTreeIds, so the cards must be made in that order. A bought skill passes
 * through a claim step before it counts as finished.
 */
#include "game/older/screens/career/SkillTreeNextLevelItemsDisplay.h"

#include "engine/core/Format.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/menus/career/PlayerLevelUpScreen.h"
#include "game/menus/career/SkillTreeControllerNew.h"
#include "game/ui/messages/Toast.h"

using career::ItemBuyValueData;
using career::LevelSystemSO;
using career::SkillTreeData;
using career::SkillTreeInfoSO;
using career::SkillTreeSO;
using engine::Format;
using menus::PlayerLevelUpScreen;
using menus::SkillTreeBuyResolver;

namespace older {

COMPONENT_CODE(SkillTreeNextLevelItemsDisplay)

static const SkillTreeSO& GetSkill(int card) {
    const SkillTreeInfoSO& tree = SkillTreeInfoSO::Get();
    // A negative card, meaning none chosen, falls back to the first skill; one past the end makes
    // at() throw. The result of Find is dereferenced unchecked, so each listed id must have its
    // skill.
    return *tree.Find(tree.GetAllSkillTreeIds().at(static_cast<std::size_t>(std::max(card, 0))));
}

static std::vector<OlderFact> GetUpcomingRewards() {
    const LevelSystemSO& levels = LevelSystemSO::Get();
    const int level = levels.GetCurrentGameLevel();
    // At the highest level there is no next one, so neither progress nor reward is looked up.
    if (level >= levels.GetMaxLevel()) {
        return {{"Level", Format("{0}", level)}};
    }
    // Rewards are stored under the level that is left, not the one reached: at level 5 the row
    // says "To level 6" and the cash is that of level 5.
    std::vector<OlderFact> rewards{
        {"Level", Format("{0}", level)},
        {Format("To level {0}", level + 1), Format("{0}/{1} XP", levels.GetCurrentExp(), levels.GetCurrentLevelXP())},
        {"It brings", GetPriceText(ItemBuyValueData::Cash(levels.GetCashRewardForLevel(level)))}};
    if (const int keys = levels.GetKeysRewardForLevel(level); keys > 0) {
        // The empty label makes the keys read as a second line of "It brings".
        rewards.push_back({"", GetPriceText(ItemBuyValueData::Key(keys))});
    }
    return rewards;
}

// What skills have brought so far.
static void AddCompanyDetails(std::vector<OlderFact>& facts) {
    // Whole kilometres, cut off and not rounded: 12900 m shows as 12 km.
    const int radius = career::DriveDistanceSaveData::Instance()->driveableDistanceInMeter / 1000;
    const int offices = company::HeadQuartersSaveData::GetBoughtBranchOfficeCount();
    facts.push_back({"Driving radius", Format("{0} km", radius)});
    facts.push_back(
        {"Offices", Format("{0} of {1}", offices, company::HeadQuartersSaveData::Instance()->branchOfficeCountLimit)});
}

static bool IsClaimed(const SkillTreeSO& skill) {
    const career::SkillTreeSaveData* entry = SkillTreeData::GetSkillTreeData(skill.skillTreeId);
    // Both the animated flag and the status must be set; a bought skill with just one of them
    // still offers "Claim". Act sets the two together.
    return entry && entry->isAnimated && entry->skillTreeStatus == career::SkillTreeStatus::ClaimCompleted;
}

static OlderView DescribeSkills(int card) {
    const SkillTreeInfoSO& tree = SkillTreeInfoSO::Get();
    const SkillTreeSO& skill = GetSkill(card);
    const int level = tree.GetRequiredLevel(skill);
    const bool isBought = SkillTreeData::IsBought(skill.skillTreeId);
    const bool isOpen = career::PlayerData::Instance()->gameLevel >= level;
    // The first case that fits names the button: bought, level too low, earlier skill missing,
    // then "Buy". For a player at level 5, a skill that needs level 8 shows "Opens at level 8" and
    // can't be acted on, though its price is still there.
    OlderView view{.heading = skill.skillname,
                   .facts = GetUpcomingRewards(),
                   .text = skill.skillDescription,
                   .price = isBought ? std::nullopt : std::optional(skill.itemBuyValueData),
                   .action = isBought                          ? (IsClaimed(skill) ? "" : "Claim")
                             : !isOpen                         ? Format("Opens at level {0}", level)
                             : !skill.IsDependencyItemBought() ? "After the one before it"
                                                               : "Buy",
                   .canAct = isBought || (isOpen && skill.IsDependencyItemBought())};
    AddCompanyDetails(view.facts);
    for (const int id : tree.GetAllSkillTreeIds()) {
        const SkillTreeSO& each = *tree.Find(id);
        // One card for each id, in the order of the ids, because GetSkill turns the card number
        // back into an id by index.
        view.cards.push_back(
            {.picture = ui::Icon::Skills,
             .title = each.skillname,
             .note = SkillTreeData::IsBought(id) ? "Yours" : Format("Level {0}", tree.GetRequiredLevel(each))});
    }
    return view;
}

// The next ones, of which he can buy the first.
static OlderView DescribeLevels() {
    constexpr int ahead = 6;
    const LevelSystemSO& levels = LevelSystemSO::Get();
    const int level = levels.GetCurrentGameLevel();
    int missing = 0;
    OlderView view{.heading = Format("Level {0}", level), .facts = GetUpcomingRewards()};
    // Stops at the highest level: at level 10 of 12 there are cards for 11 and 12 only, and at 12
    // none, which leaves the view without price and action.
    for (int next = level + 1; next <= std::min(level + ahead, levels.GetMaxLevel()); ++next) {
        view.cards.push_back({.picture = ui::Icon::Star,
                              .title = Format("Level {0}", next),
                              .note = GetPriceText(ItemBuyValueData::Cash(levels.GetCashRewardForLevel(next - 1)))});
    }
    if (!view.cards.empty()) {
        view.price = ItemBuyValueData::Gems(PlayerLevelUpScreen::GetRequiredGems(missing));
        view.action = Format("Level up to {0}", level + 1);
    }
    return view;
}

OlderView SkillTreeNextLevelItemsDisplay::Describe() const {
    // List 0 is the skills and 1 the levels; the names set below must keep this order, and Act
    // relies on it too.
    OlderView view = GetList() == 0 ? DescribeSkills(GetCard()) : DescribeLevels();
    view.lists = {"Skills", "Levels"};
    return view;
}

void SkillTreeNextLevelItemsDisplay::Act() {
    if (GetList() == 1) {
        // The chosen card plays no part here, since levels are bought one after the other.
        PlayerLevelUpScreen::TryBuyLevel();
        return;
    }
    const SkillTreeSO& skill = GetSkill(GetCard());
    // For a bought skill the button claims it: flag and status are what IsClaimed looks for, so
    // the next view no longer offers "Claim".
    if (SkillTreeData::IsBought(skill.skillTreeId)) {
        SkillTreeData::SetSkillTreeAnimatedStatus(skill.skillTreeId);
        SkillTreeData::SetSkillTreeData(skill.skillTreeId, career::SkillTreeStatus::ClaimCompleted);
        ui::ShowToast(skill.skillname + " is yours");
        return;
    }
    // What follows a purchase is handed over as a callback, so BuySkill decides whether and when
    // it runs.
    SkillTreeData::BuySkill(skill, *gameflow::MainMenuController::GetInstance(),
                            [&] { SkillTreeBuyResolver::OnSkillTreeItemBought(skill); });
}

} // namespace older

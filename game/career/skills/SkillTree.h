#pragma once
// SkillTreeInfoSO: the skills that the player buys with keys, in groups that each open at a master level. It is the
// data asset "Career/SkillTree", which tools/make-career-tables writes.
//
// SkillTreeData: which of them he has.
//
//   if (SkillTreeData::IsBought(skill.skillTreeId)) ...
//   SkillTreeData::BuySkill(skill, wallet, [&] { GiveWhatItBrings(skill); });

#include "engine/assets/DataAsset.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/foundation/saving/SaveRecord.h"

#include <functional>
#include <string>
#include <vector>

namespace career {

// What a skill brings: one more bus or driver, 100 km more way, ten more offices.
GAME_ENUM(TypeOfSkillTree, int, License, Trucks_Count, Driving_Distance, Drivers_Count, BranchOffice_Count, None)

// How far the older screen has come with a skill.
GAME_ENUM(SkillTreeStatus, int, Locked, Unlocked, Bought, ClaimCompleted)

struct SkillTreeReward {
    TypeOfSkillTree typeOfSkillTree = TypeOfSkillTree::None;
    std::int32_t typeOfSkillTreeType = -1;
    RECORD(SkillTreeReward, typeOfSkillTree, typeOfSkillTreeType)
};

struct SkillTreeSO {
    std::int32_t skillTreeId = 0; // in the player's record, for good
    std::string skillname;
    std::int32_t requiredAmountToUnlock = 0; // of older versions: what counts is the price
    ItemBuyValueData itemBuyValueData;       // the price
    std::string skillDescription;
    SkillTreeReward _skillTreeReward;
    std::vector<std::int32_t> dependencyItems; // skills that must be bought before
    RECORD(SkillTreeSO, skillTreeId, skillname, requiredAmountToUnlock, itemBuyValueData, skillDescription,
           _skillTreeReward, dependencyItems)

    TypeOfSkillTree GetSkillTree() const { return _skillTreeReward.typeOfSkillTree; }
    bool IsOpen() const; // to the player's master level
    bool IsDependencyItemBought() const;
};

struct SkillTreeLevelGroupSO {
    std::int32_t _level = 1; // the master level that opens it
    std::vector<SkillTreeSO> _skillTreeItems;
    RECORD(SkillTreeLevelGroupSO, _level, _skillTreeItems)
};

class SkillTreeInfoSO : public engine::DataAsset {
    DATA_ASSET(SkillTreeInfoSO, DataAsset)

public:
    std::vector<SkillTreeLevelGroupSO> skillTreeLevelGroupSOs;
    FIELDS(skillTreeLevelGroupSOs)

    static SkillTreeInfoSO& Get();

    // Each skill has its entry in the player's record from now on. The menu calls it.
    void Initialize();

    std::vector<std::int32_t> GetAllSkillTreeIds() const; // in the tree's order
    const SkillTreeLevelGroupSO* TryGetSkillTreeLevelGroupSO(int level) const;
    const SkillTreeSO* Find(int skillTreeId) const;
    // The group that a skill stands in.
    int GetRequiredLevel(const SkillTreeSO& skill) const;
    int GetUnlockedCountOf(TypeOfSkillTree kind) const; // bought ones

protected:
    void WhenLoaded() override;
};

struct SkillTreeSaveData {
    std::int32_t skillTreeId = 0;
    bool isAnimated = false; // the older screen has celebrated it
    bool isBought = false;
    SkillTreeStatus skillTreeStatus = SkillTreeStatus::Locked; // for the older screen
    RECORD(SkillTreeSaveData, skillTreeId, isAnimated, isBought, skillTreeStatus)
};

struct SkillTreeData : foundation::SaveRecord<SkillTreeData> {
    static constexpr RecordFile file{Slot::SkillTreeData, 2022, "no skills"};

    std::vector<SkillTreeSaveData> skillTreeSaveDatas; // one a skill; those that the tree has lost stay
    RECORD(SkillTreeData, skillTreeSaveDatas)

    static std::string GetSaleName(std::int32_t id); // see SaleNotes
    std::vector<std::string> GetSaleNames() const;   // of all that are bought

    static void AddExtraSkillTreeSaveData(const std::vector<std::int32_t>& ids);
    static SkillTreeSaveData* GetSkillTreeData(int id); // null when there is none
    static bool IsBought(int id);
    static void SetSkillTreeData(int id, SkillTreeStatus status);
    static void SetSkillTreeAnimatedStatus(int id); // written with the next save

    // Pays, marks it and calls `give`, all in one write. False when it opens later, waits for another one, is his
    // already or costs more than he has; of the last the wallet tells him.
    static bool BuySkill(const SkillTreeSO& skill, ICurrencyResolver& wallet, const std::function<void()>& give);

    // Skills that were bought on another device, too.
    static void ValidateOnlineData(const SkillTreeData* cloudCopy);
};

} // namespace career

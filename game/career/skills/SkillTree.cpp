#include "game/career/skills/SkillTree.h"

#include "engine/assets/Resources.h"
#include "game/career/player/PlayerData.h"

#include <algorithm>
#include <set>
#include <stdexcept>

namespace career {

DATA_ASSET_CODE(SkillTreeInfoSO)

// --- The tree ---

SkillTreeInfoSO& SkillTreeInfoSO::Get() { return *engine::Resources::Load<SkillTreeInfoSO>("Career/SkillTree"); }

void SkillTreeInfoSO::WhenLoaded() {
    std::set<std::int32_t> known;
    for (const std::int32_t id : GetAllSkillTreeIds()) {
        if (!known.insert(id).second) {
            throw std::invalid_argument("skillTreeLevelGroupSOs: two skills have the id " + std::to_string(id));
        }
    }
}

void SkillTreeInfoSO::Initialize() { SkillTreeData::AddExtraSkillTreeSaveData(GetAllSkillTreeIds()); }

std::vector<std::int32_t> SkillTreeInfoSO::GetAllSkillTreeIds() const {
    std::vector<std::int32_t> ids;
    for (const SkillTreeLevelGroupSO& group : skillTreeLevelGroupSOs) {
        for (const SkillTreeSO& skill : group._skillTreeItems) {
            ids.push_back(skill.skillTreeId);
        }
    }
    return ids;
}

const SkillTreeLevelGroupSO* SkillTreeInfoSO::TryGetSkillTreeLevelGroupSO(int level) const {
    const auto group = std::ranges::find(skillTreeLevelGroupSOs, level, &SkillTreeLevelGroupSO::_level);
    return group != skillTreeLevelGroupSOs.end() ? &*group : nullptr;
}

const SkillTreeSO* SkillTreeInfoSO::Find(int skillTreeId) const {
    for (const SkillTreeLevelGroupSO& group : skillTreeLevelGroupSOs) {
        const auto skill = std::ranges::find(group._skillTreeItems, skillTreeId, &SkillTreeSO::skillTreeId);
        if (skill != group._skillTreeItems.end()) {
            return &*skill;
        }
    }
    return nullptr;
}

int SkillTreeInfoSO::GetRequiredLevel(const SkillTreeSO& skill) const {
    const auto group = std::ranges::find_if(skillTreeLevelGroupSOs, [&](const SkillTreeLevelGroupSO& each) {
        return std::ranges::count(each._skillTreeItems, skill.skillTreeId, &SkillTreeSO::skillTreeId) > 0;
    });
    return group != skillTreeLevelGroupSOs.end() ? group->_level : 1;
}

int SkillTreeInfoSO::GetUnlockedCountOf(TypeOfSkillTree kind) const {
    const auto ids = GetAllSkillTreeIds();
    return static_cast<int>(std::ranges::count_if(
        ids, [&](std::int32_t id) { return Find(id)->GetSkillTree() == kind && SkillTreeData::IsBought(id); }));
}

bool SkillTreeSO::IsOpen() const {
    return PlayerData::Instance()->gameLevel >= SkillTreeInfoSO::Get().GetRequiredLevel(*this);
}

// One without an entry doesn't hold up others.
bool SkillTreeSO::IsDependencyItemBought() const {
    return std::ranges::all_of(dependencyItems, [](std::int32_t id) {
        const SkillTreeSaveData* entry = SkillTreeData::GetSkillTreeData(id);
        return !entry || entry->isBought;
    });
}

// --- The record ---

std::string SkillTreeData::GetSaleName(std::int32_t id) { return "skill " + std::to_string(id); }

std::vector<std::string> SkillTreeData::GetSaleNames() const {
    std::vector<std::string> names;
    for (const SkillTreeSaveData& skill : skillTreeSaveDatas) {
        if (skill.isBought) {
            names.push_back(GetSaleName(skill.skillTreeId));
        }
    }
    return names;
}

void SkillTreeData::AddExtraSkillTreeSaveData(const std::vector<std::int32_t>& ids) {
    bool isChanged = false;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (!GetSkillTreeData(ids[i])) {
            Instance()->skillTreeSaveDatas.push_back(
                {.skillTreeId = ids[i],
                 .skillTreeStatus = i == 0 ? SkillTreeStatus::Unlocked : SkillTreeStatus::Locked});
            isChanged = true;
        }
    }
    if (isChanged) {
        Save();
    }
}

SkillTreeSaveData* SkillTreeData::GetSkillTreeData(int id) {
    const auto record = Instance();
    const auto entry = std::ranges::find(record->skillTreeSaveDatas, id, &SkillTreeSaveData::skillTreeId);
    return entry != record->skillTreeSaveDatas.end() ? &*entry : nullptr;
}

bool SkillTreeData::IsBought(int id) {
    const SkillTreeSaveData* entry = GetSkillTreeData(id);
    return entry && entry->isBought;
}

void SkillTreeData::SetSkillTreeData(int id, SkillTreeStatus status) {
    if (SkillTreeSaveData* entry = GetSkillTreeData(id)) {
        entry->skillTreeStatus = status;
        Save();
    }
}

void SkillTreeData::SetSkillTreeAnimatedStatus(int id) {
    if (SkillTreeSaveData* entry = GetSkillTreeData(id)) {
        entry->isAnimated = true;
    }
}

bool SkillTreeData::BuySkill(const SkillTreeSO& skill, ICurrencyResolver& wallet, const std::function<void()>& give) {
    if (!skill.IsOpen() || !skill.IsDependencyItemBought() || !GetSkillTreeData(skill.skillTreeId) ||
        IsBought(skill.skillTreeId)) {
        return false;
    }
    return wallet.TrySell<SkillTreeData>(
        skill.itemBuyValueData, ResourceArg::ItemTypeAndID("SkillTree", std::to_string(skill.skillTreeId)),
        [&] {
            GetSkillTreeData(skill.skillTreeId)->isBought = true;
            give();
        },
        {.once = {{GetSaleName(skill.skillTreeId), skill.itemBuyValueData.buyingValue}}});
}

void SkillTreeData::ValidateOnlineData(const SkillTreeData* cloudCopy) {
    if (!cloudCopy) {
        return;
    }
    Load();
    for (const SkillTreeSaveData& skill : cloudCopy->skillTreeSaveDatas) {
        if (SkillTreeSaveData* own = GetSkillTreeData(skill.skillTreeId); !own) {
            Instance()->skillTreeSaveDatas.push_back(skill);
        } else if (skill.isBought && !own->isBought) {
            *own = skill;
        }
    }
    Save();
}

} // namespace career

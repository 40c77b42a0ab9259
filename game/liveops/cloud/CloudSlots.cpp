#include "game/liveops/cloud/CloudSlots.h"

#include "game/career/daily/DailyRewards.h"
#include "game/career/event/LiveEvent.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/CloudMemory.h"

#include <algorithm>

using career::DailyRewardSaveData;
using career::DriveDistanceSaveData;
using career::LiveEventData;
using career::MilestoneData;
using career::PlayerData;
using career::PlayerStatsData;
using career::SkillTreeData;
using career::StatePermitData;
using company::EmployeeSaveData;
using company::HeadQuartersSaveData;
using garage::GarageSaveData;

namespace liveops {

void FollowPlayer(const std::string& text) {
    const PlayerData before = *PlayerData::Instance();
    const std::shared_ptr<PlayerData> there = ReadCopy<PlayerData>(text);
    PlayerData& player = *PlayerData::Instance();
    player = *there;
    player.brandings = std::max(player.brandings, before.brandings); // older versions of the game don't count them
    PlayerData::ValidateOnlineData(&before);
    if (!there->companyName.empty()) {
        player.TakeBrand(*there);
    }
}

namespace {

template <class Record>
void Merge(const std::string& text) {
    Record::ValidateOnlineData(ReadCopy<Record>(text).get());
}

// The headquarters keep the offices that were bought on either machine.
void MergeOffices(const std::string& text) {
    const HeadQuartersSaveData own = *HeadQuartersSaveData::Instance();
    Merge<HeadQuartersSaveData>(text);
    HeadQuartersSaveData& merged = *HeadQuartersSaveData::Instance();
    merged.currentLevel = std::max(merged.currentLevel, own.currentLevel);
    if (merged.selectedRegionType == world::RegionType::Default) {
        merged.selectedRegionType = own.selectedRegionType;
    }
    for (const company::BranchOfficeSaveItem& office : own.branchOfficies) {
        const auto known = std::ranges::find(merged.branchOfficies, office.branchOfficeID,
                                             &company::BranchOfficeSaveItem::branchOfficeID);
        if (known == merged.branchOfficies.end()) {
            merged.branchOfficies.push_back(office);
        } else if (office.isBought && !known->isBought) {
            *known = office;
        } else if (office.isBought) {
            known->currentLevel = std::max(known->currentLevel, office.currentLevel);
        }
    }
    if (own.headQuartersID != world::TerrainID::None &&
        !HeadQuartersSaveData::IsBranchOfficeBought(merged.headQuartersID)) {
        merged.headQuartersID = own.headQuartersID;
    }
    merged.branchOfficeBoughtCount = static_cast<std::int32_t>(
        std::ranges::count(merged.branchOfficies, true, &company::BranchOfficeSaveItem::isBought));
    HeadQuartersSaveData::Save();
}

template <class Record>
constexpr auto merge = &Merge<Record>;
template <>
constexpr auto merge<HeadQuartersSaveData> = &MergeOffices;

template <class Record>
std::vector<std::string> GetSaleNames(const std::string& text) {
    if constexpr (requires(const Record& record) { record.GetSaleNames(); }) {
        return ReadCopy<Record>(text)->GetSaleNames();
    }
    return {};
}

template <class Record>
constexpr bool onlyGrows = true;
template <>
constexpr bool onlyGrows<PlayerData> = false; // money is spent,
template <>
constexpr bool onlyGrows<EmployeeSaveData> = false; // and drivers are let go

template <class... Records>
struct SlotsOf {
    static std::vector<CloudSlot> Make() {
        return {{std::string(engine::ToText(Records::file.slot)),
                 [] { return std::string(Records::Instance()->Serialize(*Records::Instance())); }, merge<Records>,
                 &GetSaleNames<Records>, onlyGrows<Records>}...};
    }
    static void Change(const std::function<void()>& change) { CloudMemory::InOneWriteWith<Records...>(change); }
};

// Skills come before the drivers and buses for which they give slots.
using AllSlots =
    SlotsOf<PlayerData, HeadQuartersSaveData, SkillTreeData, EmployeeSaveData, GarageSaveData, DriveDistanceSaveData,
            StatePermitData, MilestoneData, DailyRewardSaveData, PlayerStatsData, LiveEventData>;

} // namespace

const std::vector<CloudSlot>& CloudSlot::GetAll() {
    static const std::vector<CloudSlot> slots = AllSlots::Make();
    return slots;
}

void CloudSlot::ChangeAll(const std::function<void()>& change) { AllSlots::Change(change); }

} // namespace liveops

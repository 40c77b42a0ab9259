#include "game/liveops/cloud/CloudRecords.h"

#include "engine/core/Crypto.h"
#include "engine/core/Guarded.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "game/career/daily/DailyRewards.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/milestones/MilestoneManager.h"
#include "game/career/permits/StatePermitData.h"
#include "game/career/player/PlayerData.h"
#include "game/career/player/PlayerStatsData.h"
#include "game/career/skills/SkillTree.h"
#include "game/company/HeadQuartersSaveData.h"
#include "game/company/drivers/EmployeeSaveData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/record/BusPurchases.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/Belongings.h"

#include <algorithm>
#include <array>
#include <limits>
#include <tuple>

using career::DailyRewardSaveData;
using career::DriveDistanceSaveData;
using career::LevelSystemSO;
using career::MilestoneData;
using career::PlayerData;
using career::PlayerStatsData;
using career::SkillTreeData;
using career::StatePermitData;
using company::EmployeeSaveData;
using company::HeadQuartersSaveData;
using engine::StoredSettings;
using garage::GarageSaveData;

namespace liveops {

namespace {

// --- What a machine adds to: each of these is a sum over all installations ---

constexpr std::int32_t PlayerData::* balances[] = {&PlayerData::cash,
                                                   &PlayerData::gems,
                                                   &PlayerData::keys,
                                                   &PlayerData::noOfTripFinishCount,
                                                   &PlayerData::noOfJobFinished,
                                                   &PlayerData::noOfQuickJobsFinished,
                                                   &PlayerData::noOfCustomTripFinished,
                                                   &PlayerData::lifeTimeAdWatched};
constexpr std::size_t experience = std::size(balances); // its place behind them: levels follow from it

CloudShare* Find(std::vector<CloudShare>& shares, const std::string& installation) {
    const auto found = std::ranges::find(shares, installation, &CloudShare::installation);
    return found == shares.end() ? nullptr : &*found;
}

std::int64_t GetAt(const std::vector<std::int32_t>& values, std::size_t index) {
    return index < values.size() ? values[index] : 0;
}

// Of the one that is left out, only what it began with counts.
std::int64_t SumOf(const std::vector<CloudShare>& shares, std::size_t value, const std::string& leftOut = {}) {
    std::int64_t first = 0;
    std::int64_t sum = 0;
    for (const CloudShare& share : shares) {
        first = std::max(first, GetAt(share.first, value));
        sum += share.installation != leftOut ? GetAt(share.values, value) - GetAt(share.first, value) : 0;
    }
    return first + sum;
}

std::int32_t ToBalance(std::int64_t value) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(value, 0, std::numeric_limits<std::int32_t>::max()));
}

std::vector<std::int32_t> GetBalances() {
    std::vector<std::int32_t> values;
    for (const auto balance : balances) {
        values.push_back((*PlayerData::Instance()).*balance);
    }
    values.push_back(LevelSystemSO::Get().GetTotalXPSpent());
    return values;
}

// What this installation has added is what the others haven't.
void CountOwnShare(CloudShare& own, const std::vector<CloudShare>& shares) {
    own.values.clear();
    const std::vector<std::int32_t> all = GetBalances();
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::int64_t value = all[i] - SumOf(shares, i, own.installation) + GetAt(own.first, i);
        own.values.push_back(static_cast<std::int32_t>(std::clamp<std::int64_t>(
            value, std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max())));
    }
}

void SetBalances(const std::vector<CloudShare>& shares) {
    for (std::size_t i = 0; i < std::size(balances); ++i) {
        (*PlayerData::Instance()).*balances[i] = ToBalance(SumOf(shares, i));
    }
}

// On top of the highest level that was reached anywhere. Levels that this brings are paid here; the last one, which can
// be had again and again, isn't.
void AddOthersExperience(const std::vector<CloudShare>& shares) {
    LevelSystemSO& levels = LevelSystemSO::Get();
    const std::int64_t most = levels.GetCumulativeXPFor(levels.GetMaxLevel()) - 1;
    const std::int64_t missing = std::min(SumOf(shares, experience), most) - levels.GetTotalXPSpent();
    if (missing > 0) {
        levels.GainExp(ToBalance(missing), "Cloud");
    }
}

// --- The records ---

struct CloudSlot {
    std::string name;
    std::string (*getText)();
    // What was done here and there. Nothing that he owns here goes.
    void (*merge)(const std::string& text);
    // Others only add to it: then each copy is worth a look, however old it is.
    bool onlyGrows = true;
};

// Whatever a copy says is held within what can be.
template <class Record>
std::shared_ptr<Record> ReadCopy(const std::string& text) {
    std::shared_ptr<Record> copy = Record::template DeSerialize<Record>(text);
    foundation::RecordCheck check(Record::GetRecordInfo().name);
    if constexpr (requires { copy->Check(check); }) {
        copy->Check(check);
    }
    return copy;
}

template <class Record>
void Merge(const std::string& text) {
    Record::ValidateOnlineData(ReadCopy<Record>(text).get());
}

template <class Record>
CloudSlot MakeSlot(void (*merge)(const std::string& text) = &Merge<Record>) {
    return {std::string(engine::ToText(Record::file.slot)),
            [] { return std::string(Record::Instance()->Serialize(*Record::Instance())); }, merge};
}

// Money is spent, and drivers are let go.
template <class Record>
CloudSlot MakeShrinkingSlot() {
    CloudSlot slot = MakeSlot<Record>();
    slot.onlyGrows = false;
    return slot;
}

// Nothing has happened here since the last copy, or all was lost: names and colours are those of the other machine.
void FollowPlayer(const std::string& text) {
    const PlayerData before = *PlayerData::Instance();
    const std::shared_ptr<PlayerData> there = ReadCopy<PlayerData>(text);
    PlayerData& player = *PlayerData::Instance();
    player = *there;
    PlayerData::ValidateOnlineData(&before);
    player.brandColor = there->brandColor;
    player.skinColor = there->skinColor;
    player.textColor = there->textColor;
    player.patternId = there->patternId;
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

// The record that has come further wins: what was claimed can't be claimed again.
void MergeMilestones(const std::string& text) {
    const std::shared_ptr<MilestoneData> cloud = ReadCopy<MilestoneData>(text);
    const auto count = [](const MilestoneData& data) {
        int progress = 0;
        for (const career::TaskData& task : data.taskDataList) {
            progress += std::min(task.currentProgress, 1'000'000);
        }
        return std::tuple(
            std::ranges::count_if(
                data.completedMilestoneIDs,
                [](const std::string& id) { return career::MilestoneTable::Get().Find(id) != nullptr; }),
            std::ranges::count(data.taskDataList, career::TaskState::Collected, &career::TaskData::taskState),
            progress);
    };
    if (count(*cloud) > count(*MilestoneData::Instance())) {
        MilestoneData::ValidateOnlineData(cloud.get());
    }
}

const std::vector<CloudSlot>& GetSlots() {
    static const std::vector<CloudSlot> slots = {MakeShrinkingSlot<PlayerData>(),
                                                 MakeSlot<HeadQuartersSaveData>(&MergeOffices),
                                                 MakeShrinkingSlot<EmployeeSaveData>(),
                                                 MakeSlot<GarageSaveData>(),
                                                 MakeSlot<DriveDistanceSaveData>(),
                                                 MakeSlot<StatePermitData>(),
                                                 MakeSlot<MilestoneData>(&MergeMilestones),
                                                 MakeSlot<DailyRewardSaveData>(),
                                                 MakeSlot<PlayerStatsData>(),
                                                 MakeSlot<SkillTreeData>()};
    return slots;
}

// --- Who knows what ---

constexpr const char* installationSetting = "cloud_installation";

// One for each data folder, also for two on the same machine.
std::string GetInstallation() {
    if (!StoredSettings::HasKey(installationSetting)) {
        StoredSettings::SetText(installationSetting, engine::ToHex(engine::Crypto::RandomBytes(8)));
        StoredSettings::Save();
    }
    return engine::Device::GetUniqueId().substr(0, 8) + "-" + StoredSettings::GetText(installationSetting);
}

bool KnowsMore(const std::vector<CloudShare>& one, std::vector<CloudShare> other) {
    return std::ranges::any_of(one, [&](const CloudShare& share) {
        const CloudShare* known = Find(other, share.installation);
        return !known || known->count < share.count;
    });
}

void Learn(CloudSlotMemory& memory, const CloudHeader& header) {
    for (const CloudShare& share : header.shares) {
        CloudShare* known = Find(memory.shares, share.installation);
        if (!known) {
            memory.shares.push_back(share);
        } else if (known->count < share.count) {
            *known = share;
        }
    }
    for (const std::string& bus : header.gone) {
        if (std::ranges::find(memory.gone, bus) == memory.gone.end()) {
            memory.gone.push_back(bus);
        }
    }
}

// Says what of the record is still missing.
std::string GetLossSetting(const std::string& name) { return "CloudMergePending_" + name; }
constexpr int allIsLost = 1;
constexpr int moneyIsBack = 2; // of the player's

bool IsLost(const CloudSlot& slot) { return StoredSettings::HasKey(GetLossSetting(slot.name)); }

constexpr const char* playerRecord = "PlayerData";

bool IsPlayer(const CloudSlot& slot) { return slot.name == playerRecord; }
bool IsGarage(const CloudSlot& slot) { return slot.name == "GarageSaveData"; }

std::vector<std::string> GetBusIds() {
    std::vector<std::string> ids;
    for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        ids.push_back(bus->uniqueID);
    }
    return ids;
}

std::string GetBusDigest(const garage::GarageSaveItem& bus) {
    return CloudFolder::GetDigest(engine::ToJson(bus).Print());
}

// One that nothing has happened to here is as the other machine has left it, with all that was bought for it anywhere.
void TakeOverUntouchedBuses(const CloudSlotMemory& memory, const std::string& text) {
    const auto cloud = ReadCopy<GarageSaveData>(text);
    for (GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
        const auto other = std::ranges::find_if(cloud->truckSaveDatas, [&](const GarageSaveData::Bus& one) {
            return one && one->uniqueID == bus->uniqueID && one->truckID == bus->truckID &&
                   one->truckBuildSaveData == bus->truckBuildSaveData;
        });
        if (other != cloud->truckSaveDatas.end() &&
            std::ranges::find(memory.busDigests, GetBusDigest(*bus)) != memory.busDigests.end()) {
            garage::AddPurchases(**other, *bus);
            bus = *other;
        }
    }
}

// What is missing here wasn't sold: its record may have been lost.
void NoteSoldBuses(CloudSlotMemory& memory) {
    for (const std::string& bus : GarageSaveData::Instance()->soldBuses) {
        if (std::ranges::find(memory.gone, bus) == memory.gone.end()) {
            memory.gone.push_back(bus);
        }
    }
}

void RemoveSoldBuses(const CloudSlotMemory& memory) {
    GarageSaveData& garage = *GarageSaveData::Instance();
    std::erase_if(garage.truckSaveDatas, [&](const GarageSaveData::Bus& bus) {
        return std::ranges::find(memory.gone, bus->uniqueID) != memory.gone.end();
    });
    garage.currentlyOwnedTruckCount = static_cast<std::int32_t>(garage.truckSaveDatas.size());
    GarageSaveData::Save();
}

// --- One record ---

// Its balances are sums of what all have added. Where its text says something else, somebody has changed it.
bool IsTrue(const CloudCopy& copy) {
    const auto player = PlayerData::DeSerialize<PlayerData>(copy.text);
    for (std::size_t i = 0; i < std::size(balances); ++i) {
        if ((*player).*balances[i] != ToBalance(SumOf(copy.header.shares, i))) {
            engine::Log::Warning("[CloudSaveService] " + copy.file.string() +
                                 " contradicts itself, and doesn't count.");
            return false;
        }
    }
    return true;
}

// What this installation has added itself is never less than it knows, whatever a copy says.
void KeepOwnShare(CloudSlotMemory& memory, const CloudShare& own) {
    CloudShare* now = Find(memory.shares, own.installation);
    for (std::size_t i = 0; now && i < std::min(own.values.size(), now->values.size()); ++i) {
        now->values[i] = std::max(now->values[i], own.values[i]);
    }
}

void TakeOverPlayer(CloudSlotMemory& memory, const CloudCopy& copy, bool isLost) {
    const bool isFirst = memory.shares.empty();
    const std::string installation = GetInstallation();
    const CloudShare* known = Find(memory.shares, installation);
    const CloudShare own = known ? *known : CloudShare{.installation = installation};
    const std::string digest = CloudFolder::GetDigest(PlayerData::Instance()->Serialize(*PlayerData::Instance()));
    const bool isUntouched = digest == memory.digest && !KnowsMore(memory.shares, copy.header.shares);
    const PlayerData here = *PlayerData::Instance();
    (isLost || isUntouched ? &FollowPlayer : &Merge<PlayerData>)(copy.text);
    Learn(memory, copy.header);
    PlayerData& player = *PlayerData::Instance();
    if (!isLost || copy.header.digest != memory.digest) { // what the menu has yet to credit belongs to each machine
        player.unclaimedPay = here.unclaimedPay;
        player.skillPoints = here.skillPoints;
    }
    KeepOwnShare(memory, own);
    if (isFirst) {
        for (std::size_t i = 0; i < std::size(balances); ++i) {
            player.*balances[i] = std::max(here.*balances[i], ToBalance(SumOf(memory.shares, i)));
        }
        // Another copy may follow, and needs to know what this installation adds.
        if (!Find(memory.shares, installation)) {
            memory.shares.push_back({.installation = installation});
        }
        CountOwnShare(*Find(memory.shares, installation), memory.shares);
    } else {
        SetBalances(memory.shares);
    }
    PlayerData::Save();
}

void TakeOver(const CloudSlot& slot, CloudSlotMemory& memory, const CloudCopy& copy) {
    if (IsPlayer(slot)) {
        return TakeOverPlayer(memory, copy, IsLost(slot));
    }
    const bool isAhead = !KnowsMore(memory.shares, copy.header.shares);
    if (IsGarage(slot) && isAhead && !IsLost(slot)) {
        TakeOverUntouchedBuses(memory, copy.text);
    }
    slot.merge(copy.text);
    Learn(memory, copy.header);
    if (IsGarage(slot)) {
        RemoveSoldBuses(memory);
    }
}

// Whether one of them is what this installation has written last, and nothing has changed since.
bool IsUpToDate(const std::vector<CloudCopy>& copies, const CloudSlotMemory& memory, const std::string& digest) {
    return digest == memory.digest && std::ranges::any_of(copies, [&](const CloudCopy& copy) {
               return copy.header.digest == digest && !KnowsMore(memory.shares, copy.header.shares);
           });
}

CloudRecords::Upload MakeUpload(const CloudSlot& slot, CloudSlotMemory& memory) {
    const std::string installation = GetInstallation();
    if (!Find(memory.shares, installation)) {
        const bool knowsNobody = memory.shares.empty();
        memory.shares.push_back({.installation = installation});
        if (IsPlayer(slot) && knowsNobody) {
            memory.shares.back().first = GetBalances();
        }
    }
    CloudShare& own = *Find(memory.shares, installation);
    if (own.count >= CloudShare::mostWrites) { // somebody has written that. What it has added stays, and another begins
        StoredSettings::DeleteKey(installationSetting);
        return MakeUpload(slot, memory);
    }
    ++own.count;
    if (IsPlayer(slot)) {
        CountOwnShare(own, memory.shares);
    }
    if (IsGarage(slot)) {
        memory.buses = GetBusIds();
        memory.busDigests.clear();
        for (const GarageSaveData::Bus& bus : GarageSaveData::Instance()->truckSaveDatas) {
            memory.busDigests.push_back(GetBusDigest(*bus));
        }
    }
    std::string text = slot.getText();
    memory.digest = CloudFolder::GetDigest(text);
    return {slot.name, {.shares = memory.shares, .gone = memory.gone}, std::move(text), ""};
}

void MergeSlot(const CloudSlot& slot, const std::vector<CloudCopy>& copies) {
    CloudSlotMemory& memory = CloudMemory::Instance()->Get(slot.name);
    if (CloudShare* own = IsPlayer(slot) ? Find(memory.shares, GetInstallation()) : nullptr) {
        CountOwnShare(*own, memory.shares); // before others' shares change what is this one's own
    }
    for (const CloudCopy& copy : copies) {
        const bool isNews = KnowsMore(copy.header.shares, memory.shares); // else it was written or read here before
        if (isNews || IsLost(slot) ||
            (slot.onlyGrows && copy.header.digest != CloudFolder::GetDigest(slot.getText()))) {
            TakeOver(slot, memory, copy);
        }
    }
}

// Others' copies stay beside this one as long as they aren't merged.
void WriteSlot(const CloudSlot& slot, const std::vector<CloudCopy>& copies, bool isMerged, bool isTidy,
               std::vector<CloudRecords::Upload>& uploads) {
    StoredSettings::DeleteKey(GetLossSetting(slot.name));
    CloudSlotMemory& memory = CloudMemory::Instance()->Get(slot.name);
    if (isTidy && IsUpToDate(copies, memory, CloudFolder::GetDigest(slot.getText()))) {
        return;
    }
    const bool hasNews = std::ranges::any_of(
        copies, [&](const CloudCopy& copy) { return KnowsMore(copy.header.shares, memory.shares); });
    uploads.push_back(MakeUpload(slot, memory));
    uploads.back().author = hasNews && !isMerged ? GetInstallation() : "";
}

// --- What is known twice ---

// Nothing but CloudMemory tells whose money it is that the player has. So the settings tell it, too.
constexpr const char* memorySetting = "cloud_memory";

void KeepMemoryTwice() {
    StoredSettings::SetText(memorySetting, engine::ToJson(CloudMemory::Instance()->Get(playerRecord)).Print());
    StoredSettings::Save();
}

void RecallMemory(CloudSlotMemory& memory) {
    engine::Json kept;
    std::string error;
    if (engine::Json::TryParse(StoredSettings::GetText(memorySetting), kept, error)) {
        engine::FromJson(kept, memory, error);
    }
}

// --- All records ---

struct ReadySlot {
    const CloudSlot& slot;
    std::vector<CloudCopy> copies;
    bool isTidy; // nothing else lies beside the copy
};

// Those of which the cloud's copy may be replaced now.
std::vector<ReadySlot> Prepare(const CloudFolder::Copies& copies, bool merges) {
    std::vector<ReadySlot> ready;
    for (const CloudSlot& slot : GetSlots()) {
        // A copy that can't be read: neither is replaced by the other
        engine::Guarded("the cloud's copy of " + slot.name, [&] {
            const auto all = copies.find(slot.name);
            std::vector<CloudCopy> known = all == copies.end() ? std::vector<CloudCopy>() : all->second;
            const bool isTidy = !merges || known.size() == 1;
            std::erase_if(known, [&slot](const CloudCopy& copy) { return IsPlayer(slot) && !IsTrue(copy); });
            if (IsGarage(slot)) {
                NoteSoldBuses(CloudMemory::Instance()->Get(slot.name));
            }
            if (merges) {
                MergeSlot(slot, known);
            }
            if (merges || !IsLost(slot)) { // an empty record is no news for anybody
                ready.push_back({slot, std::move(known), isTidy});
            }
        });
    }
    return ready;
}

struct NeedsAnswer {};

} // namespace

CloudSlotMemory& CloudMemory::Get(const std::string& name) {
    const auto found = std::ranges::find(slots, name, &CloudSlotMemory::name);
    if (found != slots.end()) {
        return *found;
    }
    CloudSlotMemory& slot = slots.emplace_back(CloudSlotMemory{.name = name});
    if (name == playerRecord) {
        RecallMemory(slot);
    }
    return slot;
}

const std::vector<std::string>& CloudRecords::GetNames() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> all;
        for (const CloudSlot& slot : GetSlots()) {
            all.push_back(slot.name);
        }
        return all;
    }();
    return names;
}

void CloudRecords::RestoreMoney() {
    const std::vector<std::int32_t> since = GetBalances(); // what he has earned without it
    const std::string loss = GetLossSetting(playerRecord);
    if (StoredSettings::GetInt(loss) != allIsLost) {
        return;
    }
    const std::vector<CloudShare> shares = CloudMemory::Instance()->Get(playerRecord).shares;
    if (shares.empty()) {
        return;
    }
    PlayerData::InOneWrite([&] {
        AddOthersExperience(shares); // its levels were paid
        for (std::size_t i = 0; i < std::size(balances); ++i) {
            (*PlayerData::Instance()).*balances[i] = ToBalance(SumOf(shares, i) + since[i]);
        }
    });
    StoredSettings::SetInt(loss, moneyIsBack);
    StoredSettings::Save();
}

CloudRecords::Result CloudRecords::Update(const CloudFolder::Copies& copies, bool merges, const std::string& agreed) {
    Result result;
    const int levelHere = PlayerData::Instance()->gameLevel;
    int levelReached = levelHere;
    const auto updateAll = [&] {
        const Belongings before = Belongings::Count();
        const std::vector<ReadySlot> ready = Prepare(copies, merges);
        std::vector<std::int64_t>& taken = CloudMemory::Instance()->Get(playerRecord).taken;
        if (const std::string question = before.AskAboutLoss(taken); !question.empty()) {
            if (question != agreed) {
                result.question = question;
                throw NeedsAnswer();
            }
            taken.clear();
        }
        levelReached = PlayerData::Instance()->gameLevel;
        if (merges) {
            AddOthersExperience(CloudMemory::Instance()->Get(playerRecord).shares);
        }
        for (const ReadySlot& one : ready) {
            WriteSlot(one.slot, one.copies, merges, one.isTidy, result.uploads);
        }
    };
    try {
        CloudMemory::InOneWriteWith<PlayerData, HeadQuartersSaveData, EmployeeSaveData, GarageSaveData,
                                    DriveDistanceSaveData, StatePermitData, MilestoneData, DailyRewardSaveData,
                                    PlayerStatsData, SkillTreeData>(updateAll);
    } catch (const NeedsAnswer&) {
        return result; // all is as it was
    }
    if (levelHere == 1 && levelReached > 1) { // a new machine: his levels were celebrated where he reached them
        LevelSystemSO::SetToldLevel(levelReached);
    }
    KeepMemoryTwice();
    return result;
}

static void NoteLoss(foundation::saving::SaveGameEnum record) {
    const std::string name(engine::ToText(record));
    foundation::GameDebug::LogWarning("[CloudMergeGuard] Local " + name +
                                      " was unreadable and restarted empty — it will be merged with the cloud copy "
                                      "before it is uploaded.");
    StoredSettings::SetInt(GetLossSetting(name), allIsLost);
    StoredSettings::Save();
}

// One that the cloud has a copy of was there.
static void NoteMissing(foundation::saving::SaveGameEnum record) {
    const bool isKnown = StoredSettings::HasKey(memorySetting) ||
                         foundation::saving::SaveTextFile::Instance().HasFile(CloudMemory::file.GetName());
    if (record != CloudMemory::file.slot && isKnown &&
        !CloudMemory::Instance()->Get(std::string(engine::ToText(record))).shares.empty()) {
        NoteLoss(record);
    }
}

void CloudRecords::FollowLosses() {
    [[maybe_unused]] static const std::array listeners = {foundation::AnySaveRecord::OnStartedAnew.Add(&NoteLoss),
                                                          foundation::AnySaveRecord::OnMissing.Add(&NoteMissing)};
}

} // namespace liveops

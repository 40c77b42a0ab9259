#include "game/liveops/cloud/CloudRecords.h"

#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "game/career/levels/LevelSystemSO.h"
#include "game/career/player/PlayerData.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/liveops/cloud/Belongings.h"
#include "game/liveops/cloud/CloudBalances.h"
#include "game/liveops/cloud/CloudBuses.h"
#include "game/liveops/cloud/CloudMemory.h"
#include "game/liveops/cloud/CloudReceipts.h"
#include "game/liveops/cloud/CloudSlots.h"

#include <algorithm>
#include <array>

using career::PlayerData;
using engine::StoredSettings;
using foundation::saving::SaveTextFile;

namespace liveops {

namespace {

// Says what of the record is still missing.
std::string GetLossSetting(const std::string& name) { return "CloudMergePending_" + name; }
constexpr int allIsLost = 1;
constexpr int moneyIsBack = 2; // of the player's

bool IsLost(const CloudSlot& slot) { return StoredSettings::HasKey(GetLossSetting(slot.name)); }

// --- One record ---

// Where its balances aren't what its shares say, somebody has changed it.
bool IsTrue(const CloudCopy& copy) {
    const bool isTrue = CloudBalances::Match(*PlayerData::DeSerialize<PlayerData>(copy.text), copy.header.shares);
    if (!isTrue) {
        engine::Log::Warning("[CloudSaveService] " + copy.file.string() + " contradicts itself, and doesn't count.");
    }
    return isTrue;
}

// What this installation has added to balances, also when it has a new name.
void CountOwnShare(CloudShares& all) {
    const std::string installation = GetInstallation();
    if (!FindShare(all, installation)) {
        all.push_back({.installation = installation});
    }
    CloudBalances::CountOwnShare(*FindShare(all, installation), all);
}

void TakeOverPlayer(const CloudSlot& slot, CloudSlotMemory& memory, const CloudCopy& copy) {
    const bool isFirst = memory.shares.empty();
    const bool isLost = IsLost(slot);
    const std::string installation = GetInstallation();
    const CloudShare* known = FindShare(memory.shares, installation);
    const CloudShare own = known ? *known : CloudShare{.installation = installation};
    const std::string digest = CloudFolder::GetDigest(PlayerData::Instance()->Serialize(*PlayerData::Instance()));
    const bool isUntouched = digest == memory.digest && !KnowsMore(memory.shares, copy.header.shares);
    const PlayerData here = *PlayerData::Instance();
    (isLost || isUntouched ? &FollowPlayer : slot.merge)(copy.text);
    memory.Learn(copy.header);
    PlayerData& player = *PlayerData::Instance();
    if (!isLost || copy.header.digest != memory.digest) { // what the menu has yet to credit belongs to each machine
        player.unclaimedPay = here.unclaimedPay;
        player.skillPoints = here.skillPoints;
    }
    CloudBalances::KeepOwnShare(memory.shares, own);
    CloudBalances::Set(memory.shares, isFirst ? &here : nullptr);
    if (isFirst) { // another copy may follow, and needs to know what this installation adds
        CountOwnShare(memory.shares);
    }
    PlayerData::Save();
}

void TakeOver(const CloudSlot& slot, CloudSlotMemory& memory, const CloudCopy& copy) {
    if (slot.IsPlayer()) {
        return TakeOverPlayer(slot, memory, copy);
    }
    const bool isAhead = !KnowsMore(memory.shares, copy.header.shares);
    if (slot.IsGarage() && isAhead && !IsLost(slot)) {
        CloudBuses::TakeOverUntouched(memory.busDigests, copy.text);
    }
    slot.merge(copy.text);
    memory.Learn(copy.header);
    if (slot.IsGarage()) {
        CloudBuses::RemoveSold(memory.gone);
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
    if (!FindShare(memory.shares, installation)) {
        const bool knowsNobody = memory.shares.empty();
        memory.shares.push_back({.installation = installation});
        if (slot.IsPlayer() && knowsNobody) {
            memory.shares.back().first = CloudBalances::Get();
        }
    }
    CloudShare& own = *FindShare(memory.shares, installation);
    if (own.count >= CloudShare::mostWrites) { // somebody has written that. What it has added stays, and another begins
        ForgetInstallation();
        return MakeUpload(slot, memory);
    }
    ++own.count;
    if (slot.IsPlayer()) {
        CloudBalances::CountOwnShare(own, memory.shares);
    } else {
        own.values = CloudReceipts::Count();
    }
    if (slot.IsGarage()) {
        memory.busDigests = CloudBuses::GetDigests();
    }
    memory.gone.resize(std::min(memory.gone.size(), CloudHeader::mostGone));
    std::string text = slot.getText();
    memory.digest = CloudFolder::GetDigest(text);
    return {slot.name, {.shares = memory.shares, .gone = memory.gone}, std::move(text), ""};
}

// Whether somebody else writes under this name, or has done so here before a backup was put back.
bool HasNewerCopy(const CloudFolder::Copies& all, CloudShares& known) {
    const std::string name = GetInstallation();
    const CloudShare* own = FindShare(known, name);
    const std::int32_t count = own ? own->count : 0;
    const auto copies = all.find(CloudSlot::player);
    return copies != all.end() && std::ranges::any_of(copies->second, [&](const CloudCopy& copy) {
               return std::ranges::any_of(copy.header.shares, [&](const CloudShare& share) {
                   return share.installation == name && share.count > count;
               });
           });
}

// What is done in a copied data folder, or after a backup was put back, adds to what is done elsewhere under its name.
void TakeNewNameIfNeeded(const CloudFolder::Copies& copies) {
    CloudShares& known = CloudMemory::Instance()->Get(CloudSlot::player).shares;
    if (!IsInstallationCopied() && !HasNewerCopy(copies, known)) {
        return;
    }
    if (known.size() > CloudHeader::mostShares / 2) {
        return; // some homes are made anew at each start: nobody could read the copy any more
    }
    const std::string former = GetInstallation();
    ForgetInstallation();
    CloudReceipts::TakeAlong(former);
    StoredSettings::Save(); // last: after a power cut all of this happens again
}

void MergeSlot(const CloudSlot& slot, const std::vector<CloudCopy>& copies) {
    CloudSlotMemory& memory = CloudMemory::Instance()->Get(slot.name);
    if (slot.IsPlayer() && !memory.shares.empty()) {
        CountOwnShare(memory.shares); // before others' shares change what is this one's own
    }
    for (const CloudCopy& copy : copies) {
        const bool isNews = KnowsMore(copy.header.shares, memory.shares); // else it was written or read here before
        if (isNews || IsLost(slot) ||
            (slot.onlyGrows && copy.header.digest != CloudFolder::GetDigest(slot.getText()))) {
            TakeOver(slot, memory, copy);
        }
    }
}

// Whether a machine has written something that isn't known here, and has an older version of the game, or had one when
// it was last heard of: such a version counts no receipts.
bool HasNewsOfOlderVersions(const CloudShares& heard, CloudShares& known) {
    return std::ranges::any_of(heard, [&known](const CloudShare& share) {
        const CloudShare* last = FindShare(known, share.installation);
        const bool isNews = !last || last->count < share.count;
        return isNews && (share.values.empty() || (last && last->values.empty()));
    });
}

// Whoever has written a copy has sold what its garage calls sold, and is among those of whom it brings news. Who counts
// receipts of sold buses, behind those of purchases, keeps them himself.
void KeepReceiptsForOlderSellers(const CloudCopy& copy, CloudShares& known) {
    bool hasNews = false;
    bool areAllKnown = true;
    for (const CloudShare& share : copy.header.shares) {
        const CloudShare* last = FindShare(known, share.installation);
        if (last && last->count >= share.count) {
            continue;
        }
        if (share.installation == GetInstallation() || (last && last->values.size() > 1)) {
            return;
        }
        hasNews = true;
        areAllKnown = areAllKnown && last;
    }
    if (hasNews) {
        CloudReceipts::KeepForOlderSellers(ReadCopy<garage::GarageSaveData>(copy.text)->soldBuses, copy.header.shares,
                                           areAllKnown);
    }
}

void KeepReceiptsForOlderVersions(const CloudFolder::Copies& all, bool merges) {
    for (const auto& [name, copies] : all) {
        const CloudSlot& slot = *std::ranges::find(CloudSlot::GetAll(), name, &CloudSlot::name);
        for (const CloudCopy& copy : copies) {
            if (merges && slot.IsGarage()) { // its money comes at the same time
                engine::Guarded("what was sold in " + copy.file.string(),
                                [&] { KeepReceiptsForOlderSellers(copy, CloudMemory::Instance()->Get(name).shares); });
            }
            if (HasNewsOfOlderVersions(copy.header.shares, CloudMemory::Instance()->Get(name).shares)) {
                engine::Guarded("what was bought in " + copy.file.string(), [&] {
                    CloudReceipts::KeepForOlderVersions(slot.getSaleNames(copy.text), copy.header.shares);
                });
            }
        }
    }
}

// For what this machine had bought before its game was updated. Of paints its own record says nothing.
void KeepReceiptsFromBeforeUpdate() {
    for (const CloudSlot& slot : CloudSlot::GetAll()) {
        CloudShares heard = CloudMemory::Instance()->Get(slot.name).shares;
        if (CloudShare* own = FindShare(heard, GetInstallation()); own && own->values.empty()) {
            own->values = CloudReceipts::Count();
            CloudReceipts::KeepForOlderVersions(slot.getSaleNames(slot.getText()), heard);
        }
    }
}

// Between the player's own record, which brings others' receipts, and those with what he has bought: once they are
// merged, nobody knows who has bought what.
void SettlePurchases(const CloudFolder::Copies& all, bool merges) {
    KeepReceiptsForOlderVersions(all, merges);
    KeepReceiptsFromBeforeUpdate();
    CloudSlotMemory& player = CloudMemory::Instance()->Get(CloudSlot::player);
    const bool isRefunded = merges && CloudReceipts::Refund(player);
    const bool isForgiven = merges && CloudBalances::Forgive(player.shares);
    if (isRefunded || isForgiven) {
        CloudBalances::Set(player.shares);
        PlayerData::Save();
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

// --- All records ---

struct ReadySlot {
    const CloudSlot& slot;
    std::vector<CloudCopy> copies;
    bool isTidy; // nothing else lies beside the copy
};

// Those of which the cloud's copy may be replaced now.
std::vector<ReadySlot> Prepare(const CloudFolder::Copies& copies, bool merges) {
    std::vector<ReadySlot> ready;
    for (const CloudSlot& slot : CloudSlot::GetAll()) {
        // A copy that can't be read: neither is replaced by the other
        engine::Guarded("the cloud's copy of " + slot.name, [&] {
            const auto all = copies.find(slot.name);
            std::vector<CloudCopy> known = all == copies.end() ? std::vector<CloudCopy>() : all->second;
            const bool isTidy = !merges || known.size() == 1;
            std::erase_if(known, [&slot](const CloudCopy& copy) { return slot.IsPlayer() && !IsTrue(copy); });
            if (slot.IsGarage()) {
                CloudBuses::NoteSold(CloudMemory::Instance()->Get(slot.name).gone);
            }
            if (merges) {
                MergeSlot(slot, known);
            }
            if (slot.IsPlayer()) {
                SettlePurchases(copies, merges);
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

const std::vector<std::string>& CloudRecords::GetNames() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> all;
        for (const CloudSlot& slot : CloudSlot::GetAll()) {
            all.push_back(slot.name);
        }
        return all;
    }();
    return names;
}

void CloudRecords::RestoreMoney() {
    PlayerData::Instance(); // reads it, and notes that it is lost
    const std::string loss = GetLossSetting(CloudSlot::player);
    if (StoredSettings::GetInt(loss) != allIsLost) {
        return;
    }
    const CloudShares shares = CloudMemory::Instance()->Get(CloudSlot::player).shares;
    if (shares.empty()) {
        return;
    }
    CloudBalances::Restore(shares);
    StoredSettings::SetInt(loss, moneyIsBack);
    StoredSettings::Save();
}

static std::vector<std::string> GetTexts() {
    std::vector<std::string> texts;
    for (const CloudSlot& slot : CloudSlot::GetAll()) {
        texts.push_back(slot.getText());
    }
    return texts;
}

CloudRecords::Result CloudRecords::Update(const CloudFolder::Copies& copies, bool merges, const std::string& agreed) {
    TakeNewNameIfNeeded(copies);
    Result result;
    const std::vector<std::string> textsHere = merges ? GetTexts() : std::vector<std::string>();
    const int levelHere = PlayerData::Instance()->gameLevel;
    int levelReached = levelHere;
    const auto updateAll = [&] {
        const Belongings before = Belongings::Count();
        const std::vector<ReadySlot> ready = Prepare(copies, merges);
        std::vector<std::int64_t>& taken = CloudMemory::Instance()->Get(CloudSlot::player).taken;
        if (const std::string question = before.AskAboutLoss(taken); !question.empty()) {
            if (question != agreed) {
                result.question = question;
                throw NeedsAnswer();
            }
            taken.clear();
        }
        levelReached = PlayerData::Instance()->gameLevel;
        if (merges) {
            CloudBalances::AddOthersExperience(CloudMemory::Instance()->Get(CloudSlot::player).shares);
        }
        for (const ReadySlot& one : ready) {
            WriteSlot(one.slot, one.copies, merges, one.isTidy, result.uploads);
        }
    };
    try {
        CloudSlot::ChangeAll(updateAll);
    } catch (const NeedsAnswer&) {
        return result; // all is as it was
    }
    result.hasChanged = merges && GetTexts() != textsHere;
    if (levelHere == 1 && levelReached > 1) { // a new machine: his levels were celebrated where he reached them
        career::LevelSystemSO::SetToldLevel(levelReached);
    }
    CloudMemory::KeepTwice();
    if (SaveTextFile::Instance().HasUnsaved()) {
        result.uploads.clear(); // after a restart they would seem to be another machine's, and count twice
    }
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
    if (record != CloudMemory::file.slot && CloudMemory::IsKept() &&
        !CloudMemory::Instance()->Get(std::string(engine::ToText(record))).shares.empty()) {
        NoteLoss(record);
    }
}

void CloudRecords::FollowLosses() {
    [[maybe_unused]] static const std::array listeners = {foundation::AnySaveRecord::OnStartedAnew.Add(&NoteLoss),
                                                          foundation::AnySaveRecord::OnMissing.Add(&NoteMissing)};
}

} // namespace liveops

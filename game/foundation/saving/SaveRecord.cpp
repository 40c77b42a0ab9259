#include "game/foundation/saving/SaveRecord.h"

#include "engine/core/Log.h"

#include <exception>

using engine::Log;
using engine::RecordInfo;
using foundation::saving::SaveTextFile;

namespace foundation {

static void LogWarning(std::string_view record, const std::string& text) {
    Log::Warning("[" + std::string(record) + "] " + text);
}

// Null when nothing can be read or saved at all. The game goes on without.
static SaveTextFile* OpenStore() {
    try {
        return &SaveTextFile::Instance();
    } catch (const std::exception& error) {
        Log::Error("[SaveRecord] There is no store for records: " + std::string(error.what()));
        return nullptr;
    }
}

void RecordCheck::Report(std::string_view field, std::string_view was, std::string_view isNow) {
    _hasChanged = true;
    LogWarning(_recordName, std::string(field) + " was " + std::string(was) + ", which can't be. Now it is " +
                                std::string(isNow) + ".");
}

// Those files hold the record itself instead of an encrypted text.
bool AnySaveRecord::ReadLegacy(const RecordFile& file, const RecordInfo& info, void* record) {
    SaveTextFile* store = OpenStore();
    const std::string name = file.GetLegacyName();
    if (!store || !store->HasFile(name)) {
        return false;
    }
    if (store->IsNewer(file.GetName(), name)) {
        return false; // it was taken over and couldn't be removed: what was earned since would be undone
    }
    try {
        if (const auto graph = store->LoadData(name)) {
            BinaryObjects::Fill(*graph->root, info, record);
            return true;
        }
    } catch (const BinaryFormatError& error) {
        LogWarning(info.name, "The old file " + name + " can't be taken over: " + error.what());
    }
    return false;
}

static bool ReadCopy(SaveTextFile& store, const std::string& name, const RecordInfo& info,
                     const std::function<void(std::string_view text)>& read) {
    try {
        const std::optional<std::string> text = store.LoadCopy(name);
        if (!text || text->empty()) {
            return false;
        }
        read(*text);
        LogWarning(info.name, name + " could not be read; its copy takes its place.");
        store.SaveData(name, *text);
        return true;
    } catch (const std::exception& error) {
        LogWarning(info.name, "The copy can't be read either: " + std::string(error.what()));
        return false;
    }
}

bool AnySaveRecord::Read(const RecordFile& file, const RecordInfo& info, void* record) {
    SaveTextFile* store = OpenStore();
    const std::string name = file.GetName();
    if (!store) {
        return false;
    }
    if (!store->HasFile(name)) {
        OnMissing.Raise(file.slot);
        return false;
    }
    try {
        const std::optional<std::string> text = store->LoadDataString(name);
        if (text && !text->empty()) {
            FromText(*text, info, record);
            store->KeepCopy(name);
            return true;
        }
    } catch (const std::exception& error) {
        LogWarning(info.name, error.what());
        store->KeepUnreadable(name);
    }
    if (ReadCopy(*store, name, info, [&](std::string_view text) { FromText(text, info, record); })) {
        return true;
    }
    store->startedAnew.insert(file.slot);
    LogWarning(info.name, name + " exists but could not be read (unreadable or empty) — starting from " +
                              std::string(file.newStart) + ".");
    OnStartedAnew.Raise(file.slot);
    return false;
}

bool AnySaveRecord::Write(const std::map<std::string, std::string>& texts) {
    SaveTextFile* store = OpenStore();
    try {
        return store && store->SaveTogether(texts);
    } catch (const std::exception& error) {
        for (const auto& [name, text] : texts) {
            Log::Error("[SaveRecord] " + name + " can't be saved: " + error.what());
        }
        SaveTextFile::NotifyDiskFull();
        return false;
    }
}

bool AnySaveRecord::TryJoinChange(const Participant& record) {
    if (open.empty()) {
        return false;
    }
    if (!std::exchange(*record.isWriteHeld, true)) {
        open.push_back(record);
    }
    return true;
}

void AnySaveRecord::ChangeTogether(const std::vector<Participant>& records, const std::function<void()>& change) {
    const std::size_t before = open.size();
    for (const Participant& record : records) {
        if (!std::exchange(*record.isWriteHeld, true)) {
            open.push_back(record);
        }
    }
    const auto release = [&] {
        const std::vector<Participant> joined(open.begin() + static_cast<std::ptrdiff_t>(before), open.end());
        open.erase(open.begin() + static_cast<std::ptrdiff_t>(before), open.end());
        for (const Participant& record : joined) {
            *record.isWriteHeld = false;
        }
        return joined;
    };
    try {
        change();
    } catch (...) {
        for (const Participant& record : release()) {
            record.load();
        }
        throw;
    }
    if (before > 0) {
        return; // the larger one writes them
    }
    std::map<std::string, std::string> texts;
    for (const Participant& record : release()) {
        texts.insert(record.serialize());
    }
    Write(texts);
}

} // namespace foundation

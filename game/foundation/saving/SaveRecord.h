#pragma once
// SaveRecord: the base of everything that the game keeps from one start to the next: the player, the company, the
// garage, the jobs, the route, the settings. A record is a plain struct that names its file and its fields:
//
//   struct GarageSaveData : foundation::SaveRecord<GarageSaveData> {
//       static constexpr RecordFile file{Slot::GarageSaveData, 2022, "an empty garage"}; // GarageSaveData2022.dat
//       std::vector<OwnedBus> buses;
//       int slots = 1;
//       RECORD(GarageSaveData, buses, slots)
//
//       void Check(foundation::RecordCheck& check) { check.Range("slots", slots, 1, 9); } // optional
//   };
//
//   GarageSaveData::Instance()->slots += 1;
//   GarageSaveData::Save();
//
// Nothing more is needed. The first use reads the file; there is no state in which an empty record could be saved over
// what the player has. What can't be read is kept under another name, and the record starts anew. Fields that an older
// file lacks keep their defaults, so new fields can be added at any time; one that is renamed is lost.
//
// A reload replaces the object, while whoever holds the old one still has that. So ask for Instance() when you need it,
// and hold neither it nor a pointer into it beyond the function. All of this belongs to the main thread.

#include "game/foundation/saving/RecordStore.h"
#include "game/foundation/saving/SerializationCorvane.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace foundation {

// Where a record is kept. Files from before records had years in their names are taken over.
struct RecordFile {
    saving::SaveGameEnum slot;
    int year;
    std::string_view newStart = "a new record"; // what the log says that the game goes on with

    std::string GetName() const { return GetLegacyName() + std::to_string(year); }
    std::string GetLegacyName() const { return std::string(engine::ToText(slot)); }
};

// Puts right what no game could go on with, and logs what it was. The record is then saved again.
class RecordCheck {
public:
    explicit RecordCheck(std::string_view recordName) : _recordName(recordName) {}

    // A value outside becomes the nearest one inside; what is no number becomes the lowest.
    template <class T>
        requires std::is_arithmetic_v<T>
    void Range(std::string_view field, T& value, T lowest, T highest = std::numeric_limits<T>::max()) {
        if (value >= lowest && value <= highest) {
            return;
        }
        const T right = value > highest ? highest : lowest;
        Report(field, std::to_string(value), std::to_string(right));
        value = right;
    }

    void NotEmpty(std::string_view field, std::string& value, std::string_view otherwise) {
        if (value.find_first_not_of(" \t\r\n") == std::string::npos) {
            Report(field, "empty", otherwise);
            value = otherwise;
        }
    }

    // Of an enumeration, which may have come from a newer version of the game.
    template <engine::NamedEnum E>
    void Member(std::string_view field, E& value, E otherwise) {
        if (engine::ToText(value).empty()) {
            Report(field, std::to_string(static_cast<std::int64_t>(value)), engine::ToText(otherwise));
            value = otherwise;
        }
    }

    // For what you have put right yourself.
    void Report(std::string_view field, std::string_view was, std::string_view isNow);

    bool HasChanged() const { return _hasChanged; }

private:
    std::string_view _recordName;
    bool _hasChanged = false;
};

// What records of all types have in common.
class AnySaveRecord : public SerializationCorvane {
public:
    // The record of this slot could not be read and started anew: a copy that is kept elsewhere must be merged into it
    // before that copy is replaced.
    static inline engine::Event<saving::SaveGameEnum> OnStartedAnew;
    // It has no file: the player is new to it, or somebody has removed that.
    static inline engine::Event<saving::SaveGameEnum> OnMissing;

protected:
    // Fill a new record. False when there is nothing that can be read; what is in the record then is no use.
    static bool ReadLegacy(const RecordFile& file, const engine::RecordInfo& info, void* record);
    static bool Read(const RecordFile& file, const engine::RecordInfo& info, void* record);

    static bool Write(const std::map<std::string, std::string>& texts); // by file name

    // A record in a change that is written at once.
    struct Participant {
        bool* isWriteHeld;
        void (*load)();
        std::pair<std::string, std::string> (*serialize)(); // the file's name, and what is to stand in it
    };

    static void ChangeTogether(const std::vector<Participant>& records, const std::function<void()>& change);
    // A record that is saved while others are changed together is written with them. False when none are.
    static bool TryJoinChange(const Participant& record);

private:
    static inline std::vector<Participant> open; // of all changes that are going on, one within the other
};

template <class Record>
class SaveRecord : public AnySaveRecord {
public:
    using RecordFile = foundation::RecordFile;
    using Slot = saving::SaveGameEnum;

    static std::shared_ptr<Record> Instance() {
        if (!_instance) {
            Load();
        }
        return _instance;
    }

    // Whether the record has been read from its file, or started anew.
    static bool IsLoaded() { return _instance != nullptr; }

    // Reads the file again and replaces the object. When that isn't possible, the object stays and is saved.
    static void Load() {
        if (_isWriteHeld) {
            return; // the object is newer than the file
        }
        ForgetWithStore();
        const engine::RecordInfo& info = Record::GetRecordInfo();
        auto record = std::make_shared<Record>();
        const bool isLegacy = ReadLegacy(Record::file, info, record.get());
        if (!isLegacy) {
            record = std::make_shared<Record>();
        }
        const bool isRead = isLegacy || Read(Record::file, info, record.get());
        if (isRead) {
            _instance = std::move(record);
        } else if (!_instance) {
            _instance = std::make_shared<Record>();
        }
        RecordCheck check(info.name);
        if constexpr (requires { _instance->Check(check); }) {
            _instance->Check(check);
        }
        if (isRead && !isLegacy && !check.HasChanged()) {
            return;
        }
        const bool isSaved = WriteNow();
        if (isSaved && isLegacy) {
            deleteSaveData(Record::file.GetLegacyName()); // it is taken over once
        }
    }

    // Writes the whole record. False when that fails: the store then tries again with later saves and when the game
    // ends, and answers loads with what it couldn't write.
    static bool Save() { return _isWriteHeld || TryJoinChange(Join()) || WriteNow(); }

    // All that `change` does to this record is written together when it is done, however often it saves, and with it
    // whatever other record is saved meanwhile. When the game is killed on the way, nothing of it has happened; when
    // `change` throws, the record is as it was last saved. Within another change of this kind it is a part of that one.
    static void InOneWrite(const std::function<void()>& change) { ChangeTogether({Join()}, change); }

    // The same for this record and others, as when money becomes a bus. Those that are named here are also put back
    // when `change` throws before it has saved them:
    //   PlayerData::InOneWriteWith<GarageSaveData>([&] { ... });
    template <class... Others>
    static void InOneWriteWith(const std::function<void()>& change) {
        ChangeTogether({Join(), Others::Join()...}, change);
    }

private:
    template <class Other>
    friend class SaveRecord;

    static Participant Join() {
        Instance();
        return {&_isWriteHeld, [] { Load(); },
                [] { return std::pair(Record::file.GetName(), Instance()->Serialize(*Instance())); }};
    }

    static bool WriteNow() { return Write({Join().serialize()}); }

    // When the store starts anew, as after a restart, so does the record.
    static void ForgetWithStore() {
        [[maybe_unused]] static const engine::Token listener =
            saving::SaveTextFile::OnReset.Add([] { _instance.reset(); });
    }

    static inline std::shared_ptr<Record> _instance;
    static inline bool _isWriteHeld = false;
};

} // namespace foundation

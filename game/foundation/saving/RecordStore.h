#pragma once
// SaveTextFile: the store of the player's records: one encrypted file for each, below Temp in the data folder.
//
// It never loses the last good state. Files are written beside and renamed, and each has a copy: one that is damaged
// costs nothing. What can't be read is kept under another name before anything takes its place. When a save fails, the
// store remembers its text, answers loads with it and tries again with the next save and when the game quits.
//
// Records use it through their base class, SaveRecord, and so does new code. The SaveTextFile in SaveSystem.cpp only
// keeps the key of the assets' states.

#include "engine/core/Event.h"
#include "engine/core/Files.h"
#include "game/foundation/saving/BinaryObjects.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace foundation::saving {

// The records. Their files are named like the member, with a year behind it: "PlayerData2022". Cloud saves go by the
// numbers, so that new ones are added at the end. ResourceSaveData and StoreData have a number, but no record.
GAME_ENUM(SaveGameEnum, int, PlayerData, SettingsData, RouteSaveData, CheckPointSaveData, HeadQuartersSaveData,
          EmployeeSaveData, SkillTreeData, GarageSaveData, ResourceSaveData, DriveDistanceSaveData, SpecialJobSaveData,
          StatePermitData, JobSaveData, NotificationSaveData, MilestoneSaveData, DailyRewardSaveData, PlayerStatsData,
          StoreData, CloudMemory)

class SaveTextFile {
public:
    // Made at first use, when it also finds or makes the password of this installation. Throws when that can't be read.
    static SaveTextFile& Instance();
    // The next use starts anew, as after a restart; so do the records that were read.
    static void Reset();
    static inline engine::Event<> OnReset;

    // False when it can't be written; throws when it can't be encrypted.
    bool SaveData(const std::string& fileName, const std::string& data);
    // Several records that belong together, by file name. When the game is killed on the way, the next start finds all
    // of them as they were, or all of them new.
    bool SaveTogether(const std::map<std::string, std::string>& texts);

    // The record's text; none when the file is missing or can't be read.
    std::optional<std::string> LoadDataString(const std::string& fileName);

    // The same from the record's copy, for owners who can't read the file. None when that can't be read either.
    std::optional<std::string> LoadCopy(const std::string& fileName);

    // The file's root object without decrypting it: says whether there is a file, and holds the record itself in files
    // from before records were encrypted. None when it is missing or can't be read.
    std::optional<BinaryGraph> LoadData(const std::string& fileName);

    // Also when it can't be read, or when only its copy is left.
    bool HasFile(const std::string& fileName) const;
    // Whether a record was saved later than another, or still waits to be written.
    bool IsNewer(const std::string& fileName, const std::string& other) const;

    // For owners who can't make a record of the text that they got: the file is kept under another name before the next
    // save takes its place.
    void KeepUnreadable(const std::string& fileName);
    // For those who could: from now on the file has a good copy.
    void KeepCopy(const std::string& fileName);

    // The records that were lost since the start of the game: the player is told.
    std::set<SaveGameEnum> startedAnew;
    // All that were there at the start of the game, as their password is gone.
    bool areAllLost = false;
    // Whether there is something that found no room on the disk yet, or nothing can be saved at all.
    bool HasUnsaved() const { return !_unsaved.empty() || !passwordValue; }

    // "save.write NAME TEXT" and "save.read NAME".
    static void AddConsoleCommands();

    // Once for each run of failed saves.
    static inline engine::Event<> OnSaveFailedDiskFull;
    static void NotifyDiskFull(); // for owners whose save has thrown

private:
    struct ReadText {
        std::filesystem::file_time_type time;
        std::uintmax_t size;
        std::string text;
    };

    void SaveTextFileInit();
    std::optional<std::string> LoadPassword();
    std::optional<std::string> ReplacePassword(const std::string& reason);
    std::string CreatePassword();
    const std::string& GetPassword();

    void WriteUnsaved();
    void WriteRecords();
    bool Write(const std::string& fileName, const std::string& data);
    void FinishSavingTogether();
    bool IsPasswordStored();
    std::optional<BinaryGraph> ReadSaveFile(const std::string& fileName, std::string_view caller);
    std::optional<std::string> LoadFromDisk(const std::string& fileName);

    std::optional<std::string> passwordValue;
    std::map<std::string, std::string> _unsaved; // what isn't on the disk yet, by file name
    std::set<std::string> _unreadable;           // whose files are to be kept before they are written over
    std::set<std::string> _copied;               // whose copies are as good as the files
    std::map<std::string, ReadText> _readTexts;  // decrypted, for as long as their files don't change
    static inline bool _diskFullNotified = false;
};

} // namespace foundation::saving

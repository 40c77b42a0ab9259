#include "game/foundation/saving/RecordStore.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/core/Crypto.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "game/foundation/saving/AES.h"
#include "game/foundation/saving/KeyFile.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <memory>

using engine::CryptoError;
using engine::Files;
using engine::Log;

namespace foundation::saving {

namespace {

const std::string passwordFile = "AssetInfosNew";
const std::string togetherFile = "AllTogether";

static_assert(static_cast<int>(SaveGameEnum::PlayerStatsData) == 16, "cloud saves go by these numbers");

std::filesystem::path GetPath(const std::string& fileName) {
    return Files::GetDataFolder() / "Temp" / (fileName + ".dat");
}

std::filesystem::path GetCopyPath(const std::string& fileName) { return GetPath(fileName).string() + ".copy"; }

// Older versions of the game kept the save before instead. It goes with the first copy.
std::filesystem::path GetEarlierPath(const std::string& fileName) { return GetPath(fileName).string() + ".before"; }

void WriteCopy(const std::string& fileName, std::string_view content) {
    Files::WriteCopy(GetCopyPath(fileName), content);
    std::error_code ignored;
    std::filesystem::remove(GetEarlierPath(fileName), ignored);
}

KeyFile GetPasswordFile() { return KeyFile(GetPath(passwordFile), KeyFile::Form::Record); }

// Records from before they were encrypted are objects; their name is no cipher text.
std::string GetTextForm(const BinaryValue& root) {
    const auto* object = std::get_if<BinaryValue::Object>(&root.content);
    return root.IsText() ? root.GetText() : object ? object->type->name : "";
}

bool CanOpen(const std::filesystem::path& record, const std::string& password) {
    try {
        AES::Decrypt(GetTextForm(*BinaryObjects::Read(Files::Read(record).value_or("")).root), password);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

// Also true when there is none.
bool OpensRecords(const std::string& password) {
    std::error_code missing;
    bool hasAny = false;
    for (const auto& file : std::filesystem::directory_iterator(Files::GetDataFolder() / "Temp", missing)) {
        if (file.path().extension() != ".dat" || file.path().stem() == passwordFile) {
            continue;
        }
        if (CanOpen(file.path(), password)) {
            return true;
        }
        hasAny = true;
    }
    return !hasAny;
}

bool IsName(std::string_view text) {
    return !text.empty() && std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

std::unique_ptr<SaveTextFile> instance;
engine::Token quitListener = 0;

} // namespace

SaveTextFile& SaveTextFile::Instance() {
    if (!instance) {
        auto store = std::make_unique<SaveTextFile>();
        store->SaveTextFileInit(); // one that fails is not kept: the next use tries again
        store->FinishSavingTogether();
        instance = std::move(store);
        quitListener = engine::World::OnQuitting.Add([] { instance->WriteUnsaved(); });
    }
    return *instance;
}

void SaveTextFile::Reset() {
    engine::World::OnQuitting.Remove(quitListener);
    instance.reset();
    _diskFullNotified = false;
    OnReset.Raise();
}

void SaveTextFile::AddConsoleCommands() {
    using Arguments = std::vector<std::string>;
    engine::Console::Add("save.write", "NAME TEXT: stores a text as a record", [](const Arguments& arguments) {
        if (arguments.size() != 2 || !IsName(arguments[0])) {
            throw std::invalid_argument("it needs a name of letters and digits, and a text");
        }
        return std::string(Instance().SaveData(arguments[0], arguments[1]) ? "saved" : "not saved");
    });
    engine::Console::Add("save.read", "NAME: shows what a record holds", [](const Arguments& arguments) {
        if (arguments.size() != 1 || !IsName(arguments[0])) {
            throw std::invalid_argument("it needs a name of letters and digits");
        }
        return Instance().LoadDataString(arguments[0]).value_or("there is no such record");
    });
}

// --- The password of this installation ---

void SaveTextFile::SaveTextFileInit() {
    passwordValue = LoadPassword();
    areAllLost = passwordValue && !OpensRecords(*passwordValue);
}

std::optional<std::string> SaveTextFile::LoadPassword() {
    KeyFile file = GetPasswordFile();
    std::string password;
    std::string foreign; // that of another player, whose file was put here
    const auto take = [&](const std::string& key) {
        if (key.empty() || key.find_first_not_of("0123456789") != std::string::npos) {
            throw CryptoError("what comes out is no password");
        }
        if (!OpensRecords(key)) {
            foreign = key;
            throw CryptoError("it opens none of the records");
        }
        password = key;
    };
    switch (file.Read(take)) {
    case KeyFile::Result::Taken:
        return password;
    case KeyFile::Result::Missing:
        return CreatePassword();
    case KeyFile::Result::Unavailable:
        Log::Error("[SaveTextFile] Save password unavailable (import worker, or the file exists but could not be read) "
                   "— NOT creating a new one.");
        return std::nullopt;
    case KeyFile::Result::Damaged:
        break;
    }
    if (!foreign.empty()) {
        Log::Error("[SaveTextFile] The save password (Temp/AssetInfosNew.dat) opens none of the records. They are kept "
                   "under other names, and the game begins anew.");
        return foreign;
    }
    return ReplacePassword(file.GetReason());
}

std::optional<std::string> SaveTextFile::ReplacePassword(const std::string& reason) {
    const std::filesystem::path file = GetPath(passwordFile);
    const std::string copy =
        file.string() + "." + FormatDate(engine::WallClock::GetNow(), "yyyyMMddHHmmss") + ".orphaned";
    std::error_code problem;
    if (std::filesystem::exists(file, problem)) {
        std::filesystem::rename(file, copy, problem); // unlike a copy it needs no room on the disk
    }
    if (problem) {
        Log::Error(
            "[SaveTextFile] The save password (Temp/AssetInfosNew.dat) no longer decrypts with this device id (" +
            reason + ") and can't be kept as " + copy + " (" + problem.message() +
            "). It stays where it is, and nothing can be saved.");
        return std::nullopt;
    }
    Log::Error("[SaveTextFile] The save password (Temp/AssetInfosNew.dat) no longer decrypts with this device id (" +
               reason + "). Regenerating it — the old file is kept as " + copy +
               "; saves encrypted with it are treated as absent until it is restored.");
    return CreatePassword();
}

// Drawn from the system, so that no two installations share one.
std::string SaveTextFile::CreatePassword() {
    std::uint32_t bits = 0;
    const std::string bytes = engine::Crypto::RandomBytes(sizeof(bits));
    std::memcpy(&bits, bytes.data(), sizeof(bits));
    passwordValue = std::to_string(1000 + bits % 998'999);
    if (IsPasswordStored()) {
        Log::Info("created pass");
    }
    return *passwordValue;
}

// Nobody could read a record after a restart without it. It is written again when it found no room on the disk, or when
// the folder went away during play.
bool SaveTextFile::IsPasswordStored() {
    const KeyFile file = GetPasswordFile();
    std::string error;
    if (!file.Exists() && !file.Write(*passwordValue, error)) {
        Log::Error("[SaveTextFile] SaveData failed for " + passwordFile + " (disk full / IO error): " + error);
        return false;
    }
    return true;
}

const std::string& SaveTextFile::GetPassword() {
    if (!passwordValue) {
        passwordValue = LoadPassword();
    }
    if (!passwordValue) {
        throw CryptoError("there is no save password");
    }
    return *passwordValue;
}

// --- Saving ---

bool SaveTextFile::SaveData(const std::string& fileName, const std::string& data) {
    return SaveTogether({{fileName, data}});
}

bool SaveTextFile::SaveTogether(const std::map<std::string, std::string>& texts) {
    if (texts.contains(passwordFile)) {
        throw std::invalid_argument("the password's file holds no record");
    }
    GetPassword(); // throws before anything has changed
    for (const auto& [name, text] : texts) {
        _unsaved[name] = text;
    }
    WriteUnsaved();
    if (std::ranges::any_of(texts, [this](const auto& text) { return _unsaved.contains(text.first); })) {
        NotifyDiskFull();
        return false;
    }
    _diskFullNotified = false;
    return true;
}

// Several texts are written into one file first. As long as that exists, the records may be half done. It always holds
// all that isn't saved yet, as that may be the other half of an earlier purchase.
void SaveTextFile::WriteUnsaved() {
    std::error_code ignored;
    if (_unsaved.size() > 1 || std::filesystem::exists(GetPath(togetherFile), ignored)) {
        engine::Json all;
        for (const auto& [name, text] : _unsaved) {
            all.Set(name, text);
        }
        if (!Write(togetherFile, all.Print())) {
            return;
        }
    }
    WriteRecords();
}

void SaveTextFile::WriteRecords() {
    std::erase_if(_unsaved, [this](const auto& unsaved) { return Write(unsaved.first, unsaved.second); });
    if (_unsaved.empty()) {
        std::error_code missing;
        std::filesystem::remove(GetCopyPath(togetherFile), missing); // first: left alone, it would undo later saves
        std::filesystem::remove(GetPath(togetherFile), missing);
    }
}

void SaveTextFile::FinishSavingTogether() {
    if (!passwordValue) {
        return KeepUnreadable(togetherFile); // the password may come back during play
    }
    const std::optional<std::string> texts = LoadDataString(togetherFile);
    engine::Json all;
    std::string error;
    if (engine::Json::TryParse(texts ? *texts : LoadCopy(togetherFile).value_or(""), all, error)) {
        for (const auto& [name, text] : all.AsMembers()) {
            _unsaved[name] = text.AsText();
        }
        WriteRecords();
    }
}

bool SaveTextFile::Write(const std::string& fileName, const std::string& data) {
    const std::string password = GetPassword();
    if (!_readTexts.contains(fileName)) {
        LoadFromDisk(fileName); // finds out whether what is there can be read
    }
    if (!IsPasswordStored()) {
        return false;
    }
    const std::string content = BinaryObjects::WriteText(AES::Encrypt(data, password));
    const std::filesystem::path path = GetPath(fileName);
    std::error_code ignored; // of a link to itself, which holds nothing
    if (_unreadable.contains(fileName) && std::filesystem::exists(path, ignored) && !Files::SetAside(path)) {
        return false; // it may be readable again one day
    }
    std::string error;
    if (!Files::WriteSafely(path, content, error)) {
        Log::Error("[SaveTextFile] SaveData failed for " + fileName + " (disk full / IO error): " + error);
        return false;
    }
    WriteCopy(fileName, content);
    _copied.insert(fileName);
    _unreadable.erase(fileName);
    _readTexts[fileName] = {std::filesystem::last_write_time(path, ignored), content.size(), data};
    return true;
}

// Where only the copy is left, the file was set aside, and nothing took its place.
bool SaveTextFile::HasFile(const std::string& fileName) const {
    std::error_code ignored;
    return _unsaved.contains(fileName) || std::filesystem::exists(GetPath(fileName), ignored) ||
           std::filesystem::exists(GetCopyPath(fileName), ignored) ||
           std::filesystem::exists(GetEarlierPath(fileName), ignored);
}

bool SaveTextFile::IsNewer(const std::string& fileName, const std::string& other) const {
    std::error_code missing;
    const auto time = std::filesystem::last_write_time(GetPath(fileName), missing);
    const bool exists = !missing;
    const auto otherTime = std::filesystem::last_write_time(GetPath(other), missing);
    return _unsaved.contains(fileName) || (exists && !missing && time > otherTime);
}

void SaveTextFile::KeepUnreadable(const std::string& fileName) { _unreadable.insert(fileName); }

// The game may have been killed before it wrote the copy, or the disk has spoilt that since.
void SaveTextFile::KeepCopy(const std::string& fileName) {
    if (!_copied.insert(fileName).second) {
        return;
    }
    const std::optional<std::string> bytes = Files::Read(GetPath(fileName));
    if (bytes && Files::Read(GetCopyPath(fileName)) != bytes) {
        WriteCopy(fileName, *bytes);
    }
}

void SaveTextFile::NotifyDiskFull() {
    if (_diskFullNotified) {
        return;
    }
    _diskFullNotified = true;
    try {
        OnSaveFailedDiskFull.Raise();
    } catch (const std::exception& error) {
        Log::Error("[SaveTextFile] OnSaveFailedDiskFull handler threw: " + std::string(error.what()));
    }
}

// --- Loading ---

std::optional<BinaryGraph> SaveTextFile::ReadSaveFile(const std::string& fileName, std::string_view caller) {
    const std::filesystem::path path = GetPath(fileName);
    bool isMissing = false;
    const std::optional<std::string> bytes = Files::Read(path, isMissing);
    if (isMissing) {
        return std::nullopt;
    }
    if (!bytes) {
        Log::Error("[SaveTextFile] " + std::string(caller) + " failed for " + fileName +
                   " (IO error): " + path.string() + " can't be read");
        _unreadable.insert(fileName);
        return std::nullopt;
    }
    try {
        return BinaryObjects::Read(*bytes);
    } catch (const BinaryFormatError& error) {
        Log::Error("[SaveTextFile] " + std::string(caller) + " found a corrupt save for " + fileName +
                   ", treating it as absent: " + error.what());
        std::error_code problem;
        std::filesystem::rename(path, path.string() + ".corrupt", problem);
        if (problem) {
            _unreadable.insert(fileName);
        }
        return std::nullopt;
    }
}

std::optional<BinaryGraph> SaveTextFile::LoadData(const std::string& fileName) {
    if (_unsaved.contains(fileName)) {
        return BinaryObjects::Read(BinaryObjects::WriteText("")); // there is a record, though not on the disk yet
    }
    return ReadSaveFile(fileName, "LoadData (object)");
}

std::optional<std::string> SaveTextFile::LoadDataString(const std::string& fileName) {
    if (fileName == passwordFile) { // as it stands: it is nobody's business
        const std::optional<BinaryGraph> graph = ReadSaveFile(fileName, "LoadDataString");
        return graph ? std::optional(GetTextForm(*graph->root)) : std::nullopt;
    }
    if (const auto unsaved = _unsaved.find(fileName); unsaved != _unsaved.end()) {
        return unsaved->second;
    }
    return LoadFromDisk(fileName);
}

std::optional<std::string> SaveTextFile::LoadFromDisk(const std::string& fileName) {
    std::error_code error;
    const std::filesystem::path path = GetPath(fileName);
    const auto time = std::filesystem::last_write_time(path, error);
    const std::uintmax_t size = error ? 0 : std::filesystem::file_size(path, error);
    if (const auto read = _readTexts.find(fileName);
        !error && read != _readTexts.end() && read->second.time == time && read->second.size == size) {
        return read->second.text;
    }

    const std::optional<BinaryGraph> graph = ReadSaveFile(fileName, "LoadDataString");
    if (!graph) {
        return std::nullopt;
    }
    const std::string& password = GetPassword();
    try {
        std::string text = AES::Decrypt(GetTextForm(*graph->root), password);
        _readTexts[fileName] = {time, size, text};
        return text;
    } catch (const CryptoError& problem) {
        Log::Error("[SaveTextFile] Save '" + fileName + "' cannot be decrypted (" + problem.what() +
                   ") — treating it as absent.");
    } catch (const std::invalid_argument& problem) {
        Log::Error("[SaveTextFile] Save '" + fileName + "' is not valid encrypted data (" + problem.what() +
                   ") — treating it as absent.");
    }
    _unreadable.insert(fileName);
    return std::nullopt;
}

std::optional<std::string> SaveTextFile::LoadCopy(const std::string& fileName) {
    for (const std::filesystem::path& path : {GetCopyPath(fileName), GetEarlierPath(fileName)}) {
        try {
            if (const std::optional<std::string> bytes = Files::Read(path)) {
                return AES::Decrypt(GetTextForm(*BinaryObjects::Read(*bytes).root), GetPassword());
            }
        } catch (const std::exception& error) {
            Log::Warning("[SaveTextFile] " + path.filename().string() + " can't be read either: " + error.what());
        }
    }
    return std::nullopt;
}

} // namespace foundation::saving

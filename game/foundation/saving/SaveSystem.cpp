#include "game/foundation/saving/SaveSystem.h"

#include "engine/World.h"
#include "engine/core/Crypto.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Guarded.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/foundation/saving/BuildTexts.h"
#include "game/foundation/saving/KeyFile.h"

#include <set>
#include <stdexcept>
#include <vector>

using engine::Crypto;
using engine::Files;

namespace foundation {

namespace {

// The key of this installation, in a file of its own below Info. saving::SaveTextFile is something else: the store of
// the player's records.
class SaveTextFile {
public:
    static const std::string& GetKey(); // Base64, as the other one
    static const std::string& GetIV();

    // A damaged key file is kept under another name, and a new key made. Without a key nothing is saved.
    static void LoadKeyAndIv();
    static void GenerateAndSaveKeyAndIv();
    // The key has to be on the disk before anything that it encrypts: it is written again when it isn't there.
    static bool IsKeyStored(std::string& error);

private:
    static void TakeKey(const std::string& keyAndIv);

    static inline std::string _key;
    static inline std::string _initialVector;
};

constexpr std::string_view separator = "|-|";
constexpr std::size_t digestSize = 32;

struct Registry {
    std::vector<std::pair<std::string, engine::Ref<ISaveable>>> saveables; // in the order of joining
    std::set<std::string> unreadable; // ids whose files are to be kept before they are written over
    bool isInitialized = false;
    engine::Token focusListener = 0;
    engine::Token quitListener = 0;
};

Registry registry;

std::filesystem::path GetKeyFile() { return Files::GetDataFolder() / "Info" / "AssetInfosNew.dat"; }

std::filesystem::path GetStateFile(const std::string& saveId) {
    return Files::GetDataFolder() / "Stats" / (SaveSystem::Encrypt(saveId) + ".json");
}

std::string FromBase64(const std::string& text) {
    std::string bytes;
    if (!engine::TryFromBase64(text, bytes)) {
        throw std::invalid_argument("the text is not Base64");
    }
    return bytes;
}

// One that fails is logged, and the others go on.
template <class Call>
bool GuardedFor(const std::string& saveId, Call&& call) {
    return engine::Guarded("[SaveSystem] " + saveId, call);
}

} // namespace

// --- The key ---

void SaveTextFile::GenerateAndSaveKeyAndIv() {
    _key = engine::ToBase64(Crypto::RandomBytes(Crypto::keySize));
    _initialVector = engine::ToBase64(Crypto::RandomBytes(Crypto::blockSize));
    std::string error;
    if (!IsKeyStored(error)) {
        engine::Log::Error("[SaveSystem] The new key can't be stored yet: " + error);
    }
}

bool SaveTextFile::IsKeyStored(std::string& error) {
    const KeyFile file(GetKeyFile());
    if (file.Exists()) {
        return true;
    }
    if (_key.empty()) {
        error = "there is no key";
        return false;
    }
    return file.Write(_key + std::string(separator) + _initialVector, error);
}

void SaveTextFile::LoadKeyAndIv() {
    _key.clear();
    _initialVector.clear();
    KeyFile file(GetKeyFile());
    const KeyFile::Result result = file.Read(&TakeKey);
    if (result == KeyFile::Result::Missing) {
        GenerateAndSaveKeyAndIv();
    } else if (result == KeyFile::Result::Unavailable) {
        engine::Log::Error("[SaveSystem] The key file can't be read: " + file.GetReason() +
                           ". Nothing is saved until it can.");
    } else if (result == KeyFile::Result::Damaged) {
        engine::Log::Error("[SaveSystem] The key file can't be read: " + file.GetReason() +
                           ". It is kept, and a new key is made.");
        if (!file.Exists() || Files::SetAside(GetKeyFile())) {
            GenerateAndSaveKeyAndIv();
        }
    }
}

// What a passing fault of the disk withheld is asked for again.
const std::string& SaveTextFile::GetKey() {
    if (_key.empty()) {
        LoadKeyAndIv();
    }
    return _key;
}

const std::string& SaveTextFile::GetIV() {
    GetKey();
    return _initialVector;
}

void SaveTextFile::TakeKey(const std::string& keyAndIv) {
    const std::size_t place = keyAndIv.find(separator);
    if (place == std::string::npos) {
        throw std::invalid_argument("its separator is missing");
    }
    const std::string key = keyAndIv.substr(0, place);
    const std::string initialVector = keyAndIv.substr(place + separator.size());
    if (FromBase64(key).size() != Crypto::keySize || FromBase64(initialVector).size() != Crypto::blockSize) {
        throw std::invalid_argument("its key has the wrong length");
    }
    _key = key;
    _initialVector = initialVector;
}

// --- The registry ---

void SaveSystem::ResetStatics() {
    engine::World::OnFocused.Remove(registry.focusListener);
    engine::World::OnQuitting.Remove(registry.quitListener);
    registry = {};
}

bool SaveSystem::IsInitialized() { return registry.isInitialized; }

void SaveSystem::AddSaveable(engine::Ref<ISaveable> saveable) {
    const std::string id = saveable->GetSaveID();
    std::erase_if(registry.saveables, [&id](const auto& entry) { return entry.first == id; });
    registry.saveables.emplace_back(id, saveable);
    GameDebug::Log(engine::Format("AddSaveable {0}", registry.saveables.size()));
    if (registry.isInitialized) { // its defaults would else be written over what it saved before
        GuardedFor(id, [&saveable] { saveable->Initialize(); });
        LoadOne(id, saveable);
    }
}

void SaveSystem::InitializeSaveSystem() {
    SaveTextFile::LoadKeyAndIv();
    GameDebug::Log("InitializeSaveSystem...");
    registry.isInitialized = true;
    const auto saveables = registry.saveables;
    for (const auto& [id, saveable] : saveables) {
        if (saveable) {
            GuardedFor(id, [&saveable = saveable] { saveable->Initialize(); });
        }
    }
    for (const auto& [id, saveable] : saveables) {
        LoadOne(id, saveable);
    }
    if (registry.focusListener == 0) {
        registry.focusListener = engine::World::OnFocused.Add([](bool focus) { OnPause(focus); });
        registry.quitListener = engine::World::OnQuitting.Add([] { OnQuit(); });
    }
}

void SaveSystem::LoadOne(const std::string& saveId, const engine::Ref<ISaveable>& saveable) {
    if (saveable && !GuardedFor(saveId, [&] { saveable->Load(LoadData(saveId)); })) {
        registry.unreadable.insert(saveId);
    }
}

void SaveSystem::SaveAll() {
    const auto saveables = registry.saveables;
    for (const auto& [id, saveable] : saveables) {
        if (saveable) {
            GuardedFor(id, [&id = id, &saveable = saveable] { SaveData(id, saveable->Save()); });
        }
    }
}

void SaveSystem::OnPause(bool focus) {
    GameDebug::Log(engine::Format("OnPause - Saving all data... {0} ", focus) +
                   std::to_string(registry.saveables.size()));
    SaveAll();
}

void SaveSystem::OnQuit() {
    GameDebug::Log("OnQuit - Saving all data... " + std::to_string(registry.saveables.size()));
    SaveAll();
}

// --- Files ---

std::string SaveSystem::Encrypt(std::string_view saveId) {
    std::string name = engine::ToBase64(std::string(saveId) + std::string(BuildTexts::fileId));
    for (char& c : name) { // what a file name can't hold
        c = c == '+' ? 'A' : c == '/' ? 'B' : c == '=' ? 'C' : c;
    }
    return name;
}

bool SaveSystem::SaveData(const std::string& saveId, const std::string& state) {
    const std::filesystem::path path = GetStateFile(saveId);
    std::string error;
    try {
        const std::string plain = Crypto::Sha256(state) + state;
        const std::string cipher =
            Crypto::Encrypt(plain, FromBase64(SaveTextFile::GetKey()), FromBase64(SaveTextFile::GetIV()));
        std::error_code ignored;
        if (registry.unreadable.contains(saveId) && std::filesystem::exists(path, ignored) && !Files::SetAside(path)) {
            error = "the unreadable file can't be kept";
        } else if (SaveTextFile::IsKeyStored(error) && Files::WriteSafely(path, cipher, error)) {
            registry.unreadable.erase(saveId);
            return true;
        }
    } catch (const std::exception& exception) {
        error = exception.what();
    }
    GameDebug::LogWarning(saveId + " - Unable to save data due to: " + error);
    return false;
}

std::optional<std::string> SaveSystem::LoadData(const std::string& saveId) {
    bool isMissing = false;
    const std::optional<std::string> cipher = Files::Read(GetStateFile(saveId), isMissing);
    if (isMissing) {
        return std::nullopt;
    }
    try {
        if (!cipher) {
            throw std::runtime_error("the disk doesn't give it");
        }
        const std::string plain =
            Crypto::Decrypt(*cipher, FromBase64(SaveTextFile::GetKey()), FromBase64(SaveTextFile::GetIV()));
        const std::string state = plain.substr(std::min(digestSize, plain.size()));
        if (plain.size() < digestSize || Crypto::Sha256(state) != plain.substr(0, digestSize)) {
            throw std::runtime_error("Data integrity check failed.");
        }
        return state;
    } catch (const std::exception& error) {
        registry.unreadable.insert(saveId);
        GameDebug::LogWarning(saveId + " - Unable to load data due to: " + error.what());
        return std::nullopt;
    }
}

} // namespace foundation

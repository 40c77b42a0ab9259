#pragma once
// SaveSystem: the store of objects that save themselves, as data assets do: one encrypted file for each, below Stats in
// the data folder. They are loaded at start-up, or when they join later, and saved whenever the game gains or loses the
// focus and when it quits.

#include "engine/core/Object.h"

#include <optional>
#include <string>
#include <string_view>

namespace foundation {

class ISaveable {
public:
    virtual void Initialize() = 0; // before any load
    virtual std::string GetSaveID() const = 0;
    virtual std::string Save() = 0;
    // None when there is no file that can be read.
    virtual void Load(const std::optional<std::string>& state) = 0;

protected:
    ~ISaveable() = default;
};

class SaveSystem {
public:
    // Takes the place of an earlier one with the same id.
    static void AddSaveable(engine::Ref<ISaveable> saveable);

    static void InitializeSaveSystem();
    static bool IsInitialized();
    // At start-up, and for tests: forgets all that have joined.
    static void ResetStatics();

    static std::optional<std::string> LoadData(const std::string& saveId);
    static bool SaveData(const std::string& saveId, const std::string& state);

    static void OnPause(bool focus);
    static void OnQuit();

    // The file name that stands for an id; the same on every device.
    static std::string Encrypt(std::string_view saveId);

private:
    static void SaveAll();
    static void LoadOne(const std::string& saveId, const engine::Ref<ISaveable>& saveable);
};

} // namespace foundation

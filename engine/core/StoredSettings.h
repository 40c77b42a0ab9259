#pragma once
// StoredSettings: small values that stay on the device, by key. Kept in one file in the data folder, written beside it
// and renamed, so that the last good state survives whatever happens. An unreadable file is set aside, never
// overwritten.

#include <string>
#include <string_view>

namespace engine {

class StoredSettings {
public:
    static bool HasKey(std::string_view key);

    // `otherwise` when the key is missing or holds a value of another kind.
    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0.0f);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static void DeleteKey(std::string_view key);
    static void DeleteAll();

    // Writes what has changed since the last time. Also happens when the game pauses and quits.
    static void Save();

    // Forgets what is in memory; the next use reads the file again.
    static void Reload();
};

} // namespace engine

/*
 * Keeps all settings in one map in memory, which the first access fills from the file, or from its
 * copy when the file can't be used. Setters and deletions change only the map and mark it as
 * changed; Save then writes the file and the copy. The state is shared by the whole process
 * without a lock, so calls must not overlap between threads.
 */
#include "engine/core/StoredSettings.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

#include <map>
#include <variant>

namespace engine {

namespace {

using Value = std::variant<int, float, std::string>;

struct Settings {
    // The transparent comparison lets find and contains take a string_view without building a
    // string.
    std::map<std::string, Value, std::less<>> values;
    bool isRead = false;
    bool hasChanged = false;
};

Settings settings;

std::filesystem::path GetFile() { return Files::GetDataFolder() / "settings.json"; }
std::filesystem::path GetCopy() { return GetFile().string() + ".copy"; }

// The file is an object with one member a setting; whole numbers, real ones and texts keep their kind.
bool TryRead(const std::string& text) {
    Json json;
    std::string error;
    // Fails before a single value is stored, so falling back to the copy never mixes two files.
    if (!Json::TryParse(text, json, error) || !json.IsObject()) {
        return false;
    }
    for (const auto& [key, value] : json.AsMembers()) {
        // Must come before the test for a number, which a whole number would pass as well. Members
        // of other kinds, such as lists, are skipped and are gone after the next save.
        if (value.IsInteger()) {
            settings.values[key] = static_cast<int>(value.AsInteger());
        } else if (value.IsNumber()) {
            settings.values[key] = static_cast<float>(value.AsNumber());
        } else if (value.IsText()) {
            settings.values[key] = value.AsText();
        }
    }
    return true;
}

Json ToJsonValue(const Value& value) {
    if (const auto* real = std::get_if<float>(&value)) {
        return static_cast<double>(*real);
    }
    if (const auto* whole = std::get_if<int>(&value)) {
        return *whole;
    }
    return std::get<std::string>(value);
}

Settings& GetSettings() {
    if (settings.isRead) {
        return settings;
    }
    // Set before reading, so a failed attempt isn't repeated on every access; only Reload allows
    // another.
    settings.isRead = true;
    bool isMissing = false;
    const std::optional<std::string> text = Files::Read(GetFile(), isMissing);
    if (text && TryRead(*text)) {
        return settings;
    }
    // A file that is there but unusable is moved away before a later save could overwrite it.
    if (!isMissing) {
        Files::SetAside(GetFile());
    }
    const std::optional<std::string> copy = Files::Read(GetCopy());
    // Values rescued from the copy count as a change, so the next save restores the main file.
    settings.hasChanged = copy && TryRead(*copy);
    return settings;
}

template <class T>
T Get(std::string_view key, T otherwise) {
    const auto& values = GetSettings().values;
    const auto found = values.find(key);
    // The kind must match exactly: a key stored with SetInt gives GetFloat its `otherwise`.
    if (found == values.end() || !std::holds_alternative<T>(found->second)) {
        return otherwise;
    }
    return std::get<T>(found->second);
}

void Set(std::string_view key, Value value) {
    Settings& all = GetSettings();
    const auto found = all.values.find(key);
    // Variants of different kinds are never equal, so storing 1.0f over 1 counts as a change.
    if (found != all.values.end() && found->second == value) {
        return;
    }
    all.values.insert_or_assign(std::string(key), std::move(value));
    all.hasChanged = true;
}

} // namespace

bool StoredSettings::HasKey(std::string_view key) { return GetSettings().values.contains(key); }
int StoredSettings::GetInt(std::string_view key, int otherwise) { return Get(key, otherwise); }
float StoredSettings::GetFloat(std::string_view key, float otherwise) { return Get(key, otherwise); }

std::string StoredSettings::GetText(std::string_view key, std::string_view otherwise) {
    return Get(key, std::string(otherwise));
}

void StoredSettings::SetInt(std::string_view key, int value) { Set(key, value); }
void StoredSettings::SetFloat(std::string_view key, float value) { Set(key, value); }
void StoredSettings::SetText(std::string_view key, std::string_view value) { Set(key, std::string(value)); }

void StoredSettings::DeleteKey(std::string_view key) {
    Settings& all = GetSettings();
    if (const auto found = all.values.find(key); found != all.values.end()) {
        all.values.erase(found);
        all.hasChanged = true;
    }
}

void StoredSettings::DeleteAll() {
    Settings& all = GetSettings();
    // Keeps an earlier unsaved change marked even when the map is already empty.
    all.hasChanged |= !all.values.empty();
    all.values.clear();
}

void StoredSettings::Save() {
    // Looks at the settings directly, as those that were never read can't have changed.
    if (!settings.hasChanged) {
        return;
    }
    // Starts as an empty object, so that a file without settings is still one that TryRead
    // accepts.
    Json json = Json::Members();
    for (const auto& [key, value] : settings.values) {
        json.Set(key, ToJsonValue(value));
    }
    std::string error;
    const std::string text = json.Print(2);
    if (Files::WriteSafely(GetFile(), text, error)) {
        // The copy follows only after the file was written. When that fails, the copy keeps its
        // former state and the change stays marked, so the next save tries again.
        Files::WriteCopy(GetCopy(), text);
        settings.hasChanged = false;
    } else {
        Log::Error("the settings were not saved: " + error);
    }
}

// Changes that were not saved are lost.
void StoredSettings::Reload() { settings = {}; }

} // namespace engine

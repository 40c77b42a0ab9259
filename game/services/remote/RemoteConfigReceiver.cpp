/*
 * Holds the remote values by key, each with the source it came from. Reset lays down the built-in
 * defaults and puts the kept document of an earlier fetch over them. FetchRemoteConfig then gets a
 * new document from a page or a file, and Activate keeps it on disk and puts its values on top.
 * InitializeCommonDataAndStartGame comes last and raises OnValuesReady. SetAddress drops the kept
 * document, so that values from two places don't mix.
 */
#include "game/services/remote/RemoteConfigReceiver.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Json.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "engine/net/WebRequest.h"
#include "engine/scene/OwnThread.h"
#include "game/foundation/logging/GameDebug.h"

#include <stdexcept>

using namespace engine;
using foundation::GameDebug;

namespace services {

DATA_ASSET_CODE(RemoteDefaults)

static constexpr const char* addressSetting = "remote_config_address";
static constexpr std::size_t largestDocument = 1'000'000;

static std::filesystem::path GetKeptFile() { return Files::GetDataFolder() / "remote-values.json"; }

static bool IsPage(const std::string& address) {
    return address.starts_with("http://") || address.starts_with("https://");
}

static std::string ToValueText(const Json& value) {
    return value.IsText() ? value.AsText() : value.IsNull() ? "" : value.Print();
}

// A document has one object: keys and their values.
static bool Read(const std::string& document, std::map<std::string, RemoteValue>& values, std::string& error) {
    Json root;
    // Both checks come before the first write, so a broken document leaves the values as they
    // were.
    if (!Json::TryParse(document, root, error)) {
        return false;
    }
    if (!root.IsObject()) {
        error = "it has no keys";
        return false;
    }
    for (const auto& [key, value] : root.AsMembers()) {
        values[key] = {ToValueText(value), ValueSource::Remote};
    }
    return true;
}

RemoteConfigReceiver& RemoteConfigReceiver::Get() {
    static RemoteConfigReceiver receiver;
    return receiver;
}

void RemoteConfigReceiver::Reset() {
    _values.clear();
    _isInitialized = false;
    for (const RemoteDefault& value : Resources::Load<RemoteDefaults>("LiveOps/RemoteValues")->values) {
        _values[value.key] = {value.text, ValueSource::Default};
    }
    std::string error;
    // Without an address the kept document isn't even read, and the defaults stand alone.
    const auto kept = GetAddress().empty() ? std::nullopt : Files::Read(GetKeptFile());
    if (kept && !Read(*kept, _values, error)) {
        GameDebug::LogWarning("[RC] reading the cached config failed: " + error);
    }
}

std::string RemoteConfigReceiver::GetAddress() { return StoredSettings::GetText(addressSetting); }

void RemoteConfigReceiver::SetAddress(const std::string& address) {
    // Checked before anything is stored, so a refused address changes nothing. "values.json" is
    // refused: what a relative path means depends on the folder the game runs in.
    if (!address.empty() && !IsPage(address) && !std::filesystem::path(address).is_absolute()) {
        throw std::invalid_argument("\"" + address + "\" is neither a page nor the whole path of a file.");
    }
    StoredSettings::SetText(addressSetting, address);
    std::error_code error;
    std::filesystem::remove(GetKeptFile(), error); // it came from another place
    Reset();
}

std::optional<std::string> RemoteConfigReceiver::TryGetText(const std::string& key) const {
    const auto found = _values.find(key);
    return found == _values.end() ? std::nullopt : std::optional(found->second.text);
}

Routine RemoteConfigReceiver::Initialize(foundation::IPluginManager* /*manager*/) { return FetchRemoteConfig(this); }

static std::string ReadOwnFile(const std::string& path, WebAnswer& answer) {
    std::error_code error;
    // On failure file_size gives the largest possible number, so a file whose size can't be read
    // is refused as well.
    if (!std::filesystem::is_regular_file(path, error) || std::filesystem::file_size(path, error) > largestDocument) {
        answer.problem = "there is no such file, or it is too large";
        return {};
    }
    return Files::Read(path).value_or("");
}

static WebAnswer Fetch(const std::string& address) {
    if (IsPage(address)) {
        return WebRequest{.address = address, .longestTime = 8.0, .largestBody = largestDocument}.Fetch();
    }
    WebAnswer answer;
    answer.body = ReadOwnFile(address, answer);
    return answer;
}

Routine RemoteConfigReceiver::FetchRemoteConfig(RemoteConfigReceiver* receiver) {
    const std::string address = GetAddress();
    // Only a page needs the network; a file is read offline too.
    if (!address.empty() && IsPage(address) && !Device::IsOnline()) {
        receiver->UseCachedConfig("offline");
    } else if (!address.empty()) {
        // The other thread gets its own copy of the address and doesn't touch the receiver, whose
        // values change only after the wait.
        const WebAnswer answer = co_await OnOwnThread([address] { return Fetch(address); });
        std::string error = answer.problem;
        // The reason starts as the answer's own problem; Read replaces it when the document
        // arrived but has no usable content.
        if (!answer.IsGood() || !receiver->Activate(answer.body, error)) {
            receiver->UseCachedConfig("fetch_failed (" + error + ")");
        }
    }
    // Reached without an address, without a network and after a failed fetch too, so that
    // listeners go on with the values there are.
    receiver->InitializeCommonDataAndStartGame();
}

bool RemoteConfigReceiver::Activate(const std::string& document, std::string& error) {
    // Read into a map of its own first: a bad document touches neither the kept file nor the
    // current values.
    std::map<std::string, RemoteValue> values;
    if (!Read(document, values, error)) {
        return false;
    }
    if (!Files::WriteSafely(GetKeptFile(), document, error)) {
        GameDebug::LogWarning("[RC] The values can't be kept for the next time: " + error);
    }
    // Starts again from the defaults, so that a key the new document no longer has falls back to
    // its own. Reset also reads the kept file, normally the one just written; the loop below puts
    // the new values in even when writing failed.
    Reset();
    for (auto& [key, value] : values) {
        // Only the mapped values are moved out. The entries stay, so values.size() below is still
        // the full count.
        _values[key] = std::move(value);
    }
    GameDebug::Log(Format("[RC] {0} values came from {1}", values.size(), GetAddress()));
    return true;
}

void RemoteConfigReceiver::UseCachedConfig(const std::string& reason) const {
    // Loads nothing: kept values came in with Reset, and a single one marked Remote is enough to
    // tell that there are some.
    for (const auto& [key, value] : _values) {
        if (value.source == ValueSource::Remote) {
            GameDebug::Log("[RC] " + reason + ": using the values of the last time.");
            return;
        }
    }
    GameDebug::LogWarning("[RC] " + reason + ": no cached config on this install - code defaults this session");
}

void RemoteConfigReceiver::InitializeCommonDataAndStartGame() {
    // Set before the event, so that a listener who asks finds the values ready.
    _isInitialized = true;
    OnValuesReady.Raise();
}

static std::string ShowValues() {
    const std::string address = RemoteConfigReceiver::GetAddress();
    std::string text = address.empty() ? "no address" : "from " + address;
    for (const auto& [key, value] : RemoteConfigReceiver::Get().GetAll()) {
        text += Format("\n{0} ({1}) = {2}", key, ToText(value.source), value.text);
    }
    return text;
}

void RemoteConfigReceiver::AddConsoleCommands() {
    Console::Add("remote.show", "the values that change how the game plays",
                 [](const std::vector<std::string>&) { return ShowValues(); });
    Console::Add("remote.address", "PAGE or FILE: where such values come from at the next start; none forgets it",
                 [](const std::vector<std::string>& arguments) {
                     // The old remote values go at once, but nothing is fetched from the new
                     // address here.
                     Get().SetAddress(arguments.empty() ? "" : arguments[0]);
                     return ShowValues();
                 });
}

} // namespace services

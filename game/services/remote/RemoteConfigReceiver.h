#pragma once
// RemoteConfigReceiver: values that change how the game plays, without a new version of it. The game comes with some
// (content/LiveOps/RemoteValues.json); a document that the player or his company names (console: remote.address) goes
// on top of them: a page, or a file of his. The last good one is kept for when it can't be had.
//
// Read them through ABTestingManager.

#include "engine/assets/DataAsset.h"
#include "engine/core/Event.h"
#include "game/foundation/plugins/IPlugin.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace services {

GAME_ENUM(ValueSource, int, Default, Remote)

struct RemoteValue {
    std::string text; // documents within the document as JSON
    ValueSource source = ValueSource::Default;
};

// What the game came with: the data asset "LiveOps/RemoteValues".
struct RemoteDefault {
    std::string key;
    std::string text;
    RECORD(RemoteDefault, key, text)
};

class RemoteDefaults : public engine::DataAsset {
    DATA_ASSET(RemoteDefaults, DataAsset)

public:
    std::vector<RemoteDefault> values;
    FIELDS(values)
};

class RemoteConfigReceiver final : public foundation::IPlugin {
public:
    static RemoteConfigReceiver& Get();

    std::string GetName() const override { return "RemoteConfigReceiver"; }
    int GetPriority() const override { return 98; }
    bool RequireInternetForInitialize() const override { return false; }
    bool IsInitialized() const override { return _isInitialized; }
    engine::Routine Initialize(foundation::IPluginManager* manager) override;

    // Once a start, when the values of today are there.
    static inline engine::Event<> OnValuesReady;

    std::optional<std::string> TryGetText(const std::string& key) const;
    const std::map<std::string, RemoteValue>& GetAll() const { return _values; }

    // Empty for none. Throws std::invalid_argument when it is neither a page nor a whole path.
    void SetAddress(const std::string& address);
    static std::string GetAddress();

    // Reads anew what the game came with, and the kept values of the present address.
    void Reset();

    static void AddConsoleCommands();

private:
    RemoteConfigReceiver() { Reset(); }
    static engine::Routine FetchRemoteConfig(RemoteConfigReceiver* receiver);
    bool Activate(const std::string& document, std::string& error);
    void UseCachedConfig(const std::string& reason) const;
    void InitializeCommonDataAndStartGame();

    std::map<std::string, RemoteValue> _values;
    bool _isInitialized = false;
};

} // namespace services

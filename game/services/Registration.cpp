#include "game/foundation/Registration.h"
#include "engine/core/Console.h"
#include "game/analytics/SessionClock.h"
#include "game/services/ads/AdController.h"
#include "game/services/net/InternetManager.h"
#include "game/services/plugins/GamePluginManager.h"
#include "game/services/remote/RemoteConfigReceiver.h"

namespace services {

static void AnswerSessionClock() { analytics::SessionClock::askIsAdShowing = &AdController::IsFullscreenAdShowing; }

static void OfferPluginManager() {
    foundation::IPluginManager::make = []() -> foundation::IPluginManager& { return *GamePluginManager::Get(); };
    engine::Console::Add("services.show", "which of the game's services run", [](const std::vector<std::string>&) {
        const std::string plugins = GamePluginManager::Get()->Describe();
        return plugins + "internet: " + (InternetManager::Instance()->IsProbablyOnline() ? "yes" : "no");
    });
}

static void AddRemoteValues() {
    RemoteConfigReceiver::Get().Reset();
    foundation::IPluginManager::Instance().AddPlugin(RemoteConfigReceiver::Get());
}

extern const foundation::Registration registration = {
    .atRegistration = {STEP(AdController::AddConsoleCommands), STEP(AnswerSessionClock), STEP(OfferPluginManager),
                       STEP(InternetManager::AddConsoleCommands), STEP(RemoteConfigReceiver::AddConsoleCommands)},
    .beforeFirstScene = {STEP(AddRemoteValues)},
};

} // namespace services

#include "game/services/store/InGameUpdate.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/analytics/breadcrumbs/BootBreadcrumbs.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/net/InternetManager.h"
#include "game/services/store/StoreService.h"

using namespace engine;
using foundation::GameDebug;

namespace services {

COMPONENT_CODE(InGameUpdate)
COMPONENT_CODE(InGameReviewManager)

Routine InGameUpdate::CheckForUpdate() {
    if (!StoreService::current || !InternetManager::Instance()->IsProbablyOnline()) {
        co_return;
    }
    const Task<UpdateInfo> request = StoreService::current->RequestUpdateInfo();
    const double deadline = Time::GetRealNow() + UpdateInfoTimeoutSeconds;
    while (!request.IsDone()) {
        if (Time::GetRealNow() > deadline) {
            GameDebug::LogWarning(
                Format("check Update   no answer from the store in {0}s, continuing boot", UpdateInfoTimeoutSeconds));
            analytics::BootBreadcrumbs::Note("update_check_timeout");
            co_return;
        }
        co_await NextFrame();
    }
    try {
        const UpdateInfo info = request.GetResult();
        if (info.isAvailable && info.isImmediateAllowed) {
            StartRoutine(StartImmediateUpdate());
        }
    } catch (...) {
        GameDebug::Log("check Update   there is no update for now");
    }
}

Routine InGameUpdate::StartImmediateUpdate() { co_await StoreService::current->StartUpdate(); }

void InGameReviewManager::WhenCreated() {
    if (!instance) {
        instance = this;
    }
}

bool InGameReviewManager::CanAsk() { return instance && StoreService::current; }

void InGameReviewManager::RequestReviewCalling() { StartRoutine(RequestReview()); }

Routine InGameReviewManager::RequestReview() {
    if (!StoreService::current) {
        co_return; // the game didn't come from a store
    }
    try {
        co_await StoreService::current->AskForReview();
    } catch (...) {
        // The player sees no card, and misses nothing.
    }
}

} // namespace services

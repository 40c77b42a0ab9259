#include "game/facilities/care/BusConditionEmergency.h"

#include "engine/core/Format.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/garage/condition/BusConditionTracker.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/CommonPopup.h"

using engine::Format;
using engine::Ref;
using foundation::GameDebug;
using garage::BusConditionConfigSO;

namespace facilities {

COMPONENT_CODE(BusConditionEmergency)

static const BusConditionConfigSO& GetRules() { return BusConditionConfigSO::Get(); }

void BusConditionEmergency::Initialize(garage::BusConditionTracker& tracker) {
    _tracker = &tracker;
    tracker.OnConditionChanged.Add(this, &BusConditionEmergency::HandleConditionChanged);
}

static BusConditionStatus GetStatus(const garage::BusConditionTracker& tracker) {
    BusConditionStatus status;
    BusRepairService::TryGetStatus(tracker.GetUniqueID(), status);
    return status;
}

void BusConditionEmergency::HandleConditionChanged(float condition, float /*capacity*/) {
    const int most = GetRules().emergencyMaxPerRide;
    if (_isOpen || !_tracker->IsTracking() || !GetRules().IsEmergency(condition) ||
        (most >= 1 && _shownThisRide >= most)) {
        return;
    }
    ++_shownThisRide;
    _isOpen = true;
    GameDebug::Log(Format("[BusConditionEmergency] Condition {0:0.##} ≤ {1} — showing emergency popup ({2}/{3}).",
                          condition, GetRules().emergencyTrigger, _shownThisRide,
                          most >= 1 ? std::to_string(most) : "∞"));
    BusConditionAnalytics::LogPromptShown("emergency", GetStatus(*_tracker));
    OnHeld.Raise(true);
    Ask();
}

float BusConditionEmergency::GetAdRestoreValue() const {
    return GetRules().emergencyAdRestoresCapacity ? _tracker->GetCapacity() : GetRules().emergencySkipRestore;
}

void BusConditionEmergency::Ask() {
    constexpr const char* title = "BUS CONDITION CRITICAL";
    const int now = BusConditionConfigSO::ToDisplayPercent(_tracker->GetCondition());
    const int skipped = BusConditionConfigSO::ToDisplayPercent(GetRules().emergencySkipRestore);
    const int mended = BusConditionConfigSO::ToDisplayPercent(GetAdRestoreValue());
    const auto call = [this](void (BusConditionEmergency::*answer)()) {
        return [self = Ref<BusConditionEmergency>(this), answer] {
            if (self) {
                ((*self).*answer)();
            }
        };
    };
    ui::ConfirmationScreen& screen = *ui::CommonPopup::GetInstance()->GetConfirmationScreen();
    if (services::AdController::Instance()->hasAds) {
        screen.InitializeYesOrNo(title,
                                 Format("Your bus condition is {0}%.\nWatch an ad to repair it to {1}%, or skip to "
                                        "continue at {2}%.",
                                        now, mended, skipped),
                                 "WATCH AD — FREE", Format("SKIP — DRIVE ON AT {0}%", skipped),
                                 call(&BusConditionEmergency::WatchAd), call(&BusConditionEmergency::Skip),
                                 ui::Cost::Film());
    } else {
        screen.InitializeOkay(
            title, Format("Your bus condition is {0}%.\nAD UNAVAILABLE — skip to continue at {1}%.", now, skipped),
            "SKIP", call(&BusConditionEmergency::Skip));
    }
}

// Without one to be had he is asked again.
void BusConditionEmergency::WatchAd() {
    const Ref<BusConditionEmergency> self = this;
    services::AdController::Instance()->ShowRewardAd(
        services::RewardGiven::BusConditionEmergency,
        [self](services::RewardGiven) {
            if (self && self->_isOpen) {
                const BusConditionStatus before = GetStatus(*self->_tracker);
                self->Resolve(self->GetAdRestoreValue());
                self->OnRepaired.Raise();
                BusConditionAnalytics::LogRepaired("emergency", "ad", before,
                                                   GetStatus(*self->_tracker).displayPercent);
            }
        },
        [self] {
            if (self && self->_isOpen) {
                GameDebug::Log("[BusConditionEmergency] Ad not completed — showing the emergency popup again.");
                self->Ask();
            }
        });
}

void BusConditionEmergency::Skip() {
    const BusConditionStatus before = GetStatus(*_tracker);
    Resolve(GetRules().emergencySkipRestore);
    BusConditionAnalytics::LogNotRepaired("emergency", "skipped", before, GetStatus(*_tracker).displayPercent);
}

void BusConditionEmergency::Resolve(float condition) {
    _tracker->SetCondition(condition);
    _isOpen = false;
    OnHeld.Raise(false);
}

} // namespace facilities

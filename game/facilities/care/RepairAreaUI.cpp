#include "game/facilities/care/RepairAreaUI.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/career/player/PlayerData.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/facilities/care/BusPictureCapture.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/Theme.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <array>
#include <cmath>

using namespace engine;
using foundation::CashFormatUtility;
using garage::BusConditionConfigSO;

namespace facilities {

COMPONENT_CODE(RepairAreaUI)

// --- Opening and closing ---

bool RepairAreaUI::Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, SceneObject& bus) {
    BusConditionStatus status;
    if (_isOpen || !BusRepairService::TryGetStatus(uniqueID, status) || !status.repair.needsRepair) {
        return false;
    }
    _uniqueID = uniqueID;
    _currencyResolver = &wallet;
    _isOpen = true;
    _busCapture = std::make_unique<BusPictureCapture>(_busImage);
    _busCapture->Show(bus, {});
    ShowNeedRepair(status);
    _container->Show(true);
    vehicle::hud::SlidePanelsIn(GetObject());
    BusConditionAnalytics::LogPromptShown("repair_area", status);
    return true;
}

void RepairAreaUI::Close() {
    if (!_isOpen || _state == RepairState::Repairing) {
        return;
    }
    _isOpen = false;
    _busCapture.reset();
    _container->Show(false);
    OnClosed.Raise();
}

// --- What it shows ---

void RepairAreaUI::SetState(RepairState state) {
    struct Look {
        const char* text;
        Color bar;
        Color ink;
    };
    static const std::array<Look, 3> looks{{{"NEED REPAIR", {0.28f, 0.07f, 0.07f}, {0.93f, 0.27f, 0.27f}},
                                            {"REPAIRING.....", {0.95f, 0.7f, 0.1f}, {0.12f, 0.1f, 0.05f}},
                                            {"REPAIR COMPLETE", {0.2f, 0.78f, 0.35f}, {0.06f, 0.18f, 0.08f}}}};
    const Look& look = looks.at(static_cast<std::size_t>(state));
    _state = state;
    _isBlinking = false;
    _statusText->SetText(look.text);
    _statusText->SetColor(look.ink);
    _statusBackground->SetColor(look.bar);
    _gearContainer->SetActive(state == RepairState::Repairing);
    _buttonsContainer->SetActive(state == RepairState::NeedRepair);
    _takeBusButton->GetObject().SetActive(state == RepairState::Complete);
    _closeButton->SetInteractable(state != RepairState::Repairing);
    _footerText->SetText(state == RepairState::Complete ? "Your bus is fully repaired and ready for the road." : "");
}

void RepairAreaUI::ShowNeedRepair(const BusConditionStatus& status) {
    constexpr int blinkAtOrBelow = 20; // percent
    SetState(RepairState::NeedRepair);
    _isBlinking = status.displayPercent <= blinkAtOrBelow;
    ShowCondition(status.condition, status.capacity);
    ShowCash();
    _payButton->GetObject().SetActive(status.repair.cashAvailable);
    _priceText->SetText(CashFormatUtility::ToCashFormat(status.repair.cashCost));
    _adButton->GetObject().SetActive(status.repair.adAvailable);
}

void RepairAreaUI::ShowCash() { _cash->SetText(CashFormatUtility::ToCashFormat(career::PlayerData::Instance()->cash)); }

void RepairAreaUI::ShowCondition(float condition, float capacity) {
    constexpr int poorAtOrBelow = 30;
    constexpr int goodAtOrAbove = 80;
    constexpr float leastArc = 0.03f; // so that some of it can be seen
    const int percent = BusConditionConfigSO::ToDisplayPercent(condition);
    const bool isPoor = percent <= poorAtOrBelow, isGood = percent >= goodAtOrAbove;
    const Color color = isPoor ? ui::colors::berry : isGood ? ui::colors::leaf : ui::colors::sun;
    _conditionText->SetText(Format("{0} / {1}", percent, BusConditionConfigSO::ToDisplayPercent(capacity)));
    _conditionArc->SetFillAmount(Lerp(leastArc, 1.0f, Clamp01(condition / capacity)));
    _conditionArc->SetColor(color);
    _conditionBackground->SetColor(color.WithAlpha(0.22f));
    _conditionLabelBackground->SetColor(color);
    _conditionLabel->SetText(isPoor ? "Poor" : isGood ? "Good" : "Average");
}

void RepairAreaUI::EachFrame() {
    constexpr double blinkSeconds = 0.5;
    constexpr float gearSpeed = 140.0f; // degrees a second
    if (!_isOpen) {
        return;
    }
    const bool isDim = _isBlinking && std::fmod(Time::GetUnscaledNow(), 2 * blinkSeconds) < blinkSeconds;
    _statusText->SetColor(_statusText->GetColor().WithAlpha(isDim ? 0.25f : 1.0f));
    if (_state == RepairState::Repairing) {
        float way = gearSpeed * Time::GetUnscaledDelta();
        for (int i = 0; i < _gearContainer->GetChildCount(); ++i, way = -way) {
            SceneObject& gear = _gearContainer->GetChild(i);
            gear.SetLocalRotation(gear.GetLocalRotation() * Quaternion::Euler(0, 0, way));
        }
    }
}

// --- Repairing ---

void RepairAreaUI::OnPayPressed() {
    BusConditionStatus status;
    if (!_isOpen || _state != RepairState::NeedRepair || !BusRepairService::TryGetStatus(_uniqueID, status)) {
        return;
    }
    switch (BusRepairService::RepairWithCash(_uniqueID, *_currencyResolver, "repair_area")) {
    case BusRepairResult::Repaired:
        StartRoutine(Repair(status.condition, status.capacity));
        break;
    case BusRepairResult::InsufficientCash:
        _currencyResolver->InsufficientCash(status.repair.cashCost, "repair");
        break;
    default:
        break;
    }
}

// The bus is mended whatever becomes of the screen meanwhile.
void RepairAreaUI::OnAdPressed() {
    BusConditionStatus status;
    if (!_isOpen || _state != RepairState::NeedRepair || !BusRepairService::TryGetStatus(_uniqueID, status)) {
        return;
    }
    const auto whenDone = [screen = Ref<RepairAreaUI>(this), status](BusRepairResult result) {
        if (result == BusRepairResult::Repaired && screen && screen->_isOpen) {
            screen->StartRoutine(screen->Repair(status.condition, status.capacity));
        }
    };
    BusRepairService::RepairWithAd(_uniqueID, whenDone, "repair_area");
}

Routine RepairAreaUI::Repair(float from, float capacity) {
    SetState(RepairState::Repairing);
    ShowCash();
    _repairAudio->Play();
    for (float time = 0.0f; time < repairSeconds; time += Time::GetUnscaledDelta()) {
        ShowCondition(Lerp(from, capacity, time / repairSeconds), capacity);
        co_await NextFrame();
    }
    _repairAudio->Stop();
    SetState(RepairState::Complete);
    ShowCondition(capacity, capacity);
}

} // namespace facilities

#include "game/facilities/care/BusRepairPopup.h"

#include "engine/core/Format.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/services/ads/AdController.h"
#include "game/ui/popups/PopUpData.h"

using engine::Format;
using engine::ToText;
using ui::PopUpData;

namespace facilities {

namespace {

// One open question.
struct Question {
    std::string uniqueID;
    ui::CanvasScreenControllerSO* screens;
    career::ICurrencyResolver* wallet;
    std::function<void()> onRepaired;
    std::string trigger;

    void Tell(const char* title, std::string message, bool isWarning) const {
        ui::ShowPopUp(*screens, PopUpData::Ok(title, std::move(message), {}, "OK").SetWaring(isWarning));
    }
    void Handle(BusRepairResult result) const;
    void PayCash() const { Handle(BusRepairService::RepairWithCash(uniqueID, *wallet, trigger)); }
    void WatchAd() const {
        BusRepairService::RepairWithAd(
            uniqueID, [asked = *this](BusRepairResult result) { asked.Handle(result); }, trigger);
    }
};

void Question::Handle(BusRepairResult result) const {
    BusConditionStatus status;
    BusRepairService::TryGetStatus(uniqueID, status);
    switch (result) {
    case BusRepairResult::Repaired:
        onRepaired();
        return Tell("BUS REPAIRED", Format("Bus Condition: {0}%", status.displayPercent), false);
    case BusRepairResult::InsufficientCash:
        return; // the wallet has told him
    case BusRepairResult::AdUnavailable:
        return Tell("AD UNAVAILABLE", "No ad is available right now. Please try again later.", true);
    default:
        foundation::GameDebug::LogWarning(
            Format("[BusRepairPopup] Repair refused for '{0}': {1}.", uniqueID, ToText(result)));
    }
}

std::string BuildMessage(const BusConditionStatus& status, bool canPayCash, bool isAdReady) {
    std::string message = Format("Bus Condition: {0}%  ({1})\nRepair restores it to {2}%.", status.displayPercent,
                                 ToText(status.state), status.capacityPercent);
    if (status.repair.cashAvailable && !canPayCash) {
        message += "\n\nINSUFFICIENT CASH — cash repair disabled.";
    }
    if (status.repair.adAvailable && !isAdReady) {
        message += "\n\nAD UNAVAILABLE — try again in a moment.";
    }
    if (status.repair.isCritical) {
        message += "\n\nThe bus cannot start a new ride until it is repaired.";
    }
    return message;
}

} // namespace

void BusRepairPopup::Open(const std::string& uniqueID, ui::CanvasScreenControllerSO& screens,
                          career::ICurrencyResolver& wallet, const std::function<void()>& onRepaired,
                          const std::string& trigger) {
    const Question question{uniqueID, &screens, &wallet, onRepaired, trigger};
    BusConditionStatus status;
    if (!BusRepairService::TryGetStatus(uniqueID, status)) {
        foundation::GameDebug::LogWarning("[BusRepairPopup] Bus '" + uniqueID + "' is not owned — cannot repair.");
        return;
    }
    const garage::BusRepairOptions& repair = status.repair;
    if (!repair.needsRepair) {
        return question.Tell("Info", "Your bus is in perfect condition!", false);
    }
    BusConditionAnalytics::LogPromptShown(trigger, status);
    const bool canPay = repair.cashAvailable && wallet.CanBuy({career::ItemBuyValueData::Cash(repair.cashCost)});
    const bool isAdReady = services::AdController::Instance()->hasAds;

    const char* const ad = "WATCH AD — FREE";
    const auto payCash = [question] { question.PayCash(); };
    const auto watchAd = [question] { question.WatchAd(); };
    const auto getCash = [question, cost = repair.cashCost] { question.wallet->InsufficientCash(cost, "repair"); };

    PopUpData data;
    data.title = repair.isCritical ? "BUS CONDITION CRITICAL" : "WOULD YOU LIKE TO REPAIR THE BUS?";
    data.message = BuildMessage(status, canPay, isAdReady);
    data.warning = repair.isCritical;
    if (canPay) {
        data.confirmButtonText = "REPAIR";
        data.confirmCost = ui::Cost{ui::Icon::Cash, repair.cashCost};
        data.onConfirm = payCash;
        data.cancelButtonText = repair.adAvailable ? ad : "";
        data.cancelCost = ui::Cost::Film();
        data.onCancel = watchAd;
    } else if (repair.adAvailable) {
        data.confirmButtonText = ad;
        data.confirmCost = ui::Cost::Film();
        data.onConfirm = watchAd;
    } else if (repair.cashAvailable) {
        data.confirmButtonText = "GET CASH";
        data.onConfirm = getCash;
        data.cancelButtonText = "CLOSE";
    } else {
        data.confirmButtonText = "CLOSE";
    }
    ui::ShowPopUp(screens, data);
}

} // namespace facilities

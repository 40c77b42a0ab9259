#include "game/facilities/care/RepairAreaUI.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Format.h"
#include "game/career/currencies/ICurrencyResolver.h"
#include "game/facilities/care/BusConditionAnalytics.h"
#include "game/facilities/care/BusRepairService.h"
#include "game/ui/Theme.h"

using namespace engine;
using garage::BusConditionConfigSO;

namespace facilities {

COMPONENT_CODE(RepairAreaUI)

RepairAreaUI& RepairAreaUI::Add(Scene& scene) {
    auto& screen = AddTo<RepairAreaUI>(scene, "Repair Screen");
    screen._repairAudio = &screen.GetObject().AddComponent<AudioSource>();
    screen._repairAudio->clip = Resources::Load<AudioClip>("Sounds/Care/Repair");
    screen._repairAudio->loops = true;
    return screen;
}

bool RepairAreaUI::Open(const std::string& uniqueID, career::ICurrencyResolver& wallet, SceneObject& bus) {
    constexpr int blinkAtOrBelow = 20; // percent
    BusConditionStatus status;
    if (IsOpen() || !BusRepairService::TryGetStatus(uniqueID, status) || !status.repair.needsRepair) {
        return false;
    }
    _isGood = status.state == garage::BusConditionState::Good;
    CareScreen::Open(uniqueID, wallet, bus);
    _isBlinking = status.displayPercent <= blinkAtOrBelow;
    _capacity = status.capacity;
    ShowCondition(status.condition);
    ShowOffer(status.repair.cashAvailable ? status.repair.cashCost : 0, status.repair.adAvailable);
    BusConditionAnalytics::LogPromptShown("repair_area", status);
    return true;
}

const CareScreen::Headings& RepairAreaUI::GetHeadings() const {
    static const Headings worn{{{"NEED REPAIR", ui::colors::berry, ui::colors::snow, ""},
                                {"REPAIRING.....", ui::colors::sun, ui::colors::ink, ""},
                                {"REPAIR COMPLETE", ui::colors::leaf, ui::colors::snow,
                                 "Your bus is fully repaired and ready for the road."}}};
    static const Headings good{
        {{"LIGHT WEAR", ui::colors::sun, ui::colors::ink, "It drives as well as ever."}, worn[1], worn[2]}};
    return _isGood ? good : worn;
}

void RepairAreaUI::SetState(CareState state) {
    CareScreen::SetState(state);
    if (state == CareState::Complete) {
        RecaptureBusPicture(); // without its dents
    }
}

void RepairAreaUI::ShowCondition(float condition) {
    constexpr int poorAtOrBelow = 30;
    constexpr int goodAtOrAbove = 80;
    constexpr float leastArc = 0.03f; // so that some of it can be seen
    const int percent = BusConditionConfigSO::ToDisplayPercent(condition);
    const bool isPoor = percent <= poorAtOrBelow, isGood = percent >= goodAtOrAbove;
    ShowLevel({.share = Lerp(leastArc, 1.0f, Clamp01(condition / _capacity)),
               .color = isPoor   ? ui::colors::berry
                        : isGood ? ui::colors::leaf
                                 : ui::colors::sun,
               .amount = Format("{0} / {1}", percent, BusConditionConfigSO::ToDisplayPercent(_capacity)),
               .name = isPoor   ? "Poor"
                       : isGood ? "Good"
                                : "Average"});
}

void RepairAreaUI::ShowProgress(float share) { ShowCondition(Lerp(_conditionBefore, _capacity, share)); }

void RepairAreaUI::OnPayPressed() {
    BusConditionStatus status;
    if (!IsOpen() || GetState() != CareState::Needed || !BusRepairService::TryGetStatus(_uniqueID, status)) {
        return;
    }
    _currencyResolver->InOneWrite([&] {
        if (BusRepairService::RepairWithCash(_uniqueID, *_currencyResolver, "repair_area") ==
            BusRepairResult::Repaired) {
            Repair(status);
        }
    });
}

// The bus is mended whatever becomes of the screen meanwhile.
void RepairAreaUI::OnAdPressed() {
    BusConditionStatus status;
    if (!IsOpen() || GetState() != CareState::Needed || !BusRepairService::TryGetStatus(_uniqueID, status)) {
        return;
    }
    const auto whenDone = [screen = Ref<RepairAreaUI>(this), status](BusRepairResult result) {
        if (result == BusRepairResult::Repaired && screen && screen->IsOpen()) {
            screen->Repair(status);
        }
    };
    BusRepairService::RepairWithAd(_uniqueID, whenDone, "repair_area");
}

void RepairAreaUI::Repair(const BusConditionStatus& before) {
    OnRepaired.Raise();
    _conditionBefore = before.condition;
    StartRoutine(Work(repairSeconds, _repairAudio));
}

} // namespace facilities

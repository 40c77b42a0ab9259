#include "game/menus/home/HomeDecorations.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/ExtensionMethods.h"

using namespace engine;

namespace menus {

COMPONENT_CODE(HomeScreenShowroomAnimation)
COMPONENT_CODE(TruckMarkerAnim)

// --- HomeScreenShowroomAnimation ---

void HomeScreenShowroomAnimation::WhenStarted() {
    constexpr float pause = 3.0f; // seconds
    constexpr float outside = -350.0f;
    constexpr float place = -96.0f;
    if (trucks.empty()) {
        return;
    }
    currentTruckIndex = Random::Shared().Range(0, static_cast<int>(trucks.size()));
    ShowTruck();
    Sequence& change = Sequence::Create(truckIcon.Get());
    change.AppendInterval(pause)
        .Append(SlideTo(outside).SetEase(Ease::OutExpo))
        .AppendCallback([self = Ref<HomeScreenShowroomAnimation>(this)] { self->ShowNext(); })
        .Append(SlideTo(place).SetEase(Ease::InBack))
        .SetLoops(-1);
    _truckChangeTween = &change;
}

Tween& HomeScreenShowroomAnimation::SlideTo(float x) {
    SceneObject& object = truckIcon->GetObject();
    return TweenValue(
        &object, [&object] { return object.GetLocalPosition().x; },
        [&object](float value) {
            Vector3 position = object.GetLocalPosition();
            position.x = value;
            object.SetLocalPosition(position);
        },
        x, _speed);
}

void HomeScreenShowroomAnimation::ShowNext() {
    currentTruckIndex = foundation::ExtensionMethods::NextIndex(currentTruckIndex, static_cast<int>(trucks.size()));
    ShowTruck();
}

void HomeScreenShowroomAnimation::ShowTruck() {
    const garage::VehicleSO& truck = *trucks[static_cast<std::size_t>(currentTruckIndex)];
    truckIcon->SetSprite(truck.vehicleIcon);
    const garage::BrandSO* brand = nullptr;
    if (garageInfo->brandInfo->TryGetBrandSO(truck.vehicleID, brand)) {
        truckBrandIcon->SetSprite(brand->icon);
        if (truckNameIcon) {
            truckNameIcon->SetSprite(brand->brandNameIcon);
        }
    }
    const garage::ChasisSO* chasis = nullptr;
    if (garageInfo->chasisInfo->TryGetChasis(truck.chasisID, chasis)) {
        truckPrice->SetText(foundation::CashFormatUtility::ToCashFormat(chasis->priceData.buyingValue));
    }
}

// --- TruckMarkerAnim ---

void TruckMarkerAnim::WhenStarted() {
    SetArrows(true);
    StartRoutine(Bob());
}

void TruckMarkerAnim::SetArrows(bool shown) {
    for (const Ref<SceneObject>& one : arrow) {
        if (one) {
            one->SetActive(shown);
        }
    }
}

void TruckMarkerAnim::MoveMain(float y) {
    const Vector3 position = arrowMain->GetLocalPosition();
    arrowMain->SetLocalPosition({position.x, y, position.z});
}

Routine TruckMarkerAnim::Bob() {
    constexpr float lowest = 5.0f;
    constexpr float highest = 6.0f;
    constexpr float step = 0.2f;
    while (true) {
        while (arrowMain->GetLocalPosition().y > lowest) {
            MoveMain(arrowMain->GetLocalPosition().y - step);
            co_await Seconds(speedOFAnimation);
        }
        while (arrowMain->GetLocalPosition().y < highest) {
            MoveMain(arrowMain->GetLocalPosition().y + step);
            co_await Seconds(speedOFAnimation);
        }
        MoveMain(highest);
    }
}

Routine TruckMarkerAnim::ArrowAnimPlaying() {
    constexpr float pause = 0.5f; // seconds
    while (true) {
        for (const Ref<SceneObject>& one : arrow) {
            one->SetActive(true);
            co_await Seconds(pause);
        }
        SetArrows(false);
        co_await Seconds(pause);
    }
}

} // namespace menus

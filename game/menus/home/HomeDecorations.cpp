#include "game/menus/home/HomeDecorations.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(HomeScreenShowroomAnimation)
COMPONENT_CODE(TruckMarkerAnim)

// --- HomeScreenShowroomAnimation ---

static constexpr float restPlace = -96.0f; // where a bus stops, from the middle of its place

HomeScreenShowroomAnimation& HomeScreenShowroomAnimation::Add(SceneObject& strip) {
    constexpr Vector2 busSize{140.0f, 70.0f};
    constexpr float edge = 14.0f;
    SceneObject& place = strip.AddChild("Place");
    place.AddComponent<RectTransform>().Place({0, 0.5f}, {edge + 0.5f * busSize.x - restPlace, 5}, {});
    HomeScreenShowroomAnimation& animation = strip.AddComponent<HomeScreenShowroomAnimation>();
    animation.truckIcon = &place.AddChild("Bus").AddComponent<Image>();
    animation.truckIcon->takesPointers = false;
    animation.truckIcon->GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {restPlace, 0}, busSize);
    animation.truckBrandIcon = &AddIcon(strip, Icon::Garage, 38.0f, colors::lightNight);
    animation.truckBrandIcon->GetComponent<RectTransform>()->Place({0, 0.5f}, {busSize.x + 2 * edge, 6}, {38, 38});
    animation.truckPrice = &AddLine(strip, " ", 27.0f, colors::softInk, true, HorizontalAlignment::Right);
    animation.truckPrice->GetComponent<RectTransform>()->Place({1, 0.5f}, {-16, 6}, {130, 40});
    animation.garageInfo = &garage::GarageInfo::Get();
    animation.trucks = animation.garageInfo->truckInfo->vehicleSOs;
    return animation;
}

void HomeScreenShowroomAnimation::WhenStarted() {
    constexpr float pause = 3.0f; // seconds
    constexpr float outside = -350.0f;
    if (trucks.empty()) {
        return;
    }
    Random random = Random::Shared(); // a copy: a decoration changes nothing that is drawn later, as jobs
    currentTruckIndex = random.Range(0, static_cast<int>(trucks.size()));
    ShowTruck();
    Sequence& change = Sequence::Create(truckIcon.Get());
    change.AppendInterval(pause)
        .Append(SlideTo(outside).SetEase(Ease::OutExpo))
        .AppendCallback([self = Ref<HomeScreenShowroomAnimation>(this)] { self->ShowNext(); })
        .Append(SlideTo(restPlace).SetEase(Ease::InBack))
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
    truckPrice->SetText(foundation::CashFormatUtility::ToCashFormat(truck.priceData.buyingValue));
}

// --- TruckMarkerAnim ---

TruckMarkerAnim& TruckMarkerAnim::Add(SceneObject& button, float height) {
    constexpr float scale = 12.0f; // it bobs by one unit, around 5.5
    constexpr float size = 5.0f;
    SceneObject& place = button.AddChild("Marker");
    place.AddComponent<LayoutElement>().isIgnored = true;
    place.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, height - 5.5f * scale}, {});
    place.SetLocalScale(Vector3::One() * scale);
    TruckMarkerAnim& marker = place.AddComponent<TruckMarkerAnim>();
    Image& arrow = AddIcon(place, Icon::Up, size, colors::berry);
    arrow.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 6}, {size, size});
    arrow.GetObject().SetLocalEulerAngles({0, 0, 180});
    marker.arrowMain = &arrow.GetObject();
    return marker;
}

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

#include "game/menus/jobs/ticket/TripDetailsController.h"

#include "engine/core/Format.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "game/foundation/helpers/Placing.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/jobs/AmenitiesSO.h"
#include "game/menus/jobs/NewJobCard.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(AmenitiesUI)
COMPONENT_CODE(TripDetailsController)

AmenitiesUI& AmenitiesUI::Add(SceneObject& list, garage::AmenityType type) {
    const jobs::Amenity* amenity = jobs::AmenitiesSO::Get().TryGetAmenity(type);
    LinearLayout& card = AddGlass(list, std::string(ToText(type)), false, 10.0f, {16, 8, 18, 8});
    AmenitiesUI& shown = card.GetObject().AddComponent<AmenitiesUI>();
    shown._amenityStatusImage = &AddIcon(card.GetObject(), Icon::Check, 30.0f);
    if (amenity && amenity->_hudIcon) {
        shown._amenityStatusImage->SetSprite(amenity->_hudIcon);
    }
    AddLine(card.GetObject(), jobs::GetPlainName(ToText(type)), 24.0f, colors::snow, false);
    return shown;
}

void AmenitiesUI::SetAmenityStatus(bool isAvailable) {
    _amenityStatusImage->SetColor(isAvailable ? colors::leaf : colors::softSnow);
    GetObject().GetOrAddComponent<CanvasGroup>();
    _strength = isAvailable ? 1.0f : 0.5f;
}

void AmenitiesUI::SetShown(float share) {
    constexpr float nearlyAll = 0.9f;
    GetComponent<CanvasGroup>()->alpha = share > nearlyAll ? _strength : 0.0f;
}

TripDetailsController& TripDetailsController::Add(SceneObject& bar, SceneObject& place) {
    TripDetailsController& trip = place.AddComponent<TripDetailsController>();
    LinearLayout& way = AddGlass(bar, "Way", false, 26.0f, {30, 8, 34, 8});
    trip.originDestinationText = &AddLine(way.GetObject(), " ", 42.0f, colors::snow);
    trip.distanceText = &AddFact(way.GetObject(), Icon::Route, " ", colors::softSnow, colors::snow, 30.0f);
    place.AddComponent<Graphic>();
    place.AddComponent<Mask>();
    LinearLayout& cards = AddRow(place, 10.0f);
    cards.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    RectTransform& content = *cards.GetComponent<RectTransform>();
    content.SetPivot({0.0f, 0.5f}).SetAnchors({0, 0.5f}, {0, 0.5f}).SetAnchoredPosition({0, 0});
    ScrollView& scroll = place.AddComponent<ScrollView>();
    scroll.isHorizontal = true;
    scroll.isVertical = false;
    scroll.content = &content;
    trip.amenitiesUIParent = &cards.GetObject();
    return trip;
}

void TripDetailsController::SetRoute(const jobs::JobLevelData& job) {
    originDestinationText->SetText(NewJobCard::GetRoute(job));
    distanceText->SetText(Format("{0:0} km", job.distanceInMeters / 1000.0f));
}

// What it has comes first, and of that what he has paid for: the catalogue begins with what every bus has, and not all
// have room.
void TripDetailsController::CreateAmenityCards(const std::string& uniqueID) {
    ClearAmenitiesUI();
    const garage::GarageSaveData::Bus bus = garage::GarageSaveData::TryGetTruckSaveData(uniqueID);
    if (!bus) {
        return;
    }
    auto items = bus->vehicleAmenitiesSaveItems;
    const auto others = std::ranges::stable_partition(items, &garage::VehicleAmenitiesSaveItem::isBought);
    std::reverse(items.begin(), others.begin());
    for (const garage::VehicleAmenitiesSaveItem& item : items) {
        AmenitiesUI::Add(*amenitiesUIParent, item.amenityType).SetAmenityStatus(item.isBought);
    }
}

void TripDetailsController::EachLateFrame() {
    const auto getEnds = [](const RectTransform& place) {
        const std::array<Vector3, 4> corners = place.GetWorldCorners();
        return std::pair(corners[0].x, corners[2].x);
    };
    const auto [from, to] = getEnds(*GetComponent<RectTransform>());
    for (const Ref<AmenitiesUI>& card : amenitiesUIParent->GetComponentsInChildren<AmenitiesUI>()) {
        const auto [left, right] = getEnds(*card->GetComponent<RectTransform>());
        card->SetShown((std::min(right, to) - std::max(left, from)) / std::max(right - left, 0.01f));
    }
}

void TripDetailsController::ClearAmenitiesUI() { foundation::DestroyAllChild(*amenitiesUIParent); }

} // namespace menus

/*
 * Builds a switch for each amenity of the bus and keeps its look in step with bus events.
 * Initialize sends air conditioning to its own place and the rest to the drawer, and both ways end
 * in Connect, which registers the icon as a lamp and wires the press. A press only raises
 * OnAmenityButtonClicked; the lamp changes colour when OnAmenityStatusUpdated comes back.
 * Temperature and comfort events reach only the label that the climate switch creates.
 */
#include "game/vehicle/hud/AmenitiesOptionsUI.h"

#include "engine/core/Format.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/RideHudParts.h"

#include <array>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(AmenitiesOptionsUI)

void AmenitiesOptionsUI::WhenEnabled() {
    // Each Add here needs its Remove in WhenDisabled, or the events would go on calling a disabled
    // component, and enabling it again would add the handlers twice.
    BusEvents::OnAmenityStatusUpdated.Add(this, &AmenitiesOptionsUI::ShowState);
    BusEvents::OnCabinTemperatureChanged.Add(this, &AmenitiesOptionsUI::ShowTemperature);
    BusEvents::OnCabinTemperatureStatusChanged.Add(this, &AmenitiesOptionsUI::ShowComfort);
}

void AmenitiesOptionsUI::WhenDisabled() {
    BusEvents::OnAmenityStatusUpdated.Remove(this, &AmenitiesOptionsUI::ShowState);
    BusEvents::OnCabinTemperatureChanged.Remove(this, &AmenitiesOptionsUI::ShowTemperature);
    BusEvents::OnCabinTemperatureStatusChanged.Remove(this, &AmenitiesOptionsUI::ShowComfort);
}

void AmenitiesOptionsUI::Initialize(const std::vector<AmenitySwitch>& amenities) {
    int number = 0;
    for (const AmenitySwitch& amenity : amenities) {
        if (amenity.type == AmenityType::AC) {
            AddClimateSwitch(amenity);
        } else {
            AddDrawerSwitch(amenity, number);
            // Locked switches use up no number, so the keys have no gaps: unlocked, locked,
            // unlocked get 0, none and 1.
            number += amenity.isLocked ? 0 : 1;
        }
    }
}

static void AddLock(SceneObject& button, Vector2 anchor, Vector2 offset, float size) {
    Image& lock = ui::AddIcon(button, ui::Icon::Lock, size, ui::colors::sun);
    // Takes the lock out of the button's layout, so that it stays where Place puts it and doesn't
    // push the icon aside.
    lock.GetObject().GetOrAddComponent<LayoutElement>().isIgnored = true;
    lock.GetComponent<RectTransform>()->Place(anchor, offset, {size, size});
}

// The name of its key covers the upper edge, so its face stands lower, with the lock beside the icon.
void AmenitiesOptionsUI::AddClimateSwitch(const AmenitySwitch& amenity) {
    Button& button = ui::AddIconButton(*_comfort, ui::Icon::Temperature, ui::ButtonKind::Dark, hud::switchSize);
    button.GetComponent<RectTransform>()->Stretch();
    ui::AddEdgeKeyCap(button.GetObject(), ui::RideKey::Cooling);
    ui::AnswerKeys(button, ui::RideKey::Cooling);
    Connect(button.GetObject(), amenity);
    LinearLayout& face = *button.GetComponent<LinearLayout>();
    face.isVertical = true;
    face.spacing = -6.0f;
    face.padding = {0, 0, 0, 14};
    // The last card is this button's own, as Connect has just added it; this line can't move above
    // that call.
    ui::FixSize(*_amentiesCards.back().icon, {38, 38});
    // Stays empty until the first temperature event arrives.
    _temperature = &ui::AddLine(button.GetObject(), "", 26.0f, ui::colors::snow);
    if (amenity.isLocked) {
        AddLock(button.GetObject(), {1, 0.5f}, {-6, 8}, 26.0f);
    }
}

void AmenitiesOptionsUI::AddDrawerSwitch(const AmenitySwitch& amenity, int number) {
    constexpr int keys = 5;
    Button& button = ui::AddIconButton(_content->GetObject(), ui::Icon::Seat, ui::ButtonKind::Dark, hud::switchSize);
    // Only the first five unlocked switches get a key; later ones still work by click.
    if (!amenity.isLocked && number < keys) {
        // Counts up from the key of Comforts, so number 2 gets the key two places on. This relies
        // on the Key values standing in a row.
        const auto key = static_cast<Key>(static_cast<int>(ui::GetPlan(ui::RideKey::Comforts).key) + number);
        ui::AddEdgeKeyCap(button.GetObject(), ui::GetPrint(key), "");
        ui::AnswerKeys(button, key).opener = _opener;
    }
    Connect(button.GetObject(), amenity);
    if (amenity.isLocked) {
        AddLock(button.GetObject(), {1, 1}, {-10, -10}, 32.0f);
    }
}

void AmenitiesOptionsUI::Connect(SceneObject& button, const AmenitySwitch& amenity) {
    // Relies on the icon being the button's first child; whatever else is added must come after
    // it.
    Image& icon = *button.GetChild(0).GetComponent<Image>();
    // Without a sprite of its own, the switch keeps the general icon it was built with.
    if (amenity.icon) {
        icon.SetSprite(amenity.icon);
    }
    hud::NameSwitch(*button.GetComponent<Button>(), amenity.name);
    _amentiesCards.push_back({amenity.type, &icon});
    // Must follow the push_back, because ShowState finds the icon through _amentiesCards.
    ShowState(amenity.type, amenity.isOn);
    // The type is copied into the handler, since the amenity belongs to the caller's list and may
    // be gone by the time of a press.
    button.GetComponent<Button>()->OnClicked.Add(this,
                                                 [this, type = amenity.type] { OnAmenityButtonClicked.Raise(type); });
}

void AmenitiesOptionsUI::ShowState(AmenityType type, bool isOn) {
    for (const Lamp& lamp : _amentiesCards) {
        if (lamp.type == type) {
            lamp.icon->SetColor(isOn ? ui::colors::leaf : ui::colors::snow);
        }
    }
}

void AmenitiesOptionsUI::ShowTemperature(float celsius) {
    // There is no label on a bus whose list has no air conditioning, yet the events still come.
    if (_temperature) {
        // Rounds to whole degrees, halves away from zero: 21.5 shows as 22.
        _temperature->SetText(Format("{0}°", std::lround(celsius)));
    }
}

// Whoever glances at it sees that it is time to press it.
void AmenitiesOptionsUI::ShowComfort(CabinTemperatureStatus status) {
    static const Color cold = Lerp(ui::colors::sky, ui::colors::snow, 0.45f); // small figures on a dark ground
    static const Color hot = Lerp(ui::colors::berry, ui::colors::snow, 0.3f);
    if (_temperature) {
        // The two cold states share one colour and the two hot ones another; any other status gets
        // the plain colour.
        const bool isCold = status == CabinTemperatureStatus::Cold || status == CabinTemperatureStatus::TooCold;
        const bool isHot = status == CabinTemperatureStatus::Hot || status == CabinTemperatureStatus::TooHot;
        _temperature->SetColor(isCold ? cold : isHot ? hot : ui::colors::snow);
    }
}

} // namespace vehicle

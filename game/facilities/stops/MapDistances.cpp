#include "game/facilities/stops/MapDistances.h"

#include "engine/core/Format.h"
#include "engine/render/Camera.h"
#include "engine/vehicle/VehicleController.h"
#include "game/traffic/gps/GPSCamera.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/RideParts.h"

#include <cmath>

using namespace engine;

namespace facilities {

COMPONENT_CODE(MapDistances)

constexpr Vector2 textSize{84.0f, 28.0f};

void MapDistances::Add(SceneObject& map) {
    MapDistances& distances = map.AddComponent<MapDistances>();
    for (Ref<Label>& text : distances._texts) {
        text = &ui::AddLine(map, "", 24.0f, ui::colors::snow, true, HorizontalAlignment::Center);
    }
}

std::string MapDistances::Describe(float metres) {
    constexpr float inKilometres = 1000.0f;
    return metres < inKilometres ? Format("{0} m", std::lround(metres / 10.0f) * 10)
                                 : Format("{0:F1} km", metres / inKilometres);
}

void MapDistances::EachLateFrame() {
    Show(*_texts[0], MapMarkKind::Fuel);
    Show(*_texts[1], MapMarkKind::Rest);
    if (_texts[0]->GetObject().IsActiveSelf() && _texts[1]->GetObject().IsActiveSelf()) {
        KeepApart(*_texts[0]->GetComponent<RectTransform>(), *_texts[1]->GetComponent<RectTransform>());
    }
}

// A text of this size whose middle lies `text` away from the bus's arrow moves to the arrow's side.
static Vector2 KeepOffArrow(Vector2 text) {
    constexpr float arrow = 56.0f; // its diameter
    const Vector2 room = (textSize + Vector2{arrow, arrow}) * 0.5f;
    if (std::abs(text.x) >= room.x || std::abs(text.y) >= room.y) {
        return text;
    }
    return {std::copysign(room.x, text.x), 0.0f};
}

// Between its mark and the middle of the map.
void MapDistances::Show(Label& text, MapMarkKind kind) {
    constexpr float place = 0.2f; // of the map's width, from its middle
    const Ref<MapMark> mark = MapMark::FindNext(kind);
    const Ref<traffic::GPSCamera> map = traffic::GPSCamera::GetActive();
    const Ref<VehicleController> bus = VehicleController::GetActive();
    text.GetObject().SetActive(mark && map && bus && mark->IsOnRim());
    if (!text.GetObject().IsActiveSelf()) {
        return;
    }
    const float width = GetComponent<RectTransform>()->GetSize().x;
    const auto find = [&](Vector3 position) { // from the middle of the map
        const Vector3 seen = map->GetComponent<Camera>()->WorldToViewport(position);
        return Vector2{seen.x - 0.5f, seen.y - 0.5f} * width;
    };
    const Vector2 arrow = find(bus->GetObject().GetPosition());
    const Vector2 middle = find(mark->GetObject().GetPosition()).Normalized() * (place * width);
    text.SetText(Describe(Distance(mark->GetPlace(), bus->GetObject().GetPosition())));
    text.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, arrow + KeepOffArrow(middle - arrow), textSize);
}

// Marks that wait side by side have their texts side by side, and those above each other above each other.
void MapDistances::KeepApart(RectTransform& one, RectTransform& other) {
    const Vector2 middle = (one.GetAnchoredPosition() + other.GetAnchoredPosition()) * 0.5f;
    Vector2 gap = other.GetAnchoredPosition() - one.GetAnchoredPosition();
    if (std::abs(gap.x) >= textSize.x || std::abs(gap.y) >= textSize.y) {
        return;
    }
    if (std::abs(middle.x) > std::abs(middle.y)) {
        gap.y = std::copysign(textSize.y, gap.y);
    } else {
        gap.x = std::copysign(textSize.x, gap.x);
    }
    one.SetAnchoredPosition(middle - gap * 0.5f);
    other.SetAnchoredPosition(middle + gap * 0.5f);
}

} // namespace facilities

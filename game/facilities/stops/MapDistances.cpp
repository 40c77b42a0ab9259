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
}

// Between its mark and the middle of the map.
void MapDistances::Show(Label& text, MapMarkKind kind) {
    constexpr float place = 0.25f; // of the map's width, from its middle
    constexpr Vector2 size{90.0f, 30.0f};
    const Ref<MapMark> mark = MapMark::FindNext(kind);
    const Ref<traffic::GPSCamera> map = traffic::GPSCamera::GetActive();
    const Ref<VehicleController> bus = VehicleController::GetActive();
    text.GetObject().SetActive(mark && map && bus && mark->IsOnRim());
    if (!text.GetObject().IsActiveSelf()) {
        return;
    }
    const Vector3 seen = map->GetComponent<Camera>()->WorldToViewport(mark->GetObject().GetPosition());
    const Vector2 way = Vector2{seen.x - 0.5f, seen.y - 0.5f}.Normalized();
    text.SetText(Describe(Distance(mark->GetPlace(), bus->GetObject().GetPosition())));
    text.GetComponent<RectTransform>()->Place(Vector2{0.5f, 0.5f} + way * place, {}, size);
    text.GetComponent<RectTransform>()->SetPivot({0.5f, 0.5f});
}

} // namespace facilities

#include "game/vehicle/hud/RoundMap.h"

#include "game/ui/Theme.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/RideKeys.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/GPSInfoUI.h"
#include "game/vehicle/hud/GPSUIController.h"
#include "game/vehicle/hud/RideHudParts.h"

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(RoundMap)

void RoundMap::SetPicture(std::shared_ptr<Texture> texture) {
    GetObject().SetActive(texture != nullptr);
    if (texture) {
        picture->SetOwnSprite(std::make_shared<Sprite>("Map", std::move(texture)));
    }
}

RoundMap& AddRoundMap(SceneObject& screen) {
    SceneObject& object = screen.AddChild("Map");
    constexpr Vector2 extent{RoundMap::size, RoundMap::size};
    object.AddComponent<RectTransform>().Place({0, 1}, {hud::margin, -hud::topMargin}, extent);
    RoundMap& map = object.AddComponent<RoundMap>();
    const auto addDisc = [&](Vector2 size, const BoxStyle& box, Color color) -> Image& {
        return hud::AddBox(object, {0.5f, 0.5f}, {}, size, box, color);
    };
    addDisc(extent, {.radius = RoundMap::size / 2, .shadowSize = 16.0f, .shadowOffset = {0, -4}}, colors::night);
    map.picture = &addDisc(extent - Vector2{8, 8}, {.radius = RoundMap::size / 2}, Color::White());
    addDisc(extent, {.radius = RoundMap::size / 2, .ring = 9.0f}, colors::lightNight);
    addDisc(extent, {.radius = RoundMap::size / 2, .ring = 2.0f}, colors::snow.WithAlpha(0.3f));
    map.picture->takesPointers = true;
    map.button = &map.picture->GetObject().AddComponent<Button>();
    ui::AnswerKeys(*map.button, ui::RideKey::WayToFuel);
    ui::AddEdgeKeyCap(object, ui::RideKey::WayToFuel, ui::CapSide::Below);
    GPSUIController::Add(object);
    GPSInfoUI::Add(object, *map.picture);
    map.SetPicture(nullptr);
    return map;
}

} // namespace vehicle

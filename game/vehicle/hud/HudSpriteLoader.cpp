#include "game/vehicle/hud/HudSpriteLoader.h"

#include "engine/maths/Maths.h"
#include "game/foundation/helpers/Placing.h"
#include "game/ui/Theme.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/input/CustomMobileInputButton.h"
#include "game/world/builders/BusDesign.h"

#include <cmath>
#include <utility>

using namespace engine;
namespace colors = ui::colors;

namespace vehicle {

COMPONENT_CODE(HudSpriteLoader)

static const HUDSpriteReferences town{colors::night, colors::snow, 38, {180, 270, 90}, 40, 1};
static const HUDSpriteReferences coach{
    Color::FromHex(0x3A2A26), Color::FromHex(0xFFD772), 32, {60, 130, 230, 300}, 30, 2};
static const HUDSpriteReferences sleeper{Color::FromHex(0x7A4520), Color::FromHex(0xF2E3C6), 30, {180, 285, 75}, 54, 3};

void HudSpriteLoader::Init(const world::BusDesign& bus) {
    constexpr float coachFloor = 1.2f; // metres
    _spriteReferences = bus.hasBerths ? &sleeper : bus.floor >= coachFloor ? &coach : &town;
    Draw();
}

void HudSpriteLoader::UpdateSprites(bool isTransparent) {
    const bool isDrawn = std::exchange(_spriteReferences, _spriteReferences ? _spriteReferences : &town) != nullptr;
    if (std::exchange(_isTransparent, isTransparent) != isTransparent || !isDrawn) {
        Draw();
    }
}

void HudSpriteLoader::Draw() {
    DrawWheel();
    DrawPedal(*_acceleratorImage, colors::leaf);
    DrawPedal(*_brakeImage, colors::berry);
}

void HudSpriteLoader::DrawWheel() const {
    constexpr Vector2 middle{0.5f, 0.5f};
    constexpr float hub = 56.0f; // the horn covers it
    const HUDSpriteReferences& look = *_spriteReferences;
    SceneObject& wheel = _steeringWheelImage->GetObject();
    foundation::DestroyAllChild(wheel);
    const Vector2 size = wheel.GetComponent<RectTransform>()->GetSize();
    const float radius = size.x * 0.5f;
    const float inner = radius - look.rimWidth;
    const Color rim = look.rim.WithAlpha(_isTransparent ? 0.12f : 0.76f);
    for (const float angle : look.spokes) {
        const float turn = angle * degreesToRadians;
        const Vector2 place = Vector2{std::sin(turn), std::cos(turn)} * (0.5f * (hub + inner));
        hud::AddBox(wheel, middle, place, {look.spokeWidth, inner - hub}, {}, rim)
            .GetObject()
            .SetLocalRotation(Quaternion::Euler(0, 0, -angle));
    }
    hud::AddBox(wheel, middle, {}, size, {.radius = radius, .ring = look.rimWidth}, rim);
    const Color edge = look.trim.WithAlpha(_isTransparent ? 0.75f : 0.4f);
    hud::AddBox(wheel, middle, {}, size, {.radius = radius, .ring = 3}, edge);
    hud::AddBox(wheel, middle, {}, {2 * inner, 2 * inner}, {.radius = inner, .ring = 3}, edge);
}

void HudSpriteLoader::DrawPedal(Image& plate, Color color) const {
    constexpr float edge = 28.0f; // beside the ridges
    constexpr float gap = 12.0f;  // between them
    constexpr float rise = 52.0f; // from row to row
    const HUDSpriteReferences& look = *_spriteReferences;
    SceneObject& pedal = plate.GetObject();
    foundation::DestroyAllChild(pedal);
    const Color body = colors::night.WithAlpha(_isTransparent ? 0.1f : 0.68f);
    plate.box.top = plate.box.bottom = body;
    plate.box.radius = 34.0f;
    plate.box.border = 3.0f;
    plate.box.borderTop = plate.box.borderBottom = look.trim.WithAlpha(_isTransparent ? 0.75f : 0.3f);
    plate.NoticeChanged();
    const Vector2 size = pedal.GetComponent<RectTransform>()->GetSize();
    SceneObject& ridges = pedal.AddChild("Ridges");
    ridges.AddComponent<RectTransform>().Stretch();
    pedal.GetComponent<CustomMobileInputButton>()->SetFace(*ridges.GetComponent<RectTransform>());
    const int rows = static_cast<int>(size.y / rise);
    const auto columns = static_cast<float>(look.ridges);
    const float width = (size.x - 2 * edge - gap * (columns - 1.0f)) / columns;
    for (int row = 0; row < rows; ++row) {
        const float y = (static_cast<float>(row) + 0.5f) / static_cast<float>(rows) * (size.y - 40) + 20;
        for (int column = 0; column < look.ridges; ++column) {
            const float x = (static_cast<float>(column) - 0.5f * (columns - 1.0f)) * (width + gap);
            hud::AddBox(ridges, {0.5f, 0}, {x, y}, {width, 14}, {.radius = 7}, color.WithAlpha(0.85f));
        }
    }
}

} // namespace vehicle

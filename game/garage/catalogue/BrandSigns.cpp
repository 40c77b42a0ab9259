#include "game/garage/catalogue/BrandSigns.h"

#include "engine/assets/Resources.h"
#include "engine/ui/Sprite.h"
#include "game/ui/icons/IconShapes.h"

#include <string>
#include <utility>

namespace garage {

using engine::Vector2;
using namespace ui::shapes;

namespace {

// A peak in a shield.
float DrawValda(Vector2 p) {
    const float shield =
        Polygon(p, {{-0.36f, 0.38f}, {0.36f, 0.38f}, {0.36f, -0.08f}, {0, -0.42f}, {-0.36f, -0.08f}}, 0.05f);
    return Without(shield, Polygon(p, {{-0.24f, -0.06f}, {0, 0.26f}, {0.24f, -0.06f}}, 0.02f));
}

// A lotus.
float DrawBharat(Vector2 p) {
    const auto petal = [p](float degrees) {
        const Vector2 q = Mirrored(Turned(p, degrees, {0, -0.3f}));
        return Polygon(q, {{-0.1f, -0.28f}, {-0.1f, 0.1f}, {0, 0.36f}, {0.11f, 0.08f}, {0.03f, -0.28f}}, 0.02f);
    };
    return Inlay(Inlay(Join({petal(-74), petal(74)}), Join({petal(-38), petal(38)}), 0.035f), petal(0), 0.035f);
}

// A kite.
float DrawTaro(Vector2 p) {
    const float kite = Polygon(p, {{0, 0.44f}, {0.34f, 0.08f}, {0, -0.42f}, {-0.34f, 0.08f}}, 0.03f);
    return Without(kite,
                   Join({Line(p, {{0, 0.5f}, {0, -0.5f}}, 0.05f), Line(p, {{-0.5f, 0.08f}, {0.5f, 0.08f}}, 0.05f)}));
}

// A sun above the road.
float DrawSelo(Vector2 p) {
    const float sun = Without(Star(p, {0, -0.06f}, 12, 0.46f, 0.32f, 0.02f), Block(p, {0, -0.36f}, {1.0f, 0.6f}));
    return Join(
        {sun, Line(p, {{-0.4f, -0.17f}, {0.4f, -0.17f}}, 0.08f), Line(p, {{-0.26f, -0.32f}, {0.26f, -0.32f}}, 0.08f)});
}

} // namespace

void RegisterBrandSigns() {
    const std::pair<const char*, float (*)(Vector2)> signs[] = {
        {"Valda", DrawValda}, {"Bharat", DrawBharat}, {"TARO", DrawTaro}, {"SELO", DrawSelo}};
    for (const auto& [brand, draw] : signs) {
        engine::Resources::Register("Garage/Signs/" + std::string(brand), [brand, draw] {
            return std::make_unique<engine::Sprite>(
                brand, std::vector<engine::SpriteShape>{{draw, engine::Color::White(), engine::Color::White()}});
        });
    }
}

} // namespace garage

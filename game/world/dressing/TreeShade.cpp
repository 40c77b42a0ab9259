#include "game/world/dressing/TreeShade.h"

#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"
#include "engine/render/Texture.h"

#include <algorithm>
#include <cmath>

namespace world {

using engine::Vector2;
using engine::Vector3;

namespace {

// ground.glsl has the same numbers.
constexpr int rows = 128;               // of pixels; the ground has no more corners
constexpr int tilesEachWay = 8;         // after which the picture begins anew: never so many are laid
constexpr float step = tileSize / rows; // metres

class ShadePainter {
public:
    void Add(Vector2 middle, float reach, float strength) {
        for (int row = GetFirst(middle.y - reach); row <= GetLast(middle.y + reach); ++row) {
            for (int column = GetFirst(middle.x - reach); column <= GetLast(middle.x + reach); ++column) {
                const Vector2 place{GetMiddle(column), GetMiddle(row)};
                const float near =
                    1 - engine::SmoothStep(0, 1, (engine::Distance(place, middle) / reach - 0.3f) / 0.7f);
                // Neighbours know nothing of these trees: no shade reaches the seam.
                const float toEdge = tileReach - std::max(std::fabs(place.x), std::fabs(place.y));
                float& share = _shares[static_cast<std::size_t>(row * rows + column)];
                share += strength * near * engine::SmoothStep(0, 1, toEdge / 24) * (1 - share);
            }
        }
    }

    std::vector<std::byte> Finish() const {
        std::vector<std::byte> pixels;
        for (const float share : _shares) {
            pixels.push_back(static_cast<std::byte>(engine::RoundToInt(255 * engine::Clamp01(share))));
        }
        return pixels;
    }

private:
    static float GetMiddle(int pixel) { return (static_cast<float>(pixel) + 0.5f) * step - tileReach; }
    static int GetFirst(float at) { return std::max(0, engine::CeilToInt((at + tileReach) / step - 0.5f)); }
    static int GetLast(float at) { return std::min(rows - 1, engine::FloorToInt((at + tileReach) / step - 0.5f)); }

    std::vector<float> _shares = std::vector<float>(static_cast<std::size_t>(rows * rows));
};

} // namespace

void ShowTreeShade(const TilePlan& plan, Vector3 position, engine::Quaternion rotation) {
    constexpr float crown = 9.0f, grove = 22.0f; // metres, with the long shadows of an afternoon
    ShadePainter painter;
    for (const PlantSpot& plant : plan.plants) {
        const Vector3 place = rotation * plant.position;
        switch (plant.kind) {
        case PlantKind::Grove:
            painter.Add(FromAbove(place), grove, 1.1f);
            break;
        case PlantKind::Avenue:
        case PlantKind::Street:
        case PlantKind::Garden:
        case PlantKind::Park:
        case PlantKind::Wild:
        case PlantKind::Wood:
            painter.Add(FromAbove(place), crown, 0.7f);
            break;
        default: // too low
            break;
        }
    }
    static const std::shared_ptr<engine::Texture> picture =
        engine::Texture::Create(rows, rows,
                                {.format = engine::TextureFormat::R8,
                                 .layers = tilesEachWay * tilesEachWay,
                                 .isSrgb = false,
                                 .hasMips = false,
                                 .wrap = engine::TextureWrap::Clamp});
    const auto wrap = [](float at) {
        const int cell = engine::RoundToInt(at / tileSize) % tilesEachWay;
        return cell < 0 ? cell + tilesEachWay : cell;
    };
    picture->UploadRaw(painter.Finish(), wrap(position.x) + tilesEachWay * wrap(position.z));
    engine::ShaderGlobals::Get().SetTexture("_TreeShades", picture);
    engine::ShaderGlobals::Get().SetFloat("_HasTreeShades", 1.0f);
}

} // namespace world

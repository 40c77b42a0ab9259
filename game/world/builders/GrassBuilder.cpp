#include "game/world/builders/GrassBuilder.h"

namespace world {

using engine::Color;
using engine::Vector3;

engine::MeshData BuildGrass(std::span<const Tuft> tufts, float share) {
    engine::MeshData mesh;
    const float growth = 1 / std::sqrt(std::sqrt(share));
    float due = 0.0f;
    for (const Tuft& tuft : tufts) {
        due += share;
        if (due < 1) {
            continue;
        }
        due -= 1;
        const Color foot = (Tint(tuft.leaf, tuft.tint) * 0.55f).WithAlpha(Tint(tuft.leaf).a);
        const Color tip = Tint(tuft.leaf, tuft.tint);
        for (int card = 0; card < tuft.cards; ++card) {
            const float angle = (tuft.turn + 90.0f * static_cast<float>(card)) * engine::degreesToRadians;
            const Vector3 side = Vector3{std::cos(angle), 0, std::sin(angle)} * (tuft.size * growth * 0.5f);
            // Nearly upwards, each a little different: by that they vanish one by one, see foliage.glsl.
            const Vector3 up{0.06f * std::sin(tuft.position.x * 37), 1, 0.06f * std::sin(tuft.position.z * 53)};
            const Vector3 low = tuft.position - Vector3{0, 0.04f, 0};
            const Vector3 high = tuft.position + Vector3{0, tuft.size * growth * tuft.height, 0};
            constexpr float cut = 0.16f; // of the picture at its upper corners, where no blade reaches
            const std::uint32_t first = mesh.AddVertex({low - side, up, {0, 0}, foot});
            mesh.AddVertex({high - side * (1 - 2 * cut), up, {cut, 1}, tip});
            mesh.AddVertex({high + side * (1 - 2 * cut), up, {1 - cut, 1}, tip});
            mesh.AddVertex({low + side, up, {1, 0}, foot});
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first, first + 2, first + 3);
        }
    }
    return mesh;
}

} // namespace world

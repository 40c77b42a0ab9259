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
        for (float turn : {tuft.turn, tuft.turn + 90}) {
            const float angle = turn * engine::degreesToRadians;
            const Vector3 side = Vector3{std::cos(angle), 0, std::sin(angle)} * (tuft.size * growth * 0.5f);
            const Vector3 low = tuft.position - Vector3{0, 0.04f, 0};
            const Vector3 high = tuft.position + Vector3{0, tuft.size * growth * tuft.height, 0};
            const std::uint32_t first = mesh.AddVertex({low - side, Vector3::Up(), {0, 0}, foot});
            mesh.AddVertex({high - side, Vector3::Up(), {0, 1}, tip});
            mesh.AddVertex({high + side, Vector3::Up(), {1, 1}, tip});
            mesh.AddVertex({low + side, Vector3::Up(), {1, 0}, foot});
            mesh.AddTriangle(first, first + 1, first + 2);
            mesh.AddTriangle(first, first + 2, first + 3);
        }
    }
    return mesh;
}

} // namespace world

/*
 * Grows palms and banana plants in four levels of detail. A Grow function fills a Palm with
 * proportions, and PalmGrower fixes the trunk's curve and one random turn from it before it builds
 * any level, so that all levels lean the same way. Every leaf, the banana's too, becomes two
 * strips of triangles in AddFrond. Random numbers are drawn in a fixed order, so another draw
 * changes the plants that follow.
 */
#include "game/world/builders/PalmBuilder.h"

#include "game/world/builders/Foliage.h"

#include <algorithm>
#include <array>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr std::size_t levelCount = 4;
constexpr float goldenAngle = 2.399963f; // no leaf stands right above another one

struct Frond {
    Vector3 foot;
    Vector3 direction; // on the level
    float length = 3.6f;
    float rise = 0.6f;  // how far it climbs before it bends down, as a share of its length
    float droop = 0.3f; // how far its tip hangs
    float width = 0.6f; // half of it
    float twist = 0.0f; // degrees by which its tip has turned about its rib
    Color tint;
};

// Two halves that hang from the rib.
void AddFrond(MeshData& mesh, const Frond& frond, int segments) {
    // As long as `direction` is: a direction shorter than 1 makes the frond narrower, too.
    const Vector3 side = Cross(Vector3::Up(), frond.direction);
    const auto at = [&](float share) {
        // The sine climbs until about 0.79 of the length while the droop grows with the square.
        // With length 3.6, rise 0.6 and droop 0.3 the tip ends about 0.88 m above the foot and
        // 2.95 m out.
        const float height = frond.rise * std::sin(share * 2.0f) - frond.droop * share * share;
        return frond.foot + frond.direction * (frond.length * share * (1 - 0.18f * share)) +
               Vector3{0, frond.length * height, 0};
    };
    for (const float half : {-1.0f, 1.0f}) {
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        // One normal for the whole half, tilted to its own side. The halves therefore can't share
        // the vertices of the rib.
        const Vector3 normal = (Vector3::Up() + side * (half * 0.45f) + frond.direction * 0.3f).Normalized();
        for (int i = 0; i <= segments; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(segments);
            const float turn = frond.twist * share * engine::degreesToRadians;
            // Untwisted, a half falls 0.5 for each 1 it reaches outwards. The twist grows from
            // nothing at the foot, so the frond stays joined to the crown.
            const Vector3 outwards = side * (half * std::cos(turn)) + Vector3{0, half * std::sin(turn) - 0.5f, 0};
            const Color shade = (frond.tint * (0.6f + 0.4f * share)).WithAlpha(frond.tint.a);
            mesh.AddVertex({at(share), normal, {share, 0.5f}, shade});
            mesh.AddVertex({at(share) + outwards * frond.width, normal, {share, 0.5f + 0.5f * half}, shade});
        }
        for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(segments); ++i) {
            // Each step along the rib has two vertices, first the rib and then the edge.
            const std::uint32_t row = first + 2 * i;
            mesh.AddTriangle(row, row + 2, row + 3);
            mesh.AddTriangle(row, row + 3, row + 1);
        }
    }
}

struct Palm {
    float lean = 0.0f;      // metres that the top stands aside
    float thickness = 1.0f; // of the trunk, against a coconut palm
    float length = 3.6f;    // of a frond
    float width = 0.62f;    // half of it
    float rise = 0.62f;     // of young fronds; old ones lie flat
    float droop = 0.30f;    // more of it when they are old
    float stiffness = 0.0f; // 1 points fronds to all sides, as a ball of fans
    std::array<int, levelCount> fronds{17, 12, 8, 6};
    Color bark = Color::White();
    Color fruits = Color::FromHex(0x7C8A3C);
};

class PalmGrower {
public:
    PalmGrower(const TreePlan& plan, const Palm& palm, Random& random)
        : _palm(palm), _turn(random.Range(0.0f, 2 * engine::pi)) {
        const Vector3 way{std::cos(_turn), 0, std::sin(_turn)};
        // The trunk ends below the planned height to leave room for fronds that rise above it: at
        // 10 m with fronds of 3.6 m it ends at 8.92 m.
        _top = way * palm.lean + Vector3{0, plan.height - palm.length * 0.3f, 0};
        // Begins 0.6 m below the ground, so that no gap shows on a slope. The trunk has made only
        // a fifth of its lean at 0.4 of its height, so it bends instead of standing askew.
        _path = {{{0, -0.6f, 0},
                  {0, 0.3f, 0},
                  way * (palm.lean * 0.2f) + Vector3{0, _top.y * 0.4f, 0},
                  way * (palm.lean * 0.55f) + Vector3{0, _top.y * 0.72f, 0},
                  _top}};
        for (float& radius : _radii) {
            radius *= palm.thickness;
        }
    }

    Model Grow() const {
        Model model;
        for (std::size_t level = 0; level < levelCount; ++level) {
            MeshData mesh;
            AddTrunk(mesh, level);
            AddFronds(mesh, level);
            model.levels.push_back(std::move(mesh));
        }
        AddNuts(model.levels.front());
        // A copy of the second level, without nuts, which only the first level has.
        model.shadow = model.levels[1];
        AddTrunk(model.farShadow, 1);
        AddFronds(model.farShadow, 1, 0.94f, 0.62f); // what has no holes is smaller
        // Stands on the foot, 3 m high, and doesn't follow the lean.
        model.boxes.push_back({{0, 1.5f, 0}, Vector3{0.4f, 3, 0.4f}});
        return model;
    }

private:
    void AddTrunk(MeshData& mesh, std::size_t level) const {
        const Color bark = Tint(Leaf::PalmBark, _palm.bark);
        if (level < 2) {
            mesh.AddTube(_path, _radii, level == 0 ? 8 : 5, bark);
        } else {
            // Three points need three radii. The subspan leaves out the wide root, which would
            // make so coarse a trunk too thick.
            const Vector3 ends[] = {_path[0], _path[2], _top};
            mesh.AddTube(ends, std::span(_radii).subspan(1, 3), 3, bark);
        }
    }

    void AddFronds(MeshData& mesh, std::size_t level, float length = 1.0f, float width = 1.0f) const {
        constexpr std::array<int, levelCount> segments{6, 3, 2, 1};
        for (int i = 0; i < _palm.fronds[level]; ++i) {
            // Runs from 0 to just below 1 at each level, so fewer fronds still show young and old
            // ones: six give 0, 0.17 and so on up to 0.83.
            const float age = static_cast<float>(i) / static_cast<float>(_palm.fronds[level]); // old ones hang down
            Frond frond = Shape(goldenAngle * static_cast<float>(i) + _turn, age);
            frond.length *= length;
            frond.width *= width;
            AddFrond(mesh, frond, segments[level]);
        }
    }

    Frond Shape(float turn, float age) const {
        // From 1.1 for the youngest to -0.8 for the oldest. A stiff frond that points steeply up
        // or down reaches less far out: with stiffness 0.85 the youngest keeps about 0.49 of its
        // direction.
        const float upwards = 1.1f - 1.9f * age; // of stiff ones
        const float out = 1 - _palm.stiffness * 0.55f * std::fabs(upwards);
        const Color green = Lerp(Color::FromHex(0xE4F0B8), Color::FromHex(0xD8C888), age * age);
        return {.foot = _top,
                .direction = {std::cos(turn) * out, 0, std::sin(turn) * out},
                .length = _palm.length * (0.85f + 0.3f * std::sin(age * 3)),
                .rise = _palm.rise * (1 - age) + _palm.stiffness * upwards,
                .droop = (_palm.droop + 0.42f * age) * (1 - _palm.stiffness),
                .width = _palm.width,
                .twist = 55 * std::sin(3 * turn) * (1 - _palm.stiffness), // one sees some of them flat from any side
                .tint = Tint(Leaf::Frond, green)};
    }

    void AddNuts(MeshData& mesh) const {
        static constexpr Vector2 shell[] = {{0, -0.14f}, {0.12f, -0.06f}, {0.13f, 0.05f}, {0, 0.14f}};
        for (int nut = 0; nut < 6; ++nut) {
            // Six steps of 1.05 radians make almost exactly one full turn.
            const float turn = static_cast<float>(nut) * 1.05f;
            const Vector3 place = _top + Vector3{std::cos(turn) * 0.24f, -0.28f, std::sin(turn) * 0.24f};
            mesh.AddLathe(place, shell, 6, Tint(Leaf::Plain, _palm.fruits));
        }
    }

    // Only a reference: the Palm must outlive the grower. GrowCoconut passes a temporary, which
    // lasts just until Grow has returned.
    const Palm& _palm;
    float _turn; // radians
    Vector3 _top;
    std::array<Vector3, 5> _path; // of the trunk
    std::array<float, 5> _radii{0.30f, 0.21f, 0.155f, 0.135f, 0.12f};
};

} // namespace

Model GrowCoconut(const TreePlan& plan, Random& random) {
    const float lean = plan.height * random.Range(0.06f, 0.2f);
    // Palms below 8 m get shorter fronds: one of 5 m has 2.25 m instead of 3.6.
    return PalmGrower(plan, {.lean = lean, .length = std::min(3.6f, plan.height * 0.45f)}, random).Grow();
}

Model GrowPalmyra(const TreePlan& plan, Random& random) {
    // The droop stays at its default, but the high stiffness leaves only 0.15 of it and of the
    // twist, so the leaves stand out like a ball.
    const Palm palm{.lean = random.Range(0.0f, 0.4f),
                    .thickness = 1.35f,
                    .length = 1.75f,
                    .width = 0.78f,
                    .rise = 0.1f,
                    .stiffness = 0.85f,
                    .fronds = {30, 20, 12, 8},
                    .bark = Color::FromHex(0x8C8078),
                    .fruits = Color::FromHex(0x3A2A26)};
    return PalmGrower(plan, palm, random).Grow();
}

Model GrowAreca(const TreePlan& plan, Random& random) {
    const Palm palm{.lean = random.Range(0.0f, 0.35f),
                    .thickness = 0.55f,
                    .length = 2.1f,
                    .width = 0.5f,
                    .rise = 1.0f,
                    .droop = 0.5f,
                    .fronds = {9, 8, 6, 5},
                    .bark = Color::FromHex(0xC8D2B0),
                    .fruits = Color::FromHex(0xD88A30)};
    return PalmGrower(plan, palm, random).Grow();
}

Model GrowDate(const TreePlan& plan, Random& random) {
    // Stiffness 0.35 lies between coconut and palmyra: young fronds stand up, old ones point down,
    // and 0.65 of droop and twist remain.
    const Palm palm{.lean = random.Range(0.0f, 0.3f),
                    .thickness = 1.5f,
                    .length = 2.5f,
                    .width = 0.42f,
                    .rise = 0.85f,
                    .stiffness = 0.35f,
                    .fronds = {26, 18, 11, 7},
                    .bark = Color::FromHex(0xA08468),
                    .fruits = Color::FromHex(0xC87830)};
    return PalmGrower(plan, palm, random).Grow();
}

Model GrowBanana(const TreePlan& plan, Random& random) {
    constexpr std::array<int, levelCount> leaves{9, 7, 5, 4};
    const Vector3 stalk[] = {{0, -0.4f, 0}, {0, plan.height * 0.5f, 0}};
    constexpr float radii[] = {0.14f, 0.08f};
    Model model;
    for (std::size_t level = 0; level < levelCount; ++level) {
        MeshData mesh;
        mesh.AddTube(stalk, radii, level == 0 ? 7 : 4, Tint(Leaf::PalmBark, Color::FromHex(0xC8D890)));
        for (int i = 0; i < leaves[level]; ++i) {
            // Drawn anew at each level, so a leaf may shift a little between levels, at most 0.4
            // radians.
            const float turn = goldenAngle * static_cast<float>(i) + random.Range(-0.2f, 0.2f);
            // Each further leaf starts 0.1 m lower and climbs less: the ninth sits 0.8 m below the
            // stalk's top, with a rise of 0.35.
            const Frond leaf{.foot = stalk[1] - Vector3{0, 0.1f * static_cast<float>(i), 0},
                             .direction = {std::cos(turn), 0, std::sin(turn)},
                             .length = plan.height * 0.6f,
                             .rise = 0.75f - 0.05f * static_cast<float>(i),
                             .droop = 0.45f,
                             .width = 0.3f,
                             .tint = Tint(Leaf::Banana)};
            AddFrond(mesh, leaf, level == 0 ? 5 : 2);
        }
        model.levels.push_back(std::move(mesh));
    }
    return model;
}

} // namespace world

#include "game/world/builders/TreeBuilder.h"

#include "engine/core/Random.h"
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

constexpr int levelCount = 4;
constexpr int shadowCards = 24;
constexpr int farSides = 3; // of trunks that are a few pixels wide

// A ball of leaves, flattened or stretched.
struct Clump {
    Vector3 center;
    Vector3 radius;
};

struct Crown {
    std::vector<Clump> clumps;
    Vector3 center;          // light comes from outside: normals point away from here
    float halfHeight = 0.0f; // of the line through there that they point away from, in narrow crowns
    Color leaves = Color::White();
    Color blossom = Color::White();
    float blossomShare = 0.0f; // of the cards; more of them on top
    float cardSize = 0.8f;     // half the edge of a card, near
    int cards = 200;           // near; fewer and larger ones farther away
};

// A square picture of leaves. `shade` darkens what lies deep in the crown.
void AddCard(MeshData& mesh, Vector3 center, Vector3 right, Vector3 up, Vector3 crownCenter, Color tint, float shade) {
    constexpr float cut = 0.09f; // of the picture at each edge: nearly nothing grows there, but it would be drawn
    constexpr Vector2 uvs[] = {{cut, cut}, {cut, 1 - cut}, {1 - cut, 1 - cut}, {1 - cut, cut}};
    right = right * (1 - 2 * cut);
    up = up * (1 - 2 * cut);
    const Vector3 corners[] = {center - right - up, center - right + up, center + right + up, center + right - up};
    // One normal for all corners: by it the shader leaves out whole cards on the far side of the crown.
    const Vector3 outside = ((center - crownCenter).Normalized() + Vector3{0, 0.35f, 0}).Normalized();
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int i = 0; i < 4; ++i) {
        mesh.AddVertex({corners[i], outside, uvs[i], (tint * shade).WithAlpha(tint.a)});
    }
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
}

// What lies deeper then hides behind them, and isn't worked out.
void AppendOutermostFirst(MeshData& mesh, const MeshData& cards, Vector3 crownCenter) {
    std::vector<std::pair<float, std::uint32_t>> order;
    for (std::uint32_t first = 0; first < cards.vertices.size(); first += 4) {
        const Vector3 center = Lerp(cards.vertices[first].position, cards.vertices[first + 2].position, 0.5f);
        order.emplace_back(-engine::Distance(center, crownCenter), first);
    }
    std::ranges::sort(order);
    for (const auto& [distance, first] : order) {
        const auto start = static_cast<std::uint32_t>(mesh.vertices.size());
        mesh.vertices.insert(mesh.vertices.end(), cards.vertices.begin() + first, cards.vertices.begin() + first + 4);
        mesh.AddTriangle(start, start + 1, start + 2);
        mesh.AddTriangle(start, start + 2, start + 3);
    }
}

// Cards all over the clumps, evenly by the golden angle; larger ones where there are fewer.
MeshData ScatterCards(const Crown& crown, int cards, std::uint32_t seed) {
    Random random(seed * 31u + 7u);
    const float growth = std::sqrt(static_cast<float>(crown.cards) / static_cast<float>(cards));
    const float size = crown.cardSize * (cards < crown.cards ? 0.86f * growth : 1.0f);
    float lowest = engine::infinity;
    float highest = -engine::infinity;
    for (const Clump& clump : crown.clumps) {
        lowest = std::min(lowest, clump.center.y - clump.radius.y);
        highest = std::max(highest, clump.center.y + clump.radius.y);
    }
    MeshData leaves;
    for (int i = 0; i < cards; ++i) {
        const auto index = static_cast<std::size_t>(i) % crown.clumps.size();
        const Clump& clump = crown.clumps[index];
        const int inClump = i / static_cast<int>(crown.clumps.size());
        const int perClump = std::max(1, cards / static_cast<int>(crown.clumps.size()));
        const float height = 1.0f - 2.0f * (static_cast<float>(inClump) + 0.5f) / static_cast<float>(perClump + 1);
        const float around = 2.399963f * static_cast<float>(inClump) + static_cast<float>(index);
        const float flat = std::sqrt(std::max(0.0f, 1.0f - height * height));
        const Vector3 direction{std::cos(around) * flat, height, std::sin(around) * flat};
        const float depth = random.Range(0.72f, 1.0f);
        // Large cards lie deeper, so that the crown stays as large.
        const float room = (clump.radius.x + clump.radius.y) * 0.5f;
        const float reach = std::min(size, room * 1.15f) * random.Range(0.85f, 1.15f);
        const float inwards = engine::Clamp(1.0f - (reach - crown.cardSize) / room, 0.1f, 1.0f);
        const Vector3 center = clump.center + direction * clump.radius * (depth * inwards);

        const Vector3 scatter{random.Range(-0.6f, 0.6f), random.Range(-0.3f, 0.7f), random.Range(-0.6f, 0.6f)};
        const Vector3 facing = (direction + scatter).Normalized();
        const Vector3 side =
            Cross(std::fabs(facing.y) > 0.95f ? Vector3::Forward() : Vector3::Up(), facing).Normalized();
        const engine::Quaternion turn = engine::Quaternion::AngleAxis(random.Range(0.0f, 360.0f), facing);
        const float share = engine::InverseLerp(lowest, highest, center.y);
        const float shade = engine::Clamp(0.62f + 0.30f * share + 0.5f * (depth - 0.72f), 0.5f, 1.0f);
        const bool isBlossom = random.Chance(crown.blossomShare * (0.4f + 1.2f * share));
        const float above = engine::Clamp(center.y - crown.center.y, -crown.halfHeight, crown.halfHeight);
        AddCard(leaves, center, turn * side * reach, turn * Cross(facing, side) * reach,
                crown.center + Vector3{0, above, 0}, isBlossom ? crown.blossom : crown.leaves, shade);
    }
    return leaves;
}

// One large leaf in place of every two pictures: what has no holes costs a fraction in the sun's map.
void AppendSolid(MeshData& mesh, const MeshData& cards) {
    constexpr float reach[] = {1.1f, 0.68f, 1.1f, 0.68f}; // of the way to the picture's corners
    for (std::size_t first = 0; first < cards.vertices.size(); first += 8) {
        const engine::Vertex* corners = &cards.vertices[first];
        const Vector3 center = Lerp(corners[0].position, corners[2].position, 0.5f);
        const auto start = static_cast<std::uint32_t>(mesh.vertices.size());
        for (std::size_t corner = 0; corner < 4; ++corner) {
            mesh.AddVertex({Lerp(center, corners[corner].position, reach[corner])});
        }
        mesh.AddTriangle(start, start + 1, start + 2);
        mesh.AddTriangle(start, start + 2, start + 3);
    }
}

// A bar from one point to another, bent a little upwards at its end.
void AddBranch(MeshData& mesh, Vector3 from, Vector3 to, float thick, float thin, int sides, Color bark) {
    const Vector3 middle = Lerp(from, to, 0.5f) + Vector3{0, -0.12f * engine::Distance(from, to), 0};
    const Vector3 path[] = {from, middle, to};
    const float radii[] = {thick, (thick + thin) * 0.5f, thin};
    mesh.AddTube(path, radii, sides, bark);
}

void AddTrunk(MeshData& mesh, Vector3 top, float thick, float thin, int sides, Color bark, bool isPainted) {
    const Vector3 foot{0, -0.6f, 0};
    const Vector3 path[] = {foot, {0, 0.25f, 0}, {top.x * 0.15f, top.y * 0.45f, top.z * 0.15f}, top};
    const float radii[] = {thick * 1.5f, thick * 1.08f, thick * 0.85f, thin};
    if (sides <= farSides) {
        const Vector3 ends[] = {foot, top};
        const float widths[] = {thick * 1.2f, thin};
        mesh.AddTube(ends, widths, sides, bark);
        return;
    }
    mesh.AddTube(path, radii, sides, bark);
    if (!isPainted) {
        return;
    }
    constexpr std::uint32_t bands[] = {0xF2EEE6, 0xA8402E, 0xF2EEE6};
    for (int band = 0; band < 3; ++band) {
        const float bottom = 0.15f + 0.35f * static_cast<float>(band);
        const Vector3 ends[] = {{0, bottom, 0}, {0, bottom + 0.35f, 0}};
        const float width[] = {thick * (1.16f - 0.03f * static_cast<float>(band))};
        mesh.AddTube(ends, width, sides, Tint(Leaf::Plain, Color::FromHex(bands[band])));
    }
}

// Trees with a trunk, some branches and clumps of leaves at their ends.
Model GrowTree(const TreePlan& plan, const Crown& crown, float thick, float fork, Color barkTint = Color::White()) {
    Model model;
    const Color bark = Tint(Leaf::Bark, barkTint);
    const Vector3 top{crown.center.x * 0.6f, plan.height * fork, crown.center.z * 0.6f};
    Vector3 middle;
    for (const Clump& clump : crown.clumps) {
        middle += clump.center / static_cast<float>(crown.clumps.size());
    }
    const auto grow = [&](int cards, int sides, bool hasBranches) {
        MeshData mesh;
        // Without branches the trunk itself carries the crown.
        const Vector3 end = hasBranches ? top : middle;
        AppendOutermostFirst(mesh, ScatterCards(crown, cards, plan.seed), crown.center); // before what they hide
        AddTrunk(mesh, end, thick, thick * (hasBranches ? 0.6f : 0.25f), sides, bark, plan.isPainted && hasBranches);
        if (hasBranches) {
            for (const Clump& clump : crown.clumps) {
                AddBranch(mesh, top - Vector3{0, thick, 0}, clump.center, thick * 0.5f, thick * 0.12f,
                          sides > 6 ? 5 : 3, bark);
            }
        }
        return mesh;
    };
    model.levels.push_back(grow(crown.cards, 8, true));
    model.levels.push_back(grow(crown.cards * 3 / 10, 5, true));
    model.levels.push_back(grow(std::max(7, crown.cards / 13), 3, false));
    model.levels.push_back(grow(std::max(5, crown.cards / 32), 3, false));
    AddTrunk(model.shadow, middle, thick, thick * 0.25f, 3, bark, false);
    model.farShadow = model.shadow;
    const MeshData cards = ScatterCards(crown, std::min(shadowCards, crown.cards / 2), plan.seed);
    model.shadow.Append(cards, engine::Matrix4x4::Identity());
    AppendSolid(model.farShadow, cards);
    model.boxes.push_back({{0, 1.5f, 0}, {thick * 2, 3, thick * 2}});
    return model;
}

Color PickGreen(Random& random) {
    const Color shades[] = {Color::FromHex(0xE8F0D0), Color::FromHex(0xD0E0A8), Color::FromHex(0xF0E8B0),
                            Color::FromHex(0xC8DCC0)};
    return shades[random.Range(0, 4)];
}

Model GrowMango(const TreePlan& plan, Random& random) {
    const float reach = plan.height * 0.30f;
    Crown crown;
    crown.center = {0, plan.height * 0.6f, 0};
    crown.clumps.push_back({{0, plan.height - reach * 0.72f, 0}, Vector3{1, 0.72f, 1} * reach});
    const int around = random.Range(4, 7);
    for (int i = 0; i < around; ++i) {
        const float angle =
            2 * engine::pi * (static_cast<float>(i) + random.Range(-0.2f, 0.2f)) / static_cast<float>(around);
        const float out = reach * random.Range(0.65f, 0.95f);
        const float size = reach * random.Range(0.55f, 0.8f);
        crown.clumps.push_back(
            {{std::cos(angle) * out, plan.height * random.Range(0.48f, 0.72f), std::sin(angle) * out},
             Vector3{1, 0.75f, 1} * size});
    }
    crown.leaves = Tint(random.Chance(0.5f) ? Leaf::Broad : Leaf::Fine, PickGreen(random));
    crown.cardSize = plan.height * 0.096f;
    crown.cards = 105;
    return GrowTree(plan, crown, plan.height * 0.032f, 0.40f);
}

Model GrowUmbrella(const TreePlan& plan, Random& random) {
    const bool isInBlossom = plan.kind == TreeKind::Flame;
    const float reach = plan.height * 0.62f;
    Crown crown;
    crown.center = {0, plan.height * 0.35f, 0};
    const int around = 7;
    for (int i = 0; i < around; ++i) {
        const float angle = 2 * engine::pi * (static_cast<float>(i) + random.Range(-0.25f, 0.25f)) / around;
        const float out = reach * (i % 2 ? random.Range(0.55f, 0.72f) : random.Range(0.25f, 0.4f));
        crown.clumps.push_back(
            {{std::cos(angle) * out, plan.height * random.Range(0.74f, 0.86f), std::sin(angle) * out},
             {reach * 0.42f, plan.height * 0.13f, reach * 0.42f}});
    }
    crown.leaves = Tint(Leaf::Fine, PickGreen(random));
    crown.blossom = Tint(Leaf::Blossom, Color::FromHex(0xE8502A));
    crown.blossomShare = isInBlossom ? 0.6f : 0.0f;
    crown.cardSize = plan.height * 0.106f;
    crown.cards = 115;
    return GrowTree(plan, crown, plan.height * 0.036f, 0.42f);
}

Model GrowColumn(const TreePlan& plan, Random& random) {
    Crown crown;
    crown.center = {0, plan.height * 0.45f, 0};
    crown.halfHeight = plan.height * 0.4f;
    constexpr int clumps = 6;
    for (int i = 0; i < clumps; ++i) {
        const float share = static_cast<float>(i) / (clumps - 1);
        const float width = plan.height * (0.105f - 0.07f * share) * random.Range(0.9f, 1.1f);
        crown.clumps.push_back({{0, plan.height * (0.20f + 0.72f * share), 0}, {width, plan.height * 0.1f, width}});
    }
    crown.leaves = Tint(Leaf::Broad, Color::FromHex(0xB8CC98));
    crown.cardSize = plan.height * 0.05f;
    crown.cards = 125;
    return GrowTree(plan, crown, plan.height * 0.014f, 0.9f);
}

Model GrowBush(const TreePlan& plan, Random& random) {
    const bool isInBlossom = plan.kind == TreeKind::Bougainvillea;
    Crown crown;
    crown.center = {0, 0, 0};
    for (int i = 0; i < 4; ++i) {
        const float angle = random.Range(0.0f, 2 * engine::pi);
        const float out = plan.height * random.Range(0.1f, 0.45f);
        crown.clumps.push_back({{std::cos(angle) * out, plan.height * random.Range(0.35f, 0.6f), std::sin(angle) * out},
                                Vector3{1, 0.85f, 1} * (plan.height * random.Range(0.35f, 0.48f))});
    }
    static constexpr std::uint32_t petals[] = {0xE0408A, 0xF08A30, 0xF4ECF0};
    crown.leaves = Tint(random.Chance(0.5f) ? Leaf::Fine : Leaf::Broad, PickGreen(random));
    crown.blossom = Tint(Leaf::Blossom, Color::FromHex(petals[random.Range(0, 3)]));
    crown.blossomShare = isInBlossom ? 0.65f : 0.0f;
    crown.cardSize = plan.height * 0.20f;
    crown.cards = 46;
    Model model = GrowTree(plan, crown, plan.height * 0.02f, 0.3f);
    model.boxes.clear();
    return model;
}

// A leaf or frond that leaves `foot` along `direction` and bends down. It has two halves, folded at the rib.
void AddFrond(MeshData& mesh, Vector3 foot, Vector3 direction, float length, float rise, float droop, float width,
              int segments, Color tint) {
    const Vector3 side = Cross(Vector3::Up(), direction);
    const auto at = [&](float share) {
        return foot + direction * (length * share * (1 - 0.18f * share)) +
               Vector3{0, length * (rise * std::sin(share * 2.0f) - droop * share * share), 0};
    };
    for (float half : {-1.0f, 1.0f}) {
        const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        for (int i = 0; i <= segments; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(segments);
            const Vector3 rib = at(share);
            const Vector3 normal = (Vector3::Up() + side * (half * 0.45f) + direction * 0.3f).Normalized();
            const Color shade = (tint * (0.6f + 0.4f * share)).WithAlpha(tint.a);
            mesh.AddVertex({rib, normal, {share, 0.5f}, shade});
            mesh.AddVertex(
                {rib + (side * half + Vector3{0, -0.5f, 0}) * width, normal, {share, 0.5f + 0.5f * half}, shade});
        }
        for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(segments); ++i) {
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

Model GrowPalm(const TreePlan& plan, const Palm& palm, Random& random) {
    const float angle = random.Range(0.0f, 2 * engine::pi);
    const Vector3 way{std::cos(angle), 0, std::sin(angle)};
    const Vector3 top = way * palm.lean + Vector3{0, plan.height - palm.length * 0.3f, 0};
    const Vector3 path[] = {{0, -0.6f, 0},
                            {0, 0.3f, 0},
                            way * (palm.lean * 0.2f) + Vector3{0, top.y * 0.4f, 0},
                            way * (palm.lean * 0.55f) + Vector3{0, top.y * 0.72f, 0},
                            top};
    float radii[] = {0.30f, 0.21f, 0.155f, 0.135f, 0.12f};
    for (float& radius : radii) {
        radius *= palm.thickness;
    }
    constexpr std::array<int, levelCount> segments{6, 3, 2, 1};
    Model model;
    for (std::size_t level = 0; level < levelCount; ++level) {
        MeshData mesh;
        if (level < 2) {
            mesh.AddTube(path, radii, level == 0 ? 8 : 5, Tint(Leaf::PalmBark, palm.bark));
        } else {
            const Vector3 ends[] = {path[0], path[2], top};
            mesh.AddTube(ends, std::span(radii).subspan(1), farSides, Tint(Leaf::PalmBark, palm.bark));
        }
        MeshData solid = level == 1 ? mesh : MeshData{}; // the trunk so far
        for (int i = 0; i < palm.fronds[level]; ++i) {
            const float turn = 2.399963f * static_cast<float>(i) + angle;
            const float age = static_cast<float>(i) / static_cast<float>(palm.fronds[level]); // old ones hang down
            const Color green = Lerp(Color::FromHex(0xE4F0B8), Color::FromHex(0xD8C888), age * age);
            const float rise = palm.rise * (1 - age) + palm.stiffness * (1.1f - 1.9f * age);
            const float out = 1 - palm.stiffness * 0.55f * std::fabs(1.1f - 1.9f * age);
            AddFrond(mesh, top, {std::cos(turn) * out, 0, std::sin(turn) * out},
                     palm.length * (0.85f + 0.3f * std::sin(age * 3)), rise,
                     (palm.droop + 0.42f * age) * (1 - palm.stiffness), palm.width, segments[level],
                     Tint(Leaf::Frond, green));
            if (level == 1) {
                AddFrond(solid, top, {std::cos(turn) * out, 0, std::sin(turn) * out},
                         palm.length * (0.85f + 0.3f * std::sin(age * 3)) * 0.94f, rise,
                         (palm.droop + 0.42f * age) * (1 - palm.stiffness), palm.width * 0.62f, segments[level],
                         Tint(Leaf::Frond, green));
            }
        }
        if (level == 0) {
            for (int nut = 0; nut < 6; ++nut) {
                const float turn = static_cast<float>(nut) * 1.05f;
                const Vector3 place = top + Vector3{std::cos(turn) * 0.24f, -0.28f, std::sin(turn) * 0.24f};
                static constexpr Vector2 shell[] = {{0, -0.14f}, {0.12f, -0.06f}, {0.13f, 0.05f}, {0, 0.14f}};
                mesh.AddLathe(place, shell, 6, Tint(Leaf::Plain, palm.fruits));
            }
        }
        model.levels.push_back(std::move(mesh));
        if (level == 1) {
            model.shadow = model.levels[1];
            model.farShadow = std::move(solid);
        }
    }
    model.boxes.push_back({{0, 1.5f, 0}, Vector3{0.4f, 3, 0.4f}});
    return model;
}

Model GrowCoconut(const TreePlan& plan, Random& random) {
    const float lean = plan.height * random.Range(0.06f, 0.2f);
    return GrowPalm(plan, {.lean = lean, .length = std::min(3.6f, plan.height * 0.45f)}, random);
}

// A stout trunk with a ball of fans.
Model GrowPalmyra(const TreePlan& plan, Random& random) {
    return GrowPalm(plan,
                    {.lean = random.Range(0.0f, 0.4f),
                     .thickness = 1.35f,
                     .length = 1.75f,
                     .width = 0.78f,
                     .rise = 0.1f,
                     .stiffness = 0.85f,
                     .fronds = {30, 20, 12, 8},
                     .bark = Color::FromHex(0x8C8078),
                     .fruits = Color::FromHex(0x3A2A26)},
                    random);
}

// As thin as a mast, with a small crown.
Model GrowAreca(const TreePlan& plan, Random& random) {
    return GrowPalm(plan,
                    {.lean = random.Range(0.0f, 0.35f),
                     .thickness = 0.55f,
                     .length = 2.1f,
                     .width = 0.5f,
                     .rise = 1.0f,
                     .droop = 0.5f,
                     .fronds = {9, 8, 6, 5},
                     .bark = Color::FromHex(0xC8D2B0),
                     .fruits = Color::FromHex(0xD88A30)},
                    random);
}

// Tall and pale, with little shade.
Model GrowEucalyptus(const TreePlan& plan, Random& random) {
    Crown crown;
    crown.center = {0, plan.height * 0.68f, 0};
    crown.halfHeight = plan.height * 0.2f;
    for (int i = 0; i < 7; ++i) {
        const float share = static_cast<float>(i) / 6.0f;
        const float angle = 2.4f * static_cast<float>(i) + random.Range(-0.4f, 0.4f);
        const float out = plan.height * 0.13f * (1 - 0.7f * share) * random.Range(0.8f, 1.2f);
        const float size = plan.height * random.Range(0.075f, 0.10f);
        crown.clumps.push_back({{std::cos(angle) * out, plan.height * (0.52f + 0.41f * share), std::sin(angle) * out},
                                {size, size * 1.25f, size}});
    }
    crown.leaves = Tint(Leaf::Fine, Color::FromHex(0xB4CCB0));
    crown.cardSize = plan.height * 0.062f;
    crown.cards = 90;
    return GrowTree(plan, crown, plan.height * 0.016f, 0.62f, Color::FromHex(0xFFF2DC));
}

Model GrowBanana(const TreePlan& plan, Random& random) {
    constexpr std::array<int, levelCount> leaves{9, 7, 5, 4};
    Model model;
    for (std::size_t level = 0; level < levelCount; ++level) {
        MeshData mesh;
        const Vector3 path[] = {{0, -0.4f, 0}, {0, plan.height * 0.5f, 0}};
        const float radii[] = {0.14f, 0.08f};
        mesh.AddTube(path, radii, level == 0 ? 7 : 4, Tint(Leaf::PalmBark, Color::FromHex(0xC8D890)));
        for (int i = 0; i < leaves[level]; ++i) {
            const float turn = 2.399963f * static_cast<float>(i) + random.Range(-0.2f, 0.2f);
            AddFrond(mesh, path[1] - Vector3{0, 0.1f * static_cast<float>(i), 0}, {std::cos(turn), 0, std::sin(turn)},
                     plan.height * 0.6f, 0.75f - 0.05f * static_cast<float>(i), 0.45f, 0.30f, level == 0 ? 5 : 2,
                     Tint(Leaf::Banana));
        }
        model.levels.push_back(std::move(mesh));
    }
    return model;
}

} // namespace

Model BuildTree(const TreePlan& plan) {
    Random random(plan.seed * 6151u + static_cast<std::uint32_t>(plan.kind));
    switch (plan.kind) {
    case TreeKind::Mango:
        return GrowMango(plan, random);
    case TreeKind::Rain:
    case TreeKind::Flame:
        return GrowUmbrella(plan, random);
    case TreeKind::Column:
        return GrowColumn(plan, random);
    case TreeKind::Coconut:
        return GrowCoconut(plan, random);
    case TreeKind::Palmyra:
        return GrowPalmyra(plan, random);
    case TreeKind::Areca:
        return GrowAreca(plan, random);
    case TreeKind::Eucalyptus:
        return GrowEucalyptus(plan, random);
    case TreeKind::Banana:
        return GrowBanana(plan, random);
    case TreeKind::Bush:
    case TreeKind::Bougainvillea:
        return GrowBush(plan, random);
    }
    return {};
}

FarPlant ShowFromAfar(Model& tree) {
    const FarPlant far = PaintFarPlant(tree.levels[1]);
    tree.levels.resize(3);
    tree.levels[2] = {};
    AddFarPlant(tree.levels[2], far);
    tree.shadowLevels = tree.levels.size(); // a card that turns to the camera can't
    return far;
}

} // namespace world

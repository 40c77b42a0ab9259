#include "game/world/builders/CrownBuilder.h"

#include "engine/core/Random.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/LeafCards.h"

#include <algorithm>
#include <functional>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr Vector3 trunkFoot{0, -0.6f, 0}; // below uneven ground

// Where a card of leaves grows.
struct Sprig {
    Vector3 middle;
    float reach = 0.0f; // metres to its edges
    Vector3 outside;    // away from the crown
    Color tint;
};

// How leaves lie all over a crown: evenly by the golden angle, and larger where there are fewer.
class LeafScatter {
public:
    LeafScatter(const Crown& crown, int count, std::uint32_t seed)
        : _crown(crown), _count(count), _random(seed * 31u + 7u) {
        const float growth = std::sqrt(static_cast<float>(crown.cards) / static_cast<float>(count));
        _size = crown.cardSize * (count < crown.cards ? 0.86f * growth : 1.0f);
        for (const Clump& clump : crown.clumps) {
            _lowest = std::min(_lowest, clump.center.y - clump.radius.y);
            _highest = std::max(_highest, clump.center.y + clump.radius.y);
        }
    }

    std::vector<Sprig> Scatter() {
        std::vector<Sprig> sprigs;
        for (int i = 0; i < _count; ++i) {
            sprigs.push_back(Place(i));
        }
        for (std::size_t i = 0; _count == _crown.cards && i < sprigs.size(); ++i) { // from afar nobody sees it
            DrawIn(sprigs[i], sprigs);
        }
        return sprigs;
    }

private:
    Sprig Place(int number) {
        const int clumps = static_cast<int>(_crown.clumps.size());
        const Clump& clump = _crown.clumps[static_cast<std::size_t>(number % clumps)];
        const Vector3 direction = GetDirection(number / clumps, std::max(1, _count / clumps), number % clumps);
        const float depth = _random.Range(0.72f, 1.0f);
        // Large cards lie deeper, so that the crown stays as large.
        const float room = (clump.radius.x + clump.radius.y) * 0.5f;
        const float reach = std::min(_size, room * 1.15f) * _random.Range(0.85f, 1.15f);
        const float inwards = engine::Clamp(1.0f - (reach - _crown.cardSize) / room, 0.1f, 1.0f);
        const Vector3 middle = clump.center + direction * clump.radius * (depth * inwards);
        return {middle, reach, GetOutside(middle), PickTint(middle.y, depth)};
    }

    // A little, if it doesn't touch three others: the uppermost ones of large clumps would float above the crown.
    static void DrawIn(Sprig& sprig, const std::vector<Sprig>& all) {
        constexpr std::size_t others = 3;
        constexpr float grown = 0.7f; // of a card, as leaves don't reach its edges
        std::vector<std::pair<float, const Sprig*>> gaps;
        for (const Sprig& other : all) {
            if (&other != &sprig) {
                const float touching = grown * (sprig.reach + other.reach);
                gaps.emplace_back(engine::Distance(sprig.middle, other.middle) - touching, &other);
            }
        }
        if (gaps.size() < others) {
            return;
        }
        std::ranges::partial_sort(gaps, gaps.begin() + others, {}, &std::pair<float, const Sprig*>::first);
        const Vector3 between =
            (gaps[0].second->middle + gaps[1].second->middle + gaps[2].second->middle) / static_cast<float>(others);
        const float step = engine::Clamp(gaps[others - 1].first, 0.0f, 0.6f * sprig.reach);
        sprig.middle = MoveTowards(sprig.middle, between, step);
    }

    static Vector3 GetDirection(int number, int count, int clump) {
        const float height = 1.0f - 2.0f * (static_cast<float>(number) + 0.5f) / static_cast<float>(count + 1);
        const float around = 2.399963f * static_cast<float>(number) + static_cast<float>(clump);
        const float flat = std::sqrt(std::max(0.0f, 1.0f - height * height));
        return {std::cos(around) * flat, height, std::sin(around) * flat};
    }

    Vector3 GetOutside(Vector3 place) const {
        const float above = engine::Clamp(place.y - _crown.center.y, -_crown.halfHeight, _crown.halfHeight);
        const Vector3 heart = _crown.center + Vector3{0, above, 0};
        return ((place - heart).Normalized() + Vector3{0, 0.35f, 0}).Normalized();
    }

    // Dark at the bottom and deep inside, and no two alike, or they would melt into one.
    Color PickTint(float height, float depth) {
        const float share = engine::InverseLerp(_lowest, _highest, height);
        const float shade = engine::Clamp(0.62f + 0.30f * share + 0.5f * (depth - 0.72f), 0.5f, 1.0f);
        const bool isBlossom = _random.Chance(_crown.blossomShare * (0.4f + 1.2f * share));
        const Color tint = isBlossom ? _crown.blossom : _crown.leaves;
        return (tint * (shade * _random.Range(0.84f, 1.0f))).WithAlpha(tint.a);
    }

    const Crown& _crown;
    int _count;
    Random _random;
    float _size = 0.0f;
    float _lowest = engine::infinity, _highest = -engine::infinity;
};

// The outermost first: what lies deeper then hides behind them, and isn't worked out.
void AddLeaves(MeshData& mesh, std::vector<Sprig> sprigs, Vector3 crownCenter) {
    std::ranges::sort(sprigs, std::greater{},
                      [&](const Sprig& sprig) { return engine::Distance(sprig.middle, crownCenter); });
    for (const Sprig& sprig : sprigs) {
        AddLeafCard(mesh, sprig.middle, sprig.reach, sprig.outside, sprig.tint);
    }
}

// What casts the shadow stands still: squares of leaves, askew to all sides.
MeshData BuildLeafShadow(const std::vector<Sprig>& sprigs, std::uint32_t seed) {
    constexpr float cut = leafCardMargin;
    Random random(seed * 17u + 3u);
    MeshData cards;
    for (const Sprig& sprig : sprigs) {
        const Vector3 scatter{random.Range(-0.6f, 0.6f), random.Range(-0.6f, 0.4f), random.Range(-0.6f, 0.6f)};
        const Vector3 facing = (sprig.outside + scatter).Normalized();
        const Vector3 side =
            Cross(std::fabs(facing.y) > 0.95f ? Vector3::Forward() : Vector3::Up(), facing).Normalized();
        const engine::Quaternion turn = engine::Quaternion::AngleAxis(random.Range(0.0f, 360.0f), facing);
        const Vector3 right = turn * side * (sprig.reach * (1 - 2 * cut)), up = Cross(facing, right);
        cards.AddQuad(sprig.middle - right - up, sprig.middle - right + up, sprig.middle + right + up,
                      sprig.middle + right - up, Tint(Leaf::Broad));
        for (std::size_t i = cards.vertices.size() - 4; i < cards.vertices.size(); ++i) {
            cards.vertices[i].uv = cards.vertices[i].uv * (1 - 2 * cut) + Vector2{cut, cut};
        }
    }
    return cards;
}

// Two crossed triangles in place of each picture: what has no holes costs a fraction in the sun's map.
void AppendSolid(MeshData& mesh, const MeshData& cards) {
    constexpr float reach = 1.08f; // of the tips, in halves of the picture's side
    for (std::size_t first = 0; first < cards.vertices.size(); first += 4) {
        const engine::Vertex* corners = &cards.vertices[first];
        const Vector3 center = Lerp(corners[0].position, corners[2].position, 0.5f);
        const Vector3 up = (corners[1].position - corners[0].position) * (0.5f * reach);
        const Vector3 right = (corners[3].position - corners[0].position) * (0.5f * reach);
        const auto start = static_cast<std::uint32_t>(mesh.vertices.size());
        for (int tip = 0; tip < 6; ++tip) {
            const float angle = engine::pi / 3 * static_cast<float>(tip);
            mesh.AddVertex({center + up * std::cos(angle) + right * std::sin(angle)});
        }
        mesh.AddTriangle(start, start + 2, start + 4);
        mesh.AddTriangle(start + 1, start + 3, start + 5);
    }
}

// A bar from one point to another, bent a little upwards at its end.
void AddBranch(MeshData& mesh, Vector3 from, Vector3 to, float thick, float thin, int sides, Color bark) {
    const Vector3 middle = Lerp(from, to, 0.5f) + Vector3{0, -0.12f * engine::Distance(from, to), 0};
    const Vector3 path[] = {from, middle, to};
    const float radii[] = {thick, (thick + thin) * 0.5f, thin};
    mesh.AddTube(path, radii, sides, bark);
}

void AddTrunk(MeshData& mesh, Vector3 top, float thick, float thin, int sides, Color bark) {
    const Vector3 path[] = {
        trunkFoot, {0, 0.05f, 0}, {0, 0.45f, 0}, {top.x * 0.15f, top.y * 0.45f, top.z * 0.15f}, top};
    const float radii[] = {thick * 2.4f, thick * 1.55f, thick * 1.05f, thick * 0.85f, thin}; // wide at its roots
    mesh.AddTube(path, radii, sides, bark);
}

// A few pixels wide.
void AddFarTrunk(MeshData& mesh, Vector3 top, float thick, Color bark) {
    const Vector3 ends[] = {trunkFoot, top};
    const float radii[] = {thick * 1.2f, thick * 0.25f};
    mesh.AddTube(ends, radii, 3, bark);
}

// In white, red and white.
void PaintTrunk(MeshData& mesh, float thick, int sides) {
    constexpr std::uint32_t bands[] = {0xF2EEE6, 0xA8402E, 0xF2EEE6};
    for (int band = 0; band < 3; ++band) {
        const float bottom = 0.3f + 0.35f * static_cast<float>(band);
        const Vector3 ends[] = {{0, bottom, 0}, {0, bottom + 0.35f, 0}};
        const float width[] = {thick * (1.3f - 0.1f * static_cast<float>(band))};
        mesh.AddTube(ends, width, sides, Tint(Leaf::Plain, Color::FromHex(bands[band])));
    }
}

// One tree in all its levels of detail.
class TreeGrower {
public:
    TreeGrower(const TreePlan& plan, const Crown& crown, const Trunk& trunk)
        : _plan(plan), _crown(crown), _trunk(trunk), _bark(Tint(Leaf::Bark, trunk.bark)),
          _fork(crown.center.x * 0.6f, plan.height * trunk.fork, crown.center.z * 0.6f) {
        for (const Clump& clump : crown.clumps) {
            _middle += clump.center / static_cast<float>(crown.clumps.size());
        }
    }

    Model Grow() const {
        Model model;
        model.levels = {GrowNear(_crown.cards, 8), GrowNear(_crown.cards * 3 / 10, 5),
                        GrowFar(std::max(7, _crown.cards / 13)), GrowFar(std::max(5, _crown.cards / 32))};
        CastShadow(model);
        const float width = _trunk.radius * 2;
        model.boxes.push_back({{0, 1.5f, 0}, {width, 3, width}});
        return model;
    }

private:
    // Leaves come before what they hide.
    MeshData GrowLeaves(int cards) const {
        MeshData mesh;
        AddLeaves(mesh, LeafScatter(_crown, cards, _plan.seed).Scatter(), _crown.center);
        return mesh;
    }

    MeshData GrowNear(int cards, int sides) const {
        MeshData mesh = GrowLeaves(cards);
        const float thick = _trunk.radius;
        AddTrunk(mesh, _fork, thick, thick * 0.6f, sides, _bark);
        if (_plan.isPainted) {
            PaintTrunk(mesh, thick, sides);
        }
        for (const Clump& clump : _crown.clumps) {
            AddBranch(mesh, _fork - Vector3{0, thick, 0}, clump.center, thick * 0.5f, thick * 0.12f, sides > 6 ? 5 : 3,
                      _bark);
        }
        WidenByCards(mesh);
        return mesh;
    }

    // Without branches the trunk itself carries the crown.
    MeshData GrowFar(int cards) const {
        MeshData mesh = GrowLeaves(cards);
        AddFarTrunk(mesh, _middle, _trunk.radius, _bark);
        WidenByCards(mesh);
        return mesh;
    }

    void CastShadow(Model& model) const {
        constexpr int most = 24;
        const int count = std::min(most, _crown.cards / 2);
        const MeshData cards = BuildLeafShadow(LeafScatter(_crown, count, _plan.seed).Scatter(), _plan.seed);
        AddFarTrunk(model.shadow, _middle, _trunk.radius, _bark);
        model.farShadow = model.shadow;
        model.shadow.Append(cards, engine::Matrix4x4::Identity());
        AppendSolid(model.farShadow, cards);
    }

    const TreePlan& _plan;
    const Crown& _crown;
    const Trunk& _trunk;
    Color _bark;
    Vector3 _fork;
    Vector3 _middle; // of all clumps
};

} // namespace

Model GrowCrown(const TreePlan& plan, const Crown& crown, const Trunk& trunk) {
    return TreeGrower(plan, crown, trunk).Grow();
}

} // namespace world

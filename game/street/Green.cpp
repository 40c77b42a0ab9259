// Trees, bushes and grass: avenues outside the town, palms above the roofs, tufts along the road.

#include "engine/render/MeshRenderer.h"
#include "game/street/StreetSite.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/GrassBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/TreeBuilder.h"

namespace street {

using engine::Color;
using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;
using world::ModelAsset;
using world::TreeKind;

namespace {

// The list lengths add up to 23 models, and all planting reuses these. Plant draws a list entry by
// its index, so the count given to a kind also sets its share: avenue holds 2 rain trees, 2
// mangoes and 1 flame tree.
struct Nursery {
    std::vector<ModelAsset> avenue; // with painted trunks
    std::vector<ModelAsset> broad;
    std::vector<ModelAsset> palms;
    std::vector<ModelAsset> slim;
    std::vector<ModelAsset> bushes;

    Nursery() {
        const world::DetailDistances treeDistances = {25, 60, 140, 900};
        const auto grow = [&](std::vector<ModelAsset>& list, TreeKind kind, float height, int count, bool isPainted) {
            for (int i = 0; i < count; ++i) {
                // The factor runs 0.88, 1, 1.12 and starts over, so four coconuts of 9.5 m become
                // 8.36, 9.5, 10.64 and 8.36 m. A kind with a count of 1 gets the low factor: the
                // banana of 2.8 m grows to about 2.46 m.
                const float taller = height * (1 + 0.12f * static_cast<float>(i % 3 - 1));
                world::Model tree = world::BuildTree({kind, taller, static_cast<std::uint32_t>(i + 1), isPainted});
                // This tests the height passed in, not the varied one, so all plants of one call
                // share the same distances. The bushes, at 1.3 to 2.8 m, fall below the limit, and
                // the lowest tree, at 5.2 m, lies well above it.
                const bool isSmall = height < 3;
                list.push_back(ModelAsset::Make(std::string(engine::ToText(kind)), std::move(tree),
                                                world::GetFoliageMaterial(),
                                                isSmall ? world::DetailDistances{20, 50, 90, 170} : treeDistances));
            }
        };
        grow(avenue, TreeKind::Rain, 9.5f, 2, true);
        grow(avenue, TreeKind::Mango, 8.5f, 2, true);
        grow(avenue, TreeKind::Flame, 8.0f, 1, true);
        grow(broad, TreeKind::Mango, 8.0f, 3, false);
        grow(broad, TreeKind::Rain, 10.0f, 1, false);
        grow(broad, TreeKind::Flame, 7.5f, 1, false);
        grow(palms, TreeKind::Coconut, 9.5f, 4, false);
        grow(slim, TreeKind::Column, 7.5f, 1, false);
        grow(slim, TreeKind::Mango, 5.2f, 2, true);
        grow(bushes, TreeKind::Bush, 1.3f, 2, false);
        grow(bushes, TreeKind::Bougainvillea, 2.0f, 3, false);
        grow(bushes, TreeKind::Banana, 2.8f, 1, false);
    }
};

// Clearance is measured from the roads and their pavements alone. Whether something else already
// stands there is left to IsFree, which Plant asks.
bool IsOpenLand(const StreetSite& site, Vector3 place) { return site.land.GetClearance(place.x, place.z) > 0.3f; }

// Plants one random entry of the list, or nothing if the place is taken. The list must not be
// empty, since an entry is indexed without a check. The same room is asked for and then claimed,
// so slim trees may stand closer than broad ones.
void Plant(engine::SceneObject& parent, StreetSite& site, const std::vector<ModelAsset>& choice, Vector3 place,
           float room) {
    // Asked before the first draw here, so a refused place uses up no random numbers in this
    // method.
    if (!site.IsFree(place, room)) {
        return;
    }
    engine::Random& random = site.random;
    const ModelAsset& asset = choice[static_cast<std::size_t>(random.Range(0, static_cast<int>(choice.size())))];
    const Color tint = Lerp(Color::FromHex(0xFFFFFF), Color::FromHex(0xD8E0B8), random.Value());
    asset.Place(parent, site.land.OnGround(place), Quaternion::Euler(0, random.Range(0.0f, 360.0f), 0),
                random.Range(0.85f, 1.2f), tint);
    // Claimed only after planting. Later plants, and the tufts of SowGrass, are refused here
    // because of it.
    site.Take(place, room);
}

void LineWithTrees(engine::SceneObject& parent, StreetSite& site, const Nursery& nursery) {
    engine::Random& random = site.random;
    const world::Road& road = site.roads.main;
    for (float side : {-1.0f, 1.0f}) {
        // The step stands in the loop head, so it is also drawn when a place is skipped, and the
        // walk goes on past a crossing or junction.
        for (float distance = 5; distance < road.curve.GetLength(); distance += random.Range(13.0f, 22.0f)) {
            const bool isInTown = StreetRoads::GetDensity(distance) > 0.5f;
            const bool isAtCrossing = std::fabs(distance - StreetRoads::crossing) < 8;
            // The side street opens on the left, which is side -1, so the right row runs on
            // unbroken there. The gap at the crossing applies to both sides.
            const bool isAtJunction = side < 0 && std::fabs(distance - StreetRoads::junction) < 13;
            if (isAtCrossing || isAtJunction) {
                continue;
            }
            // In the town they stand at the kerb.
            const RoadSide edge = FindRoadSide(road, distance, side, isInTown ? 0.95f : random.Range(3.0f, 5.0f));
            // Kerb trees stand on the pavement, which does not count as open land, so in the town
            // the test is passed over. Outside, it keeps the avenue off the side street too.
            if (isInTown || IsOpenLand(site, edge.position)) {
                Plant(parent, site, isInTown ? nursery.slim : nursery.avenue, edge.position, isInTown ? 0.4f : 1.6f);
            }
        }
    }
}

// Between and behind the houses, and over the fields.
void ScatterTrees(engine::SceneObject& parent, StreetSite& site, const Nursery& nursery) {
    engine::Random& random = site.random;
    const world::Road& road = site.roads.main;
    // These are tries, not trees: places on a road, taken places and some draws far from the road
    // plant nothing.
    for (int i = 0; i < 1200; ++i) {
        const float distance = random.Range(-80.0f, road.curve.GetLength() + 80.0f);
        const float side = random.Chance(0.5f) ? -1.0f : 1.0f;
        // The product of two draws crowds the trees towards the road. Two draws of 0.5 give 6 +
        // 230 * 0.25 = 63.5 m, where a single draw of 0.5 would give 121 m. The range is 6 to 236
        // m.
        const float away = 6 + 230 * random.Value() * random.Value();
        const RoadSide edge = FindRoadSide(road, distance, side, away);
        if (!IsOpenLand(site, edge.position)) {
            continue;
        }
        // Palms and broad trees get 36% each. The remaining 28% are bushes, but from 70 m on that
        // share is left unplanted, as small plants would hardly be seen there.
        const float kind = random.Value();
        if (kind < 0.36f) {
            Plant(parent, site, nursery.palms, edge.position, 0.6f);
        } else if (kind < 0.72f) {
            Plant(parent, site, nursery.broad, edge.position, 1.4f);
        } else if (away < 70) {
            Plant(parent, site, nursery.bushes, edge.position, 0.8f);
        }
    }
}

Color PickGrassTint(engine::Random& random) {
    // Multiplying two draws keeps most tufts near the first, greener colour: the mean lies a
    // quarter of the way to the dry one.
    return Lerp(Color::FromHex(0xE8F0C8), Color::FromHex(0xF0DC9C), random.Value() * random.Value());
}

// One mesh for each stretch of the roadside, so that whole stretches can be left out.
void SowGrass(engine::SceneObject& parent, StreetSite& site) {
    constexpr float stretch = 20.0f;
    constexpr float width = 10.0f;
    constexpr float spacing = 0.62f;
    engine::Random& random = site.random;
    const world::Road& road = site.roads.main;
    for (float side : {-1.0f, 1.0f}) {
        for (float from = 0; from < road.curve.GetLength(); from += stretch) {
            std::vector<world::Tuft> tufts;
            for (float along = from; along < from + stretch; along += spacing) {
                // The gaps widen with the distance from the road, from about 0.56 m at the edge to
                // about 0.93 m at 10 m, so the tufts are densest where they are seen closest.
                for (float away = 0.1f; away < width; away += spacing * (0.9f + 0.06f * away)) {
                    const RoadSide edge =
                        FindRoadSide(road, along + random.Range(-0.3f, 0.3f), side, away + random.Range(-0.25f, 0.25f));
                    const Vector3 place = edge.position;
                    const float grass = site.land.GetGrass(place.x, place.z);
                    // Below a grass value of 0.42 nothing grows, and from about 0.71 on a tuft is
                    // certain. A value of 0.5 gives a chance of 0.08 * 3.5 = 28%.
                    const bool isGreen = random.Chance((grass - 0.42f) * 3.5f);
                    // Tufts respect what others have taken but take nothing themselves, so they
                    // may crowd each other.
                    if (!isGreen || site.land.GetClearance(place.x, place.z) < 0.15f || !site.IsFree(place, 0.1f)) {
                        continue;
                    }
                    const bool isWeed = random.Chance(0.06f);
                    tufts.push_back({site.land.OnGround(place), random.Range(0.45f, 0.85f), random.Range(0.0f, 90.0f),
                                     isWeed ? world::Leaf::Weeds : world::Leaf::Grass, PickGrassTint(random)});
                }
            }
            // Paved or bare stretches yield few tufts or none, and do not get an object of their
            // own.
            if (tufts.size() < 4) {
                continue;
            }
            // The tufts were added row by row along the road. Shuffling breaks that order before
            // the levels are built, so that no part of the list stands for one end of the stretch.
            random.Shuffle(tufts);
            world::Model model;
            model.levels = {world::BuildGrass(tufts), world::BuildGrass(tufts, 0.35f)};
            // The tufts already carry their places on the land, so the mesh is placed at the
            // origin without a turn. Another position here would shift the whole stretch.
            ModelAsset::Make("Grass", std::move(model), world::GetFoliageMaterial(), {30, 70})
                .Place(parent, {}, Quaternion::Identity());
        }
    }
}

} // namespace

// The order decides who gets the ground: the avenue first, then the scattered trees round it, and
// the grass last, so that no tuft grows where a trunk stands.
void BuildGreen(engine::SceneObject& parent, StreetSite& site) {
    const Nursery nursery;
    LineWithTrees(parent, site, nursery);
    ScatterTrees(parent, site, nursery);
    SowGrass(parent, site);
}

} // namespace street

/*
 * Builds the rails along a tile's roads, once to be seen and once to be run into. AddRails cuts
 * each planned rail into stretches and finds the posts of a stretch along the road's edge. From
 * the same posts come a spline, along which the mesh pieces are laid, and the boxes of the
 * barrier. The boxes of all stretches end up in one static collider on a layer of its own, so the
 * drawn rails need none.
 */
#include "game/world/tiles/dressing/Rails.h"

#include "engine/core/Log.h"
#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/roads/splines/CustomSplineMesh.h"

#include <algorithm>
#include <map>
#include <set>

namespace world {

using engine::Color;
using engine::Vector3;

// From post to post, with the road on the right.
static std::vector<Vector3> GetPosts(const TilePlan& plan, const PlannedRail& rail, float from, float to) {
    std::vector<Vector3> posts;
    // Rounds to whole pieces and spreads them evenly, so the last post stands exactly at the end:
    // a stretch of 2.4 piece lengths gets two pieces of 1.2. At least one piece is made, which
    // gives at least two posts.
    const int pieces = std::max(1, engine::RoundToInt((to - from) / railPiece));
    for (int i = 0; i <= pieces; ++i) {
        const float distance = engine::Lerp(from, to, static_cast<float>(i) / static_cast<float>(pieces));
        // The edge is asked for at each post, so the rail follows a road that grows wider. The
        // side's sign decides whether it goes left or right.
        const float across = rail.side * (plan.GetEdge(rail.road, distance, rail.side) + PlannedRail::away);
        posts.push_back(plan.Beside(rail.road, distance, across));
    }
    // Posts on the right side are found with the road on their left; turned round, they have it on
    // the right like the others.
    if (rail.side > 0) {
        std::ranges::reverse(posts);
    }
    return posts;
}

// Gives the mesh for a name, or null for an unknown one. The meshes are made together at the first
// call and shared from then on.
std::shared_ptr<engine::Mesh> FindRailPiece(std::string_view path) {
    // std::less<> lets the map be searched with a string_view, without making a string first.
    static const std::map<std::string, std::shared_ptr<engine::Mesh>, std::less<>> pieces = [] {
        constexpr std::uint32_t steel = 0xB9C0C4, white = 0xECE8DC, yellow = 0xF2C430, black = 0x1E1F22, red = 0xB83A2C;
        std::map<std::string, std::shared_ptr<engine::Mesh>, std::less<>> made;
        const auto add = [&](const char* name, engine::MeshData data) {
            made[name] = engine::Mesh::Create(std::move(data), name);
        };
        add("Rails/Steel Beam", BuildRailBeam(Color::FromHex(steel)));
        add("Rails/White Beam", BuildRailBeam(Color::FromHex(white)));
        add("Rails/Post", BuildRailPost());
        add("Rails/Yellow Blocks", BuildParapetBlock(Color::FromHex(yellow), Color::FromHex(black)));
        add("Rails/White Blocks", BuildParapetBlock(Color::FromHex(white), Color::FromHex(black)));
        add("Rails/Red Blocks", BuildParapetBlock(Color::FromHex(white), Color::FromHex(red)));
        return made;
    }();
    const auto piece = pieces.find(path);
    if (piece != pieces.end()) {
        return piece->second;
    }
    static std::set<std::string, std::less<>> missing;
    // Only the first insertion of a name succeeds, so each missing piece is logged once and not
    // for each stretch.
    if (missing.emplace(path).second) {
        engine::Log::Warning("There is no piece \"" + std::string(path) + "\" for rails");
    }
    return nullptr;
}

static void AddBeam(CustomSplineMesh& rail, int pieces) {
    // One beam for each gap between posts, so the joints of the beam fall on them.
    rail.AddChannel(FindRailPiece("Rails/Steel Beam"), "Beam").count = pieces;
    SplineMeshChannel& carriers = rail.AddChannel(FindRailPiece("Rails/Post"), "Posts");
    carriers.type = SplineChannelType::Place;
    carriers.spacing = railPiece;
}

static void AddBlocks(CustomSplineMesh& rail) {
    SplineMeshChannel& blocks = rail.AddChannel(FindRailPiece("Rails/Yellow Blocks"), "Blocks");
    blocks.type = SplineChannelType::Place;
    blocks.spacing = 2.4f;
    blocks.useLastPart = true; // no gap before the next stretch
}

static void AddStretch(engine::SceneObject& parent, std::vector<Vector3> posts, bool isOfStone) {
    engine::SceneObject& object = parent.AddChild("Rail");
    object.SetLayer(parent.GetLayer());
    object.AddComponent<engine::MeshRenderer>().materials = {GetTownMaterial()};
    auto& rail = object.AddComponent<CustomSplineMesh>();
    if (isOfStone) {
        AddBlocks(rail);
    } else {
        // Has to be counted before the posts are moved into the spline below.
        AddBeam(rail, static_cast<int>(posts.size()) - 1);
    }
    rail.spline = std::make_shared<const engine::Spline>(std::move(posts));
}

const std::shared_ptr<engine::PhysicsMaterial>& GetBarrierSpring() {
    // Made once and shared by the barriers that ask for it.
    static const auto spring = std::make_shared<engine::PhysicsMaterial>(
        engine::PhysicsMaterial{.bounciness = barrierRebound, .bounceCombine = engine::FrictionCombine::Minimum});
    return spring;
}

// Has no renderer: it is there for collisions alone.
void AddBarrier(engine::SceneObject& tile, const std::vector<engine::StaticBox>& boxes) {
    engine::SceneObject& barrier = tile.AddChild("Barriers");
    barrier.SetLayer(static_cast<int>(foundation::Layer::BoundryColliders));
    auto& rails = barrier.AddComponent<engine::StaticTile>();
    rails.material = GetBarrierSpring();
    rails.SetShapes(std::make_shared<engine::StaticShapes>(boxes, nullptr));
}

void AddRails(engine::SceneObject& tile, const TilePlan& plan) {
    constexpr float longest = 64.0f; // metres that are built, drawn or left out as one
    if (plan.rails.empty()) {
        return;
    }
    engine::SceneObject& parent = tile.AddChild(railsName);
    parent.SetLayer(static_cast<int>(foundation::Layer::Environment));
    std::vector<engine::StaticBox> boxes;
    for (const PlannedRail& rail : plan.rails) {
        // A rail of 150 metres becomes stretches of 64, 64 and 22. Each starts where the last one
        // ended, so their end posts coincide and no gap opens.
        for (float from = rail.from; from < rail.to; from += longest) {
            std::vector<Vector3> posts = GetPosts(plan, rail, from, std::min(from + longest, rail.to));
            for (std::size_t i = 0; i + 1 < posts.size(); ++i) {
                const Vector3 way = posts[i + 1] - posts[i];
                // A box from post to post, so n posts give n - 1 boxes. Its middle is raised by
                // half the height to stand on the ground, and its long side is z, which
                // LookRotation lays along the way, slopes included.
                boxes.push_back({(posts[i] + posts[i + 1]) * 0.5f + Vector3{0, barrierHeight * 0.5f, 0},
                                 {0.14f, barrierHeight, way.Length()},
                                 engine::Quaternion::LookRotation(way)});
            }
            // Comes after the boxes, since it takes the posts away.
            AddStretch(parent, std::move(posts), rail.isOfStone);
        }
    }
    // Steel and stone rails share this barrier, so both are equally high for whatever hits them.
    AddBarrier(tile, boxes);
}

} // namespace world

/*
 * Builds the models of yards and roadsides: the roof over a platform, boards, gantries and the
 * slab before a building. Apart from the slab, which goes into the caller's Mason, the shapes are
 * put straight into mesh data, coated by LaySurfaces and wrapped as a model with its collider
 * boxes. The platform roof alone has two levels of detail and so a class that keeps the mesh in
 * work; the others have one level and go through Finish.
 */
#include "game/world/tiles/dressing/PlaceBuilder.h"

#include "engine/maths/Maths.h"
#include "game/world/builders/Mason.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/TilePlan.h"

#include <cmath>

namespace world {

namespace BoxSides = engine::BoxSides;
using engine::Color;
using engine::MeshData;
using engine::Vector3;

// Surfaces are laid before the mesh is moved into the model, as it is empty afterwards. Both
// arguments are taken over; an empty list of boxes gives a model without colliders.
static Model Finish(MeshData mesh, std::vector<ColliderBox> boxes) {
    LaySurfaces(mesh);
    Model model;
    model.levels.push_back(std::move(mesh));
    model.boxes = std::move(boxes);
    return model;
}

static const Color white = Coat(Surface::Plaster, Color::FromHex(0xEDEBE2));
static const Color blue = Coat(Surface::Metal, Color::FromHex(0x3F6E9E));
static const Color yellow = Coat(Surface::Plaster, Color::FromHex(0xC9A227));
static const Color sheet = Coat(Surface::Sheet, Color::FromHex(0xB9C4C8));
static const Color skylight = Coat(Surface::Sheet, Color::FromHex(0xF2F6EA));
static const Color iron = Coat(Surface::Metal, Color::FromHex(0x4E6E8C));

namespace {

// A gable of iron sheets on posts, open on all sides. Its eaves end before the lanes, so that no bus stands below them.
class PlatformRoof {
public:
    // Runs twice, first for the near level with all its parts, then for the far one with just
    // sheets and posts. The order matters, because the levels are stored as they come.
    Model Build() {
        Model model;
        for (const bool isNear : {true, false}) {
            // The last pass has moved the mesh away, so it has to be set anew before it is filled
            // again.
            _mesh = {};
            AddSheets();
            for (const float along : roofPosts) {
                _mesh.AddBox({along, 2.1f, 0}, {0.28f, 4.2f, 0.28f}, white, 0, BoxSides::around);
                if (isNear) {
                    AddFrame(along);
                    // Added in the near pass alone, or each post would have two colliders.
                    model.boxes.push_back({{along, 2.1f, 0}, {0.3f, 4.2f, 0.3f}});
                }
                if (isNear && along > roofPosts.front()) {
                    // Halfway back to the post before, which is why the first post is left out.
                    // Six posts 5.8 metres apart give five lamps, at -11.6, -5.8, 0, 5.8 and 11.6.
                    AddLamp(along - (roofPosts[1] - roofPosts[0]) * 0.5f);
                }
            }
            if (isNear) {
                AddPurlins();
            }
            LaySurfaces(_mesh);
            model.levels.push_back(std::move(_mesh));
        }
        return model;
    }

private:
    static constexpr float half = 16.0f; // of its length
    static constexpr float reach = 1.9f; // from the ridge to the eaves
    static constexpr float eaves = 4.05f;
    static constexpr float ridge = 4.75f;

    // Height of the sheets at a distance from the ridge, the same on both sides: 4.75 at 0, 4.4 at
    // 0.95 and 4.05 at the eaves. What hangs below the roof takes its height from here, so it
    // follows a changed slope.
    static float GetHeight(float across) { return ridge + (eaves - ridge) * std::fabs(across) / reach; }

    void AddSheets() {
        constexpr float width = 2.0f; // of each sheet; some let the light in
        const int count = engine::RoundToInt(2 * half / width);
        for (int i = 0; i < count; ++i) {
            const float left = -half + width * static_cast<float>(i), right = left + width;
            // Of the 16 sheets on a side, numbers 2, 7 and 12 let the light in.
            const Color color = i % 5 == 2 ? skylight : sheet;
            for (float side : {-1.0f, 1.0f}) {
                // The side turns x as well as z. So the second half is the first one turned by 180
                // degrees and not its mirror image, and the same order of corners faces outwards
                // on both.
                const Vector3 corners[] = {{side * left, eaves, side * reach},
                                           {side * left, ridge, 0},
                                           {side * right, ridge, 0},
                                           {side * right, eaves, side * reach}};
                _mesh.AddQuad(corners[3], corners[2], corners[1], corners[0], color);
                const Vector3 below{0, -0.03f, 0};
                // The opposite order of corners makes this face look down, for those who stand on
                // the platform. The gap of 3 cm keeps it apart from the upper one.
                _mesh.AddQuad(corners[0] + below, corners[1] + below, corners[2] + below, corners[3] + below, color);
            }
        }
        _mesh.AddBox({0, ridge + 0.01f, 0}, {2 * half + 0.1f, 0.07f, 0.34f}, blue);
        for (float side : {-1.0f, 1.0f}) {
            _mesh.AddBox({0, eaves - 0.03f, side * reach}, {2 * half + 0.1f, 0.15f, 0.05f}, blue);
        }
    }

    // The arms that carry the roof, and what protects the post's foot.
    void AddFrame(float along) {
        _mesh.AddBox({along, 0.7f, 0}, {0.31f, 1.4f, 0.31f}, blue, 0, BoxSides::around);
        _mesh.AddBevelledBox({along, 0.2f, 0}, {0.52f, 0.4f, 0.52f}, 0.04f, yellow);
        _mesh.AddBox({along, 3.22f, 0}, {0.34f, 0.12f, 0.34f}, iron);
        for (float side : {-1.0f, 1.0f}) {
            // The arm ends 10 cm before the eaves, so that it doesn't stick out from under them;
            // the knee is where the slanting brace meets it.
            const float end = side * (reach - 0.1f), knee = side * 1.35f;
            AddRod({along, GetHeight(0) - 0.12f, 0}, {along, GetHeight(end) - 0.12f, end}, 0.055f);
            AddRod({along, 3.25f, side * 0.1f}, {along, GetHeight(knee) - 0.15f, knee}, 0.04f);
        }
        AddRod({along, eaves + 0.02f, -reach + 0.2f}, {along, eaves + 0.02f, reach - 0.2f}, 0.03f);
    }

    void AddPurlins() {
        for (float across : {-1.75f, -1.15f, -0.6f, 0.6f, 1.15f, 1.75f}) {
            // The tops lie 3.5 cm below the roof's line, just under the lower face of the sheets.
            _mesh.AddBox({0, GetHeight(across) - 0.07f, across}, {2 * half, 0.07f, 0.05f}, iron);
        }
    }

    void AddLamp(float along) {
        for (float end : {-0.55f, 0.55f}) {
            AddRod({along + end, 3.8f, 0}, {along + end, ridge, 0}, 0.008f);
        }
        _mesh.AddBox({along, 3.8f, 0}, {1.36f, 0.05f, 0.16f}, white);
        _mesh.AddBox({along, 3.755f, 0}, {1.26f, 0.045f, 0.07f}, Coat(Surface::Lamplight));
    }

    // A tube needs a radius for each point of its path. Five sides are enough for rods this thin.
    void AddRod(Vector3 from, Vector3 to, float radius) {
        const Vector3 path[] = {from, to};
        const float radii[] = {radius, radius};
        _mesh.AddTube(path, radii, 5, iron);
    }

    MeshData _mesh;
};

} // namespace

void AddApron(Mason& mason, float width, float depth) {
    constexpr float paved = yard::apron + yard::overlap;
    // The box is sunk by half its height, so its top is level with the footpath. It starts at the
    // building's front: with a depth of 10 and 4 metres paved it would reach from z = 5 to 9, the
    // overlap included.
    mason.AddBox({0, footpathHeight - 0.4f, (depth + paved) * 0.5f}, {width + 0.6f, 0.8f, paved},
                 Coat(Surface::Concrete));
}

Model BuildPlatformRoof() { return PlatformRoof().Build(); }

Model BuildStandBoard() {
    MeshData mesh;
    mesh.AddBox({0, 0, 0}, {3.12f, 1.4f, 0.1f}, iron);
    // The legs reach down to 1.2 metres below the origin, so the frame has to be placed that far
    // above what it stands on.
    for (float side : {-1.1f, 1.1f}) {
        mesh.AddBox({side, -0.85f, 0}, {0.08f, 0.7f, 0.08f}, iron);
    }
    return Finish(std::move(mesh), {});
}

Model BuildGantry(float reach) {
    const Color paint = Coat(Surface::Metal, Color::FromHex(0xA8AFB3));
    MeshData mesh;
    mesh.AddBox({0, 3.6f, 0}, {0.26f, 7.2f, 0.26f}, paint);
    for (const float up : {5.9f, 6.9f}) {
        mesh.AddBox({-reach * 0.5f, up, -0.12f}, {reach, 0.11f, 0.11f}, paint);
    }
    // The first strut is half a gap from the column: a reach of 7 gets five, at 0.7, 2.1, 3.5, 4.9
    // and 6.3 metres.
    for (float along = 0.7f; along < reach; along += 1.4f) {
        mesh.AddBox({-along, 6.4f, -0.12f}, {0.07f, 0.95f, 0.07f}, paint);
    }
    // Covers the lower 4 metres of the column; the arm over the lanes has no collider.
    return Finish(std::move(mesh), {{{0, 2, 0}, {0.3f, 4, 0.3f}}});
}

Model BuildGantryPanel() {
    MeshData mesh;
    mesh.AddBox({0, 0, -0.04f}, {2.96f, 1.32f, 0.05f}, Coat(Surface::Metal, Color::FromHex(0x8D9498)));
    return Finish(std::move(mesh), {});
}

Model BuildDirectionBoard() {
    MeshData mesh;
    for (float side : {-1.5f, 1.5f}) {
        mesh.AddBox({side, 1.9f, 0}, {0.12f, 3.8f, 0.12f}, Coat(Surface::Metal, Color::FromHex(0xB8BCBE)));
    }
    // The back is left to the steel plate below, which draws that one face.
    constexpr int around = engine::BoxSides::all & ~engine::BoxSides::back;
    mesh.AddBox({0, 3.0f, 0.08f}, {3.8f, 1.7f, 0.05f}, Coat(Surface::Metal, Color::FromHex(0xF2F2EC)), 0, around);
    // Comes 2 cm further forward than the white board and is 8 cm smaller on each edge, so a white
    // rim stays around it.
    mesh.AddBox({0, 3.0f, 0.1f}, {3.64f, 1.54f, 0.05f}, Coat(Surface::Metal, Color::FromHex(0x0F6B3C)), 0, around);
    const Color steel = Coat(Surface::Metal, Color::FromHex(0x83898C)); // its back, with ribs
    mesh.AddBox({0, 3.0f, 0.05f}, {3.8f, 1.7f, 0.01f}, steel, 0, engine::BoxSides::back);
    for (const float y : {2.4f, 3.0f, 3.6f}) {
        mesh.AddBox({0, y, 0.03f}, {3.7f, 0.07f, 0.04f}, steel, 0, engine::BoxSides::around);
    }
    return Finish(std::move(mesh), {{{-1.5f, 1.9f, 0}, {0.15f, 3.8f, 0.15f}}, {{1.5f, 1.9f, 0}, {0.15f, 3.8f, 0.15f}}});
}

} // namespace world

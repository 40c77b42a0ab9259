/*
 * Puts together the outdoor scene from ground, houses, head office, greenery, camera and sky.
 * BuildCompanyYard hangs these below one Yard object, except for the camera and the bus place,
 * which stand in the scene on their own and so stay when the yard is switched off.
 */
#include "game/world/yard/CompanyYard.h"

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/yard/HeadOffice.h"

using namespace engine;

namespace world {

namespace {

constexpr float hour = 17.4f;
constexpr float yardSize = 160.0f; // metres

void AddGround(SceneObject& yard) {
    MeshData mesh;
    // One metre thick around -0.5, so that its top lies at 0, the height at which everything else
    // is placed.
    mesh.AddBox({0, -0.5f, 0}, {yardSize, 1, yardSize}, Coat(Surface::Paving, Color::FromHex(0xD9CDB8)));
    LaySurfaces(mesh);
    yard.AddChild("Ground").AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Yard"),
                                                                 GetTownMaterial());
}

// Along two sides of the yard: all in one, as the camera sees them all.
void AddHouses(SceneObject& yard) {
    Model row;
    // The lambda appends to levels.front(), so the one level has to exist first.
    row.levels.resize(1);
    const auto add = [&row](HousePlan plan, Vector3 place, float turn) {
        const Model house = BuildHouse(plan);
        const Matrix4x4 pose = Matrix4x4::Trs(place, Quaternion::Euler(0, turn, 0), Vector3::One());
        row.levels.front().Append(house.levels.front(), pose);
        // The whole row has one shadow mesh, so a house without its own has to put in its visible
        // one, or it would cast none.
        row.shadow.Append(house.shadow.GetTriangleCount() > 0 ? house.shadow : house.levels.front(), pose);
    };
    add({HouseKind::ShopHouse, 9, 9, 2, 3}, {-19, 0, 17}, 180);
    add({HouseKind::Flats, 15, 11, 5, 2}, {6, 0, 24}, 180);
    add({HouseKind::ShopHouse, 9, 9, 2, 8}, {19, 0, 18}, 180);
    add({HouseKind::Temple, 10, 7, 2, 1}, {33, 0, 26}, 200);
    add({HouseKind::Flats, 14, 11, 4, 3}, {-33, 0, 22}, 160);
    ModelAsset::Make("Houses", std::move(row), GetTownMaterial(), {400}).Place(yard, {}, Quaternion::Identity());
}

void AddGreen(SceneObject& yard) {
    struct Place {
        Vector3 position;
        float scale = 1.0f;
    };
    const auto add = [&yard](TreeKind kind, float height, bool isPainted, std::initializer_list<Place> places) {
        // The first place gives the seed, so the list can't be empty, and moving that place
        // changes the seed. The 50 keeps it positive for the cast to unsigned: x -17.5 gives 32.
        const float seed = places.begin()->position.x + 50;
        const ModelAsset tree =
            ModelAsset::Make("Tree", BuildTree({kind, height, static_cast<std::uint32_t>(seed), isPainted}),
                             GetFoliageMaterial(), {60, 120, 400});
        for (const auto& [position, scale] : places) {
            // Trees of one call share a mesh, and turning them by x makes them look different: the
            // palms at 13 and 15.5 turn by 520 and 620 degrees, which is 160 and 260.
            tree.Place(yard, position, Quaternion::Euler(0, 40 * position.x, 0), scale);
        }
    };
    add(TreeKind::Flame, 8.0f, true, {{{-17.5f, 0, 9.5f}}});
    add(TreeKind::Coconut, 11.0f, false, {{{13, 0, 11}}, {{15.5f, 0, 9.5f}, 0.82f}});
    add(TreeKind::Mango, 8.0f, true, {{{25, 0, 9}}});
    add(TreeKind::Bougainvillea, 2.2f, false, {{{-2.6f, 0, 12.5f}}});
    add(TreeKind::Bougainvillea, 2.0f, false, {{{9.5f, 0, 12}}});
    add(TreeKind::Bush, 1.3f, false, {{{2, 0, 12}}});
}

void AddCamera(Scene& scene) {
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 34.0f;
    camera.SetPosition({1.5f, 2.1f, -19});
    // Up by 0.5 over 19 metres, about 1.5 degrees, which puts the horizon a little below the
    // middle of the picture.
    camera.LookAt({1.0f, 2.6f, 0});
}

} // namespace

SceneObject& BuildCompanyYard(Scene& scene) {
    SceneObject& yard = scene.AddObject("Yard");
    AddGround(yard);
    AddHouses(yard);
    HeadOffice::Add(yard, {-8.5f, 0, 20});
    AddGreen(yard);
    AddCamera(scene);
    sky::AddSky(yard, {.hour = hour});
    SceneObject& place = scene.AddObject("Bus Place"); // of the hall, too
    // At 180 it would look straight back along z; 50 degrees less shows its front and one flank.
    place.SetPose({0.5f, 0, 2}, Quaternion::Euler(0, 130, 0));
    return place;
}

} // namespace world

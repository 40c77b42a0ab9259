#include "game/devtools/square/SquareScene.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/devtools/square/SquareBoard.h"
#include "game/devtools/square/VillagerActions.h"
#include "game/foundation/grid/GridData.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/ui/Theme.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"

namespace devtools {

using namespace engine;
using foundation::UtilityActionDefinition;

namespace {

constexpr int villagerCount = 160;
constexpr Vector2 squareSize{38, 26}; // metres
constexpr float hour = 16.6f;

const std::vector<Vector3> teaStalls = {{-13, 0, 6}, {3, 0, 9}, {9, 0, -6}};
const std::vector<Vector3> benches = {{13, 0, 7}, {-4, 0, 2}, {-9, 0, -7}};

// What people can do, with the colours that tell it from afar.
struct Choice {
    const char* path;
    Need need;
    Color clothes;
};

const Choice stroll = {"Square/Stroll", Need::None, ui::colors::sky};
const Choice drinkTea = {"Square/DrinkTea", Need::Thirst, ui::colors::sun};
const Choice rest = {"Square/Rest", Need::Tiredness, ui::colors::leaf};
const Choice chat = {"Square/Chat", Need::Loneliness, ui::colors::berry};

// --- The place ---

void Place(SceneObject& ground, world::Model model, const std::shared_ptr<Material>& material, Vector3 place,
           float turn) {
    world::ModelAsset::Make("Thing", std::move(model), material, {60, 120, 400})
        .Place(ground, place, Quaternion::Euler(0, turn, 0));
}

void AddGround(SceneObject& ground) {
    MeshData mesh;
    mesh.AddBox({0, -0.5f, 0}, {200, 1, 200}, world::Coat(world::Surface::Paving, Color::FromHex(0xE2D3B8)));
    world::LaySurfaces(mesh);
    ground.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Square"), world::GetTownMaterial());
}

void AddSurroundings(SceneObject& ground) {
    using world::HouseKind;
    const world::HousePlan houses[] = {{HouseKind::Cottage, 10, 8, 1, 4},  {HouseKind::ShopHouse, 10, 9, 2, 3},
                                       {HouseKind::Villa, 11, 9, 2, 5},    {HouseKind::Temple, 10, 7, 2, 1},
                                       {HouseKind::ShopHouse, 9, 9, 2, 8}, {HouseKind::Cottage, 11, 8, 1, 2}};
    float x = -32;
    for (const world::HousePlan& house : houses) {
        Place(ground, world::BuildHouse(house), world::GetTownMaterial(), {x, 0, 24}, 180);
        x += house.width + 2.5f;
    }
    std::uint32_t seed = 1;
    for (const Vector3 place : teaStalls) {
        Place(ground, world::BuildFruitCart(seed++), world::GetTownMaterial(), place, 180);
    }
    for (const Vector3 place : benches) {
        Place(ground, world::BuildBench(), world::GetTownMaterial(), place, 180);
    }
    for (const Vector3 place : {Vector3{15, 0, 10}, Vector3{-19, 0, 11}}) {
        Place(ground, world::BuildTree({world::TreeKind::Flame, 7.0f, seed++, true}), world::GetFoliageMaterial(),
              place, 0);
    }
}

void AddCamera(Scene& scene) {
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 38.0f;
    camera.SetPosition({0, 9, -25});
    camera.LookAt({0, 0, -1});
}

// --- The people ---

std::shared_ptr<Mesh> MakeBody() {
    const Vector2 profile[] = {{0.24f, 0.0f}, {0.26f, 0.1f},  {0.2f, 0.75f}, {0.23f, 1.15f},
                               {0.2f, 1.3f},  {0.07f, 1.38f}, {0.0f, 1.38f}};
    MeshData mesh;
    mesh.AddLathe({}, profile, 14);
    const float radii[] = {0.06f, 0.07f, 0.055f};
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 arm[] = {{0.17f * side, 1.27f, 0}, {0.27f * side, 1.05f, -0.02f}, {0.29f * side, 0.72f, 0.06f}};
        mesh.AddTube(arm, radii, 8);
    }
    return Mesh::Create(std::move(mesh), "Villager");
}

std::shared_ptr<Mesh> MakeHead() {
    const Color skin = Color::FromHex(0xA8704A);
    const Color hair = Color::FromHex(0x2A211E);
    const Vector2 face[] = {{0.0f, 0.0f}, {0.09f, 0.02f}, {0.14f, 0.11f}, {0.145f, 0.18f}, {0.13f, 0.24f}};
    const Vector2 cap[] = {{0.155f, 0.15f}, {0.155f, 0.2f}, {0.12f, 0.29f}, {0.06f, 0.33f}, {0.0f, 0.335f}};
    MeshData mesh;
    mesh.AddLathe({0, 1.36f, 0}, face, 12, skin);
    mesh.AddLathe({0, 1.36f, -0.015f}, cap, 12, hair);
    return Mesh::Create(std::move(mesh), "Head");
}

template <class Action>
Action& AddChoice(SceneObject& villager, const Choice& choice) {
    auto& action = villager.AddComponent<Action>();
    action.definition = Resources::Load<UtilityActionDefinition>(choice.path);
    action.need = choice.need;
    action.clothes = choice.clothes;
    return action;
}

void BuildVillager(SceneObject& villager) {
    SceneObject& body = villager.AddChild("Body");
    const std::shared_ptr<Material> paint = Material::Create("lit", "Villager");
    body.AddComponent<MeshRenderer>().SetMesh(MakeBody(), paint);
    body.AddChild("Head").AddComponent<MeshRenderer>().SetMesh(MakeHead(), paint);

    villager.AddComponent<VillagerEntity>();
    villager.AddComponent<Villager>().body = &body;
    AddChoice<Stroll>(villager, stroll).squareSize = squareSize;
    AddChoice<Errand>(villager, drinkTea).places = teaStalls;
    AddChoice<Errand>(villager, rest).places = benches;
    AddChoice<Chat>(villager, chat);
}

void AddVillagers(SceneObject& people) {
    const std::unique_ptr<SceneObject> sample = SceneObject::CreateDetached("Villager");
    BuildVillager(*sample);
    Random& random = Random::Shared();
    for (int i = 1; i <= villagerCount; ++i) {
        SceneObject& villager = Instantiate(*sample, &people);
        villager.SetName("Villager " + std::to_string(i));
        villager.SetLocalPosition(
            {random.Range(-0.5f, 0.5f) * squareSize.x, 0, random.Range(-0.5f, 0.5f) * squareSize.y});
        const float size = random.Range(0.9f, 1.1f);
        villager.SetLocalScale({size, size, size});
    }
}

// --- The board ---

void AddBoard(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Interface");
    canvas.AddComponent<Canvas>();
    SceneObject& glass = ui::AddPanel(canvas, "Board", ui::PanelKind::Glass).GetObject();
    glass.GetComponent<RectTransform>()->SetPivot({0, 1}).Place({0, 1}, {48, -40}, {760, 150});
    auto& column = glass.AddComponent<LinearLayout>();
    column.isVertical = true;
    column.spacing = ui::smallGap;
    column.padding = {32, 24, 32, 24};

    SquareBoard& board = canvas.AddComponent<SquareBoard>();
    SceneObject& row = ui::AddRow(glass, ui::smallGap).GetObject();
    for (const Choice& choice : {stroll, drinkTea, rest, chat}) {
        const std::string& name = Resources::Load<UtilityActionDefinition>(choice.path)->actionId;
        ui::AddBadge(row, name, choice.clothes);
        board.rows.push_back({name, &ui::AddText(row, "0", ui::TextKind::Title, ui::colors::snow)});
    }
    board.decisions = &ui::AddText(glass, "", ui::TextKind::Body, ui::colors::softSnow);
}

// Those who ask for others want to find them where they are.
class SquareGrid : public Component {
    COMPONENT(SquareGrid, Component)

public:
    static constexpr int executionOrder = -60; // before the agents think

private:
    void EachFrame() { foundation::GridData::TickAutoUpdate(); }
    void WhenDestroyed() { foundation::GridData::Dispose(); }
};

COMPONENT_CODE(SquareGrid)

void Build(Scene& scene) {
    SceneObject& ground = scene.AddObject("Ground");
    AddGround(ground);
    AddSurroundings(ground);
    AddCamera(scene);
    scene.AddObject("Grid").AddComponent<SquareGrid>();
    AddVillagers(scene.AddObject("People"));
    AddBoard(scene);
    sky::AddSky(scene.AddObject("Sky"), {.hour = hour});
}

} // namespace

void RegisterSquareScene() { Scenes::Register({.buildIndex = 93, .name = "square", .build = Build}); }

} // namespace devtools

#include "game/people/PeopleScene.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Random.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/people/crowd/GPUAnimatorSpawner.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/HeldThings.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"

#include <cstdlib>

namespace people {

using namespace engine;

namespace {

constexpr float hour = 15.8f;

// Walks along x between two ends, as fast as its feet go.
class Stroller : public Component {
    COMPONENT(Stroller, Component)

public:
    float speed = 1.3f; // metres a second
    float end = 14.0f;  // metres from the middle
    FIELDS(speed, end)

private:
    void EachFrame() {
        SceneObject& self = GetObject();
        self.SetPosition(self.GetPosition() + self.GetForward() * (speed * Time::GetDelta()));
        const float x = self.GetPosition().x;
        if (std::abs(x) > end) {
            self.SetEulerAngles({0, x > 0 ? 270.0f : 90.0f, 0});
        }
    }
};

COMPONENT_CODE(Stroller)

GPUAnimator& AddPerson(SceneObject& parent, Figure figure, int look, Vector3 place, float yaw,
                       const std::vector<int>& pastimes = {}) {
    SceneObject& person = parent.AddChild(std::string(ToText(figure)));
    person.SetLocalPose(place, Quaternion::Euler(0, yaw, 0));
    GPUAnimator& animator = Figures::Add(person, figure, look);
    person.GetComponent<GPUAnimatorInstance>()->SetTimeOffset(Random::Shared().Value());
    person.AddComponent<FigureDriver>();
    HeldThings::Give(person, figure, pastimes);
    return animator;
}

void AddStroller(SceneObject& parent, Figure figure, int look, float z, float motion) {
    const bool goesRight = Random::Shared().Chance(0.5f);
    const Vector3 place{Random::Shared().Range(-13.0f, 13.0f), 0, z};
    GPUAnimator& animator = AddPerson(parent, figure, look, place, goesRight ? 90.0f : 270.0f);
    animator.SetFloat(animations::locomotion, motion);
    HeldThings::AddShopping(animator.GetObject(), figure);
    const FigureInfo& info = Figures::GetInfo(figure);
    auto& stroller = animator.GetObject().AddComponent<Stroller>();
    stroller.speed = motion > 1 ? info.runSpeed : info.walkSpeed * motion;
}

void AddPlace(Scene& scene) {
    SceneObject& ground = scene.AddObject("Ground");
    MeshData mesh;
    mesh.AddBox({0, -0.5f, 0}, {120, 1, 120}, world::Coat(world::Surface::Paving, Color::FromHex(0xD8C9AE)));
    world::LaySurfaces(mesh);
    ground.AddComponent<MeshRenderer>().SetMesh(Mesh::Create(std::move(mesh), "Square"), world::GetTownMaterial());
    const auto place = [&](world::Model model, const std::shared_ptr<Material>& material, float x, float z) {
        world::ModelAsset::Make("House", std::move(model), material, {60, 120, 400})
            .Place(ground, {x, 0, z}, Quaternion::Euler(0, 180, 0));
    };
    std::uint32_t seed = 1;
    for (float x : {-24.0f, -12.0f, 0.0f, 12.0f, 24.0f}) {
        const bool isShop = seed % 2 == 1;
        const world::HouseKind kind = isShop ? world::HouseKind::ShopHouse : world::HouseKind::Villa;
        place(world::BuildHouse({kind, 10.5f, 9, 2, seed}), world::GetTownMaterial(), x, 17);
        place(world::BuildTree({world::TreeKind::Flame, 6.0f, seed++, true}), world::GetFoliageMaterial(), x + 6, 11);
    }
}

void AddPeople(SceneObject& people) {
    for (Figure figure : EnumValues<Figure>()) {
        const float x = (static_cast<float>(figure) - 0.5f * (figureCount - 1)) * 0.6f;
        AddPerson(people, figure, 0, {x, 0, 0}, 180);
    }
    constexpr int switches[] = {
        animations::talk,  animations::talkOnMobile, animations::readPhone, animations::eating, animations::waveHand,
        animations::bathe, animations::wash,         animations::pick,      animations::smoke,  animations::sitLow};
    int number = 0;
    for (int each : switches) {
        const Figure figure = static_cast<Figure>((number * 5 + 1) % figureCount);
        const float x = -7.2f + 1.6f * static_cast<float>(number);
        AddPerson(people, figure, ++number, {x, 0, 3.0f}, 200, {each}).SetBool(each, true);
    }
    for (int i = 0; i < 20; ++i) {
        const float motion = i % 7 == 3 ? 2.0f : i % 5 == 2 ? 0.6f : 1.0f;
        AddStroller(people, static_cast<Figure>(i % figureCount), i, 4.5f + 0.25f * static_cast<float>(i), motion);
    }
}

void Build(Scene& scene) {
    Figures::Finish();
    AddPlace(scene);
    AddPeople(scene.AddObject("People"));
    SceneObject& camera = scene.AddObject("Camera");
    camera.SetTag("MainCamera");
    camera.AddComponent<Camera>().fieldOfView = 38.0f;
    camera.SetPosition({0, 1.9f, -9.5f});
    camera.LookAt({0, 1.0f, 0});
    sky::AddSky(scene.AddObject("Sky"), {.hour = hour});
}

std::string LookFrom(const std::vector<std::string>& words) {
    SceneObject& camera = Camera::GetMain()->GetObject();
    const auto read = [&](std::size_t i, float usual) { return ReadNumber<float>(words, i, usual); };
    camera.SetPosition({read(0, 0), read(1, 1.7f), read(2, -6)});
    camera.LookAt({read(3, 0), read(4, 1.1f), read(5, 0)});
    Camera::GetMain()->fieldOfView = read(6, 38);
    return "";
}

std::string AddCrowd(const std::vector<std::string>& words) {
    SceneObject* people = Scenes::FindObject("People");
    if (!people) {
        return "only in the scene people";
    }
    SceneObject& crowd = people->AddChild("Crowd");
    crowd.SetActive(false); // what somebody carries is dealt when he wakes
    const int count = ReadNumber<int>(words, 0, 160);
    for (int i = 0; i < count; ++i) {
        AddStroller(crowd, static_cast<Figure>(i % figureCount), i, Random::Shared().Range(-3.0f, 9.0f), 1);
    }
    crowd.SetActive(true);
    return std::to_string(count) + " more people";
}

std::string GetMindlessPath(Figure figure) { return "People/Mindless/" + std::string(ToText(figure)); }

constexpr Figure mindless[] = {Figure::Clerk,    Figure::Uncle, Figure::Student, Figure::Sikh,
                               Figure::KurtaMan, Figure::Lady,  Figure::Teacher, Figure::CollegeGirl};

std::string ShowClips(const std::vector<std::string>& words) {
    SceneObject* people = Scenes::FindObject("People");
    if (!people) {
        return "only in the scene people";
    }
    SceneObject& crowd = people->AddChild("Clips");
    crowd.SetPosition({0, 0, -2});
    crowd.AddComponent<GPUACrowdDriver>();
    auto& spawner = crowd.AddComponent<GPUAnimatorSpawner>();
    spawner.spawnPerVariant = ReadNumber<int>(words, 0, 8);
    Ref<SceneObject>* const variants[] = {&spawner.manVariant01,   &spawner.manVariant02,  &spawner.manVariant03,
                                          &spawner.manVariant04,   &spawner.manVariant05,  &spawner.womanVariant01,
                                          &spawner.womanVariant02, &spawner.womanVariant03};
    for (std::size_t i = 0; i < std::size(variants); ++i) {
        *variants[i] = Resources::LoadTemplate(GetMindlessPath(mindless[i]));
    }
    return "";
}

} // namespace

void RegisterScene() {
    for (const Figure figure : mindless) {
        Resources::RegisterTemplate(GetMindlessPath(figure), [figure](SceneObject& person) {
            Figures::Add(person, figure).controller = nullptr; // nobody chooses what it does
        });
    }
    Scenes::Register({.buildIndex = 95, .name = "people", .build = Build});
    Console::Add("people.look", "X Y Z TO_X TO_Y TO_Z [DEGREES]: moves the camera of the scene people", LookFrom);
    Console::Add("people.crowd", "[COUNT]: more people who walk up and down", AddCrowd);
    Console::Add("people.clips", "[COUNT]: of eight figures so many each, who play any of all clips", ShowClips);
}

} // namespace people

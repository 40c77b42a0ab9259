#include "game/people/passengers/PassengerTemplates.h"

#include "engine/assets/Resources.h"
#include "engine/physics/Layers.h"
#include "engine/render/MeshRenderer.h"
#include "game/foundation/Layers.h"
#include "game/foundation/grid/GridTable.h"
#include "game/people/actions/BoardingActions.h"
#include "game/people/actions/GotoRestRoomAIAction.h"
#include "game/people/actions/LeavingActions.h"
#include "game/people/actions/LeisureActions.h"
#include "game/people/actions/WaitingActions.h"
#include "game/people/boarding/TripWalker.h"
#include "game/people/figures/FigureDriver.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/HeldThings.h"
#include "game/people/passengers/Luggage.h"
#include "game/people/passengers/PassengerSpawnSystem.h"
#include "game/people/places/PlayerPositionGrid.h"
#include "game/traffic/TrafficReach.h"

namespace people {

using engine::Resources;
using engine::SceneObject;

// Other clothes each time that somebody comes.
class FreshClothes : public engine::Component {
    COMPONENT(FreshClothes, Component)

public:
    Figure figure = Figure::Clerk;
    FIELDS(figure)

private:
    void WhenEnabled() { Figures::ChangeClothes(GetObject(), figure); }
};

COMPONENT_CODE(FreshClothes)

namespace {

struct PassengerKind {
    Figure figure;
    float ratio; // how often, beside the others
};

constexpr PassengerKind passengerKinds[] = {
    {Figure::Clerk, 1.2f},       {Figure::Uncle, 1.2f}, {Figure::Sikh, 0.6f},
    {Figure::Lady, 1.4f},        {Figure::Teacher, 1},  {Figure::CollegeGirl, 1},
    {Figure::Grandmother, 0.5f}, {Figure::KurtaMan, 1}, {Figure::Youth, 1.1f}};

std::string GetTemplatePath(Figure figure) { return "People/Passengers/" + std::string(engine::ToText(figure)); }

// A place that follows a bone: what is put below it is carried.
SceneObject& AddHolder(SceneObject& person, HumanBone bone) {
    SceneObject& holder = person.AddChild(std::string(engine::ToText(bone)));
    SocketAttachment& attachment = person.GetComponent<GPUAnimatorInstance>()->attachments.emplace_back();
    attachment.humanBone = bone;
    attachment.attachedObjects = {&holder};
    return holder;
}

template <class Action>
void AddAction(SceneObject& person, const char* id) {
    person.AddComponent<Action>()._actionDefinition = FindActionDefinition(id);
}

// A body, the ways to move it, and hands that carry something.
template <class Kind>
Kind& AddNPC(SceneObject& person, Figure figure) {
    const FigureInfo& info = Figures::GetInfo(figure);
    person.SetLayer(static_cast<int>(foundation::Layer::Passenger));
    Figures::Add(person, figure);
    person.AddComponent<FreshClothes>().figure = figure;
    person.AddComponent<engine::NavAgent>();
    person.AddComponent<TripWalker>();
    person.AddComponent<FigureDriver>();

    auto& npc = person.AddComponent<Kind>();
    npc.gender = info.isWoman ? Gender::Female : Gender::Male;
    npc._walkSpeedMul = npc._runSpeedMul = 1.0f; // feet stand still on the ground
    npc._walkAnimations = {{"Walk", "Walk", info.walkSpeed}};
    npc._runAnimations = {{"Run", "Run", info.runSpeed}};
    npc._rightHandHolder = &AddHolder(person, HumanBone::RightHand);
    npc._leftHandHolder = &AddHolder(person, HumanBone::LeftHand);
    HeldThings::Give(person, figure, {}); // others give food to whoever eats at a stall
    AddAction<IdleAIAction>(person, "Idle");
    return npc;
}

void BuildPassenger(SceneObject& person, Figure figure) {
    auto& passenger = AddNPC<Passenger>(person, figure);
    passenger._idleAnimations = {{"Stand", "Stand", 0},
                                 {"Stand", "StandBored", 0},
                                 {"Stand", "ReadPhone", 0},
                                 {"Stand", "Stand", 0},
                                 {"Stand", "Phone", 0}};
    passenger._spine2 = &AddHolder(person, HumanBone::Chest);
    passenger._rightShoulder = &AddHolder(person, HumanBone::RightUpperArm);

    AddAction<SitingAIAction>(person, "Sitting");
    AddAction<WanderAIAction>(person, "Wander");
    AddAction<WaveHandAIAction>(person, "WaveHand");
    AddAction<LuggageAIAction>(person, "StowLuggage");
    AddAction<GotoDeparturePointAIAction>(person, "GotoDeparturePoint");
    AddAction<GoInsideTheBusAIAction>(person, "GoInsideTheBus");
    AddAction<GoAndSitOnSeatAIAction>(person, "GoAndSitOnSeat");
    AddAction<SittingOnBusAIAction>(person, "SittingOnBus");
    AddAction<FinishTheTripAIAction>(person, "FinishTrip");
    AddAction<GotoRestStopAIAction>(person, "GotoRestStop");
    AddAction<ExitBusAIAction>(person, "ExitBus");
    AddAction<GotoRestRoomAIAction>(person, "UseRestroom");
    AddAction<GoInsideTheBusAIAction>(person, "GoBackToBus");
    AddAction<LuggageAIAction>(person, "FetchLuggage");
    AddAction<GotoFinalDestinationAIAction>(person, "GotoFinalDestination");
}

std::unique_ptr<engine::Object> MakePassengerPool() {
    auto data = std::make_unique<NPCPoolData>();
    data->poolId = "Passengers";
    for (const PassengerKind& kind : passengerKinds) {
        data->npcDatas.push_back(
            {Resources::LoadTemplate(GetTemplatePath(kind.figure))->GetComponent<NPCBase>(), kind.ratio});
    }
    return data;
}

// --- Bystanders ---

// What each bystander does, and with it where he is seen.
enum class Pastime {
    Phone,
    Bench,
    Stroll,
    Meal
};

struct Bystander {
    const char* pool;
    Figure figure;
    Pastime pastime;
};

constexpr Bystander bystanders[] = {
    {standPool, Figure::Youth, Pastime::Phone},       {standPool, Figure::OldGentleman, Pastime::Bench},
    {standPool, Figure::Lady, Pastime::Stroll},       {standPool, Figure::KurtaMan, Pastime::Stroll},
    {standPool, Figure::CollegeGirl, Pastime::Phone}, {restPool, Figure::Clerk, Pastime::Meal},
    {restPool, Figure::Uncle, Pastime::Meal},         {restPool, Figure::Teacher, Pastime::Meal},
    {restPool, Figure::Lady, Pastime::Meal},          {restPool, Figure::KurtaMan, Pastime::Meal},
    {restPool, Figure::Sikh, Pastime::Phone}};

std::string GetTemplatePath(const Bystander& bystander) {
    return std::string(bystander.pool) + "/" + std::string(engine::ToText(bystander.figure));
}

void BuildBystander(SceneObject& person, const Bystander& bystander) {
    auto& npc = AddNPC<NonPassenger>(person, bystander.figure);
    npc._idleAnimations = {{"Stand", "Stand", 0}, {"Stand", "StandBored", 0}};
    if (bystander.pastime == Pastime::Phone) {
        AddAction<UsingMobileAIAction>(person, "TalkOnMobile");
    } else if (bystander.pastime == Pastime::Bench) {
        AddAction<SitingAIAction>(person, "Sitting");
        return; // the whole day
    } else if (bystander.pastime == Pastime::Meal) {
        AddAction<EatAIAction>(person, "Eat");
    }
    AddAction<WanderAIAction>(person, "Wander");
}

std::unique_ptr<engine::Object> MakeBystanderPool(const char* pool) {
    auto data = std::make_unique<NPCPoolData>();
    data->poolId = pool;
    for (const Bystander& bystander : bystanders) {
        if (std::string_view(bystander.pool) == pool) {
            data->npcDatas.push_back(
                {Resources::LoadTemplate(GetTemplatePath(bystander))->GetComponent<NPCBase>(), 1.0f});
        }
    }
    return data;
}

// --- Luggage ---

struct Bag {
    const char* name;
    LuggageType type;
    engine::Vector3 size;  // metres
    engine::Vector3 place; // of its middle, from what carries it
    std::uint32_t color;
    Gender carriedBy = Gender::Male | Gender::Female;
};

constexpr Bag bags[] = {
    {"Travel Bag", LuggageType::HandTravelBag, {0.20f, 0.28f, 0.46f}, {0.05f, -0.22f, 0}, 0x7A2E2A},
    {"Blue Travel Bag", LuggageType::HandTravelBag, {0.18f, 0.26f, 0.42f}, {0.05f, -0.21f, 0}, 0x2C4A78},
    {"Rucksack", LuggageType::ShoulderBag, {0.30f, 0.40f, 0.16f}, {0, 0, -0.055f}, 0x44583A, Gender::Male}};

std::string GetBagPath(const Bag& bag) { return "People/Luggage/" + std::string(bag.name); }
std::string GetStowedPath(const Bag& bag) { return "People/Stowed/" + std::string(bag.name); }

void AddBagModel(SceneObject& object, const Bag& bag) {
    engine::MeshData mesh;
    const engine::Color color = engine::Color::FromHex(bag.color);
    mesh.AddBevelledBox(bag.place, bag.size, 0.035f, color);
    if (bag.type == LuggageType::HandTravelBag) {
        const float top = bag.place.y + bag.size.y * 0.5f;
        const float x = bag.place.x;
        const engine::Vector3 grip[] = {{x, top, -0.11f}, {0, 0.005f, -0.07f}, {0, 0.005f, 0.07f}, {x, top, 0.11f}};
        const float radii[] = {0.010f};
        mesh.AddTube(grip, radii, 5, engine::Color::FromHex(0x2A1E18));
    }
    object.AddComponent<engine::MeshRenderer>().SetMesh(engine::Mesh::Create(std::move(mesh), bag.name),
                                                        engine::Material::Create("lit", "Luggage"));
}

void BuildBag(SceneObject& root, const Bag& bag) {
    auto& luggage = root.AddComponent<Luggage>();
    luggage._luggageType = bag.type;
    luggage._allowedGender = bag.carriedBy;
    AddBagModel(root, bag);
}

std::unique_ptr<engine::Object> MakeLuggagePool() {
    auto data = std::make_unique<LuggagePoolData>();
    for (const Bag& bag : bags) {
        data->luggages.push_back(Resources::LoadTemplate(GetBagPath(bag))->GetComponent<Luggage>());
    }
    return data;
}

} // namespace

SceneObject& AddStowedBag(SceneObject& parent, int kind, engine::Vector3 place) {
    const Bag& bag = bags[static_cast<std::size_t>(kind) % std::size(bags)];
    SceneObject& object = engine::Instantiate(*Resources::LoadTemplate(GetStowedPath(bag)), &parent);
    object.SetLocalPosition(place + engine::Vector3{0, bag.size.y * 0.5f - bag.place.y, 0});
    return object;
}

PassengerSpawnSystem& AddPassengers(SceneObject& place) {
    auto& spawner = place.AddComponent<PassengerSpawnSystem>();
    spawner._poolData = Resources::Load<NPCPoolData>(passengerPool);
    spawner._luggagePoolData = Resources::Load<LuggagePoolData>(luggagePool);
    return spawner;
}

SceneObject& AddWanderPoint(SceneObject& place, engine::Vector3 point) {
    SceneObject& object = place.AddChild("Wander Point");
    object.SetLocalPosition(point);
    object.AddComponent<WanderPoint>();
    return object;
}

void AddBystanders(SceneObject& place, const char* pool, int count, std::span<const engine::Vector3> points) {
    SceneObject& bystanders = place.AddChild("Bystanders");
    bystanders.SetActive(false); // nobody looks for points that aren't there yet
    auto& spawner = bystanders.AddComponent<NonPassengerSpawnSystem>();
    spawner._poolData = Resources::Load<NPCPoolData>(pool);
    spawner._playerPositionGridReference = PlayerPositionGrid::GetPlayers();
    spawner._gridCheckRadius =
        static_cast<int>(traffic::TrafficReach::seenWithin) / foundation::GridTable::cellSize + 1;
    spawner._maxNPCCount = count;
    for (const engine::Vector3 point : points) {
        spawner._spawnpoints.emplace_back(&AddWanderPoint(bystanders, point));
    }
    bystanders.SetActive(true);
}

void RegisterPassengerTemplates() {
    for (const PassengerKind& kind : passengerKinds) {
        Resources::RegisterTemplate(GetTemplatePath(kind.figure),
                                    [figure = kind.figure](SceneObject& root) { BuildPassenger(root, figure); });
    }
    for (const Bystander& bystander : bystanders) {
        Resources::RegisterTemplate(GetTemplatePath(bystander),
                                    [&bystander](SceneObject& root) { BuildBystander(root, bystander); });
    }
    for (const char* pool : {standPool, restPool}) {
        Resources::Register(pool, [pool] { return MakeBystanderPool(pool); });
    }
    Resources::RegisterTemplate(teaGlass, [](SceneObject& root) { HeldThings::PlaceTea(root); });
    for (const Bag& bag : bags) {
        Resources::RegisterTemplate(GetBagPath(bag), [&bag](SceneObject& root) { BuildBag(root, bag); });
        Resources::RegisterTemplate(GetStowedPath(bag), [&bag](SceneObject& root) { AddBagModel(root, bag); });
    }
    Resources::Register(passengerPool, MakePassengerPool);
    Resources::Register(luggagePool, MakeLuggagePool);
    Resources::RegisterTemplate(NPCObjectPool::RESOURCE_PATH, [](SceneObject& root) {
        root.AddComponent<NPCObjectPool>()._poolDatas = {Resources::Load<NPCPoolData>(passengerPool),
                                                         Resources::Load<NPCPoolData>(standPool),
                                                         Resources::Load<NPCPoolData>(restPool)};
    });
}

} // namespace people

#include "game/devtools/proving/ProvingTools.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/devtools/proving/AssignTyres.h"
#include "game/devtools/proving/BusPhysicsDebugPanel.h"
#include "game/devtools/proving/BusStuckDiagnostic.h"
#include "game/devtools/proving/ConfigurableJointRestPose.h"
#include "game/devtools/proving/FabrikIK.h"
#include "game/devtools/proving/Rod.h"
#include "game/devtools/proving/TreeGendrator.h"
#include "game/devtools/proving/VehiclePhysicsProfile.h"
#include "game/devtools/proving/VerletLine.h"
#include "game/vehicle/CameraAngles.h"
#include "game/vehicle/springs/SpringClass.h"
#include "game/vehicle/springs/VisualBodyRoll.h"

#include <cmath>
#include <stdexcept>

using namespace engine;
using vehicle::BodySpring3AxisPositionRotationDelta;
using vehicle::SpringAxis;
using vehicle::SpringClass;
using vehicle::VisualBodyRoll;

namespace devtools {

namespace {

using Words = std::vector<std::string>;

// What one sees of it, which may hang on springs.
SceneObject* FindShell(const SceneObject& bus) {
    SceneObject* shell = bus.FindChild("Body");
    return shell ? shell : bus.FindChild("Body Parent/Body");
}

SceneObject& FindBus() {
    const Ref<VehicleController> bus = Scenes::FindFirst<VehicleController>();
    if (!bus || !FindShell(bus->GetObject()) || !Scenes::FindObject("Proving Tools")) {
        throw std::invalid_argument("it needs the proving ground: bus.drive Capela");
    }
    return bus->GetObject();
}

// --- Physics ---

std::string OpenPanel(const Words& arguments) {
    SceneObject& bus = FindBus();
    if (const auto open = BusPhysicsDebugPanel::GetInstance()) {
        open->GetObject().Destroy();
        return "closed";
    }
    bus.GetOrAddComponent<BusStuckDiagnostic>();
    const bool isDemo = !arguments.empty() && arguments[0] == "bounce";
    BusPhysicsDebugPanel::Add(*Scenes::FindObject("Proving Tools"), !isDemo);
    return "";
}

std::string PlantTrees(const Words& arguments) {
    FindBus();
    if (const auto open = Scenes::FindFirst<TreeGendrator>()) {
        open->GetObject().DestroyNow();
    }
    TreeGendrator& tool = TreeGendrator::Add(*Scenes::FindObject("Proving Tools"));
    if (!arguments.empty()) {
        tool.TreesCountInputField->SetText(arguments[0]);
        tool.SpawnTrees1();
    }
    return "";
}

// As the garage has built the bus; the newer tuning adds a body that rocks.
BusPhysicsEntry Describe(const SceneObject& bus) {
    const VehicleController& vehicle = *bus.GetComponent<VehicleController>();
    BusPhysicsEntry entry;
    entry.busId = bus.GetName();
    entry.mass = bus.GetComponent<Body>()->mass;
    entry.bodyParentMass = 0.2f * entry.mass;
    entry.engineMaxPower = vehicle.engine.maxPower;
    entry.spoolUpTime = vehicle.engine.spoolUpTime;
    entry.revLimiterRPM = vehicle.engine.revLimiterRpm;
    entry.engineLossPercent = vehicle.engine.powerLoss;
    entry.upshiftRPM = vehicle.transmission.GetUpshiftRpm();
    entry.downshiftRPM = vehicle.transmission.GetDownshiftRpm();
    entry.shiftDuration = vehicle.transmission.shiftDuration;
    entry.postShiftBan = vehicle.transmission.postShiftBan;
    entry.finalGearRatio = vehicle.transmission.finalGearRatio;
    return entry;
}

void RockTheBody(BusPhysicsEntry& entry) {
    entry.lowAngularXLimit = -3.0f;
    entry.highAngularXLimit = 3.0f;
    entry.angularZLimit = 5.0f;
    entry.angularXSpring = 90.0f * entry.bodyParentMass;
    entry.angularXDamper = 12.0f * entry.bodyParentMass;
    entry.angularYZSpring = 60.0f * entry.bodyParentMass;
    entry.angularYZDamper = 9.0f * entry.bodyParentMass;
}

// All that one sees of the bus hangs on a body of its own, which stands on springs on the chassis.
void HangBodyOnSprings(SceneObject& bus, float mass) {
    SceneObject& holder = bus.AddChild("Body Parent");
    holder.SetActive(false);
    auto& body = holder.AddComponent<Body>();
    body.mass = mass;
    body.SetCenterOfMass({0, 1.6f, 0});
    body.SetInertia(Vector3{12.0f, 12.0f, 2.0f} * mass);
    auto& joint = holder.AddComponent<ConfigurableJoint>();
    joint.connectedBody = bus.GetComponent<Body>();
    joint.anchor = {0, 0.7f, 0};
    joint.angularXMotion = joint.angularYMotion = joint.angularZMotion = JointMotion::Limited;
    joint.angularXDrive = {.positionSpring = 400.0f * mass, .positionDamper = 40.0f * mass};
    joint.angularYZDrive = joint.angularXDrive;
    bus.FindChild("Body")->SetParent(&holder);
    holder.SetActive(true);
    holder.AddComponent<ConfigurableJointRestPose>();
}

std::string ChoosePhysics(const Words& arguments) {
    SceneObject& bus = FindBus();
    VehiclePhysicsExperiment::SetVariant(arguments.empty() ? "" : arguments[0]);
    Ref<VehiclePhysicsProfileApplier> applier = bus.GetComponent<VehiclePhysicsProfileApplier>();
    if (!applier) {
        BusPhysicsEntry entry = Describe(bus);
        HangBodyOnSprings(bus, entry.bodyParentMass);
        applier = &bus.AddComponent<VehiclePhysicsProfileApplier>();
        applier->controlProfile = &CreateAsset<VehiclePhysicsProfileSO>("Control");
        applier->controlProfile->buses = {entry};
        RockTheBody(entry);
        applier->modifiedProfile = &CreateAsset<VehiclePhysicsProfileSO>("Modified");
        applier->modifiedProfile->variantName = "modified";
        applier->modifiedProfile->buses = {entry};
    }
    applier->Apply();
    return std::string(ToText(VehiclePhysicsExperiment::GetActive()));
}

// --- What only looks so ---

std::string Lean(const Words& /*arguments*/) {
    SceneObject& bus = FindBus();
    FindShell(bus)->GetOrAddComponent<VisualBodyRoll>();
    if (bus.FindChild("Garland")) {
        return "";
    }
    SceneObject& garland = bus.AddChild("Garland");
    constexpr Vector3 fromEyes{-0.5f, 0.3f, 1.1f}; // beside the road that the driver sees
    Ref<SceneObject> eyes;
    bus.GetComponentInChildren<vehicle::CameraAngles>(true)->TryGetCameraTarget(vehicle::CameraAngleEnum::Cabin, eyes);
    garland.SetLocalPosition(bus.InverseTransformPoint(eyes->GetPosition()) + fromEyes);
    SceneObject* link = &garland;
    garland.SetActive(false); // until all of it hangs there
    auto& spring = garland.AddComponent<SpringClass>();
    for (int i = 0; i < 4; ++i) {
        link = &AddRod(link, "Link", {0.03f, 0.10f, 0.03f}, {0, -0.05f, 0},
                       i % 2 ? Color::FromHex(0xF2B632) : Color::FromHex(0xE0532F));
        link->SetLocalPosition({0, i == 0 ? 0.0f : -0.11f, 0});
        spring.axes.push_back({.part = link, .output = SpringAxis::X, .byPosition = SpringAxis::Z});
        spring.axes.push_back({.part = link, .output = SpringAxis::Z, .byRotation = SpringAxis::Y});
    }
    garland.SetActive(true);
    bus.AddComponent<BodySpring3AxisPositionRotationDelta>().parts = {&spring};
    return "";
}

// A rod that trails behind the bus.
class RopeTail : public Component {
    COMPONENT(RopeTail, Component)

public:
    Ref<VerletLine> line;
    Ref<SceneObject> bus;
    FIELDS(line, bus)

private:
    void EachLateFrame() {
        line->_point1->GetObject().SetPosition(bus->TransformPoint({0, 1, -7}));
        GetObject().SetPose(line->GetMiddlePoint(), line->GetRotation());
    }
};

COMPONENT_CODE(RopeTail)

std::string AddRope(const Words& /*arguments*/) {
    SceneObject& bus = FindBus();
    SceneObject& rod = AddRod(nullptr, "Rope", {0.3f, 0.3f, 4.0f}, {}, Color::FromHex(0x9AA3AD));
    auto& line = rod.AddComponent<VerletLine>();
    for (const float behind : {-7.0f, -11.0f}) {
        SceneObject& point = SceneObject::Create("Rope Point");
        point.SetPosition(bus.TransformPoint({0, 1, behind}));
        (behind == -7.0f ? line._point1 : line._point2) = &point.AddComponent<VerletPoint>();
    }
    line.Initialize();
    auto& tail = rod.AddComponent<RopeTail>();
    tail.line = &line;
    tail.bus = &bus;
    return "";
}

// Arms of rods hold the rim of a wheel, which turns to and fro.
class TurningWheel : public Component {
    COMPONENT(TurningWheel, Component)

private:
    void EachFrame() { GetObject().SetLocalEulerAngles({0, 0, 140.0f * std::sin(static_cast<float>(Time::GetNow()))}); }
};

COMPONENT_CODE(TurningWheel)

FabrikIK& AddArmOf(SceneObject& stand, SceneObject& wheel, float side) {
    SceneObject& grip = AddRod(&wheel, "Grip", {0.12f, 0.12f, 0.12f}, {}, Color::FromHex(0xE0532F));
    grip.SetLocalPosition({0.5f * side, 0, 0});
    auto& grips = *stand.GetComponent<SteerPointController>();
    grips.steerPoints.push_back({.point = &grip, .angle = side > 0.0f ? 0.0f : 180.0f});
    SceneObject& upper = AddRod(&stand, "Upper Arm", {0.12f, 0.12f, 0.7f}, {0, 0, 0.35f}, Color::FromHex(0xC58B5A));
    upper.SetLocalPosition({0.4f * side, 1.9f, -0.3f});
    SceneObject& lower = AddRod(&upper, "Lower Arm", {0.1f, 0.1f, 0.7f}, {0, 0, 0.35f}, Color::FromHex(0xD9A06C));
    lower.SetLocalPosition({0, 0, 0.7f});
    SceneObject& hand = AddRod(&lower, "Hand", {0.14f, 0.08f, 0.14f}, {}, Color::FromHex(0xE8B98A));
    hand.SetLocalPosition({0, 0, 0.7f});
    auto& arm = hand.AddComponent<FabrikIK>();
    auto& palm = hand.AddComponent<HandModifier>();
    palm.steering = &wheel;
    palm.sign = side;
    return arm;
}

// Smaller while one looks from the driver's place.
void AddDriver(SceneObject& stand, SteeringIKController& arms) {
    SceneObject& driver = AddRod(&stand, "Driver", {0.5f, 0.8f, 0.3f}, {}, Color::FromHex(0x3E6FA8));
    driver.SetLocalPosition({0, 1.6f, -0.5f});
    arms.player = &driver;
    arms.scaleInsideCabin = Vector3::One() * 0.6f;
    cameras::ICameraControllerHelper& camera = *Scenes::FindFirst<cameras::SimCameraLegacyBridge>();
    cameras::ICameraControllerHelper::CameraChangedEvent listeners = camera.GetOnCameraChanged();
    listeners.Add(&arms, &SteeringIKController::OnCameraChanged);
    camera.SetOnCameraChanged(std::move(listeners));
}

// Shows in which quarter the wheel stands.
void AddQuarterMark(SceneObject& stand, SceneObject& wheel) {
    SceneObject& mark = AddRod(&stand, "Quarter", {0.1f, 0.1f, 0.1f}, {}, Color::FromHex(0xF2B632));
    auto& modifier = mark.AddComponent<TargetModifier>();
    modifier.steerParent = &wheel;
    modifier.points = {Vector3{0.7f, 2.3f, 0.8f}, {0.7f, 0.9f, 0.8f}, {-0.7f, 0.9f, 0.8f}, {-0.7f, 2.3f, 0.8f}};
}

std::string AddArms(const Words& /*arguments*/) {
    const SceneObject& bus = FindBus();
    SceneObject& stand = SceneObject::Create("Driver's Arms");
    stand.SetPose(bus.TransformPoint({-4, 0, 9}), bus.GetRotation());
    SceneObject& wheel = AddRod(&stand, "Wheel", {0.08f, 1.0f, 0.08f}, {}, Color::FromHex(0x2B2F36));
    wheel.SetLocalPosition({0, 1.6f, 0.8f});
    wheel.AddComponent<TurningWheel>();
    auto& grips = stand.AddComponent<SteerPointController>();
    grips.steerParent = &wheel;
    grips.steerRadius = 0.5f;
    auto& arms = stand.AddComponent<SteeringIKController>();
    arms.steering = &wheel;
    arms.followSpeed = 12.0f;
    arms.leftHandIK = &AddArmOf(stand, wheel, -1);
    arms.rightHandIK = &AddArmOf(stand, wheel, 1);
    arms.leftHandDefaultPoint = grips.steerPoints[0].point;
    arms.rightHandDefaultPoint = grips.steerPoints[1].point;
    AddDriver(stand, arms);
    AddQuarterMark(stand, wheel);
    return "";
}

// An axle beside the bus, whose own hubs are what it drives on.
SceneObject& AddAxle(const SceneObject& bus) {
    SceneObject& axle = AddRod(nullptr, "Axle", {2, 0.15f, 0.15f}, {}, Color::FromHex(0x9AA3AD));
    axle.SetPose(bus.TransformPoint({5, 0.5f, 0}), bus.GetRotation());
    for (const float side : {-1.0f, 1.0f}) {
        SceneObject& hub = axle.AddChild("Hub");
        hub.SetLocalPosition({side, 0, 0});
        AddRod(&hub, "Old Tyre", {0.3f, 0.8f, 0.8f}, {}, Color::FromHex(0x2B2F36));
    }
    return axle;
}

void ChangeTyres(AssignTyres& tool, const std::vector<SceneObject*>& hubs, void (AssignTyres::*change)()) {
    tool.wheelsParent.assign(hubs.begin(), hubs.end());
    tool.tyreObject.clear();
    SceneObject& shelf = SceneObject::Create("New Tyres");
    for (SceneObject* hub : hubs) {
        if (hub->GetChildCount() == 0) { // they were taken off
            hub->AddChild("Tyre");
        }
        SceneObject& tyre = AddRod(&shelf, "Tyre", {0.35f, 0.9f, 0.9f}, {}, Color::FromHex(0xE0532F));
        tyre.SetPose(hub->GetPosition(), hub->GetRotation());
        tool.tyreObject.push_back(&tyre);
    }
    (tool.*change)();
    shelf.Destroy();
}

std::string ChooseTyres(const Words& arguments) {
    SceneObject& bus = FindBus();
    const std::string word = arguments.empty() ? "" : arguments[0];
    if (word == "off") {
        for (const Ref<AssignTyres>& tool : Scenes::FindAll<AssignTyres>()) {
            tool->ClearTyreInstances();
        }
    } else if (word == "hubs") {
        SceneObject& axle = AddAxle(bus);
        ChangeTyres(axle.AddComponent<AssignTyres>(), {&axle.GetChild(0), &axle.GetChild(1)},
                    &AssignTyres::AssignTyresToWheelsWithNewParent);
    } else {
        std::vector<SceneObject*> hubs;
        for (const Ref<VehicleWheel>& wheel : bus.GetComponent<VehicleController>()->GetWheels()) {
            hubs.push_back(&wheel->GetObject());
        }
        ChangeTyres(bus.GetOrAddComponent<AssignTyres>(), hubs, &AssignTyres::AssignTyresToWheels);
    }
    return "";
}

} // namespace

void AddProvingCommands() {
    Console::Add("proving.panel", "[bounce]: shows how hard the bus hits, with its friction, or its bounce alone",
                 OpenPanel);
    Console::Add("proving.physics", "control|modified: lets the bus drive with one of two tunings", ChoosePhysics);
    Console::Add("proving.lean", "leans the bus out of its turns, and hangs up a garland", Lean);
    Console::Add("proving.rope", "lets a rod trail behind the bus", AddRope);
    Console::Add("proving.arm", "adds two arms that hold a wheel", AddArms);
    Console::Add("proving.trees", "[NUMBER]: opens a panel that plants trees, to see what they cost", PlantTrees);
    Console::Add("proving.tyres",
                 "[hubs|off]: puts other tyres onto the bus, or onto an axle with new hubs; takes them off again",
                 ChooseTyres);
}

} // namespace devtools

#include "game/garage/damage/DamageHandler.h"

#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleWheel.h"
#include "game/foundation/Layers.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/collisions/VehicleCollisionHandler.h"
#include "game/world/GivesWay.h"

#include <algorithm>

using namespace engine;
using foundation::Layer;

namespace garage {

COMPONENT_CODE(DamageHandler)

void DamageableTruckPart::ApplyDamage(float more) {
    Damage = Clamp01(Damage + more);
    for (const std::unique_ptr<IDamageVisualizer>& visualizer : damageVisualizers) {
        visualizer->SetDamage(Damage);
    }
}

// --- The bus and its parts ---

DamageHandler& DamageHandler::Attach(SceneObject& bus, const std::string& uniqueID) {
    auto& handler = bus.GetOrAddComponent<DamageHandler>();
    handler.Store();
    handler._uniqueID = uniqueID;
    if (handler._parts.empty()) {
        handler.AddParts();
    }
    const auto record = GarageSaveData::TryGetTruckSaveData(uniqueID);
    handler.SetDamages(record ? record->damageDatas : std::vector<DamageData>());
    handler._hasChanged = false;
    return handler;
}

Ref<DamageHandler> DamageHandler::FindLive(const std::string& uniqueID) {
    const std::vector<Ref<DamageHandler>> all = Scenes::FindAll<DamageHandler>();
    const auto found = std::ranges::find_if(all, [&](const auto& handler) { return handler->_uniqueID == uniqueID; });
    return found == all.end() ? nullptr : *found;
}

static std::shared_ptr<Material> FindPaint(const MeshRenderer& body) {
    const auto paint = std::ranges::find_if(body.materials, [](const std::shared_ptr<Material>& material) {
        return material && material->name == "Livery";
    });
    return paint == body.materials.end() ? nullptr : *paint;
}

// From the tail pipe, where the driver sees it from his usual view.
static Ref<Particles> AddSmoke(SceneObject& bus, float back) {
    SceneObject& pipe = bus.AddChild("Engine Smoke");
    pipe.SetLocalPose({0.95f, 0.5f, back}, Quaternion::LookRotation(Vector3{0.25f, 1, -0.35f}));
    auto& smoke = pipe.AddComponent<Particles>();
    smoke.lifetime = 3.5f;
    smoke.speed = 2.3f;
    smoke.spread = 0.2f;
    smoke.gravity = -0.05f; // warm air rises
    smoke.drag = 0.15f;
    smoke.carried = 0.93f; // in the wake of the bus
    smoke.startSize = 0.35f;
    smoke.endSize = 2.0f;
    return &smoke;
}

void DamageHandler::AddParts() {
    SceneObject& bus = GetObject();
    const SceneObject* const body = bus.FindChild("Body");
    const Ref<MeshRenderer> shell = body ? body->GetComponent<MeshRenderer>() : nullptr;
    if (!shell) {
        return;
    }
    _paint = FindPaint(*shell);
    const Bounds box = shell->GetLocalBounds();
    const float side = 1.27f, front = box.GetMax().z - 0.1f, back = box.GetMin().z + 0.1f;
    const float middle = (front + back) * 0.5f;
    DamageableTruckPart& hood = AddPart("Engine", {0, 1.0f, front - 1.5f}, 3.5f);
    auto motor = std::make_unique<DV_TruckEngine>(bus.GetComponent<VehicleController>(), AddSmoke(bus, back - 0.15f));
    _engine = motor.get();
    hood.damageVisualizers.push_back(std::move(motor));
    DamageableTruckPart& gearbox = AddPart("Gearbox", {0, 0.7f, front - 2.6f}, 3.0f); // right behind the engine
    gearbox.isShakenWhole = true;
    gearbox.damageVisualizers.push_back(std::make_unique<DV_TruckGearbox>(bus.GetComponent<VehicleController>()));
    for (const bool isRight : {false, true}) {
        const float x = isRight ? side : -side;
        const std::string name = isRight ? "Right" : "Left";
        // Seen from the other corner, this one is the farthest that a hit can be.
        AddDents(AddPart("Front " + name, {x * -0.7f, 1.0f, front - 0.3f}, 2.4f),
                 {{x * 0.72f, 0.95f, front}, {x, 1.15f, front - 0.75f}});
        AddDents(AddPart("Rear " + name, {x * -0.7f, 1.0f, back + 0.3f}, 2.4f),
                 {{x * 0.6f, 1.1f, back}, {x, 1.0f, back + 1.1f}});
        DamageableTruckPart& flank = AddPart("Side " + name, {-x, 1.0f, middle}, 3.2f);
        AddDents(flank, {{x, 0.95f, middle + 1.2f}, {x, 1.15f, middle - 1.4f}});
        for (const auto& [window, threshold] : {std::pair{3, 0.25f}, {2, 0.45f}, {4, 0.65f}}) {
            AddPane(flank, "Window " + name + " " + std::to_string(window), threshold);
        }
        for (const std::string axle : {"Front ", "Rear "}) {
            if (const SceneObject* wheel = bus.FindChild("Wheel " + axle + name)) {
                DamageableTruckPart& part = AddPart("Wheel " + axle + name, wheel->GetLocalPosition(), 1.3f);
                part.damageVisualizers.push_back(std::make_unique<DV_TruckWheel>(wheel->GetComponent<VehicleWheel>()));
            }
        }
    }
    AddPane(AddPart("Windscreen", {0, 1.0f, front - 1.0f}, 3.0f), "Windscreen", 0.25f);
    AddPane(AddPart("Rear Window", {0, 1.0f, back + 1.0f}, 3.0f), "Rear Window", 0.25f);
}

DamageableTruckPart& DamageHandler::AddPart(std::string id, Vector3 origin, float reach) {
    DamageableTruckPart part;
    part.DamageId = std::move(id);
    part.Origin = origin;
    part.DamageDistanceThreshold = reach;
    return _parts.emplace_back(std::move(part));
}

void DamageHandler::AddDents(DamageableTruckPart& part, std::vector<Vector3> places) {
    if (_paint) {
        const std::size_t first = std::exchange(_dentCount, _dentCount + places.size());
        part.damageVisualizers.push_back(std::make_unique<DV_TruckPartModifier>(_paint, first, std::move(places)));
    }
}

void DamageHandler::AddPane(DamageableTruckPart& part, const std::string& name, float threshold) {
    if (const SceneObject* pane = GetObject().FindChild("Body/" + name)) {
        part.damageVisualizers.push_back(
            std::make_unique<DV_TruckWindow>(pane->GetComponent<MeshRenderer>(), threshold));
    }
}

// --- Crashes ---

void DamageHandler::Enable() {
    _lastCollisionTime = Time::GetNow();
    if (const auto collisions = GetComponent<vehicle::VehicleCollisionHandler>(); collisions && !_isListening) {
        collisions->OnCollisionEnterHandler.Add(this, &DamageHandler::HandleDamage);
        _isListening = true;
    }
}

void DamageHandler::HandleDamage(const Contact& collision) {
    constexpr double collisionTimeout = 0.5;        // seconds in which all that touches is one hit
    constexpr float decelerationThreshold = 0.005f; // m/s
    constexpr float damagePerSpeed = 0.025f;        // for each m/s that the bus loses
    constexpr LayerMask hard = foundation::MaskOf({Layer::Environment, Layer::AIVehicle, Layer::Obstacle,
                                                   Layer::BoundryColliders, Layer::Facility, Layer::MapItem});
    const bool isHard = hard >> collision.otherObject->GetLayer() & 1u; // neither roads nor people dent it
    if (Time::GetNow() < _lastCollisionTime + collisionTimeout || !isHard || collision.points.empty() ||
        collision.relativeVelocity.Length() <= decelerationThreshold ||
        world::GivesWay::IsTrifle(*collision.otherObject)) {
        return;
    }
    if (const auto bus = GetComponent<vehicle::BusController>(); bus && bus->IsStanding()) {
        return; // its owner doesn't pay for what others do to it
    }
    Vector3 point;
    for (const ContactPoint& touch : collision.points) {
        point += touch.point / static_cast<float>(collision.points.size());
    }
    _lastCollisionTime = Time::GetNow();
    const float lostSpeed = vehicle::GetImpact(collision) / GetComponent<Body>()->mass; // m/s
    const Vector3 place = GetObject().InverseTransformPoint(point);
    for (DamageableTruckPart& part : _parts) {
        const float distance = Distance(place, part.Origin);
        if (distance < part.DamageDistanceThreshold) {
            const float share = part.isShakenWhole ? 1.0f : distance / part.DamageDistanceThreshold;
            part.ApplyDamage(damagePerSpeed * lostSpeed * share);
        }
    }
    _hasChanged = true;
}

void DamageHandler::EachFrame() {
    if (_engine) {
        _engine->Smoke();
    }
}

// --- What is kept ---

void DamageHandler::ChangeAll(float more) {
    for (DamageableTruckPart& part : _parts) {
        part.ApplyDamage(more);
    }
    _hasChanged = true;
}

std::vector<DamageData> DamageHandler::GetDamages() const {
    std::vector<DamageData> damages;
    for (const DamageableTruckPart& part : _parts) {
        if (part.Damage > 0.0f) {
            damages.push_back({part.DamageId, part.Damage});
        }
    }
    return damages;
}

void DamageHandler::SetDamages(const std::vector<DamageData>& damages) {
    for (DamageableTruckPart& part : _parts) {
        const auto stored = std::ranges::find(damages, part.DamageId, &DamageData::DamageId);
        part.Damage = 0.0f;
        part.ApplyDamage(stored == damages.end() ? 0.0f : stored->Damage);
    }
    _hasChanged = true;
}

void DamageHandler::Store() {
    const auto record = std::exchange(_hasChanged, false) ? GarageSaveData::TryGetTruckSaveData(_uniqueID) : nullptr;
    if (record) {
        record->damageDatas = GetDamages();
        GarageSaveData::Save();
    }
}

} // namespace garage

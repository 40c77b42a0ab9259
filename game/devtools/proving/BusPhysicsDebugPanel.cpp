/*
 * Shows how hard the bus hits things and how fast it comes away, with sliders for the physics
 * behind it. EachFrame looks for a vehicle until there is one; ResolveVehicle then gives its
 * colliders one shared material and its bodies a relay. A relay turns a contact into two speeds
 * for ReportImpact, which starts a countdown, and EachPhysicsStep reads the rebound when that runs
 * out. The sliders write straight into the shared material or the global bounce threshold.
 * WhenDestroyed puts back the threshold and the colliders' own materials.
 */
#include "game/devtools/proving/BusPhysicsDebugPanel.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Scene.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <functional>

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(BusPhysicsDebugPanel)
COMPONENT_CODE(BusPhysicsImpactRelay)

static void AddValue(SceneObject& panel, const char* name, const char* unit, float most, float value,
                     const std::function<void(float)>& use) {
    Label& text = AddText(panel, "", TextKind::Small);
    const auto show = [&text, name, unit](float shown) { text.SetText(Format("{0}: {1:F2}{2}", name, shown, unit)); };
    // Only the label gets the starting value; use isn't called before the slider moves. Whoever
    // adds a value must have set it already.
    show(value);
    AddSlider(panel, 0.0f, most, value).OnChanged.Add(&text, [show, use](float changed) {
        use(changed);
        show(changed);
    });
}

BusPhysicsDebugPanel& BusPhysicsDebugPanel::Add(SceneObject& screen, bool withFriction) {
    constexpr float defaultThreshold = 2.0f; // m/s
    constexpr float defaultFriction = 0.05f;
    SceneObject& paper = AddPanel(screen, "Bus Physics", PanelKind::Card).GetObject();
    RectTransform& rect = *paper.GetComponent<RectTransform>();
    rect.SetAnchors({0, 0.5f}, {0, 0.5f});
    rect.SetPivot({0, 0.5f});
    rect.SetSize({480, withFriction ? 900.0f : 620.0f});
    rect.SetAnchoredPosition({30, 0});
    LinearLayout& column = paper.AddComponent<LinearLayout>();
    column.padding = {30, 30, 30, 30};
    column.spacing = 8;
    auto& panel = paper.AddComponent<BusPhysicsDebugPanel>();
    panel._busName = &AddHeading(paper, "-");
    panel._speed = &AddText(paper, "Speed: -");
    panel._impactBar = &AddProgressBar(paper, colors::leaf);
    panel._impact = &AddText(paper, "");
    panel._rebound = &AddText(paper, "");
    panel._verdict = &AddText(paper, "", TextKind::Small);
    // Must be read before the threshold is changed below, since WhenDestroyed returns to it.
    panel._usualThreshold = Physics::GetBounceThreshold();
    panel._runtimeMaterial = std::make_shared<PhysicsMaterial>();
    // The sliders keep this reference, so the panel has to hold the material as long as they can
    // be moved.
    PhysicsMaterial& material = *panel._runtimeMaterial;
    material.staticFriction = material.dynamicFriction = defaultFriction;
    material.frictionCombine = FrictionCombine::Minimum; // or walls would hold it all the same
    AddValue(paper, "Bounciness", "", 1.0f, 0.0f, [&material](float value) { material.bounciness = value; });
    if (withFriction) {
        Physics::SetBounceThreshold(defaultThreshold);
        AddValue(paper, "Bounce Threshold", " m/s", 5.0f, defaultThreshold, &Physics::SetBounceThreshold);
        AddValue(paper, "Dynamic Friction", "", 1.0f, defaultFriction,
                 [&material](float value) { material.dynamicFriction = value; });
        AddValue(paper, "Static Friction", "", 1.0f, defaultFriction,
                 [&material](float value) { material.staticFriction = value; });
    }
    LinearLayout& buttons = AddRow(paper, smallGap);
    AddButton(buttons.GetObject(), "Clear", ButtonKind::Quiet)
        .OnClicked.Add(&panel, &BusPhysicsDebugPanel::ClearReadings);
    AddButton(buttons.GetObject(), "Reset bus", ButtonKind::Info)
        .OnClicked.Add(&panel, &BusPhysicsDebugPanel::ResetBus);
    if (!withFriction) { // the bounce is best seen from all sides
        Button& view = AddButton(paper, "360 Cam", ButtonKind::Dark);
        // The closure itself remembers which view is on. The button names the one that the next
        // click brings.
        view.OnClicked.Add(&panel, [&view, isAround = false]() mutable {
            isAround = !isAround;
            std::string unused;
            Console::Run(isAround ? "camera.view Orbit" : "camera.view Chase", unused);
            view.GetObject().GetComponentInChildren<Label>()->SetText(isAround ? "Chase Cam" : "360 Cam");
        });
    }
    // Writes into the labels, so it must come after all of them are made.
    panel.ClearReadings();
    return panel;
}

void BusPhysicsDebugPanel::WhenDestroyed() {
    Physics::SetBounceThreshold(_usualThreshold); // it holds for everybody
    for (const auto& [collider, material] : _usualMaterials) {
        // Some colliders may have gone before the panel does.
        if (collider) {
            collider->material = material;
        }
    }
}

// --- The bus ---

void BusPhysicsDebugPanel::ResolveVehicle() {
    // Cheap on all frames after the first find. Should the vehicle go, the reference is empty and
    // the search starts again.
    if (_activeVehicle) {
        return;
    }
    _activeVehicle = Scenes::FindFirst<VehicleController>();
    if (!_activeVehicle) {
        return;
    }
    SceneObject& bus = _activeVehicle->GetObject();
    // The pose at the moment of finding is the one ResetBus goes back to.
    _startPosition = bus.GetPosition();
    _startRotation = bus.GetRotation();
    _busName->SetText(bus.GetName());
    for (const Ref<Collider>& collider : bus.GetComponentsInChildren<Collider>(true)) {
        // Puts the shared material in and notes the collider's own one in the same step.
        _usualMaterials.emplace_back(collider, std::exchange(collider->material, _runtimeMaterial));
    }
    for (const Ref<Body>& body : bus.GetComponentsInChildren<Body>(true)) {
        // A bus that has a relay from an earlier panel gets no second one, which would report each
        // contact twice.
        body->GetObject().GetOrAddComponent<BusPhysicsImpactRelay>();
    }
}

void BusPhysicsDebugPanel::ResetBus() {
    if (_activeVehicle) {
        const Ref<Body> body = _activeVehicle->GetComponent<Body>();
        body->Teleport(_startPosition, _startRotation);
        // Both speeds are cleared, or the bus would drive and spin on from its starting place.
        body->SetVelocity({});
        body->SetAngularVelocity({});
    }
    ClearReadings();
}

// --- Its readings ---

void BusPhysicsDebugPanel::ReportImpact(float impactSpeed, float normalSpeed) {
    constexpr float maxImpactSpeed = 20.0f; // fills the bar
    // Only the speed straight into the surface counts. With a threshold of 2, a normal speed of 3
    // says BOUNCE and 1.5 says NO BOUNCE, however fast the bus slides along.
    const bool bounces = normalSpeed > Physics::GetBounceThreshold();
    _verdict->SetText(Format("Normal: {0:F2} m/s  vs  {1:F2}   {2}", normalSpeed, Physics::GetBounceThreshold(),
                             bounces ? "BOUNCE" : "NO BOUNCE"));
    _verdict->SetColor(bounces ? colors::leaf : colors::berry);
    _impact->SetText(Format("Impact: {0:F1} m/s  ({1:F0} km/h)", impactSpeed, impactSpeed * 3.6f));
    _lastImpactSpeed = impactSpeed;
    // A further contact starts the count again, so the rebound is measured after the last one.
    _reboundCountdown = 3;
    // A weaker hit doesn't pull the bar down: 10 m/s fills half of it, and 4 m/s just after
    // changes nothing while it stands above a fifth.
    _meter = std::max(_meter, Clamp01(impactSpeed / maxImpactSpeed));
}

void BusPhysicsDebugPanel::ClearReadings() {
    _meter = 0.0f;
    // Below 1 no rebound is awaited.
    _reboundCountdown = -1;
    _impact->SetText("Impact: -");
    _rebound->SetText("Rebound: -");
    _verdict->SetText("Normal: -");
    _verdict->SetColor(colors::ink);
}

void BusPhysicsDebugPanel::EachPhysicsStep() {
    // Counts 3, 2, 1, 0 and goes on at the third step only, when the bus has had time to come
    // away. The first test keeps it from counting below 0.
    if (_reboundCountdown < 1 || --_reboundCountdown > 0 || !_activeVehicle) {
        return;
    }
    const float speed = _activeVehicle->GetComponent<Body>()->GetVelocity().Length();
    // Leaving at 4 m/s after an impact of 10 gives 40%. An impact near zero gives 0 instead of a
    // division by it.
    const float share = _lastImpactSpeed > 0.01f ? speed / _lastImpactSpeed * 100.0f : 0.0f;
    _rebound->SetText(Format("Rebound: {0:F1} m/s  ({1:F0}%)", speed, share));
}

void BusPhysicsDebugPanel::EachFrame() {
    constexpr float decayPerSecond = 0.8f;
    ResolveVehicle();
    // A full bar is empty after 1.25 seconds.
    _meter = std::max(0.0f, _meter - decayPerSecond * Time::GetDelta());
    _impactBar->SetFillAmount(_meter);
    // Two blends that meet in the middle: 0.25 is halfway from leaf to sun, 0.75 halfway from sun
    // to berry, and 0.5 is pure sun in both.
    _impactBar->SetColor(_meter < 0.5f ? Lerp(colors::leaf, colors::sun, 2.0f * _meter)
                                       : Lerp(colors::sun, colors::berry, 2.0f * _meter - 1.0f));
    if (_activeVehicle) {
        const float speed = _activeVehicle->GetComponent<Body>()->GetVelocity().Length();
        _speed->SetText(Format("Speed: {0:F0} km/h", speed * 3.6f));
    }
}

void BusPhysicsImpactRelay::WhenTouched(const Contact& contact) {
    constexpr float MIN_REPORT_SPEED = 0.2f; // m/s
    const float impact = contact.relativeVelocity.Length();
    // Relays stay on the bus when the panel is gone and then do nothing.
    if (impact < MIN_REPORT_SPEED || !BusPhysicsDebugPanel::GetInstance()) {
        return;
    }
    Vector3 normal;
    for (const ContactPoint& point : contact.points) {
        normal += point.normal;
    }
    // The contact points' normals are summed into one direction. Where they cancel out it stays
    // zero, and so does the normal speed.
    normal = normal.Length() > 1e-5f ? normal.Normalized() : Vector3::Zero();
    // The sign is dropped, so it doesn't matter which way the normal points. A relative velocity
    // of (3, 0, 4) against a normal of (1, 0, 0) reports an impact of 5 and a normal speed of 3.
    BusPhysicsDebugPanel::GetInstance()->ReportImpact(impact, std::abs(Dot(normal, contact.relativeVelocity)));
}

} // namespace devtools

#include "game/devtools/proving/BusStuckDiagnostic.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "game/foundation/Layers.h"

#include <cmath>

using namespace engine;

namespace devtools {

COMPONENT_CODE(BusStuckDiagnostic)

static std::string Print(Vector3 v) { return Format("({0:F2}, {1:F2}, {2:F2})", v.x, v.y, v.z); }

void BusStuckDiagnostic::Note(const Contact& contact) {
    if (contact.points.empty() || !contact.otherCollider) {
        return;
    }
    Vector3 normal;
    float height = 0.0f;
    for (const ContactPoint& point : contact.points) {
        normal += point.normal;
        height += point.point.y / static_cast<float>(contact.points.size());
    }
    normal = normal.Length() > 1e-5f ? normal.Normalized() : Vector3::Zero();
    const Collider& other = *contact.otherCollider;
    const SceneObject* parent = other.GetObject().GetParent();
    const bool isBox = other.GetType().name == "BoxCollider", isMesh = other.GetType().name == "MeshCollider";
    _contacts.push_back(
        {Format("{0}/{1}\n          type={2}{3}\n          layer={4}  material={5}\n"
                "          normal={6}  normal.y={7:F3}  contactY={8:F2}",
                parent ? parent->GetName() : "-", other.GetObject().GetName(), other.GetType().name,
                isBox    ? "  <== PRIMITIVE BOX (no edges possible)"
                : isMesh ? "  <== mesh (has internal edges)"
                         : "",
                ToText(static_cast<foundation::Layer>(other.GetObject().GetLayer())),
                other.material ? "its own" : "NONE (default 0.6 friction)", Print(normal), normal.y, height)});
}

void BusStuckDiagnostic::EachPhysicsStep() {
    const Vector3 velocity = GetComponent<Body>()->GetVelocity();
    const double now = Time::GetNow();
    const auto isReady = [&] { return now > _lastLog + logCooldown; };
    if (velocity.y - _prevVelY > upwardSpike && isReady()) {
        Report("UPWARD LAUNCH", Format("velY {0:F2} -> {1:F2}", _prevVelY, velocity.y));
    }
    const float planar = std::hypot(velocity.x, velocity.z);
    if (planar >= stuckSpeed || _contacts.empty()) {
        _slowSince = -1.0;
    } else if (_slowSince < 0.0) {
        _slowSince = now;
    } else if (now - _slowSince > stuckDuration && isReady()) {
        Report("STUCK", Format("planar speed {0:F2} m/s for {1}s while touching something", planar, stuckDuration));
    }
    if (alsoLogEveryContact && !_contacts.empty() && isReady()) {
        Report("CONTACT", Format("speed {0:F2}", planar));
    }
    _prevVelY = velocity.y;
    _contacts.clear();
}

void BusStuckDiagnostic::Report(std::string_view kind, const std::string& headline) {
    const Body& body = *GetComponent<Body>();
    std::string text = Format("========== {0} ==========\n   body     : {1} (mass {2})\n   {3}\n   velocity : {4}",
                              kind, GetObject().GetName(), body.mass, headline, Print(body.GetVelocity()));
    text += _contacts.empty() ? "\n   contacts : NONE - not a collision. Script or joint."
                              : Format("\n   contacts : {0}", _contacts.size());
    for (std::size_t i = 0; i < _contacts.size(); ++i) {
        text += Format("\n      [{0}] {1}", i, _contacts[i].text);
    }
    Log::Info(text);
    _lastLog = Time::GetNow();
}

} // namespace devtools

#include "game/people/animals/CowAIController.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"

#include <algorithm>
#include <cmath>

namespace people {

using namespace engine;

COMPONENT_CODE(CowAIController)

float CowAIController::GetAnimationLength(CowMotion motion) {
    constexpr float seconds[] = {4.0f, 1.6f, 7.0f, 5.0f};
    return seconds[static_cast<int>(motion)];
}

// --- What it does ---

void CowAIController::SetTarget(Vector3 point) {
    destinationPoint = point;
    StopRoutine(_doing);
    _doing = StartRoutine(MoveToDestination());
}

Routine CowAIController::MoveToDestination() {
    const float reached = room + 0.1f; // metres; another one may stand there
    co_await NextFrame();
    _motion = CowMotion::Walking;
    while (Distance(GetObject().GetPosition(), destinationPoint) > reached) {
        Step();
        co_await NextFrame();
    }
    _motion = CowMotion::Idle;
    co_await Seconds(GetAnimationLength(_motion));
    _motion = CowMotion::Eating;
    co_await Seconds(GetAnimationLength(_motion) * static_cast<float>(Random::Shared().Range(1, 4)));
    _motion = CowMotion::Idle;
    co_await Seconds(GetAnimationLength(_motion));
    OnDestinationReached.Raise(*this);
}

// Straight to its place, but round the others of its herd.
Vector3 CowAIController::GetWay() const {
    const float heed = room + 1.5f; // metres
    const SceneObject& self = GetObject();
    const SceneObject& herd = *self.GetParent();
    Vector3 way = Flat(destinationPoint - self.GetPosition()).Normalized();
    for (int i = 0; i < herd.GetChildCount(); ++i) {
        const Vector3 away = Flat(self.GetPosition() - herd.GetChild(i).GetPosition());
        const float distance = away.Length();
        if (distance < heed && Dot(away, way) < 0.0f) {
            const Vector3 aside = Vector3{away.z, 0, -away.x} / distance;
            const Vector3 round = Dot(aside, way) < 0.0f ? aside * -1.0f : aside;
            const Vector3 back = away * std::max(room / distance - 1.0f, 0.0f); // it has come too close
            way = Lerp(way, round + back, InverseLerp(heed, room, distance)).Normalized();
        }
    }
    return way;
}

void CowAIController::Step() {
    constexpr float above = 5.0f, turning = 1.2f; // metres and 1/s
    SceneObject& self = GetObject();
    const Quaternion wanted = Quaternion::LookRotation(GetWay());
    const Quaternion facing = Slerp(self.GetRotation(), wanted, Clamp01(turning * Time::GetDelta()));
    Vector3 place = self.GetPosition() + facing * Vector3::Forward() * (speed * Time::GetDelta());
    Hit ground;
    if (Physics::Raycast({place + Vector3{0, above, 0}, {0, -1, 0}}, 2 * above, ground,
                         {.layers = foundation::groundLayers})) {
        place.y = destinationPoint.y = ground.point.y;
    }
    self.SetPose(place, facing);
}

void CowAIController::HearHorn(Vector3 from) {
    constexpr float hearing = 150.0f; // metres
    constexpr int enough = 7;
    if (Distance(from, GetObject().GetPosition()) < hearing && ++_noOfHornCount >= enough) {
        _noOfHornCount = 0;
        LetsDance();
    }
}

void CowAIController::LetsDance() {
    StopRoutine(_doing);
    _doing = StartRoutine(Dance());
}

Routine CowAIController::Dance() {
    co_await NextFrame();
    _motion = CowMotion::Dancing;
    co_await Seconds(GetAnimationLength(_motion));
    SetTarget(destinationPoint);
}

// --- What it looks like ---

void CowAIController::EachFrame() {
    const float delta = Time::GetDelta();
    const auto fade = [&](float& share, CowMotion motion) {
        share = MoveTowards(share, _motion == motion ? 1.0f : 0.0f, 1.2f * delta);
    };
    fade(_walking, CowMotion::Walking);
    fade(_eating, CowMotion::Eating);
    fade(_dancing, CowMotion::Dancing);
    _time += delta;
    Pose();
}

void CowAIController::Pose() {
    constexpr float stride = 19.0f, graze = 68.0f; // degrees
    const float step = _time * 2 * pi / GetAnimationLength(CowMotion::Walking);
    const float beat = std::sin(_time * 9.0f) * _dancing;
    constexpr float phases[] = {0.0f, pi, 1.5f * pi, 0.5f * pi}; // one leg after the other
    for (std::size_t i = 0; i < parts.legs.size(); ++i) {
        const float swing = std::sin(step + phases[i]) * stride * _walking + (i % 2 == 0 ? beat : -beat) * 16;
        parts.legs[i]->SetLocalEulerAngles({swing, 0, 0});
    }
    const float bite = std::sin(_time * 2.6f) * 5 * _eating;
    const float nod = std::sin(_time * 0.9f) * 3 + std::sin(2 * step) * 2 * _walking;
    const float look = std::sin(_time * 0.37f) * 24 * (1 - _walking) * (1 - _eating);
    parts.head->SetLocalEulerAngles({graze * _eating + bite + nod + 12 * beat, look + 15 * beat, 0});
    parts.tail->SetLocalEulerAngles({0, 0, std::sin(_time * 1.7f) * 14 + 20 * beat});
    parts.body->SetLocalPose({0, 0.05f * std::fabs(beat), 0}, Quaternion::Euler(0, 0, 4 * beat));
}

} // namespace people

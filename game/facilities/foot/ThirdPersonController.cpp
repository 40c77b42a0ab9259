/*
 * Moves the player's figure by what stick or keys ask for, and keeps him on the ground and out of
 * walls and people. In a frame it turns him and sets his pace, notes who is near, then tries a
 * step straight on and up to six turned aside. Slide bends a step along walls, and TryGo takes the
 * first that ends on permitted ground. The time he has been held up carries over between frames
 * and narrows the room he keeps from others.
 */
#include "game/facilities/foot/ThirdPersonController.h"

#include "engine/core/Time.h"
#include "engine/maths/Flat.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/OnFoot.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/people/boarding/QueueResolver.h"
#include "game/people/boarding/TripWalker.h"

#include <algorithm>

using namespace engine;
using foundation::Layer;

namespace facilities {

COMPONENT_CODE(ThirdPersonController)

static constexpr float touching = 0.38f; // metres from him to somebody else

void ThirdPersonController::WhenCreated() { OnFoot::Add(GetObject(), *this); }

void ThirdPersonController::WhenDestroyed() { OnFoot::Remove(GetObject()); }

void ThirdPersonController::SetOut(Vector3 position, Quaternion rotation) {
    bool isCarriageway = false;
    Vector3 ground = position;
    TryFindGround(position, ground, isCarriageway);
    GetObject().SetPose(ground, rotation);
    _start = ground;
    _velocity = {};
}

void ThirdPersonController::LookAt(Vector3 point) {
    const Vector3 way = point - GetObject().GetPosition();
    GetObject().SetRotation(Quaternion::LookRotation(Flat(way)));
}

Vector3 ThirdPersonController::GetWish() const {
    const Vector3 ahead = view ? view->GetForward() : Vector3::Forward();
    const Vector3 forward = Flat(ahead).Normalized();
    const Vector3 right{forward.z, 0.0f, -forward.x};
    const Vector3 wish = right * move.x + forward * move.y;
    const float length = wish.Length();
    // Only a wish longer than 1 is cut: two keys at once, 1.41 long, give full speed and no more,
    // while a stick pushed half-way gives half.
    return wish * ((sprint ? runSpeed : walkSpeed) / std::max(length, 1.0f));
}

// Along what he runs into.
Vector3 ThirdPersonController::Slide(Vector3 step) const {
    constexpr float chest = 1.0f, skin = 0.05f; // metres
    constexpr LayerMask solid =
        foundation::MaskOf({Layer::Default, Layer::Environment, Layer::Obstacle, Layer::BoundryColliders,
                            Layer::Facility, Layer::AIVehicle, Layer::Player});
    for (int tries = 0; tries < 2 && step.Length() > 0.0f; ++tries) {
        Hit hit;
        if (!Physics::SphereCast(GetObject().GetPosition() + Vector3{0, chest, 0}, radius, step.Normalized(),
                                 step.Length() + skin, hit, {.layers = solid})) {
            return step;
        }
        const Vector3 wall = Flat(hit.normal).Normalized();
        // Takes out only the part that leads into the wall: a step of (0.1, 0, 0.1) against a
        // normal of (-1, 0, 0) becomes (0, 0, 0.1). The second try casts that one; if it is
        // blocked too, as in a corner, he gets no step at all.
        step = step - wall * std::min(Dot(step, wall), 0.0f);
    }
    return {};
}

bool ThirdPersonController::TryFindGround(Vector3 place, Vector3& ground, bool& isCarriageway) const {
    constexpr float deepestStep = 1.5f; // metres
    Hit hit;
    // Starting above his feet finds kerbs up to highestStep; downwards it reaches 1.5 metres below
    // them.
    const Ray down{place + Vector3{0, highestStep, 0}, -Vector3::Up()};
    if (!Physics::Raycast(down, highestStep + deepestStep, hit, {.layers = foundation::groundLayers})) {
        return false;
    }
    ground = hit.point;
    isCarriageway = hit.collider->GetObject().GetTag() == foundation::carriagewayTag;
    return true;
}

std::optional<Vector3> ThirdPersonController::FindGroundBeside(Vector3 way) const {
    constexpr float level = 0.05f; // metres
    const Vector3 place = GetObject().GetPosition();
    Vector3 ground;
    bool isCarriageway = false;
    // Slide gives back the very same step only when nothing is in the way.
    const bool isReached = Slide(way) == way && TryFindGround(place + way, ground, isCarriageway);
    return isReached && !isCarriageway && std::fabs(ground.y - place.y) < level ? std::optional(ground) : std::nullopt;
}

void ThirdPersonController::LookAround() {
    constexpr float soon = 0.8f; // seconds
    const SceneObject& self = GetObject();
    _others = people::TripWalker::FindPlacesAhead(self, soon);
    for (const OnFoot::Person& other : OnFoot::GetAll()) {
        if (other.who != &self && dynamic_cast<const NavAgent*>(other.mover) &&
            AreOnSameGround(other.place.y, self.GetPosition().y)) {
            _others.push_back(other.place);
        }
    }
}

// Metres that he keeps from others. Who is hemmed in squeezes between them until he is out of the crowd.
float ThirdPersonController::GetRoom() const {
    constexpr float shoulders = 0.2f;                     // metres
    constexpr float patience = 0.3f, longPatience = 1.0f; // seconds
    return _heldUp < patience ? touching : _heldUp < longPatience ? shoulders : 0.0f;
}

bool ThirdPersonController::IsTaken(Vector3 next) const {
    const float room = GetRoom();
    const Vector3 place = GetObject().GetPosition();
    return std::ranges::any_of(_others, [&](Vector3 other) {
        // A step is refused only if it also brings him nearer: with somebody 0.3 metres away he
        // may go to 0.32 but not to 0.28, so he can still get away.
        const float distance = Flat(next - other).Length();
        return distance < room && distance < Flat(place - other).Length();
    });
}

bool ThirdPersonController::IsAmongOthers() const {
    const Vector3 place = GetObject().GetPosition();
    return std::ranges::any_of(_others, [=](Vector3 other) { return Flat(place - other).Length() < touching; });
}

// Ahead only, and the slower the more he has yet to turn: nobody glides sideways, but along kerbs and walls.
void ThirdPersonController::TurnAndSpeedUp(float seconds) {
    SceneObject& self = GetObject();
    const Vector3 wish = GetWish();
    people::QueueResolver::FaceTowards(self, self.GetPosition() + wish, seconds);
    const Vector3 ahead = self.GetForward();
    // A wish 60 degrees off gives half the pace and one at 90 or more gives none, so he slows down
    // while he turns.
    const float pace = std::max(Dot(wish, ahead), 0.0f);
    _velocity = ahead * MoveTowards(_velocity.Length(), pace, acceleration * seconds);
}

void ThirdPersonController::EachFrame() {
    const float seconds = Time::GetDelta();
    TurnAndSpeedUp(seconds);
    if (_velocity.Length() < 0.01f || seconds <= 0.0f) {
        return;
    }
    const Vector3 place = GetObject().GetPosition();
    Vector3 here = place;
    bool isOnRoad = false;
    TryFindGround(place, here, isOnRoad);
    LookAround();
    for (const float turn : {0.0f, 25.0f, -25.0f, 50.0f, -50.0f, 75.0f, -75.0f}) {
        const Quaternion aside = Quaternion::Euler(0, turn * _side, 0);
        if (TryGo(place + Slide(aside * _velocity * (seconds * std::cos(turn * degreesToRadians))), isOnRoad)) {
            // Success on the other side swaps the sides, so the next frame tries that one first
            // and he doesn't waver.
            _side = turn < 0.0f ? -_side : _side;
            // Kept while he is still within touching distance, or the full room would come back in
            // the middle of the crowd.
            _heldUp = IsAmongOthers() ? _heldUp : 0.0f;
            return;
        }
    }
    _heldUp += seconds;
    _velocity = {};
}

bool ThirdPersonController::TryGo(Vector3 next, bool isOnRoad) {
    const Vector3 place = GetObject().GetPosition();
    Vector3 ground = next;
    bool leadsOntoRoad = false;
    // Who is already beyond the limit may move as long as he gets no farther: with 50 allowed and
    // 60 reached, 59 is accepted and 61 isn't.
    const bool isTooFar = Distance(next, _start) > std::max(farthestAway, Distance(place, _start));
    // He can walk on along a carriageway but not step onto one from elsewhere. A step of no length
    // counts as failed, so that the next turn is tried.
    if (next == place || isTooFar || IsTaken(next) || !TryFindGround(next, ground, leadsOntoRoad) ||
        (leadsOntoRoad && !isOnRoad)) {
        return false;
    }
    GetObject().SetPosition(ground);
    return true;
}

} // namespace facilities

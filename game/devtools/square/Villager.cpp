/*
 * Walks a person over the square in a straight line and lets his body bob with the distance
 * covered. WalkTo just notes the goal; EachFrame then takes a step each frame until the goal is
 * within reach, which HasArrived reports.
 */
#include "game/devtools/square/Villager.h"

#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "game/devtools/square/Needs.h"

namespace devtools {

using namespace engine;

COMPONENT_CODE(Villager)
COMPONENT_CODE(VillagerEntity)

void Villager::WhenStarted() {
    foundation::AIContext& context = CreateContext();
    // Set before the controller starts, as the actions look the needs up in this context in
    // Initialize.
    context.Set(std::make_shared<Needs>(context));
    InitializeUtilityAIController();
}

void Villager::WalkTo(Vector3 destination, float reach) {
    _destination = destination;
    _reach = reach;
    _isWalking = true;
}

void Villager::SetClothes(Color color) { body->GetComponent<MeshRenderer>()->tint = color; }

void Villager::EachFrame() {
    if (!_isWalking) {
        return;
    }
    const Vector3 way = _destination - GetObject().GetPosition();
    const float step = walkingSpeed * Time::GetDelta();
    // The coming step counts as reach, so he never oversteps: with a reach of 0.5 and a step of
    // 0.026 he halts at 0.526 or less.
    if (way.Length() <= _reach + step) {
        _isWalking = false;
        return;
    }
    const Quaternion facing = Quaternion::LookRotation(way);
    GetObject().SetPose(GetObject().GetPosition() + way.Normalized() * step,
                        Slerp(GetObject().GetRotation(), facing, 8.0f * Time::GetDelta()));
    _walked += step;
    Sway();
}

void Villager::Sway() {
    constexpr float stepLength = 0.7f; // metres
    // Half a sine wave for each step: at 0.35 m the phase is 1, at 1.05 m it is -1. The body rises
    // 5 cm both times, but leans 5 degrees to opposite sides.
    const float phase = std::sin(_walked / stepLength * pi);
    body->SetLocalPosition({0, 0.05f * std::abs(phase), 0});
    body->SetLocalEulerAngles({0, 0, 5.0f * phase});
}

} // namespace devtools

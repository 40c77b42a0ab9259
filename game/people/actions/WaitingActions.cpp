#include "game/people/actions/WaitingActions.h"

#include "engine/animation/Tween.h"
#include "engine/core/Random.h"
#include "engine/maths/Flat.h"
#include "engine/maths/Maths.h"
#include "engine/navigation/OnFoot.h"
#include "engine/render/Camera.h"
#include "game/people/boarding/QueueResolver.h"
#include "game/people/figures/Figures.h"
#include "game/people/figures/Motions.h"
#include "game/people/passengers/Movers.h"
#include "game/traffic/tiles/SignalHead.h"

namespace people {

using engine::Vector3;
using foundation::AIContext;

COMPONENT_CODE(IdleAIAction)
COMPONENT_CODE(SitingAIAction)
COMPONENT_CODE(WaveHandAIAction)

// --- On a bench ---

bool SitingAIAction::StartAction(AIContext& context) {
    const int searchRadius = _agent ? 3 : 1; // cells
    constexpr float room = 0.5f;             // metres, before a seat
    const engine::Ref<GridEntityElement> here = context.TryGet<GridEntityElement>();
    if (!here || IsBusBoarding(context)) {
        return false;
    }
    _sitPoint = GridData::TryGetNearestEntity<SitPoint>(
        *here,
        [&](const SitPoint& point) {
            return point.IsSlotAvailable(this) && engine::OnFoot::IsFree(point.GetTargetPosition(), room) &&
                   MoverExtension::CanWalkTo(context.GetPosition(), point.GetTargetPosition());
        },
        searchRadius);
    if (!_sitPoint) {
        return false;
    }
    _sitPoint->SetSlotAvaiability(this);
    _movement->navAgentMover->Enable(context);
    _movement->navAgentMover->SetDestination(*_sitPoint);
    Enter(BenchPhase::Walk);
    return true;
}

// Bystanders wait for none.
bool SitingAIAction::IsBusBoarding(const AIContext& context) const {
    return _agent && _agent->IsBusBoardingAt(context.GetPosition());
}

void SitingAIAction::UpdateAction(AIContext& context) {
    if (!_sitPoint) {
        context.CanSwitchAction = true; // the bench went with its tile
        return;
    }
    _inPhase += context.GetDeltaTime();
    switch (_phase) {
    case BenchPhase::Walk:
        return WalkThere(context);
    case BenchPhase::TurnRound:
        return TurnRound(context);
    case BenchPhase::SitDown:
        return SitDown(context);
    case BenchPhase::Sit:
        if (IsBusBoarding(context)) {
            SetSitting(false);
            Enter(BenchPhase::GetUp);
        }
        return;
    case BenchPhase::GetUp:
        return GetUp(context);
    }
}

void SitingAIAction::WalkThere(AIContext& context) {
    constexpr float farAhead = 10.0f; // metres
    constexpr float patience = 1.0f;  // seconds
    NavAgentMover& mover = *_movement->navAgentMover;
    mover.Update(context);
    if (!MoverExtension::IsReachedDestination(mover, *_sitPoint)) {
        return;
    }
    if (IsBeforeSeat()) {
        mover.Stop();
        mover.LookAt(context.GetPosition() + _sitPoint->GetObject().GetForward() * farAhead);
        Enter(BenchPhase::TurnRound);
    } else if (_inPhase > patience) { // somebody stands there
        mover.SetDestination(*_sitPoint);
        Enter(BenchPhase::Walk);
    }
}

// Others stop earlier when it is taken.
bool SitingAIAction::IsBeforeSeat() const {
    constexpr float near = 0.2f; // metres
    return Flat(GetObject().GetPosition() - _sitPoint->GetTargetPosition()).SquareLength() < near * near;
}

void SitingAIAction::TurnRound(AIContext& context) {
    _movement->navAgentMover->Update(context);
    if (Dot(context.GetSelf().GetForward(), _sitPoint->GetObject().GetForward()) <= 0.98f) {
        return;
    }
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = false; // until he has got up again
    _before = context.GetPosition();
    SetSitting(true);
    if (_playerAgent) {
        _playerAgent->PutLuggageDown(true);
    }
    PutFeet(true);
    Enter(BenchPhase::SitDown);
}

void SitingAIAction::SitDown(AIContext& context) {
    constexpr float sittingDown = 0.45f; // seconds
    engine::SceneObject& self = context.GetSelf();
    const engine::SceneObject& seat = _sitPoint->GetObject();
    self.SetPosition(Lerp(_before, seat.GetPosition(), engine::Clamp01(_inPhase / sittingDown)));
    QueueResolver::FaceTowards(self, self.GetPosition() + seat.GetForward(), context.GetDeltaTime());
    if (_inPhase >= sittingDown) {
        Enter(BenchPhase::Sit);
    }
}

// The clip ends before the seat. While it fades out, he himself goes there.
void SitingAIAction::GetUp(AIContext& context) {
    constexpr float takingLuggage = 0.5f, fading = 0.3f; // seconds
    const float over = _inPhase - GetInfo(Motion::StandUp).length;
    if (_playerAgent && over > -takingLuggage) {
        _playerAgent->PutLuggageDown(false);
    }
    const float share = over / fading;
    if (share <= 0.0f) {
        return;
    }
    PutFeet(false);
    context.GetSelf().SetPosition(
        Lerp(_sitPoint->GetObject().GetPosition(), _sitPoint->GetTargetPosition(), engine::Clamp01(share)));
    if (share >= 1.0f) {
        context.CanSwitchAction = true;
        context.ResetDecisionTime();
    }
}

void SitingAIAction::PutFeet(bool areBeforeBench) {
    if (!_feet && areBeforeBench) {
        _feet = &GetObject().AddChild("Feet");
        _feet->SetLocalPosition({0, 0, seatDepth});
        engine::OnFoot::Add(*_feet, *this);
    }
    if (_feet) {
        _feet->SetActive(areBeforeBench);
    }
}

void SitingAIAction::WhenDestroyed() {
    if (_feet) {
        engine::OnFoot::Remove(*_feet);
    }
}

void SitingAIAction::SetSitting(bool isOn) {
    _animation->ToggleCustomAnimation(isOn);
    if (const engine::Ref<GPUAnimator> animator = _animation->GetAnimator()) {
        animator->SetBool(animations::sit, isOn);
    }
}

void SitingAIAction::StopAction(AIContext& context) {
    if (_phase == BenchPhase::SitDown || _phase == BenchPhase::Sit) {
        SetSitting(false); // taken away
    }
    if (_playerAgent) {
        _playerAgent->PutLuggageDown(false);
    }
    PutFeet(false);
    _movement->navAgentMover->Disable(context);
    context.CanSwitchAction = true;
    if (_sitPoint) {
        _sitPoint->SetSlotAvaiability(nullptr);
    }
    _sitPoint = nullptr;
}

// --- Beside the road ---

bool WaveHandAIAction::StartAction(AIContext& context) {
    _movement->navAgentMover->Enable(context); // turns him
    _reach = _waveHandDis * engine::Random::Shared().Range(0.5f, 1.0f);
    return true;
}

void WaveHandAIAction::UpdateAction(AIContext& context) {
    if (!_agent->bus) {
        return Wave(false);
    }
    const Vector3 bus = _agent->bus->GetBusTransform().GetPosition();
    Wave((bus - context.GetPosition()).SquareLength() < _reach * _reach);
    if (_waveHand) {
        _movement->navAgentMover->LookAt(bus);
        TurnMarker();
    }
}

void WaveHandAIAction::StopAction(AIContext& context) {
    _movement->navAgentMover->Disable(context);
    Wave(false);
}

void WaveHandAIAction::Wave(bool isOn) {
    if (isOn == std::exchange(_waveHand, isOn)) {
        return;
    }
    _animation->ToggleCustomAnimation(isOn);
    if (const engine::Ref<GPUAnimator> animator = _animation->GetAnimator()) {
        animator->SetBool(animations::waveHand, isOn);
    }
    ShowMarker(isOn);
}

// A flat lamp: from the side it would be a stroke in the air.
void WaveHandAIAction::TurnMarker() {
    if (const engine::Ref<engine::Camera> camera = engine::Camera::GetMain()) {
        const Vector3 away = camera->GetObject().GetPosition() - _mapItem->GetPosition();
        _mapItem->SetRotation(engine::Quaternion::LookRotation(away));
    }
}

// It swells a little again and again.
void WaveHandAIAction::ShowMarker(bool isShown) {
    if (!_mapItem && !isShown) {
        return;
    }
    if (!_mapItem) {
        constexpr float aboveHim = 2.2f, size = 0.35f; // metres; and of a signal's lamp
        _mapItem = &GetObject().AddChild("Waves");
        traffic::AddGlowingLamp(*_mapItem, {}, engine::Quaternion::Identity(), size, engine::Color::FromHex(0xFFC830));
        _mapItem->SetLocalPosition({0, aboveHim, 0});
    }
    _mapItem->SetActive(isShown);
    engine::Tweens::KillOf(*_mapItem);
    _mapItem->SetLocalScale(engine::Vector3::One());
    if (isShown) {
        constexpr float larger = 1.25f, seconds = 0.25f;
        engine::ScaleTo(*_mapItem, engine::Vector3::One() * larger, seconds)
            .SetEase(engine::Ease::InOutSine)
            .SetLoops(-1, engine::LoopKind::PingPong);
    }
}

} // namespace people

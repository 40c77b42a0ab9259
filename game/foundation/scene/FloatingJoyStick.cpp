#include "game/foundation/scene/FloatingJoyStick.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"

namespace foundation {

using namespace engine;

COMPONENT_CODE(FloatingJoyStick)

namespace {

RectTransform& GetRect(const Ref<Image>& image) { return *image->GetComponent<RectTransform>(); }

} // namespace

void FloatingJoyStick::WhenStarted() {
    _deflectionRadius = 0.2f * GetRect(buttonCircle).GetSize().x;
    _originalRingPosition = buttonCircle->GetObject().GetPosition();
}

void FloatingJoyStick::EachFrame() {
    _output = {};
    _outputRaw = {};
    if (!FollowFinger()) {
        Release();
    }
}

bool FloatingJoyStick::FollowFinger() {
    for (const Touch& touch : Input::GetTouches()) {
        if (_fingerId == none ? !TakeFinger(touch) : touch.id != _fingerId) {
            continue;
        }
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            return false;
        }
        Steer(touch.position);
        WatchHold();
        return true;
    }
    return false;
}

bool FloatingJoyStick::TakeFinger(const Touch& touch) {
    if (touch.phase != TouchPhase::Began || !GetRect(container).ContainsScreenPoint(touch.position)) {
        return false;
    }
    _fingerId = touch.id;
    _holdStartTime = Time::GetNow();
    _hold = false;
    buttonCircle->GetObject().SetPosition({touch.position.x, touch.position.y, 0});
    return true;
}

void FloatingJoyStick::Steer(Vector2 fingerPosition) {
    Vector2 place;
    GetRect(buttonCircle).ScreenToLocal(fingerPosition, place);
    if (constrainFingerCenterWithinRing && place.Length() > _deflectionRadius) {
        place = place.Normalized() * _deflectionRadius;
    }
    buttonCircleInner->GetObject().SetPosition(buttonCircle->GetObject().TransformPoint({place.x, place.y, 0}));

    _outputRaw = place / _deflectionRadius;
    if (doNormalize && _outputRaw.Length() > 1.0f) {
        _outputRaw = _outputRaw.Normalized();
    }
    if (doClamp) {
        _outputRaw = {Clamp(_outputRaw.x, -1.0f, 1.0f), Clamp(_outputRaw.y, -1.0f, 1.0f)};
    }
    _output = _outputRaw.Length() < minMagnitude ? Vector2() : _outputRaw;
}

void FloatingJoyStick::WatchHold() {
    if (!_hold) {
        _hold = Time::GetNow() - _holdStartTime >= holdTimeRequired && _output.y > 0.95f;
        buttonCircle->SetColor(_hold ? Color{1, 0, 0, 1} : Color::White());
    }
}

void FloatingJoyStick::Release() {
    _fingerId = none;
    _hold = false;
    buttonCircle->SetColor(Color::White());
    const float share = Time::GetDelta() * returnSpeed;
    for (const Ref<Image>& part : {buttonCircle, buttonCircleInner}) {
        part->GetObject().SetPosition(Lerp(part->GetObject().GetPosition(), _originalRingPosition, share));
    }
}

} // namespace foundation

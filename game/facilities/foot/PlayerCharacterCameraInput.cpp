#include "game/facilities/foot/PlayerCharacterCameraInput.h"

#include "engine/cameras/CameraBodies.h"
#include "engine/cameras/Damping.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "game/facilities/foot/ThirdPersonController.h"
#include "game/ui/ride/RideKeys.h"

using namespace engine;
using ui::RideKey;

namespace facilities {

COMPONENT_CODE(PlayerCharacterCameraInput)

void PlayerCharacterCameraInput::EachFrame() {
    if (Time::GetDelta() <= 0.0f) {
        return;
    }
    if (isHeld || view) {
        GetComponent<ThirdPersonController>()->move = {};
        _leftAlone = 0.0f;
        LookForPost();
        view ? GlideTo(*view) : GoBehindHim();
        TurnCamera();
        return;
    }
    ReadView();
    Walk();
    Turn();
}

// --- Looking ---

// The finger on the stick doesn't turn the camera, and none does that only trembles.
void PlayerCharacterCameraInput::ReadTouches() {
    constexpr float rotationDragThreshold = 4.0f; // squared pixels
    const int onStick = floatingJoyStick ? floatingJoyStick->GetActiveFingerId() : -1;
    int others = 0;
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.id != onStick) {
            ++others;
            ViewDelta = touch.delta;
        }
    }
    ManualCameraRotation = others == 1 && Dot(ViewDelta, ViewDelta) > rotationDragThreshold;
}

void PlayerCharacterCameraInput::ReadView() {
    constexpr float stickSpeed = 600.0f; // pixels a second, as with a finger
    ViewDelta = {};
    ReadTouches();
    const Vector2 stick{Input::GetAxis(GamepadAxis::RightX), Input::GetAxis(GamepadAxis::RightY)};
    if (stick != Vector2()) {
        ViewDelta = stick * (stickSpeed * Time::GetDelta());
        ManualCameraRotation = true;
    }
}

static constexpr float usualPitch = 8.0f; // degrees
static constexpr float glide = 1.5f;      // seconds

void PlayerCharacterCameraInput::LookAhead() {
    const Vector3 ahead = GetObject().GetForward();
    _yaw = std::atan2(ahead.x, ahead.z) / degreesToRadians;
    _pitch = usualPitch;
    _isTilted = false;
    _leftAlone = 0.0f;
    _clearYaw.reset();
    Turn();
}

void PlayerCharacterCameraInput::GlideTo(Vector2 goal) {
    const float share = GetClosedShare(glide, Time::GetDelta());
    _pitch += (goal.x - _pitch) * share;
    _yaw += DeltaAngle(_yaw, goal.y) * share;
    _isTilted = true;
}

// Keys can't do it.
void PlayerCharacterCameraInput::LevelOut() {
    _isTilted &= !ManualCameraRotation;
    if (_isTilted) {
        _pitch += (usualPitch - _pitch) * GetClosedShare(glide, Time::GetDelta());
    }
}

// Else it would have to look straight down at him.
bool PlayerCharacterCameraInput::HasRoom(float yaw) const {
    return !camera || camera->HasRoom(cameraTarget->GetPosition(), Quaternion::Euler(_pitch, yaw, 0.0f));
}

bool PlayerCharacterCameraInput::IsBehindPost(float yaw) const {
    return camera && camera->IsBehindPost(cameraTarget->GetPosition(), Quaternion::Euler(_pitch, yaw, 0.0f));
}

// The nearest one from which nothing hides him; none when it would have to go far.
std::optional<float> PlayerCharacterCameraInput::FindClearYaw() const {
    constexpr float step = 5.0f, farthest = 60.0f; // degrees
    for (float turn = step; turn <= farthest; turn += step) {
        for (const float yaw : {_yaw + turn, _yaw - turn}) {
            if (HasRoom(yaw) && !IsBehindPost(yaw)) {
                return yaw;
            }
        }
    }
    return std::nullopt;
}

// One hides him for a moment while he walks, but not for as long as he stands.
void PlayerCharacterCameraInput::LookForPost() {
    constexpr float moment = 0.8f; // seconds
    if (_leftAlone <= 0.0f) {
        _clearYaw.reset();
        _turnVelocity = 0.0f;
    } else if (!_clearYaw && !_goesBehindHim && _leftAlone > moment && IsBehindPost(_yaw)) {
        _clearYaw = FindClearYaw().value_or(_yaw); // it stays there until he moves
    }
}

void PlayerCharacterCameraInput::ComeOut() {
    constexpr float time = 0.6f; // seconds
    const float missing = DeltaAngle(_yaw, *_clearYaw);
    _yaw += missing - SmoothDamp(missing, 0.0f, _turnVelocity, time, Time::GetDelta());
}

// Who has come towards the camera stands before what it backs against, as the counter where he wants his tea: he sees
// that, and not the ground.
void PlayerCharacterCameraInput::GoBehindHim() {
    const float step = 150.0f * Time::GetDelta(); // degrees
    const float facing = GetObject().GetEulerAngles().y;
    _goesBehindHim = _goesBehindHim || (!HasRoom(_yaw) && HasRoom(facing));
    if (_goesBehindHim) {
        const float missing = DeltaAngle(_yaw, facing);
        _yaw += std::clamp(missing, -step, step);
        _goesBehindHim = std::fabs(missing) > step;
    }
}

// Back again before he loses sight of where he is, and before the bus or a wall stands where the camera would be.
// Between the two it rests, and before a post that would hide him.
void PlayerCharacterCameraInput::Circle() {
    constexpr float speed = 10.0f;                 // degrees a second
    constexpr float ahead = 12.0f, widest = 70.0f; // degrees
    if (DeltaAngle(_lookedTo, _yaw) * _side > widest) {
        _side = -_side;
    }
    if (HasRoom(_yaw) && !HasRoom(_yaw + ahead * _side)) {
        _side = -_side;
        if (!HasRoom(_yaw + ahead * _side)) {
            return;
        }
    }
    if (!IsBehindPost(_yaw + ahead * _side)) {
        _yaw += speed * _side * Time::GetDelta();
    }
}

// The view turns with a player who walks sideways, so that he sees where he goes.
void PlayerCharacterCameraInput::Turn() {
    constexpr float walkTurn = 70.0f;                // degrees a second
    constexpr float patience = 3.0f;                 // seconds
    constexpr float highest = 55.0f, lowest = 25.0f; // degrees
    const Vector2 move = GetComponent<ThirdPersonController>()->move;
    const bool isLeftAlone = !ManualCameraRotation && move == Vector2();
    _leftAlone = isLeftAlone ? _leftAlone + Time::GetDelta() : 0.0f;
    _goesBehindHim &= isLeftAlone;
    LookForPost();
    LevelOut();
    if (ManualCameraRotation) {
        _yaw += ViewDelta.x * rotationSensitivity.x * (invertXOutputValue ? -1.0f : 1.0f);
        _pitch -= ViewDelta.y * rotationSensitivity.y * (invertYOutputValue ? -1.0f : 1.0f);
    } else if (_clearYaw) {
        ComeOut();
    } else if (_leftAlone > patience) {
        Circle();
    } else if (isLeftAlone) {
        GoBehindHim();
    } else {
        _yaw += move.x * walkTurn * Time::GetDelta();
    }
    _yaw = Repeat(_yaw, 360.0f);
    _lookedTo = _leftAlone > patience ? _lookedTo : _yaw;
    _pitch = std::clamp(_pitch, -lowest, highest);
    TurnCamera();
}

void PlayerCharacterCameraInput::TurnCamera() { cameraTarget->SetRotation(Quaternion::Euler(_pitch, _yaw, 0.0f)); }

// His body has turned meanwhile, and his head with it.
void PlayerCharacterCameraInput::EachLateFrame() { TurnCamera(); }

// --- Walking ---

static float GetKeys(RideKey low, RideKey high) {
    return static_cast<float>(ui::IsHeld(high)) - static_cast<float>(ui::IsHeld(low));
}

// By the keys that he drives with. A stick that is held up for long lets him run straight on.
void PlayerCharacterCameraInput::Walk() {
    ThirdPersonController& walker = *GetComponent<ThirdPersonController>();
    Vector2 move{Input::GetAxis(GamepadAxis::LeftX), Input::GetAxis(GamepadAxis::LeftY)};
    if (!Input::isTyping) {
        move.x += GetKeys(RideKey::SteerLeft, RideKey::SteerRight);
        move.y += GetKeys(RideKey::Brake, RideKey::Throttle);
    }
    bool isRunning = ui::IsHeld(RideKey::RunOnFoot);
    if (floatingJoyStick && floatingJoyStick->IsFingerDown()) {
        isRunning |= floatingJoyStick->IsHolding();
        move = floatingJoyStick->GetOutput();
        move.y = floatingJoyStick->IsHolding() ? 1.0f : move.y;
    }
    walker.move = move;
    walker.sprint = isRunning;
}

} // namespace facilities

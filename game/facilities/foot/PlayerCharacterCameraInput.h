#pragma once
// PlayerCharacterCameraInput: lets the player walk, with keys, a gamepad's left stick or the stick on the screen, and
// look round, with a drag or the right stick. Once he stands and leaves the camera alone, it slowly circles him to and
// fro, as far as there is room for it; without any it comes behind him at once, and from behind a post it comes out a
// little and stays there.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/scene/FloatingJoyStick.h"

#include <optional>

namespace engine {
class ShoulderBody;
}

namespace facilities {

class PlayerCharacterCameraInput : public engine::Component {
    COMPONENT(PlayerCharacterCameraInput, Component)

public:
    static constexpr int executionOrder = -50; // before he is moved

    engine::Vector2 rotationSensitivity{0.25f, 0.18f}; // degrees for a pixel
    bool invertXOutputValue = false;
    bool invertYOutputValue = false;
    engine::Ref<foundation::FloatingJoyStick> floatingJoyStick;
    engine::Ref<engine::SceneObject> cameraTarget; // his head; the camera looks where it faces
    engine::Ref<engine::ShoulderBody> camera;      // none finds room everywhere
    bool isHeld = false;                           // by a menu: what he presses is for that
    FIELDS(isHeld, rotationSensitivity, invertXOutputValue, invertYOutputValue, floatingJoyStick, cameraTarget, camera)

    void LookAhead(); // where he faces

    // Where it looks whatever the player does: degrees down, and round him. Made at run time.
    std::optional<engine::Vector2> view;

    // Of this frame; made at run time.
    engine::Vector2 ViewDelta; // pixels
    bool ManualCameraRotation = false;

private:
    void EachFrame();
    void EachLateFrame();
    void ReadView();
    void ReadTouches();
    void Walk();
    void Turn();
    void TurnCamera();
    void GlideTo(engine::Vector2 goal);
    void LevelOut();
    bool HasRoom(float yaw) const;
    bool IsBehindPost(float yaw) const;
    std::optional<float> FindClearYaw() const;
    void LookForPost();
    void ComeOut();
    void GoBehindHim();
    void Circle();

    float _yaw = 0.0f;
    float _pitch = 0.0f;
    bool _isTilted = false;  // by a view that he didn't choose
    float _lookedTo = 0.0f;  // before it began to circle
    float _leftAlone = 0.0f; // seconds
    float _side = 1.0f;      // to which it circles: 1 or -1
    bool _goesBehindHim = false;
    std::optional<float> _clearYaw; // to which it comes out from behind a post
    float _turnVelocity = 0.0f;     // on the way there
};

} // namespace facilities

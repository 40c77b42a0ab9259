#pragma once
// PlayerCharacterController: the player's driver on foot, with all that belongs to him: how he is moved and looks, the
// camera behind him, and what he finds within his reach. He is there only while he walks.

#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class CanvasGroup;
class Scene;
} // namespace engine
namespace people {
class GPUAnimator;
struct FigureInfo;
} // namespace people

namespace facilities {

class Interactor;
class ThirdPersonController;
class WalkPanel;

class PlayerCharacterController : public engine::Component {
    COMPONENT(PlayerCharacterController, Component)

public:
    // For a scene that is being built.
    static PlayerCharacterController& Add(engine::Scene& scene);

    engine::Ref<engine::CanvasGroup> playerUIContainer;
    engine::Ref<engine::CanvasGroup> forFingers; // the stick, as a part of that
    engine::Ref<engine::SceneObject> characterCamera;
    engine::Ref<WalkPanel> panel;
    engine::Ref<Interactor> interactor;
    engine::Ref<ThirdPersonController> thirdPersonController;
    engine::Ref<people::GPUAnimator> animatorController;
    FIELDS(playerUIContainer, forFingers, characterCamera, panel, interactor, thirdPersonController, animatorController)

    void Appear(engine::Vector3 position, engine::Quaternion rotation);
    void Vanish();
    bool IsWalking() const { return GetObject().IsActiveSelf(); }

    void SetSitAnimationState(bool isSitting);
    void LookAt(engine::Vector3 point);

private:
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();

    const people::FigureInfo* _figure = nullptr;
};

} // namespace facilities

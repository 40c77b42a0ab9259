#pragma once
// MirrorController: the outer mirrors on the HUD, beside the next stop. The player switches them on and off for good.

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/vehicle/hud/RideHud.h"

namespace vehicle {

class MirrorRefereces;

class MirrorController : public engine::Component {
    COMPONENT(MirrorController, Component)

public:
    static void Add(const HudPlaces& places);

    // Once a ride, when its bus has been made.
    void Initialize(MirrorRefereces& mirrors);

    engine::Event<> OnToggleClicked;
    void Toggle();

    bool GetMirrorTurnedOn() const { return _mirrorTurnedOn; }
    // Off where the driver sees that mirror of the bus itself.
    void SetIsRightMirrorNeeded(bool isNeeded);
    // While something else has the place of one.
    void SetLeftHidden(bool isHidden);
    void SetRightHidden(bool isHidden);

    engine::Ref<engine::CanvasGroup> leftMirrorCanvasGroup;
    engine::Ref<engine::CanvasGroup> rightMirrorCanvasGroup;
    FIELDS(OnToggleClicked, leftMirrorCanvasGroup, rightMirrorCanvasGroup)

private:
    void EachFrame();
    void EachLateFrame();
    void SetMirrorUIStatus(bool isOn);
    void ShowPicture(engine::CanvasGroup& panel, const std::shared_ptr<engine::Texture>& picture);

    engine::Ref<MirrorRefereces> _mirrorRefereces;
    bool _mirrorTurnedOn = false;
    bool _isRightMirrorNeeded = true;
    bool _isLeftHidden = false;
    bool _isRightHidden = false;
};

} // namespace vehicle

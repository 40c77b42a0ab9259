#pragma once
// What moves by itself on the home screen: buses of the showroom that drive past, and an arrow that bobs.

#include "engine/animation/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/garage/GarageInfo.h"

#include <vector>

namespace menus {

class HomeScreenShowroomAnimation : public engine::Component {
    COMPONENT(HomeScreenShowroomAnimation, Component)

public:
    // On a strip of the home screen.
    static HomeScreenShowroomAnimation& Add(engine::SceneObject& strip);

    engine::Ref<engine::Image> truckIcon; // slides out and in with each change
    engine::Ref<engine::Image> truckBrandIcon;
    engine::Ref<engine::Image> truckNameIcon; // optional
    engine::Ref<engine::Label> truckPrice;
    float _speed = 0.5f; // seconds for one way
    std::vector<engine::Ref<garage::VehicleSO>> trucks;
    engine::Ref<garage::GarageInfo> garageInfo;

    FIELDS(truckIcon, truckBrandIcon, truckNameIcon, truckPrice, _speed, trucks, garageInfo)

private:
    void WhenStarted();
    void ShowNext();
    void ShowTruck();
    engine::Tween& SlideTo(float x);

    int currentTruckIndex = 0;
    engine::Ref<engine::Tween> _truckChangeTween;
};

class TruckMarkerAnim : public engine::Component {
    COMPONENT(TruckMarkerAnim, Component)

public:
    // Over a button, to which it points.
    static TruckMarkerAnim& Add(engine::SceneObject& button, float height);

    std::vector<engine::Ref<engine::SceneObject>> arrow; // four of them
    engine::Ref<engine::SceneObject> arrowMain;          // bobs
    float speedOFAnimation = 0.1f;                       // seconds between two steps

    FIELDS(arrow, arrowMain, speedOFAnimation)

    // Shows the arrows one after the other, for ever. For a scene that wants them instead of the bobbing.
    engine::Routine ArrowAnimPlaying();

private:
    void WhenStarted();
    engine::Routine Bob();
    void SetArrows(bool shown);
    void MoveMain(float y);
};

} // namespace menus

#pragma once
// HomeScreenAnimation: the strips over the home screen's buttons for company and buses. One card after the other slides
// in, says for five seconds how something is, and leaves through the other edge. At the first opening the buttons fly
// in.

#include "game/gameflow/menu/MenuID.h"
#include "game/garage/VehicleIds.h"
#include "game/menus/home/HomeScreenAnimationData.h"

namespace menus {

class HomeScreenAnimation : public engine::Component {
    COMPONENT(HomeScreenAnimation, Component)

public:
    // With both buttons, side by side in a row.
    static HomeScreenAnimation& Add(engine::SceneObject& row);

    HomeScreenAnimationData<gameflow::MenuID> companyAnimationData;
    HomeScreenAnimationData<garage::VehicleID> truckAnimationData;
    FIELDS(companyAnimationData, truckAnimationData)

    void Initialize(); // once, before the first start
    void StartAnimation();
    void StopAnimation();

private:
    // Its first card is there with the screen, and stays for so long.
    template <class Id>
    engine::Routine RunStrip(HomeScreenAnimationData<Id> HomeScreenAnimation::* which, float firstSeconds);

    // Whether it is shown at all, and whether it stays, as there is no other one.
    static bool HasNews(const HomeScreenHeaderAnimationData<gameflow::MenuID>& card);
    static bool HasNews(const HomeScreenHeaderAnimationData<garage::VehicleID>& /*card*/) { return true; }
    static bool IsAlone(const HomeScreenHeaderAnimationData<gameflow::MenuID>& /*card*/) { return false; }
    static bool IsAlone(const HomeScreenHeaderAnimationData<garage::VehicleID>& card);

    // What the strip says beside the card's name, which may change, too.
    void Describe(HomeScreenHeaderAnimationData<gameflow::MenuID>& card);
    void Describe(HomeScreenHeaderAnimationData<garage::VehicleID>& card);

    bool _isFirstTimeOpen = true;
    int currentIndex = -1; // of the bus that was shown last
};

} // namespace menus

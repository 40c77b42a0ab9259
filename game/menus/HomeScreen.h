#pragma once
// HomeScreen: the menu's first screen, over the company's yard: the company with its level, what it has done so far,
// and the ways to everything else.

#include "engine/ui/Controls.h"
#include "game/menus/career/LevelWidgets.h"
#include "game/menus/career/MilestoneScreen.h"
#include "game/menus/home/BuyYourFirstBusCard.h"
#include "game/menus/home/HomeDecorations.h"
#include "game/menus/home/HomeScreenAnimation.h"
#include "game/menus/home/HomeTiles.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

class HomeScreen : public ui::CanvasScreen {
    COMPONENT(HomeScreen, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Label> companyName;
    engine::Ref<LevelNumberUI> level;
    engine::Ref<HomeScreenAnimation> strips;
    engine::Ref<MilestoneHomescreen> milestone;
    engine::Ref<HomeTiles> tiles;
    engine::Ref<BuyYourFirstBusCard> buyYourFirstBusCard;
    engine::Ref<HomeScreenShowroomAnimation> offers; // over the way to the showroom
    engine::Ref<TruckMarkerAnim> marker;             // points there until he has a bus
    engine::Ref<engine::SceneObject> showroom;       // hops as long
    engine::Ref<engine::Button> leftRide;            // while there is one to go on with
    FIELDS(companyName, level, strips, milestone, tiles, buyYourFirstBusCard, offers, marker, showroom, leftRide)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnOpenCompleted() override;
    void OnCloseStart() override;

private:
    bool IsAlone() const; // nothing lies over it, or is about to
    engine::Routine Greet();
    engine::Routine ShowSavings();
    engine::Routine HighlightShowroom();
    engine::Routine FollowClock();
    void ShowCareer();
    void ReportTiles();
    void OpenJobs();
    void GoOnWithRide();
    void OpenShowroom();
    void OpenMap();
    void OpenGarage();
    void OfferFirstBus();
    void OpenSettings();
    void OpenCompany();
    void OpenLevel();

    bool _reportsTiles = false;
};

void RegisterHomeScreen(); // its tiles, and what opens over it by itself

} // namespace menus

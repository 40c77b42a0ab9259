#pragma once
// NewOnBoardingController: walks a new player through his first minutes: terms, his name, the first city, the first
// ride, his company's name and its colours. The step stands in his record: each can be left, whatever the way, and the
// next start of the game goes on with it.
//
//   if (!NewOnBoardingController::GetInstance()->TryPlayOnboarding()) { ... the home screen ... }
//
// Until he is through, there is no way back past these screens.

#include "engine/scene/Component.h"
#include "game/career/player/PlayerData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/world/ids/WorldIds.h"

#include <string>
#include <vector>

namespace menus {

class NewOnBoardingController : public engine::Component {
    COMPONENT(NewOnBoardingController, Component)

public:
    static engine::Ref<NewOnBoardingController> GetInstance(); // none outside the menu

    // Plays the stored step. Whether the onboarding is still running.
    bool TryPlayOnboarding();
    // For developers, and for whoever has played before: he has names, colours and a first office, and the menu begins
    // anew.
    static void Skip();
    static void AddCommands();

    // --- What the screens report ---

    void TermsAgreed();
    void OnDialogueCompleted(const std::string& id);
    void OnPlayerInfoCreated(bool isFirstTime);
    void OnHeadquatersSelecetd(world::TerrainID city);
    void OnCompanyInfoCreated(bool isFirstTime);
    void OnBrandCreated();

    // In the reports: "terms_agreed", with the seconds since the game was installed.
    static void LogOnboardingStep(const std::string& stepName);

private:
    using Step = career::OnBoardingStep;

    void WhenCreated();
    void OnOnScreenClosed(engine::Ref<ui::CanvasScreenIdSO> screen);

    void CallTermsAndCondition();
    void LookForCloudSave();
    void OnCloudLoaded(bool hasChanged);
    void GoOnWith(Step step);
    void Talk(Step step, std::vector<std::string> lines);
    void Open(ui::ScreenName screen);
    void StartFirstRide();
    static bool IsFirstRideOver();
    void EnterYard();

    bool _isLeading = false;
    bool _isLookingForCloudSave = false;
};

} // namespace menus

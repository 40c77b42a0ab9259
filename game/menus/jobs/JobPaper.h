#pragma once
// JobPaper: the paper beside the list of the job board, with all about the chosen entry, how near the player is to his
// next goal, and the large button.

#include "engine/ui/Controls.h"
#include "game/menus/jobs/JobMenuProgressBar.h"
#include "game/ui/buttons/FirstLook.h"
#include "game/ui/buttons/Price.h"

namespace company {
struct EmployeeSO;
}

namespace menus {

class JobPaper : public engine::Component {
    COMPONENT(JobPaper, Component)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static JobPaper& Add(engine::SceneObject& root);

    void Hide();
    // With the driver who would take it, if it isn't the player himself.
    void ShowJob(const jobs::JobLevelData& job, const company::EmployeeSO* driver);
    void ShowDriver(const company::EmployeeSO& driver);
    void ShowTakeButton(const std::string& words, bool needsAd, std::optional<ui::Cost> cost = {});
    void ShowUnlockButton(const std::string& words); // in its place, for what can't be taken now

    // A button that has just changed its words can't be pressed yet.
    void StartLook() { _takeButtonLook.Begin(); }
    bool IsLookOver() const { return _takeButtonLook.IsOver(); }

    Ref<engine::SceneObject> _jobDetails;
    Ref<BuyFirstBusProgress> _buyFirstBusProgress;
    Ref<MasterLevelProgress> _masterLevelProgress;
    Ref<engine::Button> _takeJobBtn;
    Ref<engine::Button> _takeJobAdBtn;
    Ref<engine::Button> _unlockBtn;
    Ref<engine::Button> _abortTripBtn; // calls a driver back
    FIELDS(_jobDetails, _buyFirstBusProgress, _masterLevelProgress, _takeJobBtn, _takeJobAdBtn, _unlockBtn,
           _abortTripBtn)

private:
    void Offer(const engine::Button& button, const std::string& words, std::optional<ui::Cost> cost = {});
    void ShowHeaderProgress(const jobs::JobLevelData& job, bool isForDriver);

    ui::FirstLook _takeButtonLook; // at what the button offers
};

} // namespace menus

#pragma once
// RideRewards: gives the player what his ride has earned, when he takes it on the end screen, and leads him home. All
// of it happens once, whatever is pressed, and however often an advertisement answers.

#include "engine/scene/Component.h"
#include "game/gameflow/end/EndScreenInput.h"
#include "game/services/ads/RewardGiven.h"

#include <memory>
#include <string>

namespace engine {
class Scene;
}
namespace career {
class TopBarMenu;
struct ResourceArg;
} // namespace career
namespace ui {
class CanvasScreenIdSO;
}

namespace gameflow {

class RideRewards : public engine::Component {
    COMPONENT(RideRewards, Component)

public:
    using RewardData = std::shared_ptr<EndScreenAnimationRewardData>;

    // With the screens of a ride's end, which are closed, and the counters that money flies to.
    static RideRewards& Add(engine::Scene& scene);
    // For those players to whom it comes at the arrival, and not when they leave the end screen.
    engine::Routine ShowArrivalAd();
    void ShowEndScreen(const EndScreenInput& input);
    const EndScreenInput& GetEndScreenInput() const { return _endScreenInput; } // that was shown
    // Writes down what the ride has earned, before the end screen offers it: it can't get lost from then on.
    static void KeepUntilTaken(const EndScreenInput& input);
    // Into his account: here, or in the menu, when the game was closed before. `arg` says what for, in reports.
    static void Pay(int cash, int experience, const career::ResourceArg& arg, bool isDoubled = false);

    // For the end screen's channels: the experience is due; the player goes on; he has watched an advertisement first.
    void OnEndScreenOpend();
    void OnContinueButtonClicked(RewardData data);
    void OnDoubleCash(RewardData data);

    bool IsRewardTaken() const { return _isRewardTaken; }

    engine::Ref<career::TopBarMenu> topBar;
    FIELDS(topBar)

private:
    void ContinueButtonClicked(services::RewardGiven rewardGiven);
    int TakeExperience();
    void Credit(int cash, const std::string& itemType, bool isDoubled);
    void FlyCash(int before, int amount);
    void HandleScreenClosed(engine::Ref<ui::CanvasScreenIdSO> screenId);
    void RewardClaimed();
    engine::Routine DelayedLoadMenu();

    EndScreenInput _endScreenInput;
    EndScreenAnimationRewardData _endScreenAnimationRewardData;
    bool _isInterstitialShownForEndScreen = false;
    bool _hasContinued = false;
    bool _isExperienceTaken = false;
    bool _isRewardTaken = false;
    bool _isGoingHome = false;
};

} // namespace gameflow

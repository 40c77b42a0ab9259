#pragma once
// DailyRewardsUI: seven parcels on a painted table, one for each day. A bus drives from day to day below them.

#include "engine/ui/Controls.h"
#include "game/career/daily/DailyRewards.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreen.h"

namespace menus {

// One of the seven.
struct DailyRewardCard {
    career::DayIndex dayIndex = career::DayIndex::None;
    engine::Ref<engine::SceneObject> container; // the parcel, which pops in
    engine::Ref<engine::SceneObject> closed;
    engine::Ref<engine::SceneObject> open;
    engine::Ref<engine::SceneObject> glow; // behind the one that can be had
    engine::Ref<engine::SceneObject> check;
    engine::Ref<engine::Image> label;
    engine::Ref<engine::Label> claimedText;
    RECORD(DailyRewardCard, dayIndex, container, closed, open, glow, check, label, claimedText)
};

class DailyRewardsUI : public ui::CanvasScreen {
    COMPONENT(DailyRewardsUI, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    std::vector<DailyRewardCard> _dailyRewardCards;
    engine::Ref<ui::RouteLine> way;
    engine::Ref<engine::Button> _claimButton;
    engine::Ref<engine::SceneObject> wait;
    engine::Ref<engine::Label> _nextClaimTimeText;
    FIELDS(_dailyRewardCards, way, _claimButton, wait, _nextClaimTimeText)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    void EachFrame();
    void UpdateCards();
    void OnClaimButtonClicked();
    void Hop(engine::SceneObject& parcel) const;

    bool _isReady = false; // as the cards show it
    float _share = 0.0f;   // of the way that the bus has come
};

void AddReminderGreeting(); // after a gift: whether he wants to be told of the next one
void RemindOfGiftsAgain();  // once a game: such reminders end with it

} // namespace menus

#pragma once
// The scene "rewards": a page of the gallery with all that the game tells and gives the player, to be tried out.

#include "game/ui/badges/NotificationCardV2.h"
#include "game/ui/screens/CanvasScreen.h"

namespace devtools {

class RewardGallery : public ui::CanvasScreen {
    COMPONENT(RewardGallery, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> messages; // columns
    engine::Ref<engine::SceneObject> notices;
    engine::Ref<engine::SceneObject> rewards;
    FIELDS(messages, notices, rewards)

protected:
    void OnInit() override;

private:
    void AddMessages();
    void AddNotices();
    void AddBadges();
    void AddRewards();
};

void RegisterRewardGallery();

} // namespace devtools

#pragma once
// OtherGamePromotions: games by the same makers.

#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName gamesScreen{"More Games"};

class OtherGamePromotions : public ui::CanvasScreen {
    COMPONENT(OtherGamePromotions, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> games;
    FIELDS(games)

protected:
    void OnOpenStart() override;
};

} // namespace menus

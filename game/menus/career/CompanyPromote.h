#pragma once
// CompanyPromote: the company's pages. A player who opens one and comes back to the game is paid for it once, and once
// more when he knows them all.

#include "engine/ui/Controls.h"
#include "game/career/links/PublicLinks.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName followScreen{"Follow Us"};

class CompanyPromote : public ui::CanvasScreen {
    COMPONENT(CompanyPromote, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::SceneObject> _containerRect;
    engine::Ref<engine::Image> _progressBar;
    engine::Ref<engine::Label> _progressText;
    engine::Ref<engine::Button> _claimButton;
    FIELDS(_containerRect, _progressBar, _progressText, _claimButton)

protected:
    void OnInit() override;
    void OnOpenStart() override;

private:
    void WhenFocused(bool hasFocus);
    void UpdateProgress();
    void OpenUrl(const career::SocialData& media);
    void GrantFinalReward();

    std::optional<career::MediaName> _opened; // until he is back
};

} // namespace menus

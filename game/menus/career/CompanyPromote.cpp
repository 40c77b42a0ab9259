#include "game/menus/career/CompanyPromote.h"

#include "engine/core/Format.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/currencies/PriceText.h"
#include "game/career/rewards/CreditReward.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/ui/Theme.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using career::PublicLinks;

namespace menus {

COMPONENT_CODE(CompanyPromote)

static std::string GetReward() { return GetPriceText(career::ItemBuyValueData::Cash(PublicLinks::cashReward)); }

void CompanyPromote::Build(SceneObject& root) {
    CompanyPromote& screen = root.AddComponent<CompanyPromote>();
    const ScreenFrame frame = AddScreenFrame(screen, "Follow us", 1200.0f);
    AddText(frame.content,
            "Each page that you visit pays " + GetReward() + ". Visit them all for another " + GetReward() + ".",
            TextKind::Body, colors::softInk);
    LinearLayout& list = AddList(frame.content, "Pages");
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen._containerRect = &list.GetObject();
    LinearLayout& foot = AddRow(frame.content, largeGap);
    screen._progressText = &AddText(foot.GetObject(), "0/0", TextKind::Title);
    screen._progressBar = &AddProgressBar(foot.GetObject());
    AddSpace(foot.GetObject());
    screen._claimButton = &AddButton(foot.GetObject(), "Claim " + GetReward(), ButtonKind::Primary);
    AddMenuKey(*screen._claimButton, MenuKey::Yes);
}

void CompanyPromote::OnInit() {
    CanvasScreen::OnInit();
    _claimButton->OnClicked.Add(this, &CompanyPromote::GrantFinalReward);
}

void CompanyPromote::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(
        analytics::CustomEventArgs::Log({"MM_Open", "FollowUs"}));
    UpdateProgress();
}

void CompanyPromote::UpdateProgress() {
    const PublicLinks& links = PublicLinks::Get();
    foundation::DestroyAllChild(*_containerRect);
    for (const career::SocialData& media : links._socialMedias) {
        const ListRow row =
            AddListRow(*_containerRect, Icon::Share, PublicLinks::GetDisplayName(media.mediaName), media.url);
        if (PublicLinks::IsAllreadyinSavelist(media.mediaName)) {
            AddBadge(row.end, "Claimed", colors::leaf);
        }
        AddButton(row.end, "Open", ButtonKind::Good).OnClicked.Add(this, [this, &media] { OpenUrl(media); });
    }
    const PublicLinks::Progress progress = links.GetProgress();
    _progressText->SetText(Format("{0}/{1}", progress.completed, progress.enabled));
    _progressBar->SetFillAmount(static_cast<float>(progress.completed) /
                                static_cast<float>(std::max(progress.enabled, 1)));
    _claimButton->SetInteractable(links.CanClaimFinalReward());
}

void CompanyPromote::OpenUrl(const career::SocialData& media) {
    if (foundation::SafeUrl::Open(media.url)) {
        _opened = media.mediaName;
    }
}

void CompanyPromote::WhenFocused(bool hasFocus) {
    if (!hasFocus || !_opened) {
        return;
    }
    career::FlyReward(PublicLinks::Get().UpdateReward(*std::exchange(_opened, std::nullopt)), *_containerRect);
    UpdateProgress();
}

void CompanyPromote::GrantFinalReward() {
    career::FlyReward(PublicLinks::Get().GrantFinalReward(), _claimButton->GetObject());
    UpdateProgress();
}

} // namespace menus

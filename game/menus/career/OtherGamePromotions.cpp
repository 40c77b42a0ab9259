#include "game/menus/career/OtherGamePromotions.h"

#include "engine/core/StoredSettings.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/analytics/events/GeneralEvents.h"
#include "game/career/links/PublicLinks.h"
#include "game/foundation/helpers/Placing.h"
#include "game/foundation/helpers/SafeUrl.h"
#include "game/services/net/InternetManager.h"
#include "game/ui/Theme.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;
using analytics::CustomEventArgs;

namespace menus {

COMPONENT_CODE(OtherGamePromotions)

static void Log(std::vector<std::string> words) {
    analytics::AnalyticsManagerWrapper::GetInstance().LogEvent(CustomEventArgs::Log(std::move(words)));
}

// Counted once for each game.
static void Visit(const career::GamePromotion& game) {
    const std::string clicked = game.GameName + "_Clicked";
    if (!StoredSettings::HasKey(clicked)) {
        StoredSettings::SetInt(clicked, 1);
        StoredSettings::Save();
        Log({"GamePromotion", game.GameName});
    }
    foundation::SafeUrl::Open(game.UrlLink);
}

void OtherGamePromotions::Build(SceneObject& root) {
    OtherGamePromotions& screen = root.AddComponent<OtherGamePromotions>();
    const ScreenFrame frame = AddScreenFrame(screen, "More games", 1200.0f);
    LinearLayout& list = AddList(frame.content, "Games");
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen.games = &list.GetObject();
}

void OtherGamePromotions::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    Log({"MM_BtnClick", "GamePromotion"});
    foundation::DestroyAllChild(*games);
    for (const career::GamePromotion& game : career::PublicLinks::Get().GamePromotions) {
        const ListRow row = AddListRow(*games, Icon::Bus, game.GameName, game.UrlLink);
        Button& open = AddButton(row.end, "Open", ButtonKind::Good);
        open.SetInteractable(services::InternetManager::Instance()->IsProbablyOnline());
        open.OnClicked.Add(this, [game] { Visit(game); });
    }
}

} // namespace menus

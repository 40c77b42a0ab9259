#include "game/career/topbar/TopBar.h"

#include "engine/assets/Resources.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/rewards/FlyAnimationManagerSO.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenNames.h"

using namespace engine;
using namespace ui;

namespace career {

// Where there is a store, a plus leads to what gives more of it there.
static UpdateNumbersTextOverTime& AddCurrency(TopBarMenu& bar, SceneObject& row, Icon icon, const std::string& flyId) {
    const Ref<CanvasScreenControllerSO> controller = bar._screenController;
    const Counter counter = AddCounter(row, icon, "0", controller && controller->HasScreen(screens::store));
    if (counter.add) {
        counter.add->GetObject().SetName(std::string(ToText(icon)) + " Add");
        counter.add->OnClicked.Add(&bar, [controller, flyId] {
            if (controller->IsScreenOpened(screens::store)) { // there it would be one more step on the way back
                controller->SetCustomScreenData(screens::store, flyId);
            } else {
                controller->UpdateScreen(screens::store, ScreenParameter::OpenExclusive().SetData(flyId));
            }
        });
    }
    AddFlyTargets(*counter.object.FindChild(ToText(icon)), counter.amount, flyId);
    UpdateNumbersTextOverTime& number = counter.amount.GetObject().AddComponent<UpdateNumbersTextOverTime>();
    number._sfxSource = &counter.object.AddComponent<AudioSource>();
    number._sfxSource->loops = true;
    number._sfxSource->volume = 0.5f;
    number._increaseClip = Resources::Load<AudioClip>("Sounds/Interface/moneyincrease");
    number._decreaseClip = Resources::Load<AudioClip>("Sounds/Interface/moneydecrease");
    return number;
}

TopBarMenu& AddTopBar(Scene& scene, Ref<CanvasScreenControllerSO> controller) {
    SceneObject& object = scene.AddObject("Top Bar");
    object.AddComponent<Canvas>().order = 10;
    object.AddComponent<FocusArea>().kind = AreaKind::Aside;
    SceneObject& safeArea = AddSafeArea(object);
    LinearLayout& row = AddRow(safeArea, smallGap);
    row.alignment = ChildAlignment::MiddleRight;
    row.GetComponent<RectTransform>()->Place({1, 1}, {-48, -32}, {900, 108});

    Label& title = AddText(safeArea, {}, TextKind::Heading, colors::snow);
    title.GetComponent<RectTransform>()->Place({0, 1}, {48, -32}, {900, 108});
    title.GetObject().SetActive(false); // until it is given one

    TopBarMenu& bar = object.AddComponent<TopBarMenu>();
    bar._menuTitleText = &title;
    bar._screenController = controller;
    bar.canvasGroup = &object.AddComponent<CanvasGroup>();
    bar._canvasGroup = &row.GetObject().AddComponent<CanvasGroup>();
    bar._currencyContainer = row.GetComponent<RectTransform>();
    bar.playerUpdateCashText = &AddCurrency(bar, row.GetObject(), Icon::Cash, "Cash");
    bar.playerUpdateGemsText = &AddCurrency(bar, row.GetObject(), Icon::Gem, "Gems");
    bar._playerCashText = bar.playerUpdateCashText->GetComponent<Label>();
    bar._playerGemsText = bar.playerUpdateGemsText->GetComponent<Label>();
    return bar;
}

} // namespace career

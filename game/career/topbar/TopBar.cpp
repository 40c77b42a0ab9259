#include "game/career/topbar/TopBar.h"

#include "engine/assets/Resources.h"
#include "game/career/topbar/TopBarMenu.h"
#include "game/ui/Theme.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/rewards/FlyAnimationManagerSO.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;
using namespace ui;

namespace career {

static UpdateNumbersTextOverTime& AddCurrency(SceneObject& row, Icon icon, const std::string& flyId) {
    const Counter counter = AddCounter(row, icon, "0");
    AddFlyTargets(*counter.object.FindChild(ToText(icon)), counter.amount, flyId);
    UpdateNumbersTextOverTime& number = counter.amount.GetObject().AddComponent<UpdateNumbersTextOverTime>();
    number._sfxSource = &counter.object.AddComponent<AudioSource>();
    number._sfxSource->clip = Resources::Load<AudioClip>("Sounds/Interface/moneyincrease");
    number._sfxSource->loops = true;
    number._sfxSource->volume = 0.5f;
    return number;
}

TopBarMenu& AddTopBar(Scene& scene, Ref<CanvasScreenControllerSO> controller) {
    SceneObject& object = scene.AddObject("Top Bar");
    object.AddComponent<Canvas>().order = 10;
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
    bar.playerUpdateCashText = &AddCurrency(row.GetObject(), Icon::Cash, "Cash");
    bar.playerUpdateGemsText = &AddCurrency(row.GetObject(), Icon::Gem, "Gems");
    bar._playerCashText = bar.playerUpdateCashText->GetComponent<Label>();
    bar._playerGemsText = bar.playerUpdateGemsText->GetComponent<Label>();
    return bar;
}

} // namespace career

// How the reward screen looks.

#include "engine/assets/Resources.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/Theme.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/painting/Festive.h"
#include "game/ui/painting/Office.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/rewards/RewardCollectionCanvas.h"
#include "game/ui/rewards/RewardCollectionScreen.h"
#include "game/ui/rewards/RewardUnlockAnimationScreen.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/KeyCap.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;

namespace ui {

namespace {

Label& AddCenteredText(SceneObject& parent, std::string text, TextKind kind, Color color) {
    Label& label = AddText(parent, std::move(text), kind, color);
    CenterText(label);
    return label;
}

// An evening sky with marigolds. It covers the screen and can be tapped anywhere.
SceneObject& AddCover(SceneObject& root, const char* name) {
    Image& cover = root.AddChild(name).AddComponent<Image>();
    cover.GetComponent<RectTransform>()->Stretch();
    cover.box = {.top = Color::FromHex(0x2A3670), .bottom = Color::FromHex(0xA8647E)};
    AddGarland(cover.GetObject());
    return cover.GetObject();
}

// Light around what is celebrated.
std::vector<Ref<Image>> AddRipples(SceneObject& parent, Vector2 place) {
    constexpr Vector2 reach{1500, 1500};
    Image& rays = AddPainted(parent, "Rays", [] { return PaintRays(512); }, reach);
    rays.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, reach);
    rays.SetColor(colors::snow.WithAlpha(0.3f)); // words stand on them
    std::vector<Ref<Image>> ripples{&rays};
    for (const float size : {1120.0f, 760.0f}) {
        Image& ring = parent.AddChild("Ripple").AddComponent<Image>();
        ring.takesPointers = false;
        ring.box = {.top = colors::snow.WithAlpha(0.07f), .bottom = colors::snow.WithAlpha(0.02f), .radius = size / 2};
        ring.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, place, {size, size});
        ripples.emplace_back(&ring);
    }
    return ripples;
}

// --- What was unlocked ---

void BuildUnlockScreen(SceneObject& root) {
    SceneObject& object = AddCover(root, "Unlock");
    AddRipples(object, {0, -66});
    RewardUnlockAnimationScreen& screen = object.AddComponent<RewardUnlockAnimationScreen>();
    screen._continueBtn = &object.AddComponent<Button>();
    screen._continueBtn->pressedColor = Color::White();

    Image& band = object.AddChild("Top Line").AddComponent<Image>();
    band.takesPointers = false;
    band.box = {.top = Shade(colors::sun, 1.1f), .bottom = Shade(colors::sun, 0.96f)};
    RectTransform& line = *band.GetComponent<RectTransform>();
    line.SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1});
    line.SetSizeDelta({0, 150});
    line.SetAnchoredPosition({0, -168});
    Label& congratulations = AddCenteredText(object, "Congratulations!", TextKind::Display, colors::ink);
    congratulations.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -168}, {1300, 150});

    SceneObject& card = object.AddChild("Card");
    card.AddComponent<RectTransform>().Stretch();
    SceneObject& window = card.AddChild("Window"); // the icon slides in and out behind its edge
    window.AddComponent<RectTransform>().Place({0.5f, 0.5f}, {0, -66}, {540, 540});
    window.AddComponent<Mask>();
    Image& disc = window.AddChild("Disc").AddComponent<Image>();
    disc.takesPointers = false;
    disc.box = {.top = Shade(colors::sky, 1.2f),
                .bottom = colors::sky,
                .radius = 270.0f,
                .border = 12.0f,
                .borderTop = colors::snow,
                .borderBottom = Shade(colors::snow, 0.9f)};
    disc.GetComponent<RectTransform>()->Stretch();
    screen._commonRewardIcon = &AddIcon(window, Icon::Gift, 300.0f);
    screen._commonRewardIcon->keepsAspect = true;
    screen._commonRewardIcon->GetComponent<RectTransform>()->SetSize({470.0f, 300.0f}); // buses are long
    Label& description = AddCenteredText(card, {}, TextKind::Heading, colors::snow);
    description.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, -388}, {1500, 70});
    ShrinkToFit(description);

    SceneObject& hint = object.AddChild("Hint");
    hint.AddComponent<RectTransform>().Place({0.5f, 0}, {0, 44}, {900, 60});
    Label& tap = AddCenteredText(hint, {}, TextKind::Title, colors::snow);
    tap.GetComponent<RectTransform>()->Stretch();
    SayForHands(tap, "Tap to continue", "Press Enter to continue", "Press A to continue");

    screen._rewardTypeTxt = &description;
    screen._topLine = &line;
    screen._congratulationRect = congratulations.GetComponent<RectTransform>();
    screen._tapAndContinue = &tap;
    screen._tabAndContinueCanvas = &hint.AddComponent<CanvasGroup>();
    screen._commonRewardScreen = &card.AddComponent<CanvasGroup>();
    screen._onAllRewardsShown = Resources::Load<foundation::GameEventSO>("Events/Rewards/AllShown");
}

// --- All rewards as cards ---

// Paints what takes the place of the reward's icon, on the stage's lower edge; false when there is no such picture.
bool AddPicture(SceneObject& stage, RewardType type) {
    const auto paint = [&stage](const char* name, PaintedImage::Painter painter, Vector2 size) {
        AddPainted(stage, name, std::move(painter), size).GetComponent<RectTransform>()->Place({0.5f, 0}, {}, size);
        return true;
    };
    switch (type) {
    case RewardType::Cash:
        return paint("Goods Coins", [] { return PaintGoods(Goods::Coins); }, {252, 224});
    case RewardType::Gem:
        return paint("Goods OneGem", [] { return PaintGoods(Goods::OneGem); }, {252, 224});
    case RewardType::City: // with an office there
        return paint("Office", [] { return PaintOffice(); }, officeSize * 0.36f);
    default:
        return false;
    }
}

LevelRewardCard& AddRewardCard(SceneObject& row, RewardType type, Color color) {
    constexpr Vector2 size{290, 360};
    Image& panel = AddPanel(row, "Reward", PanelKind::Card);
    panel.takesPointers = false;
    panel.box.radius = 36.0f;
    SceneObject& object = panel.GetObject();
    panel.GetComponent<RectTransform>()->SetSize(size);
    LayoutElement& element = object.AddComponent<LayoutElement>();
    element.preferredSize = size;
    element.smallestSize = size;

    Image& picture = object.AddChild("Picture").AddComponent<Image>();
    picture.takesPointers = false;
    picture.box = {.top = Shade(color, 1.25f), .bottom = color, .radius = 26.0f};
    picture.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, -16}, {size.x - 32, 236});
    LevelRewardCard& card = object.AddComponent<LevelRewardCard>();
    card._rewardIcon = &AddIcon(picture.GetObject(), Icon::Gift, 170.0f);
    card._rewardIcon->keepsAspect = true;
    const float height = type == RewardType::HQ ? 212.0f : 170.0f; // a painted house
    card._rewardIcon->GetComponent<RectTransform>()->SetSize({size.x - 40, height});
    card._rewardIcon->GetObject().SetActive(!AddPicture(picture.GetObject(), type));
    Label& info = AddCenteredText(object, {}, TextKind::Title, colors::ink);
    ShrinkToFit(info, 20.0f);
    info.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 20}, {size.x - 32, 72});
    card._rewardInfo = &info;

    SceneObject& tag = AddBadge(object, "New").GetObject();
    SceneObject& badge = *tag.GetParent();
    badge.AddComponent<SizeFitter>().fitsWidth = true;
    badge.GetComponent<RectTransform>()->Place({1, 1}, {14, 14}, {90, 44});
    card._newTag = &badge.AddComponent<CanvasGroup>();
    return card;
}

RewardCardCategoryHelper& AddRewardCards(SceneObject& screen, SceneObject& row) {
    const std::vector<std::pair<RewardType, Color>> looks = {{RewardType::Cash, Shade(colors::sun, 1.4f)},
                                                             {RewardType::Gem, Shade(colors::sky, 1.5f)},
                                                             {RewardType::Consumable, colors::sky},
                                                             {RewardType::Driver, colors::sky},
                                                             {RewardType::Category, colors::berry},
                                                             {RewardType::Slot, colors::sun},
                                                             {RewardType::City, Shade(colors::sky, 1.5f)},
                                                             {RewardType::Bus, Shade(colors::leaf, 1.5f)},
                                                             {RewardType::HQ, colors::sky}};
    auto& cards = screen.AddComponent<RewardCardCategoryHelper>();
    for (const auto& [type, color] : looks) {
        cards._rewardCardDatas.push_back({type, &AddRewardCard(row, type, color), nullptr});
    }
    return cards;
}

void BuildClaimScreen(SceneObject& root) {
    SceneObject& object = AddCover(root, "Claim");
    RewardCollectionScreen& screen = object.AddComponent<RewardCollectionScreen>();
    screen.rippleEffectImage = AddRipples(object, {});
    screen._tapToClaimButton = &object.AddComponent<Button>();
    screen._tapToClaimButton->pressedColor = Color::White();
    screen._tapToClaimButton->disabledColor = Color::White();

    SceneObject& content = object.AddChild("Content");
    content.AddComponent<RectTransform>().Stretch();
    screen._levelupAnimationScreen = &content.AddComponent<CanvasGroup>();
    Label& header = AddCenteredText(content, "Your reward", TextKind::Display, colors::sun);
    header.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 328}, {1600, 110}); // below the strip of a task
    Label& subText = AddCenteredText(content, {}, TextKind::Body, colors::snow);
    subText.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 256}, {1400, 50});

    LinearLayout& row = AddRow(content, 36.0f);
    row.alignment = ChildAlignment::MiddleCenter;
    row.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, 30}, {1600, 400});
    Button& collect = AddButton(content, "Collect Reward", ButtonKind::Primary, Icon::Gift);
    collect.GetObject().AddComponent<SizeFitter>().fitsWidth = true;
    AddMenuKey(collect, MenuKey::Yes);
    collect.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, -310}, {460, controlHeight});

    screen._headerText = &header;
    screen._headerSubText = &subText;
    screen._sampleCardParent = &row.GetObject();
    screen._rewardCardHelper = &AddRewardCards(object, row.GetObject());
    screen._collectBtn = &collect;
    screen._btnText = collect.GetComponentInChildren<Label>(true);
    screen._flyAnimationEvent = Resources::Load<FlyAnimationEventSO>("Events/Fly");
    screen._onRewardsCollected = Resources::Load<foundation::GameEventSO>("Events/Rewards/Collected");
}

} // namespace

void RewardCollectionCanvas::Build(SceneObject& root) {
    RewardCollectionCanvas& canvas = root.AddComponent<RewardCollectionCanvas>();
    root.AddComponent<FocusArea>().kind = AreaKind::Celebration;
    canvas._rewardCollectionEvent_RewardUnlockScreen =
        Resources::Load<RewardCollectionEventSO>("Events/Rewards/Unlock");
    canvas._rewardCollectionEvent_RewardClaimScreen = Resources::Load<RewardCollectionEventSO>("Events/Rewards/Claim");
    BuildClaimScreen(root);
    BuildUnlockScreen(root);
}

} // namespace ui

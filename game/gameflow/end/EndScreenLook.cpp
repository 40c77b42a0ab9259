// What the end screen looks like: the ride on the left over the road, the money on paper on the right.

#include "engine/assets/Resources.h"
#include "game/gameflow/end/EndScreenControllerV2.h"
#include "game/services/ads/WatchAdButtons.h"
#include "game/ui/ShrinkToFit.h"
#include "game/ui/ride/ButtonKey.h"
#include "game/ui/ride/HandsText.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
namespace colors = ui::colors;
using ui::Icon;

namespace gameflow {

namespace {

constexpr float margin = 48.0f;
constexpr Vector2 paperSize{640, 868};
constexpr float counters = 150.0f; // what money and gems take of the screen's top

void AddFoot(SceneObject& root) {
    Image& foot = root.AddChild("Foot").AddComponent<Image>();
    foot.takesPointers = false;
    foot.box = {.top = colors::night.WithAlpha(0.0f), .bottom = colors::night.WithAlpha(0.94f)};
    foot.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0.85f}).SetOffsets({}, {});
}

// Anywhere on the screen.
void AddSkipButton(SceneObject& root, EndScreenControllerV2& screen) {
    Image& area = root.AddChild("Skip").AddComponent<Image>();
    area.SetColor(colors::night.WithAlpha(0.0f));
    area.GetComponent<RectTransform>()->Stretch();
    screen._tapToSkipButton = &area.GetObject().AddComponent<Button>();
    ui::AnswerKeys(*screen._tapToSkipButton, Key::Enter, GamepadButton::South);
}

FeedbackCard AddReview(SceneObject& row) {
    LinearLayout& glass = ui::AddGlass(row, "Review", true, 6.0f, {26, 18, 26, 20});
    ui::FixSize(glass, {440, 190});
    glass.GetComponent<LayoutElement>()->smallestSize.x = 300.0f;
    LinearLayout& top = ui::AddRow(glass.GetObject(), 12.0f);
    ui::FixHeight(top, 40.0f);
    FeedbackCard card;
    card.card = &glass.GetObject().AddComponent<CanvasGroup>();
    card.name = &ui::AddLine(top.GetObject(), "", 30.0f, colors::snow);
    card.stars = &ui::AddStars(top.GetObject(), 0.0f, 28.0f, colors::snow.WithAlpha(0.25f));
    card.quote = &ui::AddText(glass.GetObject(), "", ui::TextKind::Small, colors::softSnow);
    ui::FixHeight(*card.quote, 106.0f);
    ui::ShrinkToFit(*card.quote);
    return card;
}

RectTransform& AddRide(SceneObject& root, EndScreenControllerV2& screen) {
    LinearLayout& left = ui::AddColumn(root, 12.0f);
    left.alignment = ChildAlignment::LowerLeft;
    RectTransform& rect = *left.GetComponent<RectTransform>();
    rect.SetPivot({0, 0}).SetAnchors({0, 0}, {1, 0}).SetOffsets({margin, margin}, {-2 * margin - paperSize.x, 700});
    SceneObject& column = left.GetObject();

    LinearLayout& rating = ui::AddRow(column, 24.0f);
    screen.starFillBar = &ui::AddStars(rating.GetObject(), 0.0f, 100.0f, colors::snow.WithAlpha(0.35f));
    LinearLayout& glass = ui::AddGlass(rating.GetObject(), "Rating", false, 0.0f, {22, 8, 22, 8}); // over a white bus
    screen.reputationValue = &ui::AddLine(glass.GetObject(), "", 34.0f, colors::snow);
    screen._sourceDestinationTxt = &ui::AddLine(column, "", 34.0f, colors::snow);
    screen._titleTxt = &ui::FillRow(ui::AddLine(column, "Welcome", 84.0f, colors::snow));
    screen._rideCalloutsText = &ui::AddLine(column, " ", 38.0f, colors::sun);
    LinearLayout& facts = ui::AddRow(column, 40.0f);
    const auto addFact = [&](Icon icon) {
        return &ui::AddFact(facts.GetObject(), icon, "", colors::softSnow, colors::snow, 34.0f);
    };
    screen.distanceTraveled = addFact(Icon::Route);
    screen.totalTimeConsumed = addFact(Icon::Clock);
    screen._totalPassengersTxt = addFact(Icon::People);
    LinearLayout& reviews = ui::AddRow(column, 20.0f);
    screen._feedbackCards = {AddReview(reviews.GetObject()), AddReview(reviews.GetObject())};
    return rect;
}

Label& AddAmount(SceneObject& paper, std::string name, Color color) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    ui::FixHeight(row, 52.0f);
    ui::FillRow(ui::AddLine(row.GetObject(), std::move(name), 34.0f, colors::softInk, false));
    return ui::AddLine(row.GetObject(), "0", 38.0f, color, true, HorizontalAlignment::Right);
}

void AddMoney(SceneObject& paper, EndScreenControllerV2& screen) {
    ui::AddHeading(paper, "Earnings");
    screen._tripIncomeTxt = &AddAmount(paper, "For the ride", colors::ink);
    screen._extraIncomeTxt = &AddAmount(paper, "Extra income", colors::ink);
    screen._extraIncomeName = screen._extraIncomeTxt->GetObject().GetParent()->GetComponentInChildren<Label>(true);
    screen.totalExpenses = &AddAmount(paper, "Tolls", colors::berry);
    screen.totalPenalty = &AddAmount(paper, "Fines", colors::berry);
    Image& line = paper.AddChild("Line").AddComponent<Image>();
    line.SetColor(colors::track);
    ui::FixHeight(line, 3.0f);
    LinearLayout& total = ui::AddRow(paper, 16.0f);
    ui::FixHeight(total, 96.0f);
    ui::FillRow(ui::AddLine(total.GetObject(), "You earn", 40.0f, colors::ink));
    ui::AddIcon(total.GetObject(), Icon::Cash, 72.0f);
    screen.totalAmount = &ui::AddLine(total.GetObject(), "0", 72.0f, colors::ink, true, HorizontalAlignment::Right);
}

void AddLevel(SceneObject& paper, EndScreenControllerV2& screen) {
    LinearLayout& level = ui::AddRow(paper, 16.0f);
    screen.curretMasterLevel = &ui::AddLine(level.GetObject(), "Master Level 1", 30.0f, colors::ink);
    screen.masterLevelSlider = &ui::AddPreviewBar(level.GetObject(), 0.0f, 0.0f, colors::sky, 24.0f);
    screen._xpCount = &ui::AddLine(level.GetObject(), "0/0XP", 30.0f, colors::sky);
}

// Their place says how to get to them, until keys can choose.
void AddButtons(SceneObject& paper, EndScreenControllerV2& screen) {
    LinearLayout& buttons = ui::AddColumn(paper, 16.0f);
    buttons.expandsWidth = true;
    buttons.alignment = ChildAlignment::LowerCenter;
    ui::FixHeight(buttons, 274.0f);

    Label& prompt = ui::AddLine(buttons.GetObject(), "", 34.0f, colors::softInk, true, HorizontalAlignment::Center);
    ui::SayForHands(prompt, "Tap to skip", "Press Enter to continue", "Press A to continue");
    screen._tapToSkipCanvasGroup = &prompt.GetObject().AddComponent<CanvasGroup>();

    Button& twice = ui::AddButton(buttons.GetObject(), "Double it", ui::ButtonKind::Quiet, Icon::Ad);
    ui::FixHeight(twice, 92.0f);
    screen._doubleCashText = twice.GetComponentInChildren<Label>(true);
    ui::AddMenuKey(twice, ui::MenuKey::Second);
    ui::ButtonArray& array = twice.GetObject().AddComponent<ui::ButtonArray>();
    array.SetBtns({&twice});
    screen.doublexButton = &twice.GetObject().AddComponent<services::WatchAdButtonArray>();
    screen.doublexButton->_button = &array;
    screen.doublexButton->rewardGiven = services::RewardGiven::DoubleCashEndScreen;

    screen.continueButton = &ui::AddButton(buttons.GetObject(), "Collect", ui::ButtonKind::Primary, Icon::Check);
    ui::FixHeight(*screen.continueButton, 108.0f);
    screen._totalAmountTextOnButton = screen.continueButton->GetComponentInChildren<Label>(true);
    ui::AddMenuKey(*screen.continueButton, ui::MenuKey::Yes);
}

RectTransform& AddPaper(SceneObject& root, EndScreenControllerV2& screen) {
    Image& window = ui::AddPanel(root, "Earnings", ui::PanelKind::Window);
    RectTransform& rect = *window.GetComponent<RectTransform>();
    rect.Place({1, 0}, {-margin, margin}, paperSize);
    SceneObject& paper = window.GetObject();
    LinearLayout& column = paper.AddComponent<LinearLayout>();
    column.expandsWidth = true;
    column.spacing = 6.0f;
    column.padding = {42, 36, 42, 38};
    AddMoney(paper, screen);
    ui::AddSpace(paper);
    AddLevel(paper, screen);
    ui::AddSpace(paper);
    AddButtons(paper, screen);
    return rect;
}

} // namespace

void EndScreenControllerV2::FitPaper() {
    const float room = GetComponent<RectTransform>()->GetSize().y - counters - margin;
    paper->SetSize({paperSize.x, std::min(paperSize.y, room)});
}

void EndScreenControllerV2::Build(SceneObject& root) {
    EndScreenControllerV2& screen = root.AddComponent<EndScreenControllerV2>();
    screen.OnEndScreenOpend = Resources::Load<foundation::GameEventSO>("Events/Ride/EndScreenOpened");
    using Channel = foundation::GameEvent_EndScreenAnimationRewardData;
    screen.OnContinueButtonClicked = Resources::Load<Channel>("Events/Ride/Continue");
    screen.OnDoubleCashRewarded = Resources::Load<Channel>("Events/Ride/DoubleCash");
    AddFoot(root);
    RectTransform& ride = AddRide(root, screen);
    RectTransform& paper = AddPaper(root, screen);
    screen.paper = &paper;
    AddSkipButton(root, screen); // over both
    constexpr float travel = 700.0f;
    screen._panelIntros = {{&ride, {-travel, 0}, 0.0f}, {&paper, {travel, 0}, 0.1f}};
}

} // namespace gameflow

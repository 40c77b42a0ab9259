/*
 * Builds widgets in code: bars, pips, a countdown, a lock and film bars. Those functions add an
 * object below the given parent, set its size and look, and return the component that the caller
 * goes on with. Values come later, through that component; what is set here is the look and an
 * empty or hidden beginning.
 */
#include "game/ui/widgets/WidgetLooks.h"

#include "engine/assets/Resources.h"
#include "engine/ui/Canvas.h"
#include "game/ui/icons/IconShapes.h"

using namespace engine;

namespace ui {

namespace {

// A small bar with round ends: gold, or let into the paper.
Ref<Sprite> GetPip(bool isFull) {
    const std::string path = isFull ? "UI/Pips/Full" : "UI/Pips/Empty";
    // The path is the key under which the sprite is shared: the first call registers how to make
    // it, and later ones find it. Full and empty need paths of their own for that.
    if (const Ref<Sprite> known = Resources::Load<Sprite>(path)) {
        return known;
    }
    // isFull is captured by value, because the maker is stored and may outlive this call.
    Resources::Register(path, [isFull] {
        const auto shape = [](Vector2 p) { return shapes::Block(p, {}, {0.72f, 0.9f}, 0.2f); };
        const Color top = isFull ? Shade(colors::sun, 1.25f) : Shade(colors::track, 0.92f);
        const Color bottom = isFull ? Shade(colors::sun, 0.95f) : colors::track;
        return std::make_unique<Sprite>("Pip", std::vector<SpriteShape>{{shape, top, bottom}});
    });
    return Resources::Load<Sprite>(path);
}

} // namespace

RectTransform& AddFilmBar(SceneObject& screen, bool isTop, float height) {
    Image& bar = screen.AddChild(isTop ? "Top Bar" : "Bottom Bar").AddComponent<Image>();
    bar.takesPointers = false;
    bar.SetColor(Color::Black());
    RectTransform& rect = *bar.GetComponent<RectTransform>();
    const float edge = isTop ? 1.0f : 0.0f;
    // Pivot and anchors lie on the same edge, so the bar spans the screen's width and grows
    // inwards. A height of 120 gives offsets from -120 to 0 at the top, and from 0 to 120 at the
    // foot.
    rect.SetPivot({0.5f, edge}).SetAnchors({0, edge}, {1, edge});
    rect.SetOffsets({0, isTop ? -height : 0.0f}, {0, isTop ? 0.0f : height});
    return rect;
}

void CenterText(Label& label) {
    // Changes a copy of the style, so that all but the alignment stays as it was.
    TextStyle style = label.GetStyle();
    style.horizontal = HorizontalAlignment::Center;
    label.SetStyle(style);
}

AnimatedFillBar& AddAnimatedBar(SceneObject& parent, Color color) {
    return AddProgressBar(parent, color).GetObject().AddComponent<AnimatedFillBar>();
}

AnimatedUIColoredFillBar& AddConditionBar(SceneObject& parent) {
    Image& image = parent.AddChild("Condition").AddComponent<Image>();
    image.takesPointers = false;
    image.GetComponent<RectTransform>()->SetSize({400.0f, 26.0f});
    // The radius is half of the height of 26, which makes the ends round.
    image.box = {.bottom = Shade(Color::White(), 0.88f), .radius = 13.0f};
    auto& bar = image.GetObject().AddComponent<AnimatedUIColoredFillBar>();
    UIColoredBar& colored = *bar.GetComponent<UIColoredBar>();
    // The limits come before SetFillAmount, which maps with them: the empty bar reaches the shader
    // as 0.02.
    colored._fillAmountMin = 0.02f;
    colored._fillAmountMax = 1.0f;
    colored.SetFillAmount(0.0f);
    return bar;
}

MultiImageFillBar& AddPieceBar(SceneObject& parent, int pieces, Color color) {
    LinearLayout& row = AddRow(parent, 6.0f);
    row.GetObject().SetName("Pieces");
    row.expandsWidth = true;
    row.GetComponent<RectTransform>()->SetSize({400.0f, 26.0f});
    MultiImageFillBar& bar = row.GetObject().AddComponent<MultiImageFillBar>();
    for (int i = 0; i < pieces; ++i) {
        Image& fill = AddProgressBar(row.GetObject(), color);
        // The fill lies inside a frame, and it is the frame that the row has to lay out.
        LayoutElement& element = fill.GetObject().GetParent()->AddComponent<LayoutElement>();
        // With no width of their own and the same flexible share, the pieces come out equally
        // wide, whatever their number.
        element.smallestSize.x = 0.0f;
        element.preferredSize.x = 0.0f;
        element.flexibleSize.x = 1.0f;
        // The order of adding is the order in which the pieces fill.
        bar.AddImage(&fill);
    }
    return bar;
}

LevelBarUI& AddLevelPips(SceneObject& parent, float size) {
    LinearLayout& row = AddRow(parent, 0.0f);
    row.GetObject().SetName("Pips");
    LevelBarUI& bar = row.GetObject().AddComponent<LevelBarUI>();
    Image& sample = row.GetObject().AddChild("Pip").AddComponent<Image>();
    sample.takesPointers = false;
    sample.GetComponent<RectTransform>()->SetSize({size, size});
    // Hidden already here, so that the sample doesn't show as a pip before Initialize is called.
    sample.GetObject().SetActive(false);
    bar._sampleBarImage = &sample;
    bar._selectedSprite = GetPip(true);
    bar._normalSprite = GetPip(false);
    return bar;
}

TwoDigitNumberText& AddCountdown(SceneObject& parent, Color color) {
    constexpr float size = 150.0f;
    constexpr float digitWidth = 50.0f;
    Image& disc = parent.AddChild("Countdown").AddComponent<Image>();
    disc.takesPointers = false;
    disc.GetComponent<RectTransform>()->SetSize({size, size});
    disc.box = {.top = Shade(colors::night, 0.5f),
                .bottom = Shade(colors::night, 0.8f),
                .radius = 34.0f,
                .border = 5.0f,
                .borderTop = Shade(colors::night, 0.4f),
                .borderBottom = colors::lightNight};
    // Each digit is centred in a box of fixed width, so the number doesn't shift when a narrow
    // digit follows a wide one.
    const auto addDigit = [&disc, color](float x) {
        Label& digit = AddText(disc.GetObject(), "0", TextKind::Display, color);
        CenterText(digit);
        digit.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {x, 0}, {digitWidth, size});
        return Ref<Label>(&digit);
    };
    TwoDigitNumberText& number = disc.GetObject().AddComponent<TwoDigitNumberText>();
    // The boxes are placed by their centres at -25 and 25, so they meet in the middle of the disc.
    number._tensDigit = addDigit(-digitWidth / 2);
    number._onesDigit = addDigit(digitWidth / 2);
    return number;
}

PlayerLevelLockUI& AddLevelLock(SceneObject& parent) {
    // The cover takes over the corner radius of the image that it lies on, or its corners would
    // stick out. A parent without an image gets square ones.
    const Ref<Image> covered = parent.GetComponent<Image>();
    Image& cover = parent.AddChild("Lock").AddComponent<Image>();
    SceneObject& object = cover.GetObject();
    cover.takesPointers = false;
    cover.GetComponent<RectTransform>()->Stretch();
    cover.box = {.top = colors::night.WithAlpha(0.62f),
                 .bottom = colors::night.WithAlpha(0.82f),
                 .radius = covered ? covered->box.radius : 0.0f};
    // Keeps a layout on the parent from giving the cover a place of its own, so that it stays
    // stretched over the parent.
    object.AddComponent<LayoutElement>().isIgnored = true;
    LinearLayout& column = object.AddComponent<LinearLayout>();
    column.alignment = ChildAlignment::MiddleCenter;
    column.spacing = 6.0f;
    AddIcon(object, Icon::Lock, 64.0f);

    PlayerLevelLockUI& lock = object.AddComponent<PlayerLevelLockUI>();
    lock._prefix = "Level ";
    lock._levelText = &AddText(object, "Level 10", TextKind::Title, colors::snow);
    lock._container = &object.AddComponent<CanvasGroup>();
    // Comes after the text and the container are assigned, so that they are there for it.
    lock.Hide();
    return lock;
}

} // namespace ui

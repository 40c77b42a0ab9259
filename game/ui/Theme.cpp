#include "game/ui/Theme.h"

#include "engine/scene/SceneObject.h"
#include "game/ui/MoreShade.h"
#include "game/ui/ShrinkToFit.h"

namespace ui {

using namespace engine;

Color Shade(Color color, float light) {
    if (light <= 1.0f) {
        return Color{color.r * light, color.g * light, color.b * light, color.a};
    }
    return Lerp(color, Color::White().WithAlpha(color.a), light - 1.0f);
}

// --- Texts ---

TextStyle MakeTextStyle(TextKind kind) {
    TextStyle style;
    style.vertical = VerticalAlignment::Middle;
    style.wraps = kind == TextKind::Body || kind == TextKind::Small;
    style.weight = style.wraps ? FontStyle::Regular : FontStyle::Bold;
    switch (kind) {
    case TextKind::Display:
        style.size = 84.0f;
        break;
    case TextKind::Heading:
        style.size = 50.0f;
        break;
    case TextKind::Title:
        style.size = 34.0f;
        break;
    case TextKind::Body:
        style.size = 30.0f;
        break;
    case TextKind::Small:
        style.size = 25.0f;
        break;
    case TextKind::Number:
        style.size = 38.0f;
        break;
    }
    return style;
}

Label& AddText(SceneObject& parent, std::string text, TextKind kind, Color color) {
    Label& label = parent.AddChild("Text").AddComponent<Label>();
    label.takesPointers = false;
    label.SetColor(color);
    label.SetStyle(MakeTextStyle(kind));
    label.SetText(std::move(text));
    label.GetComponent<RectTransform>()->SetSize(label.GetPreferredSize());
    return label;
}

Image& AddIcon(SceneObject& parent, Icon icon, float size, Color color) {
    Image& image = parent.AddChild(std::string(ToText(icon))).AddComponent<Image>();
    image.takesPointers = false;
    image.SetSprite(GetIcon(icon));
    image.SetColor(HasOwnColors(icon) ? colors::snow.WithAlpha(color.a) : color);
    image.GetComponent<RectTransform>()->SetSize({size, size});
    return image;
}

// --- Panels ---

BoxStyle MakePanelStyle(PanelKind kind) {
    switch (kind) {
    case PanelKind::Window:
        return {.top = colors::paper,
                .bottom = colors::shadedPaper,
                .radius = 44.0f,
                .border = 3.0f,
                .borderBottom = Shade(colors::shadedPaper, 0.94f),
                .shadowSize = 56.0f,
                .shadowOffset = {0, -20},
                .shadowColor = Shade(colors::night, 0.5f).WithAlpha(0.5f)};
    case PanelKind::Card:
        return {.bottom = colors::paper,
                .radius = 28.0f,
                .border = 2.0f,
                .borderBottom = Shade(colors::shadedPaper, 0.95f),
                .shadowSize = 18.0f,
                .shadowOffset = {0, -7},
                .shadowColor = colors::night.WithAlpha(0.2f)};
    case PanelKind::Inset:
        return {.top = Shade(colors::shadedPaper, 0.95f),
                .bottom = colors::shadedPaper,
                .radius = 22.0f,
                .border = 2.5f,
                .borderTop = Shade(colors::track, 0.94f),
                .borderBottom = Shade(colors::shadedPaper, 0.97f)};
    case PanelKind::Glass:
        break;
    }
    return {.top = colors::night.WithAlpha(0.74f),
            .bottom = Shade(colors::night, 0.8f).WithAlpha(0.84f),
            .radius = 28.0f,
            .border = 2.0f,
            .borderTop = colors::snow.WithAlpha(0.2f),
            .borderBottom = colors::snow.WithAlpha(0.05f)};
}

namespace {

LinearLayout& AddLayout(SceneObject& parent, std::string name, bool isVertical, float spacing) {
    SceneObject& object = parent.AddChild(std::move(name));
    LinearLayout& layout = object.AddComponent<LinearLayout>();
    layout.isVertical = isVertical;
    layout.spacing = spacing;
    layout.alignment = isVertical ? ChildAlignment::UpperLeft : ChildAlignment::MiddleLeft;
    return layout;
}

} // namespace

Image& AddPanel(SceneObject& parent, std::string name, PanelKind kind) {
    Image& image = parent.AddChild(std::move(name)).AddComponent<Image>();
    image.box = MakePanelStyle(kind);
    return image;
}

Label& AddHeading(SceneObject& parent, std::string text, Color color) {
    LinearLayout& column = AddColumn(parent, 10.0f);
    column.GetObject().SetName("Heading");
    Label& label = AddText(column.GetObject(), std::move(text), TextKind::Heading, color);
    ShrinkToFit(label);
    LinearLayout& stripe = AddRow(column.GetObject(), 6.0f);
    for (const auto& [stripeColor, width] :
         {std::pair(colors::berry, 72.0f), std::pair(colors::sun, 28.0f), std::pair(colors::sky, 12.0f)}) {
        Image& part = stripe.GetObject().AddChild("Stripe").AddComponent<Image>();
        part.takesPointers = false;
        part.box.radius = 4.0f;
        part.SetColor(stripeColor);
        part.GetComponent<RectTransform>()->SetSize({width, 8.0f});
    }
    return label;
}

LinearLayout& AddRow(SceneObject& parent, float spacing) { return AddLayout(parent, "Row", false, spacing); }

LinearLayout& AddColumn(SceneObject& parent, float spacing) { return AddLayout(parent, "Column", true, spacing); }

void AddSpace(SceneObject& parent) {
    LayoutElement& element = parent.AddChild("Space").AddComponent<LayoutElement>();
    element.smallestSize = {0, 0};
    element.preferredSize = {0, 0};
    const int axis = parent.GetComponent<LinearLayout>()->isVertical ? 1 : 0;
    element.flexibleSize[axis] = 1.0f;
}

// Dusk over hills, as the buses come home.
Image& AddBackdrop(SceneObject& parent) {
    Image& sky = parent.AddChild("Backdrop").AddComponent<Image>();
    sky.GetComponent<RectTransform>()->Stretch();
    sky.box = {.top = Color::FromHex(0x24336E), .bottom = Color::FromHex(0x7A5A96)};
    const auto add = [&sky](const char* name, Vector2 anchor, Vector2 position, Vector2 size) -> Image& {
        Image& image = sky.GetObject().AddChild(name).AddComponent<Image>();
        image.takesPointers = false;
        image.GetComponent<RectTransform>()->Place(anchor, position, size);
        return image;
    };
    Image& glow = add("Glow", {0.5f, 0.0f}, {0, 0}, {100, 560});
    glow.GetComponent<RectTransform>()->SetAnchors({0, 0}, {1, 0}).SetSizeDelta({0, 560});
    glow.box = {.top = Color::FromHex(0xF0946A).WithAlpha(0.0f), .bottom = Color::FromHex(0xF7A870)};
    add("Sun", {0.82f, 0.0f}, {0, 60}, {210, 210}).box = {.top = Color::FromHex(0xFFE9B8),
                                                          .bottom = Color::FromHex(0xFFC27A),
                                                          .radius = 115.0f,
                                                          .shadowSize = 190.0f,
                                                          .shadowColor = Color::FromHex(0xFFCF8A).WithAlpha(0.55f)};
    const auto addHill = [&add](float share, float width, float height, Color color) {
        add("Hill", {share, 0.0f}, {0, height - width}, {width, width}).box = {
            .top = color, .bottom = Shade(color, 0.7f), .radius = width / 2};
    };
    addHill(0.15f, 6200.0f, 260.0f, Color::FromHex(0x6B4C86));
    addHill(0.9f, 5200.0f, 220.0f, Color::FromHex(0x5A4482));
    addHill(0.4f, 9000.0f, 150.0f, Color::FromHex(0x3C3670));
    return sky;
}

// --- What shows something ---

Counter AddCounter(SceneObject& parent, Icon icon, std::string amount, bool canBeAdded) {
    Image& pill = AddPanel(parent, std::string(ToText(icon)), PanelKind::Glass);
    pill.box.radius = 100.0f;
    SceneObject& object = pill.GetObject();
    pill.GetComponent<RectTransform>()->SetSize({280.0f, 72.0f});
    LinearLayout& row = object.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = 14.0f;
    row.alignment = ChildAlignment::MiddleLeft;
    row.padding = {10.0f, 8.0f, canBeAdded ? 8.0f : 30.0f, 8.0f};
    AddIcon(object, icon, 56.0f);
    Label& label = AddText(object, std::move(amount), TextKind::Number, colors::snow);
    Button* add = nullptr;
    if (canBeAdded) {
        add = &AddIconButton(object, Icon::Plus, ButtonKind::Good, 56.0f);
    }
    return {object, label, add};
}

Image& AddProgressBar(SceneObject& parent, Color color, float share) {
    Image& track = parent.AddChild("Progress").AddComponent<Image>();
    track.takesPointers = false;
    track.GetComponent<RectTransform>()->SetSize({400.0f, 26.0f});
    track.box = {.top = Shade(colors::track, 0.88f), .bottom = colors::track, .radius = 13.0f};
    Image& fill = track.GetObject().AddChild("Fill").AddComponent<Image>();
    fill.takesPointers = false;
    fill.GetComponent<RectTransform>()->Stretch(3, 3, 3, 3);
    fill.box = {.top = Shade(color, 1.22f),
                .bottom = color,
                .radius = 10.0f,
                .border = 2.0f,
                .borderTop = Shade(color, 1.5f),
                .borderBottom = Shade(color, 0.9f)};
    fill.kind = ImageKind::Filled;
    fill.SetFillAmount(share);
    return fill;
}

Gauge AddGauge(SceneObject& parent, std::string unit, float size) {
    Image& glass = AddPanel(parent, "Gauge", PanelKind::Glass);
    glass.box.radius = size / 2;
    glass.GetComponent<RectTransform>()->SetSize({size, size});
    const auto addRing = [&glass, size](Color color) -> Image& {
        Image& ring = glass.GetObject().AddChild("Ring").AddComponent<Image>();
        const float margin = size * 0.08f;
        ring.GetComponent<RectTransform>()->Stretch(margin, margin, margin, margin);
        ring.takesPointers = false;
        ring.box.radius = size / 2;
        ring.box.ring = size * 0.065f;
        ring.SetColor(color);
        return ring;
    };
    addRing(colors::snow.WithAlpha(0.14f));
    Image& filled = addRing(colors::sun);
    filled.kind = ImageKind::Filled;
    filled.fillMethod = FillMethod::Radial;
    filled.SetFillAmount(0.0f);
    // Both lie across the whole disc, so that a longer number stays in the middle.
    const auto addText = [&glass, size](std::string text, TextKind kind, Color color, float y) -> Label& {
        Label& label = AddText(glass.GetObject(), std::move(text), kind, color);
        TextStyle style = label.GetStyle();
        style.size *= size / 152.0f;
        style.horizontal = HorizontalAlignment::Center;
        label.SetStyle(style);
        label.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {0, size * y}, {size, style.size * 1.3f});
        return label;
    };
    Label& number = addText("0", TextKind::Heading, colors::snow, 0.06f);
    Label& unitText = addText(std::move(unit), TextKind::Small, colors::softSnow, -0.19f);
    return {glass.GetObject(), filled, number, unitText};
}

ListRow AddListRow(SceneObject& parent, std::optional<Icon> icon, std::string title, std::string details,
                   Color iconColor) {
    Image& panel = AddPanel(parent, title, PanelKind::Card);
    SceneObject& object = panel.GetObject();
    panel.GetComponent<RectTransform>()->SetSize({700.0f, rowHeight});
    LinearLayout& row = object.AddComponent<LinearLayout>();
    row.isVertical = false;
    row.spacing = gap;
    row.alignment = ChildAlignment::MiddleLeft;
    row.padding = {20.0f, 14.0f, gap, 14.0f};
    object.AddComponent<LayoutElement>().preferredSize.y = rowHeight;
    if (icon) {
        Image& tile = object.AddChild("Icon").AddComponent<Image>();
        tile.takesPointers = false;
        tile.GetComponent<RectTransform>()->SetSize({72.0f, 72.0f});
        tile.box = {.top = Shade(iconColor, 1.15f), .bottom = Shade(iconColor, 0.95f), .radius = 20.0f};
        AddIcon(tile.GetObject(), *icon, 48.0f);
    }
    LinearLayout& texts = AddColumn(object, 0.0f);
    texts.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
    Label& titleLabel = AddText(texts.GetObject(), std::move(title), TextKind::Title);
    Label& detailsLabel = AddText(texts.GetObject(), std::move(details), TextKind::Small, colors::softInk);
    detailsLabel.GetObject().SetActive(!detailsLabel.GetText().empty());
    for (Label* label : {&titleLabel, &detailsLabel}) {
        TextStyle style = label->GetStyle();
        style.wraps = false;
        style.overflow = TextOverflow::Ellipsis;
        style.isAutoSized = true; // smaller before it is cut
        style.largestSize = style.size;
        style.smallestSize = style.size * 0.55f;
        label->SetStyle(style);
    }
    LinearLayout& end = AddRow(object, smallGap);
    return {object, titleLabel, detailsLabel, end.GetObject()};
}

Label& AddBadge(SceneObject& parent, std::string text, Color color) {
    Image& badge = parent.AddChild("Badge").AddComponent<Image>();
    badge.takesPointers = false;
    badge.box = {.top = Shade(color, 1.12f), .bottom = color, .radius = 100.0f};
    LinearLayout& layout = badge.GetObject().AddComponent<LinearLayout>();
    layout.padding = {18.0f, 4.0f, 18.0f, 4.0f};
    Label& label = AddText(badge.GetObject(), std::move(text), TextKind::Small, colors::snow);
    TextStyle style = label.GetStyle();
    style.weight = FontStyle::Bold;
    style.wraps = false;
    label.SetStyle(style);
    return label;
}

LinearLayout& AddList(SceneObject& parent, std::string name, float spacing) {
    SceneObject& view = parent.AddChild(std::move(name));
    view.AddComponent<Graphic>(); // can be dragged between its rows
    view.AddComponent<Mask>();
    LinearLayout& rows = AddColumn(view, spacing);
    rows.expandsWidth = true;
    rows.padding = {12.0f, 20.0f, 12.0f, 6.0f}; // room for the shadows of cards
    rows.GetObject().AddComponent<SizeFitter>();
    RectTransform& content = *rows.GetComponent<RectTransform>();
    content.SetPivot({0.5f, 1.0f});
    content.SetAnchors({0, 1}, {1, 1});
    content.SetSizeDelta({0, 0});
    content.SetAnchoredPosition({0, 0});
    view.AddComponent<ScrollView>().content = &content;
    AddMoreShade(view, content);
    return rows;
}

} // namespace ui

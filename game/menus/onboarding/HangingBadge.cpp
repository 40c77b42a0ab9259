#include "game/menus/onboarding/HangingBadge.h"

#include "game/foundation/helpers/Placing.h"
#include "game/menus/onboarding/AvatarRows.h"
#include "game/ui/ride/RideParts.h"

using namespace engine;
using namespace ui;

namespace menus {

static constexpr Vector2 size{470, 640};
static constexpr float ribbon = 230.0f;

static Image& AddBox(SceneObject& parent, const char* name, Vector2 anchor, Vector2 place, Vector2 extent,
                     BoxStyle box) {
    Image& image = parent.AddChild(name).AddComponent<Image>();
    image.takesPointers = false;
    image.box = box;
    image.GetComponent<RectTransform>()->Place(anchor, place, extent);
    return image;
}

static void AddRibbon(SceneObject& hanging, Color color) {
    for (const float lean : {-1.0f, 1.0f}) {
        Image& band = AddBox(hanging, "Ribbon", {0.5f, 1}, {lean * 26, 30}, {34, ribbon + 44},
                             {.top = Shade(color, 0.8f), .bottom = color, .shadowSize = 10, .shadowOffset = {0, -4}});
        band.GetObject().SetLocalRotation(Quaternion::Euler(0, 0, lean * -9.0f));
        AddBox(band.GetObject(), "Line", {0.5f, 0.5f}, {}, {6, ribbon + 44},
               {.top = Shade(colors::sun, 0.8f), .bottom = colors::sun});
    }
    AddBox(hanging, "Clip", {0.5f, 0}, {0, size.y - 46}, {50, 74},
           {.top = Color::FromHex(0xF4F6FA),
            .bottom = Color::FromHex(0x9AA3B8),
            .radius = 12,
            .border = 3,
            .borderTop = Color::White(),
            .borderBottom = Color::FromHex(0x7A8298),
            .shadowSize = 8,
            .shadowOffset = {0, -4}});
}

static void AddHead(SceneObject& card, const char* title, Color color) {
    Image& head = AddBox(card, "Head", {0.5f, 1}, {0, -10}, {size.x - 20, 176},
                         {.top = Shade(color, 1.1f), .bottom = Shade(color, 0.94f), .radius = 34});
    AddBox(card, "Skirt", {0.5f, 1}, {0, -120}, {size.x - 20, 66}, {.top = color, .bottom = Shade(color, 0.94f)});
    AddBox(card, "Yellow", {0.5f, 1}, {0, -174}, {size.x - 20, 14}, {.top = colors::sun, .bottom = colors::sun});
    AddBox(head.GetObject(), "Slot", {0.5f, 1}, {0, -16}, {108, 24},
           {.top = Shade(colors::night, 0.7f), .bottom = colors::lightNight, .radius = 12});
    AddLine(head.GetObject(), title, 36, colors::snow, true, HorizontalAlignment::Center)
        .GetComponent<RectTransform>()
        ->Place({0.5f, 1}, {0, -58}, {400, 50});
}

static Label& AddName(SceneObject& card, float height, float largest, Color color) {
    Label& name = AddLine(card, " ", largest, color, true, HorizontalAlignment::Center);
    TextStyle style = name.GetStyle();
    style.isAutoSized = true;
    style.largestSize = largest;
    style.smallestSize = largest * 0.45f;
    style.hasTags = false;
    name.SetStyle(style);
    name.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, height}, {400, largest * 1.32f});
    return name;
}

HangingBadge HangingBadge::Add(SceneObject& root, const char* title, Color color, float paperWidth) {
    HangingBadge badge;
    SceneObject& stage = AddStage(root, {48, 56, paperWidth + 60, 0}, {700, 930});
    stage.GetComponent<RectTransform>()->Place({0.5f, 1}, {0, 0}, {700, 930});
    SceneObject& hanging = stage.AddChild("Badge");
    hanging.AddComponent<RectTransform>().Place({0.5f, 1}, {0, 20}, {size.x, size.y + ribbon});
    badge.string = &hanging.AddComponent<Sway>();
    badge.string->degrees = 1.6f;
    AddRibbon(hanging, color);
    Image& paper = AddPanel(hanging, "Card", PanelKind::Window);
    paper.takesPointers = false;
    paper.GetComponent<RectTransform>()->Place({0.5f, 0}, {0, 0}, size);
    paper.GetObject().SetSiblingIndex(2); // before the ribbon, behind the clip
    SceneObject& card = paper.GetObject();
    AddHead(card, title, color);
    Image& rim = AddBox(card, "Rim", {0.5f, 1}, {0, -138}, {312, 312},
                        {.bottom = colors::paper, .radius = 156, .shadowSize = 20, .shadowOffset = {0, -8}});
    SceneObject& picture = rim.GetObject().AddChild("Picture");
    picture.AddComponent<RectTransform>().Stretch(8, 8, 8, 8);
    badge.picture = &picture;
    badge.name = &AddName(card, 88, 64, colors::ink);
    badge.line = &AddName(card, 34, 30, colors::softInk);
    return badge;
}

void HangingBadge::Show(career::AvatarType type, career::AvatarID id) const {
    foundation::DestroyAllChild(*picture);
    AddAvatar(*picture, type, id);
    PopIn(*picture, 0.0f, 0.3f);
    string->Push(7.0f);
}

} // namespace menus

// Builds what a CareScreen shows: the bus in its bay on the left, what is to be done on paper on the right.

#include "engine/scene/Scene.h"
#include "game/facilities/care/CareScreen.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
namespace hud = vehicle::hud;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

namespace {

constexpr Vector2 window{640.0f, hud::SidePaper::highest};
constexpr float inner = window.x - 80.0f;
constexpr Vector2 middle{0.5f, 0.5f};

void AddStatus(SceneObject& paper, CareScreen& screen) {
    LinearLayout& row = ui::AddRow(paper, 16.0f);
    row.alignment = ChildAlignment::MiddleLeft;
    ui::FixSize(row, {inner, 72});
    Image& bar = row.GetObject().AddChild("Status").AddComponent<Image>();
    bar.box.radius = 20.0f;
    ui::FixHeight(bar, 72);
    bar.GetComponent<LayoutElement>()->flexibleSize.x = 1.0f; // up to the way out
    screen._statusBackground = &bar;
    screen._statusText = &ui::AddLine(bar.GetObject(), "", 38.0f, colors::snow, true, HorizontalAlignment::Center);
    screen._statusText->GetComponent<RectTransform>()->Stretch();
    Button& close = hud::AddCloseButton(row.GetObject());
    close.OnClicked.Add(&screen, &CareScreen::Close);
    screen._closeButton = &close;
}

Image& AddRing(SceneObject& parent, float size, Color color) {
    return hud::AddBox(parent, middle, {0, 24}, {size, size}, {.radius = size / 2, .ring = 24.0f}, color);
}

// The bus in its arc, over a dark ground on which every paint is seen.
void AddBus(SceneObject& paper, CareScreen& screen) {
    constexpr float height = 470.0f, arc = 400.0f;
    constexpr float scale = 0.74f; // leaves room for the stages of a wash, or two lines
    Image& night = paper.AddChild("Bus").AddComponent<Image>();
    night.box = {.top = colors::lightNight, .bottom = colors::night, .radius = 28.0f};
    ui::FixSize(night, {inner, height * scale});
    SceneObject& ground = night.GetObject().AddChild("Ground");
    ground.AddComponent<RectTransform>().Place(middle, {}, {inner, height}).SetPivot(middle);
    ground.SetLocalScale({scale, scale, 1.0f});
    screen._ground = &ground;
    screen._glow =
        &hud::AddBox(ground, middle, {0, 24}, {arc - 60, arc - 60}, {.radius = (arc - 60) / 2}, colors::leaf);
    AddRing(ground, arc, colors::snow.WithAlpha(0.14f));
    screen._arc = &AddRing(ground, arc, colors::leaf);
    screen._arc->kind = ImageKind::Filled;
    screen._arc->fillMethod = FillMethod::Radial;

    Image& bus = ground.AddChild("Picture").AddComponent<Image>();
    bus.takesPointers = false;
    bus.keepsAspect = true;
    bus.GetComponent<RectTransform>()->Place(middle, {0, 52}, {520, 260});
    screen._busImage = &bus;

    screen._amount = &ui::AddLine(ground, "", 60.0f, colors::snow, true, HorizontalAlignment::Center);
    screen._amount->GetComponent<RectTransform>()->Place(middle, {0, -88}, {360, 72});
    Image& pill = hud::AddBox(ground, {0.5f, 0}, {0, 44}, {240, 64}, {.radius = 32}, colors::leaf);
    screen._levelBox = &pill;
    screen._level = &ui::AddLine(pill.GetObject(), "", 42.0f, colors::ink, true, HorizontalAlignment::Center);
    screen._level->GetComponent<RectTransform>()->Stretch();

    SceneObject& gears = ground.AddChild("Gears");
    gears.AddComponent<RectTransform>().Stretch();
    screen._gearContainer = &gears;
    for (const auto& [place, size] : {std::pair{Vector2{-190, 160}, 110.0f}, {Vector2{-112, 186}, 76.0f}}) {
        RectTransform& gear = *ui::AddIcon(gears, Icon::Settings, size, colors::sun).GetComponent<RectTransform>();
        gear.Place(middle, place, {size, size}).SetPivot(middle);
    }
}

void AddButtons(SceneObject& paper, CareScreen& screen) {
    SceneObject& row = hud::AddPaperButtons(paper, 104.0f);
    screen._buttonsContainer = &row;
    Button& pay = ui::AddButton(row, "0", ButtonKind::Primary, Icon::Cash);
    ui::AddMenuKey(pay, ui::MenuKey::Yes);
    pay.OnClicked.Add(&screen, &CareScreen::OnPayPressed);
    screen._payButton = &pay;
    Button& ad = ui::AddButton(row, "Free", ButtonKind::Info, Icon::Ad);
    ad.OnClicked.Add(&screen, &CareScreen::OnAdPressed);
    screen._adButton = &ad;
    hud::FitButtons(row);

    Button& take = ui::AddButton(paper, "Take your bus", ButtonKind::Good, Icon::Bus);
    ui::FixSize(take, {inner, 104.0f});
    ui::AddMenuKey(take, ui::MenuKey::Yes);
    take.OnClicked.Add(&screen, &CareScreen::TakeBus);
    screen._takeBusButton = &take;
}

} // namespace

SceneObject& CareScreen::AddCanvas(Scene& scene, const char* name) {
    SceneObject& canvas = scene.AddObject(name);
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    return canvas;
}

void CareScreen::BuildLook() {
    _container = &GetObject().AddComponent<CanvasGroup>();
    _cash = &hud::AddPurse(GetObject());
    SceneObject& paper =
        hud::AddSidePaper(GetObject(), {.size = window, .spacing = 16.0f, .padding = {40, 34, 40, 36}});
    AddStatus(paper, *this);
    AddBus(paper, *this);
    _footerText = &ui::AddText(paper, "", ui::TextKind::Body, colors::softInk);
    ui::AddSpace(paper);
    AddButtons(paper, *this);
    _container->Show(false);
}

} // namespace facilities

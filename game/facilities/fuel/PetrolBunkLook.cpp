// Builds the screen of PetrolBunkUI: the bus at the pump on the left, what one buys on paper on the right.

#include "engine/assets/Resources.h"
#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"
#include "game/facilities/fuel/PetrolBunkUI.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;
using ui::ButtonKind;
using ui::Icon;

namespace facilities {

namespace {

constexpr Vector2 window{640.0f, vehicle::hud::SidePaper::highest};
constexpr float inner = window.x - 80.0f;

void AddInstrument(SceneObject& paper, PetrolBunkUI& screen) {
    LinearLayout& row = ui::AddRow(paper);
    row.alignment = ChildAlignment::MiddleCenter;
    screen._fuelGauge = &ui::AddNeedleGauge(row.GetObject(), Icon::Fuel, 172.0f);
    screen._totalFuelPercent = &ui::AddLine(row.GetObject(), "", 40.0f, colors::ink);
    screen._message = &ui::AddText(paper, "", ui::TextKind::Body, colors::softInk);
}

void AddOptions(SceneObject& choice, PetrolBunkUI& screen) {
    screen._advice = &ui::AddText(choice, "", ui::TextKind::Body, colors::softInk);
    LinearLayout& row = ui::AddRow(choice, 16.0f);
    row.expandsWidth = true;
    for (FuelOptionUI& option : screen._fuelOptions) {
        option.button = &ui::AddButton(row.GetObject(), "Full", ButtonKind::Quiet);
        ui::FitIntoRow(*option.button, true);
        option.litres = option.button->GetComponentInChildren<Label>(true);
        Image& ring = option.button->GetObject().AddChild("Selected").AddComponent<Image>();
        ring.takesPointers = false;
        ring.box = {.radius = ui::controlHeight * 0.34f, .ring = 5.0f};
        ring.SetColor(colors::sun);
        ring.GetObject().AddComponent<LayoutElement>().isIgnored = true;
        ring.GetComponent<RectTransform>()->Stretch();
        option.card = &option.button->GetObject().AddComponent<ui::CardButton>();
        option.card->_markerGO = &ring.GetObject();
    }
}

void AddAmount(SceneObject& choice, PetrolBunkUI& screen) {
    screen._petrolSlider = &ui::AddSlider(choice, 0.0f, 1.0f, 0.0f);
    LinearLayout& row = ui::AddRow(choice);
    ui::FixSize(row, {inner, 48});
    screen._fuelQuantityText = &ui::FillRow(ui::AddLine(row.GetObject(), "", 40.0f, colors::ink));
    screen._fullTankPriceText = &ui::AddFact(row.GetObject(), Icon::Cash, "", colors::snow, colors::softInk, 32.0f);
}

void AddButtons(SceneObject& choice, PetrolBunkUI& screen) {
    SceneObject& row = vehicle::hud::AddPaperButtons(choice, 104.0f);
    Button& fill = ui::AddButton(row, "Fuel", ButtonKind::Primary);
    ui::AddMenuKey(fill, ui::MenuKey::Yes);
    ui::SetPayment(fill, ui::Payment::AtOnce);
    fill.OnClicked.Add(&screen, &PetrolBunkUI::RefuelButtonListener);
    screen._fillFuelButton = &fill;
    screen._adsButton = &services::AddWatchAdButton(row, "Ad", services::RewardGiven::AdReFuel);
    vehicle::hud::FitButtons(row);
}

} // namespace

PetrolBunkUI& PetrolBunkUI::Add(Scene& scene) {
    SceneObject& canvas = scene.AddObject("Fuel Screen");
    canvas.AddComponent<Canvas>().order = 10; // over the HUD, below the pause
    auto& screen = canvas.AddComponent<PetrolBunkUI>();
    screen._container = &canvas.AddComponent<CanvasGroup>();
    screen._cash = &vehicle::hud::AddPurse(canvas);
    SceneObject& paper = vehicle::hud::AddSidePaper(canvas, {.size = window, .spacing = 16.0f});
    const vehicle::hud::PaperTitle title = vehicle::hud::AddPaperTitle(paper, "");
    screen._heading = &title.text;
    title.close.OnClicked.Add(&screen, [&screen] { screen.Close(); });
    AddInstrument(paper, screen);
    ui::AddSpace(paper);
    LinearLayout& choice = ui::AddColumn(paper, 18.0f);
    choice.expandsWidth = true;
    screen._choice = &choice.GetObject();
    AddOptions(choice.GetObject(), screen);
    AddAmount(choice.GetObject(), screen);
    AddButtons(choice.GetObject(), screen);

    screen._audioSource = &canvas.AddComponent<AudioSource>();
    screen._audioSource->clip = Resources::Load<AudioClip>("Sounds/Fuel/Pump");
    screen._audioSource->loops = true;
    screen._container->Show(false);
    return screen;
}

} // namespace facilities

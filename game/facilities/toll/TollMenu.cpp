#include "game/facilities/toll/TollMenu.h"

#include "engine/scene/Scene.h"
#include "game/services/ads/AdButtonLooks.h"
#include "game/ui/buttons/Price.h"
#include "game/ui/ride/RideParts.h"
#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace colors = ui::colors;

namespace facilities {

COMPONENT_CODE(TollMenu)

void TollMenu::WhenStarted() {
    isOpen = false;
    closeButton->OnClicked.Add(this, &TollMenu::Close);
}

void TollMenu::Open() {
    if (!std::exchange(isOpen, true)) {
        canvasGroup->Show(true);
        vehicle::hud::SlidePanelsIn(GetObject());
    }
}

void TollMenu::Close() {
    if (std::exchange(isOpen, false)) {
        canvasGroup->Show(false);
    }
}

void TollMenu::SetTollPrice(int price) { SetOffer(*tollPayButton, "", ui::Cost{ui::Icon::Cash, price}); }

// Between the map and the wheel, as the driver may also back off.
TollMenu& TollMenu::Add(Scene& scene) {
    constexpr Vector2 window{520.0f, 300.0f};
    constexpr float inner = window.x - 64.0f;
    SceneObject& canvas = scene.AddObject("Toll Screen");
    canvas.AddComponent<Canvas>().order = 6; // over the HUD
    auto& menu = canvas.AddComponent<TollMenu>();
    menu.canvasGroup = &canvas.AddComponent<CanvasGroup>();
    SceneObject& paper = vehicle::hud::AddSidePaper(canvas, {.anchor = {0, 1},
                                                             .position = {vehicle::hud::margin, -312.0f},
                                                             .size = window,
                                                             .spacing = 14.0f,
                                                             .padding = {32, 24, 32, 28}});

    menu.closeButton = &vehicle::hud::AddPaperTitle(paper, "Toll plaza").close;
    ui::FixSize(ui::AddText(paper, "Taken from this ride's pay", ui::TextKind::Body, colors::softInk), {inner, 44});
    ui::AddSpace(paper);
    SceneObject& ways = vehicle::hud::AddPaperButtons(paper);
    menu.tollPayButton = &ui::AddButton(ways, "0", ui::ButtonKind::Primary, ui::Icon::Cash);
    ui::AddMenuKey(*menu.tollPayButton, ui::MenuKey::Yes);
    ui::SetPayment(*menu.tollPayButton, ui::Payment::AtOnce);
    menu._noTollPayButton = &services::AddWatchAdButton(ways, "Free", services::RewardGiven::AdTollPay);
    vehicle::hud::FitButtons(ways);
    menu.canvasGroup->Show(false);
    return menu;
}

} // namespace facilities

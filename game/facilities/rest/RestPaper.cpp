#include "game/facilities/rest/RestPaper.h"

#include "game/vehicle/hud/RideHudParts.h"
#include "game/vehicle/hud/SidePaper.h"

using namespace engine;
namespace hud = vehicle::hud;

namespace facilities {

RestPaper AddRestPaper(SceneObject& canvas, const char* heading, float height) {
    constexpr float width = 680.0f;
    SceneObject& screen = canvas.AddChild(heading);
    screen.AddComponent<RectTransform>().Stretch();
    CanvasGroup& group = screen.AddComponent<CanvasGroup>();
    SceneObject& column = hud::AddSidePaper(screen, {.anchor = {0, 0},
                                                     .position = {hud::margin, hud::margin},
                                                     .size = {width, height},
                                                     .spacing = 12.0f,
                                                     .padding = {36, 28, 36, 34}});
    const hud::PaperTitle title = hud::AddPaperTitle(column, heading);
    return {screen, group, column, title.text, title.close};
}

} // namespace facilities

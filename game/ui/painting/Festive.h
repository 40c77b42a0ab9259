#pragma once
// What screens of gifts, luck and success are decorated with: painted things that stand in the yard.

#include "game/ui/painting/Painting.h"

namespace engine {
class SceneObject;
}

namespace ui {

// Marigolds and mango leaves over a door, as wide as this; it hangs from the picture's top.
Painting PaintGarland(int width);
void AddGarland(engine::SceneObject& root); // along the top of the screen

// The wheel, without pictures or numbers on its pieces, and what it turns in.
inline constexpr float wheelRadius = 392.0f;
Painting PaintWheel(int pieces, int best);
Painting PaintWheelFrame();
Painting PaintWheelStand();
Painting PaintPointer();

struct ParcelLook {
    std::uint32_t paper = 0xF04E58;
    std::uint32_t ribbon = 0xFFD34E;
    int pattern = 0; // dots, stripes, flowers
};
Painting PaintParcel(const ParcelLook& look, bool isOpen);
Painting PaintRays(int size); // behind what is to be taken

// Of wood, with bands in the colour of its metal. Lights are their outlines in white.
enum class ChestPart {
    Closed,
    Open,
    ClosedLight,
    OpenLight
};
Painting PaintChest(std::uint32_t metal, ChestPart part);

// Painted like the back of a lorry; what stands on it ends 20 below its upper edge.
Painting PaintTable(int width, int height);

// A banyan tree in the evening, and what hangs from it.
Painting PaintBanyan();
Painting PaintLantern(bool isLit);

// For a level that is reached.
Painting PaintMedal();
Painting PaintRibbon();
Painting PaintPetal(bool isRed);

Painting PaintAwning(int width);
Painting PaintStall(int width, int height);
Painting PaintSachets(int seed); // on a string, as small shops hang them up
GAME_ENUM(Goods, int, Sack, Coins, Keys, OneGem)
Painting PaintGoods(Goods goods);

} // namespace ui

#include "game/ui/painting/Motifs.h"

#include "engine/core/Random.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace ui::motifs {

Color Mix(Color a, Color b, float share) { return a * (1.0f - share) + b * share; }
Color Darker(Color color, float by) { return Mix(color, Hex(0x2E1230), by); }
Color Lighter(Color color, float by) { return Mix(color, Hex(0xFFF4DE), by); }
Vector2 At(float angle, float radius) {
    return Vector2{std::sin(angle * degreesToRadians), std::cos(angle * degreesToRadians)} * radius;
}

void PaintWood(Painting& painting, const Outline& board, Color color, bool isUpright) {
    painting.Fill(
        board, {.top = Lighter(color, 0.1f), .bottom = Darker(color, 0.1f), .light = 0.3f, .shade = 0.35f, .reach = 7});
    Vector2 min = board[0];
    Vector2 max = board[0];
    for (const Vector2 p : board) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y)};
    }
    painting.Within(board);
    Random random(static_cast<std::uint64_t>(min.x * 7 + min.y * 13 + 99999));
    const float across = isUpright ? max.x - min.x : max.y - min.y;
    for (float place = 6; place < across; place += random.Range(7.0f, 15.0f)) { // the grain
        const float bend = random.Range(-4.0f, 4.0f);
        const Outline line =
            isUpright
                ? Stroke({{min.x + place, min.y}, {min.x + place + bend, (min.y + max.y) / 2}, {min.x + place, max.y}},
                         {1.2f, 2.4f, 1.2f})
                : Stroke({{min.x, min.y + place}, {(min.x + max.x) / 2, min.y + place + bend}, {max.x, min.y + place}},
                         {1.2f, 2.4f, 1.2f});
        painting.Fill(line, {.top = Darker(color, 0.55f).WithAlpha(0.3f)});
    }
    painting.Within({});
}

void PaintLotuses(Painting& painting, float width) {
    for (const float side : {0.0f, 1.0f}) {
        const Vector2 middle{side * width + (side == 0.0f ? 27.0f : -27.0f), 27};
        for (int i = 0; i < 7; ++i) {
            const float angle = (side == 0.0f ? 0.0f : -90.0f) + 15.0f * static_cast<float>(i);
            painting.Fill(Oval(middle + At(angle, 62), {12, 30}, angle),
                          {.top = i % 2 == 0 ? Hex(0xF0607A) : Hex(0xFFC93C),
                           .bottom = i % 2 == 0 ? Hex(0xC8304E) : Hex(0xE8921A),
                           .light = 0.2f,
                           .shade = 0.2f,
                           .reach = 4});
        }
        painting.Fill(Oval(middle, {30, 30}), {.top = Hex(0xFFF3DC), .bottom = Hex(0xF0C46A)});
    }
}

} // namespace ui::motifs

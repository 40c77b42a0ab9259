/*
 * Paints the parts of a market stall, each into a Painting of its own that is returned to the
 * caller: awning, stall, strips of sachets and the goods for sale. Lengths are pixels and y grows
 * upwards, so shadows move by a negative y. Each picture is built from back to front, and what is
 * painted later hides the seams of what came before. The scattered parts draw from a Random with a
 * set seed, so the same arguments give the same picture.
 */
#include "game/ui/painting/Festive.h"

#include "engine/core/Random.h"
#include "game/ui/painting/Motifs.h"

using namespace engine;
using namespace ui::motifs;

namespace ui {

// A coin lying flat, seen at a slant: tilt squashes the circle, so a radius of 58 with 0.34 gives
// an oval 58 by 19.7. middle is the middle of the upper face, and the thickness goes down from
// there.
static void PaintCoin(Painting& painting, Vector2 middle, float radius, float tilt, float thickness) {
    const Vector2 radii{radius, radius * tilt};
    Outline side = Oval(middle - Vector2{0, thickness}, radii);
    painting.Shadow(side, {2, -5}, 6, 0.3f);
    painting.Fill(side, {.top = Hex(0xB86A0C), .bottom = Hex(0x9A520A)});
    // Joins the two ovals at their widest points to make the edge. The upper face has to follow,
    // as it covers the box's top.
    painting.Fill(
        Box(middle - Vector2{radius, thickness}, middle + Vector2{radius, 0}),
        {.top = Hex(0xD98E16), .bottom = Hex(0xB86A0C), .light = 0.3f, .shade = 0.35f, .reach = radius * 0.3f});
    painting.Fill(Oval(middle, radii),
                  {.top = Hex(0xFFDC6A), .bottom = Hex(0xF2A322), .light = 0.4f, .shade = 0.2f, .reach = 3});
    // Dark above and light below, the reverse of the face around it. The next oval leaves just a
    // thin ring of this one, which looks like a pressed rim.
    painting.Fill(Oval(middle, radii * 0.74f), {.top = Hex(0xF0A020), .bottom = Hex(0xFFD45C)});
    painting.Fill(Oval(middle, radii * 0.68f), {.top = Hex(0xFFC93C), .bottom = Hex(0xF5AC2C)});
}

Painting PaintAwning(int width) {
    constexpr int height = 190;
    Painting painting(width, height);
    // Whole-number division rounds down to an even count before 1 is added, so the count is odd
    // and both ends are red. A width of 600 gives 6, then 3, then 6 + 1 = 7 stripes; below 172
    // there is one.
    const int stripes = width / 86 / 2 * 2 + 1;
    const float step = static_cast<float>(width - 24) / static_cast<float>(stripes);
    for (int i = 0; i < stripes; ++i) {
        const float x = 12.0f + step * static_cast<float>(i);
        const Color color = i % 2 == 0 ? Hex(0xE8434F) : Hex(0xFFF6E8);
        const float lean = 20.0f; // narrower at the wall
        // Where the stripe's left edge lies, from -1 at the awning's left end to 1 at its right;
        // share2 is the same for the right edge. At the ends the lean is the full 20 inwards, in
        // the middle none. One stripe's share2 is the next one's share, so neighbours meet without
        // a gap.
        const float share = (static_cast<float>(i) / static_cast<float>(stripes) - 0.5f) * 2.0f;
        const float share2 = (static_cast<float>(i + 1) / static_cast<float>(stripes) - 0.5f) * 2.0f;
        painting.Fill({{x, 64}, {x + step, 64}, {x + step - share2 * lean, 186}, {x - share * lean, 186}},
                      {.top = Darker(color, 0.16f), .bottom = Lighter(color, 0.05f), .shade = 0.1f, .reach = 8});
        // Hangs from 68, over the cloth's lower edge at 64, so the seam is hidden. The upper
        // corners are given twice to keep them from being rounded off like the hem.
        const Outline scallop = Smooth({{x, 68},
                                        {x, 68},
                                        {x + step, 68},
                                        {x + step, 68},
                                        {x + step, 40},
                                        {x + step * 0.78f, 16},
                                        {x + step * 0.5f, 10},
                                        {x + step * 0.22f, 16},
                                        {x, 40}});
        painting.Shadow(scallop, {0, -7}, 6, 0.3f);
        painting.Fill(scallop,
                      {.top = color, .bottom = Darker(color, 0.06f), .light = 0.14f, .shade = 0.2f, .reach = 8});
        painting.Fill(
            Stroke(
                {{x + 7, 38}, {x + step * 0.3f, 23}, {x + step * 0.5f, 20}, {x + step * 0.7f, 23}, {x + step - 7, 38}},
                {3, 4, 3}),
            {.top = Hex(0xFFC93C)});
    }
    // Comes last to cover the stripes' upper ends at 186.
    PaintWood(painting, Box({6, 174}, {static_cast<float>(width) - 6, 188}, 5), Hex(0x8A5028), false);
    return painting;
}

// The counter, shelf and sachet-free space above them are measured from the bottom, so a greater
// height only makes the room and the posts taller.
Painting PaintStall(int width, int height) {
    Painting painting(width, height);
    const auto w = static_cast<float>(width);
    const auto h = static_cast<float>(height);
    // The dark room with its lamp, walls of planks
    const Color wall = Hex(0x7A4A34);
    painting.Fill(Box({20, 40}, {w - 20, h}), {.top = Hex(0x4A2A34), .bottom = Hex(0x6A3E34)});
    // Planks are 88 wide and 92 apart, and the dark room shows through the gaps of 4. The last one
    // may run too far to the right, where the post painted later and the picture's edge hide it.
    for (float x = 20; x < w - 24; x += 92) {
        painting.Fill(
            Box({x + 2, 40}, {x + 90, h}),
            {.top = Darker(wall, 0.42f), .bottom = Darker(wall, 0.1f), .light = 0.07f, .shade = 0.14f, .reach = 6});
    }
    // Two wide, blurred glows, painted after the planks to light them and before the posts and the
    // shelf, which stay in front of the light.
    for (const float x : {0.27f, 0.73f}) {
        painting.Fill(Oval({w * x, h * 0.62f}, {w * 0.2f, h * 0.36f}),
                      {.top = Hex(0xFFC46A).WithAlpha(0.5f), .blur = 70});
    }
    for (const float x : {0.0f, w - 34.0f}) {
        PaintWood(painting, Box({x, 10}, {x + 34, h}, 4), Hex(0x8F5730), true);
    }
    const Outline shelf = Box({8, 246}, {w - 8, 284}, 6);
    // Moved 20 down to show in the gap between the shelf's underside at 246 and the counter's top
    // at 234. The counter then covers what falls lower.
    painting.Shadow(shelf, {0, -20}, 16, 0.5f);
    PaintWood(painting, shelf, Hex(0xB87440), false);
    // The counter, painted as buses are
    const Outline counter = Box({0, 6}, {w, 234}, 10);
    painting.Fill(counter, {.top = Hex(0x158F8A), .bottom = Hex(0x0E6468), .light = 0.2f, .shade = 0.3f, .reach = 12});
    painting.Fill(Box({18, 22}, {w - 18, 218}, 8), {.top = Hex(0xFFC93C), .bottom = Hex(0xE89A1A)});
    const Outline board = Box({23, 27}, {w - 23, 213}, 6);
    painting.Fill(board, {.top = Hex(0x138580), .bottom = Hex(0x0F6E70), .shade = 0.2f, .reach = 10});
    // Keeps the lotuses off the gold line, as they are given the full width and not the board's.
    painting.Within(board);
    PaintLotuses(painting, w);
    painting.Within({});
    painting.Grain(0.06f, 3.0f);
    return painting;
}

// The seed picks the paper and the tilts: 8 gives 8 % 6 = 2, the third paper. It must not be
// negative, because % keeps the sign and the index would fall outside the array.
Painting PaintSachets(int seed) {
    Painting painting(92, 330);
    Random random(static_cast<std::uint64_t>(seed) + 40);
    constexpr std::uint32_t papers[] = {0xF04E58, 0x2F8CF0, 0x2FA86A, 0xFFB422, 0x8B5FBF, 0x138F8A};
    // The string goes first, so that it shows only between the pouches and above the top one.
    painting.Fill(Stroke({{46, 330}, {46, 20}}, {3, 3}), {.top = Hex(0xE8D0A0)});
    const Color paper = Hex(papers[seed % 6]);
    for (int i = 0; i < 5; ++i) {
        const float y = 8.0f + 60.0f * static_cast<float>(i);
        // Turned about the middle of its upper edge, where the string runs, so it hangs from
        // there. The pouches are 56 high and 60 apart, the last ending at 304. The label is not
        // turned with them: at 5 degrees the pouch's middle moves only about 2.4.
        const Outline pouch = Turned(Box({14, y}, {78, y + 56}, 5), {46, y + 56}, random.Range(-5.0f, 5.0f));
        painting.Shadow(pouch, {2, -5}, 5, 0.35f);
        painting.Fill(pouch, {.top = Lighter(paper, 0.14f), .bottom = paper, .light = 0.4f, .shade = 0.3f, .reach = 6});
        painting.Fill(Oval({46, y + 28}, {17, 13}), {.top = Hex(0xFFF3DC), .bottom = Hex(0xFFD88A)});
        painting.Fill(Oval({46, y + 28}, {7, 7}), {.top = Darker(paper, 0.15f)});
    }
    return painting;
}

// All goods share one canvas and one soft shadow on the ground, so they can take each other's
// place at the same size.
Painting PaintGoods(Goods goods) {
    Painting painting(360, 320);
    Random random(5);
    painting.Fill(Oval({180, 22}, {140, 15}), {.top = Hex(0x1E1010).WithAlpha(0.6f), .blur = 9});
    // Corners are given in shares of size around middle: the stone is one size wide to each side,
    // with its point one size below. At (180, 138) with 108 it spans x from 72 to 288 and y from
    // 30 to 192. The facets are laid over the body, so they must follow it.
    const auto gem = [&](Vector2 middle, float size, std::uint32_t pale, std::uint32_t deep) {
        const auto p = [&](float x, float y) { return middle + Vector2{x, y} * size; };
        const Outline body = {p(-0.62f, 0.5f), p(0.62f, 0.5f), p(1, 0.1f), p(0, -1), p(-1, 0.1f)};
        painting.Shadow(body, {0, -8}, 9, 0.35f);
        painting.Fill(body,
                      {.top = Hex(pale), .bottom = Hex(deep), .light = 0.35f, .shade = 0.3f, .reach = size * 0.08f});
        painting.Fill({p(-0.42f, 0.1f), p(0.42f, 0.1f), p(0, -0.96f)},
                      {.top = Lighter(Hex(pale), 0.45f), .bottom = Hex(deep)});
        painting.Fill({p(-0.6f, 0.48f), p(0, 0.48f), p(-0.42f, 0.12f)}, {.top = Lighter(Hex(pale), 0.75f)});
        painting.Fill({p(0.04f, 0.48f), p(0.6f, 0.48f), p(0.46f, 0.12f)}, {.top = Lighter(Hex(pale), 0.45f)});
        painting.Fill({p(-0.96f, 0.1f), p(-0.46f, 0.1f), p(-0.1f, -0.84f)},
                      {.top = Hex(pale), .bottom = Mix(Hex(pale), Hex(deep), 0.7f)});
    };
    switch (goods) {
    case Goods::Sack: {
        const Color jute = Hex(0xC89A5E);
        const Outline sack = Smooth(
            {{72, 30}, {180, 14}, {288, 30}, {312, 92}, {290, 160}, {246, 196}, {114, 196}, {70, 160}, {48, 92}});
        painting.Fill(
            sack,
            {.top = Lighter(jute, 0.1f), .bottom = Darker(jute, 0.2f), .light = 0.3f, .shade = 0.4f, .reach = 26});
        // The threads run far past the sack and are trimmed to it. They lean 150 to the right over
        // their height, so they have to start well left of 0 to fill the left side.
        painting.Within(sack);
        for (int i = -20; i < 40; ++i) { // weave
            painting.Fill(
                Stroke({{static_cast<float>(i) * 13, 0}, {static_cast<float>(i) * 13 + 150, 200}}, {1.6f, 1.6f}),
                {.top = Darker(jute, 0.5f).WithAlpha(0.2f)});
            painting.Fill(
                Stroke({{static_cast<float>(i) * 13, 200}, {static_cast<float>(i) * 13 + 150, 0}}, {1.6f, 1.6f}),
                {.top = Lighter(jute, 0.6f).WithAlpha(0.2f)});
        }
        painting.Within({});
        for (int i = 0; i < 34; ++i) {
            const float t = static_cast<float>(i) / 33.0f;
            // The heap narrows as it rises: the first coin may lie 92 to either side at y = 200,
            // the last only 23 at y = 258. Later coins cover earlier ones.
            const float wide = 92.0f * (1.0f - t * 0.75f);
            PaintCoin(painting, {180 + random.Range(-wide, wide), 200 + t * 58}, 32, 0.46f, 8);
        }
        // The front of the sack's mouth, painted after the coins so that the lowest ones seem to
        // sit inside.
        const Outline rim = Smooth({{104, 190}, {180, 170}, {256, 190}, {266, 212}, {180, 194}, {94, 212}});
        painting.Shadow(rim, {0, -6}, 6, 0.3f);
        painting.Fill(rim, {.top = Lighter(jute, 0.25f), .bottom = jute, .light = 0.3f, .shade = 0.3f, .reach = 6});
        break;
    }
    case Goods::Coins:
        // The middle pile comes last and starts lower, at 44 instead of 56, so it stands in front
        // of the other two. Coins go from the bottom up, since each covers part of the one
        // beneath. Comparing x with 180.0f is exact, as it is the same literal.
        for (const auto& [x, count] : {std::pair(112.0f, 3), std::pair(246.0f, 4), std::pair(180.0f, 7)}) {
            for (int i = 0; i < count; ++i) {
                PaintCoin(
                    painting,
                    {x + random.Range(-4.0f, 4.0f), (x == 180.0f ? 44.0f : 56.0f) + 19.0f * static_cast<float>(i)}, 58,
                    0.34f, 15);
            }
        }
        break;
    case Goods::Keys: {
        const Outline cushion =
            Smooth({{50, 40}, {180, 20}, {310, 40}, {330, 84}, {296, 122}, {180, 134}, {64, 122}, {30, 84}});
        painting.Fill(cushion,
                      {.top = Hex(0xC4305E), .bottom = Hex(0x7A1640), .light = 0.3f, .shade = 0.4f, .reach = 26});
        painting.Fill(Stroke({{36, 78}, {180, 56}, {324, 78}}, {5, 6, 5}),
                      {.top = Hex(0xFFC93C), .bottom = Hex(0xD08A10)});
        const Vector2 bow{180, 226};
        const auto brass = [&](const Outline& shape) {
            painting.Fill(shape,
                          {.top = Hex(0xFFE08A), .bottom = Hex(0xD98812), .light = 0.45f, .shade = 0.4f, .reach = 8});
        };
        painting.Shadow(Stroke({{180, 200}, {180, 96}}, {26, 26}), {8, -8}, 8, 0.4f);
        brass(Stroke({{180, 196}, {180, 96}}, {24, 24}));
        brass(Box({186, 98}, {232, 118}, 5));
        brass(Box({186, 130}, {220, 148}, 5));
        // Three rings overlap to form the key's handle; the oval after them covers the place where
        // they meet and carries the red stone.
        for (const Vector2 lobe : {Vector2{-38, -4}, Vector2{38, -4}, Vector2{0, 38}}) {
            brass(Slice(bow + lobe, 17, 40, 0, 360));
        }
        brass(Oval(bow + Vector2{0, 4}, {20, 20}));
        painting.Fill(Oval(bow + Vector2{0, 4}, {10, 10}),
                      {.top = Hex(0xF04E58), .bottom = Hex(0xA81E38), .light = 0.4f, .shade = 0.3f, .reach = 4});
        break;
    }
    case Goods::OneGem:
        gem({180, 138}, 108, 0x7DEBFA, 0x1278D8);
        break;
    }
    return painting;
}

} // namespace ui

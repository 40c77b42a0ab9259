/*
 * Draws a plant in software from four sides into one row of a shared picture, and builds the card
 * that shows it. PaintFarPlant measures the plant, draws it once from above to learn what lies in
 * the shade, then draws each view on a finer canvas and shrinks that into its block. Several
 * plants can be painted at the same time, as only the making of a picture is locked and different
 * numbers write to different blocks. ShowFarPlants takes the pictures without that lock, so all
 * painting must have ended by then. AddFarPlant needs only the measures and numbers that
 * PaintFarPlant returned.
 */
#include "game/world/builders/FarPlant.h"

#include "engine/core/Workers.h"
#include "game/world/builders/LeafCards.h"
#include "game/world/builders/Surfaces.h"

#include <array>
#include <mutex>
#include <utility>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Picture;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr int views = 4; // half the way round: from behind, an outline is the same one mirrored
// Blocks are square, so a picture has room for four plants: one in each row, with its views side
// by side.
constexpr int size = plantPictureSize / views;
constexpr int sharpness = 2; // each way; dots for one pixel
constexpr int dots = size * sharpness;
constexpr int margin = 3;       // pixels that stay free, or neighbours would show when they get small
constexpr float widest = 16.0f; // metres; foliage.glsl has the same number

// Leaves as amounts of light, small ones, as they are only a few pixels wide here.
struct SmallLeaf {
    static constexpr int width = 128;
    std::vector<Color> pixels;
};

// The leaves are painted once, at the first call; other threads that come meanwhile wait for the
// static to be ready. Each worker fills only the entries of its own range, and nothing changes
// them later, so the references can be read without a lock.
const SmallLeaf& GetLeaf(int number) {
    static const std::vector<SmallLeaf> leaves = [] {
        std::vector<SmallLeaf> made(leafCount);
        engine::ParallelFor(made.size(), 1, [&](std::size_t first, std::size_t end) {
            for (std::size_t i = first; i < end; ++i) {
                const Picture picture = PaintLeaf(static_cast<Leaf>(i), SmallLeaf::width);
                for (int pixel = 0; pixel < SmallLeaf::width * SmallLeaf::width; ++pixel) {
                    const Color color = picture.GetPixel(pixel % SmallLeaf::width, pixel / SmallLeaf::width);
                    // Linear, because the dots are multiplied and averaged as light later on.
                    // Alpha is no light and is carried over as it was.
                    made[i].pixels.push_back(color.ToLinear().WithAlpha(color.a));
                }
            }
        });
        return made;
    }();
    return leaves[static_cast<std::size_t>(number)];
}

// It starts infinitely far away, so the first opaque leaf always wins over the empty dot.
struct Dot {
    Color light = Color::Clear();
    float near = -engine::infinity;
};

// How high the plant reaches above each place on the ground: what lies below that is in the shade.
struct TopMap {
    static constexpr int width = 96;
    Vector3 middle;
    float half = 1.0f; // metres
    std::vector<float> heights = std::vector<float>(width * width, -engine::infinity);

    // Maps the square of `half` to each side of the middle onto the cells. With a half of 2, a
    // place 1 metre to the right of the middle falls into column (0.25 + 0.5) * 96 = 72. Beyond
    // the map there is no cell, hence the null that both callers check.
    float* Find(Vector3 place) {
        const int x = static_cast<int>(((place.x - middle.x) / half * 0.5f + 0.5f) * width);
        const int z = static_cast<int>(((place.z - middle.z) / half * 0.5f + 0.5f) * width);
        return x < 0 || z < 0 || x >= width || z >= width ? nullptr : &heights[static_cast<std::size_t>(z * width + x)];
    }

    void Add(Vector3 place) {
        if (float* height = Find(place)) {
            *height = std::max(*height, place.y);
        }
    }

    // Up to 0.25 metres below the top leaf the light stays full, so that the top leaves don't
    // shade themselves. From there it falls to 0.42 at 0.95 metres: 0.6 metres below gives 0.71.
    // Places off the map, and cells that nothing reached, count as lit.
    float GetLight(Vector3 place) {
        const float* height = Find(place);
        const float above = height ? *height - place.y : 0.0f;
        return engine::Lerp(1.0f, 0.42f, engine::Clamp01((above - 0.25f) / 0.7f));
    }
};

// `place` is where the corner lands on the canvas, `position` where it is in the plant, which the
// shade is looked up by.
struct Corner {
    Vector3 place; // x and y in dots, z towards the viewer
    Vector3 position;
    Vector2 uv;
    Color light;
};

// Calls `paint(x, y, shares of the corners)` for all dots inside.
template <class Paint>
void EachDot(const std::array<Corner, 3>& corners, Paint&& paint) {
    const auto& [a, b, c] = corners;
    const auto edge = [](const Vector3& from, const Vector3& to, float x, float y) {
        return (to.x - from.x) * (y - from.y) - (to.y - from.y) * (x - from.x);
    };
    // Twice the area, with a sign that depends on which way round the corners go. Dividing by it
    // makes the shares positive inside for either direction, so cards are drawn from both sides.
    // Triangles seen edge-on have almost no area and are left out before the division.
    const float area = edge(a.place, b.place, c.place.x, c.place.y);
    if (std::fabs(area) < 1e-4f) {
        return;
    }
    const float scale = 1 / area;
    const auto [left, right] = std::minmax({a.place.x, b.place.x, c.place.x});
    const auto [low, high] = std::minmax({a.place.y, b.place.y, c.place.y});
    // Cut to the canvas, as callers use x and y as an index without checking them.
    for (int y = std::max(0, static_cast<int>(low)); y <= std::min(dots - 1, static_cast<int>(high)); ++y) {
        for (int x = std::max(0, static_cast<int>(left)); x <= std::min(dots - 1, static_cast<int>(right)); ++x) {
            // Tested at the middle of the dot, not at its corner.
            const float px = static_cast<float>(x) + 0.5f, py = static_cast<float>(y) + 0.5f;
            const float shareA = edge(b.place, c.place, px, py) * scale;
            const float shareB = edge(c.place, a.place, px, py) * scale;
            const float shareC = 1 - shareA - shareB;
            if (shareA >= 0 && shareB >= 0 && shareC >= 0) {
                paint(x, y, Vector3{shareA, shareB, shareC});
            }
        }
    }
}

// Repeats the picture beyond its edges: 1.25 reads column 32, and -0.25 reads column 96. The last
// remainder is for tiny negative shares, which can round up to exactly 1 and would give column
// 128.
const Color& ReadLeaf(const SmallLeaf& leaf, Vector2 uv) {
    const auto find = [](float share) {
        return static_cast<int>((share - std::floor(share)) * SmallLeaf::width) % SmallLeaf::width;
    };
    return leaf.pixels[static_cast<std::size_t>(find(uv.y) * SmallLeaf::width + find(uv.x))];
}

// The alpha of a vertex is no opacity: Tint stores the leaf's number there, divided by 255.
// Rounding brings back the exact number.
int GetLeafNumber(const engine::Vertex& vertex) { return engine::RoundToInt(vertex.color.a * 255); }

// As foliage.glsl leaves them out when they are near.
bool IsOnFarSide(const engine::Vertex& vertex, Vector3 towardsViewer) {
    // Only the leaves from Broad to Blossom are left out; bark, fronds and grass are drawn
    // whichever way they look. With a normal of length 1, the limit is about 17 degrees past
    // edge-on.
    const int leaf = GetLeafNumber(vertex);
    return leaf >= static_cast<int>(Leaf::Broad) && leaf <= static_cast<int>(Leaf::Blossom) &&
           engine::Dot(vertex.normal, towardsViewer) < -0.3f;
}

// Seen from `towardsViewer`. Without a canvas only the map is filled.
std::vector<Dot> Draw(const MeshData& plant, const FarPlant& far, Vector3 towardsViewer, Vector3 right, Vector3 up,
                      TopMap& top, bool fillsMap) {
    std::vector<Dot> canvas(fillsMap ? 0 : dots * dots);
    constexpr float room = dots - 2 * margin * sharpness;
    // From above, the picture is a square around the foot, as wide as the plant. From the side,
    // its middle is halfway up, and width and height are stretched separately to fill the block.
    const Vector3 middle = fillsMap ? far.foot : far.foot + Vector3{0, far.height * 0.5f, 0};
    const float halfHeight = fillsMap ? far.halfWidth : far.height * 0.5f;
    const auto project = [&](std::uint32_t number) {
        const engine::Vertex& vertex = plant.vertices[number];
        const Vector3 place = vertex.position - middle;
        // From -halfWidth to halfWidth the plant covers the canvas except for 6 dots at each edge,
        // which become the 3 free pixels of the margin.
        return Corner{{(engine::Dot(place, right) / far.halfWidth * 0.5f + 0.5f) * room + margin * sharpness,
                       (engine::Dot(place, up) / halfHeight * 0.5f + 0.5f) * room + margin * sharpness,
                       engine::Dot(place, towardsViewer)},
                      vertex.position,
                      vertex.uv,
                      vertex.color.ToLinear()};
    };
    const std::vector<std::uint32_t>& triangles = plant.submeshes[0];
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const engine::Vertex& first = plant.vertices[triangles[i]];
        // The first corner speaks for the whole triangle, here and for the choice of the leaf. The
        // map takes all leaves, as those turned away cast shade too.
        if (!fillsMap && IsOnFarSide(first, towardsViewer)) {
            continue;
        }
        const SmallLeaf& leaf = GetLeaf(GetLeafNumber(first));
        const std::array corners{project(triangles[i]), project(triangles[i + 1]), project(triangles[i + 2])};
        const auto& [a, b, c] = corners;
        EachDot(corners, [&](int x, int y, Vector3 share) {
            Dot* dot = fillsMap ? nullptr : &canvas[static_cast<std::size_t>(y * dots + x)];
            // There is no perspective in these views, so plain shares of the corners are exact for
            // depth, uv and position.
            const float near = a.place.z * share.x + b.place.z * share.y + c.place.z * share.z;
            if (dot && near <= dot->near) {
                return; // most are hidden by what was drawn before
            }
            const Color& picture = ReadLeaf(leaf, a.uv * share.x + b.uv * share.y + c.uv * share.z);
            // Tested before anything is written: the clear parts of a card must leave no depth
            // behind, or they would hide the leaves beneath them.
            if (picture.a < 0.5f) {
                return;
            }
            const Vector3 position = a.position * share.x + b.position * share.y + c.position * share.z;
            if (!dot) {
                top.Add(position);
                return;
            }
            // The leaf's number in alpha has done its work by now. Alpha becomes 1 for a covered
            // dot, so that Shrink can count covered dots by adding them up.
            const Color light = a.light * share.x + b.light * share.y + c.light * share.z;
            *dot = {(light * picture * top.GetLight(position)).WithAlpha(1), near};
        });
    }
    return canvas;
}

// One pixel of several dots; where there are none it gets the colour of the whole, which bleeds into the edges.
void Shrink(const std::vector<Dot>& canvas, Picture& picture, int left, int bottom) {
    Color whole = Color::Clear();
    for (const Dot& dot : canvas) {
        whole = whole + dot.light;
    }
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // The mean colour of the plant, with a weight of only 0.0001. Next to a single covered
            // dot it doesn't show; in a pixel without any it is all there is, and so decides the
            // colour while the cover stays close to 0.
            Color sum = whole * (1e-4f / std::max(whole.a, 1.0f));
            for (int i = 0; i < sharpness * sharpness; ++i) {
                sum = sum + canvas[static_cast<std::size_t>((y * sharpness + i / sharpness) * dots + x * sharpness +
                                                            i % sharpness)]
                                .light;
            }
            const float cover = sum.a / (sharpness * sharpness);
            // Divided by its own alpha, the sum is the mean of the covered dots alone, so edges
            // don't darken. With 2 of 4 dots covered, the pixel has their full colour and an alpha
            // of 0.5.
            picture.SetPixel(left + x, bottom + y, (sum * (1 / sum.a)).ToSrgb().WithAlpha(cover));
        }
    }
}

// Room for it, whichever way its leaves turn.
FarPlant Measure(const MeshData& plant) {
    const engine::Bounds bounds = plant.GetBounds();
    FarPlant far;
    // What reaches deeper than 0.3 metres below the plant's origin doesn't count: a lowest point
    // at -1 still gives a foot at -0.3, and the height is measured from there.
    far.foot = {bounds.center.x, std::max(bounds.GetMin().y, -0.3f), bounds.center.z};
    for (const std::uint32_t corner : plant.submeshes[0]) {
        const engine::Vertex& vertex = plant.vertices[corner];
        const float reach = GetCardReach(vertex);
        const Vector3 away = vertex.position - far.foot;
        far.height = std::max(far.height, away.y + reach);
        // The distance from the upright axis, not along x or z, so one width fits all views.
        far.halfWidth = std::max(far.halfWidth, std::hypot(away.x, away.z) + reach);
    }
    return far;
}

std::mutex mutex;                               // while one of them is begun
std::array<Picture, farPlantPictures> pictures; // until they are shown

// The lock covers only the making of the picture. The reference is used after it is released,
// which works because the array never moves its pictures and each number has its own block. A
// number beyond the array throws.
Picture& GetPicture(int number) {
    const std::lock_guard lock(mutex);
    Picture& picture = pictures.at(static_cast<std::size_t>(number));
    if (picture.rgba.empty()) {
        picture = Picture::Filled(plantPictureSize, plantPictureSize, Color::Clear());
    }
    return picture;
}

} // namespace

FarPlant PaintFarPlant(const MeshData& plant, int number) {
    FarPlant far = Measure(plant);
    // Number 13 goes to the fourth picture, layer leafCount + 3, and there to row 1.
    far.picture = leafCount + number / views;
    far.row = number % views;
    Picture& picture = GetPicture(number / views);
    TopMap top{.middle = far.foot, .half = far.halfWidth};
    // This has to come before the views, which read their shade from `top`. It returns an empty
    // canvas.
    Draw(SpreadLeafCards(plant, Vector3::Up()), far, Vector3::Up(), Vector3::Right(), Vector3::Forward(), top, true);
    for (int view = 0; view < views; ++view) {
        const float angle = engine::pi * static_cast<float>(view) / views;
        const Vector3 towardsViewer{std::sin(angle), 0, std::cos(angle)};
        // The views are 45 degrees apart, from 0 to 135. The cards are spread anew for each, as
        // they turn towards whoever looks. View 0 looks from +z, where right is -x.
        Shrink(Draw(SpreadLeafCards(plant, towardsViewer), far, towardsViewer, {-std::cos(angle), 0, std::sin(angle)},
                    Vector3::Up(), top, false),
               picture, view * size, far.row * size);
    }
    return far;
}

void ShowFarPlants() {
    for (int i = 0; i < farPlantPictures; ++i) {
        // Takes the picture out and leaves an empty one, so its memory is freed after the upload
        // and a later GetPicture starts with a clear one.
        const Picture picture = std::exchange(pictures[static_cast<std::size_t>(i)], {});
        if (!picture.rgba.empty()) {
            GetPlantPictures().Upload(picture, leafCount + i);
        }
    }
    BringToCard(GetPlantPictures());
}

void AddFarPlant(MeshData& mesh, const FarPlant& plant, Vector3 place, float scale, int turn) {
    constexpr float border = static_cast<float>(margin) / size;
    const float half = plant.halfWidth * scale;
    const Vector3 foot = place + plant.foot * scale;
    const Vector3 top{0, plant.height * scale, 0};
    const Color color = Color::White().WithAlpha(static_cast<float>(plant.picture) / 255.0f);
    const auto corner = [&](float side, float up) {
        // Stays inside the margin of the block and addresses the first column only, which is view
        // 0.
        const Vector2 uv{(side * (0.5f - border) + 0.5f) / views,
                         (static_cast<float>(plant.row) + border + up * (1 - 2 * border)) / views};
        // The second entry is no direction: it holds how far the corner is from the axis as a
        // share of `widest`, the share of the height, and the turn as a share of a circle. A
        // corner 4 metres to the right has 0.25 there.
        return mesh.AddVertex({foot + Vector3{side * half, 0, 0} + top * up,
                               {side * half / widest, up, static_cast<float>(turn) / 8.0f},
                               uv,
                               color});
    };
    // The triangles below count on this order: lower left, upper left, upper right, lower right.
    const std::uint32_t first = corner(-1, 0);
    corner(-1, 1);
    corner(1, 1);
    corner(1, 0);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first, first + 2, first + 3);
    // It turns: its bounds reach as far to all sides.
    mesh.AddVertex({foot + Vector3{0, 0, half}});
    mesh.AddVertex({foot - Vector3{0, 0, half}});
}

} // namespace world

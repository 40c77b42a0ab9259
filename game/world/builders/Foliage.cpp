/*
 * Paints the pictures of bark, leaves and grass, and shares them through one layered texture and
 * one material. The number of a Leaf ties it all together: it picks the painting function, the
 * layer of the texture and the value that Tint hides in a vertex colour's alpha. Texture and
 * material are made at their first use and kept; the first of these calls therefore paints all
 * leaves. The layers behind the leaves are reserved for the far plants, which are uploaded later.
 */
#include "game/world/builders/Foliage.h"

#include "engine/core/Workers.h"

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

// A pointed blade from its stalk to its tip, lighter on one side of the rib.
void PaintBlade(SurfacePainter& painter, Vector2 stalk, Vector2 tip, float width, Color color, float bend = 0.0f) {
    constexpr int steps = 12;
    const Vector2 along = tip - stalk;
    const Vector2 across = Vector2{-along.y, along.x}.Normalized();
    const auto at = [&](float share) {
        // The bend pushes the blade sideways, not at all at the stalk and fully at the tip: 0.08
        // on a blade 0.5 long moves the tip by 0.04.
        return stalk + along * share + across * (bend * std::sin(share * engine::pi * 0.5f) * along.Length());
    };
    for (int side = -1; side <= 1; side += 2) {
        const Color half = (color * (side < 0 ? 0.80f : 1.06f)).WithAlpha(1.0f);
        for (int step = 0; step < steps; ++step) {
            const float share = (static_cast<float>(step) + 0.5f) / steps;
            // Narrows to nothing at both ends. The inner power moves the widest place towards the
            // stalk, to a share of about 0.42.
            const float reach = width * 0.25f * std::pow(std::sin(std::pow(share, 0.8f) * engine::pi), 0.7f);
            const Vector2 shift = across * (reach * static_cast<float>(side));
            // Each half is shifted by `reach` and drawn a little wider than twice that, so the two
            // meet over the rib without a gap.
            painter.Line(at(share - 0.5f / steps) + shift, at(share + 0.5f / steps) + shift, reach * 2.1f, half);
        }
    }
}

// Twigs from the middle outwards, with leaves on both sides of each; what lies below is darker.
void PaintSprig(SurfacePainter& painter, int twigs, int pairs, float leafLength, float leafWidth, Color dark,
                Color light) {
    // Clear, but in the colour of the leaves: filtering mixes in the colour of clear pixels too,
    // and another one would show as a fringe.
    painter.Each([&](Vector2, Color) { return Lerp(dark, light, 0.5f).WithAlpha(0.0f); });
    const Vector2 middle{0.5f, 0.5f};
    painter.Circle(middle, 0.07f, Lerp(dark, light, 0.15f)); // or one could look through
    for (int layer = 0; layer < 2; ++layer) {
        for (int twig = 0; twig < twigs; ++twig) {
            // The second layer is turned by half a step, so its twigs fill the gaps of the first:
            // with 8 twigs they lie 22.5 degrees in between.
            const float turn =
                (static_cast<float>(twig) + 0.5f * static_cast<float>(layer)) / static_cast<float>(twigs);
            const float angle = 2 * engine::pi * turn + painter.random.Range(-0.25f, 0.25f);
            const Vector2 direction{std::cos(angle), std::sin(angle)};
            // Longer leaves get shorter twigs, to stay in the picture: at most 0.385 for leaves of
            // 0.125.
            const float length = (0.46f - leafLength * 0.6f) * painter.random.Range(0.75f, 1.0f);
            painter.Line(middle, middle + direction * length, 0.006f, dark);
            for (int pair = 0; pair < pairs; ++pair) {
                const float share = (static_cast<float>(pair) + 0.3f) / static_cast<float>(pairs);
                const Vector2 stalk = middle + direction * (length * share);
                for (float side : {-1.0f, 1.0f}) {
                    const float spread = angle + side * painter.random.Range(0.5f, 1.1f);
                    const float reach = leafLength * painter.random.Range(0.8f, 1.15f);
                    const float tone =
                        0.30f * static_cast<float>(layer) + 0.25f * share + painter.random.Range(0.0f, 0.2f);
                    PaintBlade(painter, stalk, stalk + Vector2{std::cos(spread), std::sin(spread)} * reach, leafWidth,
                               Lerp(dark, light, tone));
                }
            }
            // One more leaf straight ahead, which covers the bare end of the twig.
            PaintBlade(painter, middle + direction * length * 0.9f, middle + direction * (length + leafLength),
                       leafWidth, Lerp(dark, light, 0.3f * static_cast<float>(layer) + 0.4f));
        }
    }
}

void PaintPlain(SurfacePainter& painter) { painter.Mottle(0.06f, 6); }

void PaintBark(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        // Squeezing y to a quarter stretches the noise upright, which makes cracks along the
        // trunk. Noise up to 0.3 gives the darkest light, 0.55, and from 0.8 on the brightest,
        // 1.3.
        const float cracks = painter.Noise({place.x, place.y * 0.25f}, 24, 4);
        const float light = 0.55f + 0.75f * engine::SmoothStep(0, 1, (cracks - 0.3f) * 2);
        return (Color::FromHex(0x7A6450) * light).WithAlpha(1.0f);
    });
}

void PaintPalmBark(SurfacePainter& painter) {
    constexpr int rings = 16;
    painter.Each([&](Vector2 place, Color) {
        const float ring = place.y * rings + 0.25f * painter.Noise(place, 6, 3);
        // Rises from 0 to 1 within each ring and then drops back, which makes the hard dark line
        // between two rings.
        const float edge = ring - std::floor(ring);
        const float light = (0.75f + 0.3f * edge) * (0.85f + 0.3f * painter.Noise(place, 24, 3, 1));
        return (Color::FromHex(0x9A8A76) * light).WithAlpha(1.0f);
    });
}

void PaintBroad(SurfacePainter& painter) {
    PaintSprig(painter, 8, 4, 0.125f, 0.058f, Color::FromHex(0x3A5226), Color::FromHex(0x8CA454));
}

void PaintFine(SurfacePainter& painter) {
    PaintSprig(painter, 9, 7, 0.09f, 0.040f, Color::FromHex(0x425C2A), Color::FromHex(0x9CB260));
}

// Flowers only, in white, for the tree to colour.
void PaintBlossom(SurfacePainter& painter) {
    painter.Each([](Vector2, Color) { return Color::FromHex(0xD8CCC4).WithAlpha(0.0f); });
    constexpr int flowers = 260;
    for (int flower = 0; flower < flowers; ++flower) {
        const float angle = painter.random.Range(0.0f, 2 * engine::pi);
        // The root spreads the flowers evenly over the disc; without it they would crowd in the
        // middle. At 0.44 plus the petals, 0.024 stay free at the edges.
        const float reach = 0.44f * std::sqrt(painter.random.Value());
        const Vector2 center{0.5f + std::cos(angle) * reach, 0.5f + std::sin(angle) * reach};
        // Later flowers lie on top and are brighter, from 0.55 up to nearly 1, which gives depth.
        const float tone = 0.55f + 0.45f * static_cast<float>(flower) / flowers;
        for (int i = 0; i < 5; ++i) {
            const float turn = angle + 2 * engine::pi * static_cast<float>(i) / 5.0f;
            const Vector2 petal = center + Vector2{std::cos(turn), std::sin(turn)} * 0.019f;
            painter.Circle(petal, 0.017f, (Color::White() * (tone * (i % 2 ? 0.88f : 1.0f))).WithAlpha(1.0f));
        }
        painter.Circle(center, 0.007f, Color::FromHex(0xB8A060));
    }
}

// The rib runs from left to right along the middle.
void PaintFrond(SurfacePainter& painter) {
    const Color dark = Color::FromHex(0x40591F);
    const Color light = Color::FromHex(0xA9B85C);
    painter.Each([&](Vector2, Color) { return Lerp(dark, light, 0.4f).WithAlpha(0.0f); });
    constexpr int leaflets = 46;
    for (int i = 0; i < leaflets; ++i) {
        const float share = static_cast<float>(i) / leaflets;
        const float x = 0.03f + 0.90f * share;
        // About 0.26 long at the stalk, 0.48 a little before the middle, and short again at the
        // tip.
        const float reach = 0.48f * std::pow(std::sin((0.12f + 0.84f * share) * engine::pi), 0.6f);
        for (float side : {-1.0f, 1.0f}) {
            // Leaflets slant towards the tip of the frond. The last ones would end at about 1.05
            // and are held inside the picture.
            const Vector2 tip{std::min(x + 0.11f + 0.03f * share, 0.995f),
                              0.5f + side * reach * painter.random.Range(0.9f, 1.0f)};
            PaintBlade(painter, {x, 0.5f}, tip, 0.030f, Lerp(dark, light, painter.random.Range(0.15f, 0.85f)));
        }
    }
    // Last, as it hides where the leaflets begin.
    painter.Line({0, 0.5f}, {0.97f, 0.5f}, 0.016f, Color::FromHex(0xB0AE68));
}

// One leaf, from left to right, torn by the wind.
void PaintBanana(SurfacePainter& painter) {
    painter.Each([&](Vector2 place, Color) {
        const float width = 0.47f * std::pow(std::sin(engine::Clamp01(0.04f + place.x * 0.95f) * engine::pi), 0.5f);
        const float across = std::fabs(place.y - 0.5f);
        // Depends only on x and on the side of the rib, so a tear runs straight outwards and the
        // two halves tear independently. Within 0.14 of the rib nothing tears, which keeps the
        // leaf in one piece.
        const float tear = painter.Noise({place.x, place.y > 0.5f ? 0.2f : 0.7f}, 24, 2);
        const bool isTorn = tear > 0.72f && across > 0.14f;
        const float vein = 0.93f + 0.07f * std::sin((place.x + across * 0.3f) * 260);
        const Color green = Lerp(Color::FromHex(0x9DBB4C), Color::FromHex(0x5E8A34), across * 2.4f) * vein;
        return (across < 0.012f ? Color::FromHex(0xC8D08A) : green).WithAlpha(across < width && !isTorn ? 1.0f : 0.0f);
    });
}

void PaintTuft(SurfacePainter& painter, int blades, float width, Color dark, Color light) {
    painter.Each([&](Vector2, Color) { return Lerp(dark, light, 0.5f).WithAlpha(0.0f); });
    for (int i = 0; i < blades; ++i) {
        // Blades are painted from back to front, and the later ones are mostly lighter.
        const float front = static_cast<float>(i) / static_cast<float>(blades);
        const float foot = painter.random.Range(0.12f, 0.88f);
        // Lower towards the sides: full height in the middle, 0.62 of it for a foot at 0.12.
        const float height = painter.random.Range(0.45f, 0.97f) * (1.0f - 1.0f * std::fabs(foot - 0.5f));
        // Leans outwards: a foot at 0.7 has its tip around 0.8, give or take 0.12.
        const float tip =
            engine::Clamp(foot + (foot - 0.5f) * 0.5f + painter.random.Range(-0.12f, 0.12f), 0.03f, 0.97f);
        const Color color = Lerp(dark, light, 0.25f * painter.random.Value() + 0.75f * front);
        // They begin at different heights, or one would see where the picture ends.
        const float stalk = painter.random.Range(-0.1f, 0.12f);
        PaintBlade(painter, {foot, stalk}, {tip, height}, width, color, painter.random.Range(-0.08f, 0.08f));
    }
}

void PaintGrass(SurfacePainter& painter) {
    PaintTuft(painter, 95, 0.036f, Color::FromHex(0x3E5A20), Color::FromHex(0xA9BC5C));
}

void PaintWeeds(SurfacePainter& painter) {
    PaintTuft(painter, 34, 0.10f, Color::FromHex(0x3A5A2A), Color::FromHex(0x8CAE58));
    for (int flower = 0; flower < 16; ++flower) {
        painter.Circle({painter.random.Range(0.2f, 0.8f), painter.random.Range(0.4f, 0.85f)}, 0.016f,
                       Color::FromHex(0xF2E27A));
    }
}

} // namespace

// Replaces the tint's own alpha, which is lost. GetLeafNumber and the shader read the leaf from
// there.
Color Tint(Leaf leaf, Color tint) { return tint.WithAlpha(static_cast<float>(leaf) / 255.0f); }

engine::Picture PaintLeaf(Leaf leaf, int size) {
    // In the order of Leaf. The assertion below checks only how many there are, so a swapped pair
    // would go unnoticed.
    static constexpr void (*paintings[])(SurfacePainter&) = {PaintPlain, PaintBark,    PaintPalmBark, PaintBroad,
                                                             PaintFine,  PaintBlossom, PaintFrond,    PaintBanana,
                                                             PaintGrass, PaintWeeds};
    static_assert(std::size(paintings) == leafCount);
    // The seed depends on the leaf and not on the size, so the small copies for far plants start
    // from the same random numbers as the large pictures.
    SurfacePainter painter(size, Color::White(), static_cast<std::uint32_t>(leaf) + 71);
    paintings[static_cast<std::size_t>(leaf)](painter);
    return painter.GetPicture();
}

static const std::shared_ptr<engine::Texture>& SharePlantPictures() {
    static const std::shared_ptr<engine::Texture> texture = [] {
        const auto made = engine::Texture::Create(plantPictureSize, plantPictureSize,
                                                  {.layers = leafCount + farPlantPictures,
                                                   .isSrgb = false, // the shader turns them into light, for less
                                                   .isCutout = true,
                                                   .wrap = engine::TextureWrap::Clamp});
        std::vector<engine::Picture> pictures(leafCount);
        engine::ParallelFor(leafCount, 1, [&](std::size_t first, std::size_t end) {
            for (std::size_t i = first; i < end; ++i) {
                // Workers only paint, each into its own slot; the uploads follow one by one on the
                // calling thread.
                pictures[i] = PaintLeaf(static_cast<Leaf>(i), plantPictureSize);
            }
        });
        for (int i = 0; i < leafCount; ++i) {
            made->Upload(pictures[static_cast<std::size_t>(i)], i);
        }
        return made;
    }();
    return texture;
}

engine::Texture& GetPlantPictures() { return *SharePlantPictures(); }

std::shared_ptr<engine::Material> GetFoliageMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("foliage", "Foliage");
        made->values.SetTexture("_Leaves", SharePlantPictures());
        // The shader gets ranges of numbers, not names. Leaves of crowns must therefore stay
        // together from Broad to Blossom, and far plants after all leaves.
        made->values.SetFloat("_FirstLeaf", static_cast<float>(Leaf::Broad));
        made->values.SetFloat("_LastOfCrowns", static_cast<float>(Leaf::Blossom));
        made->values.SetFloat("_FirstFarPlant", static_cast<float>(leafCount));
        made->values.SetFloat("_ClearReach", clearsNoLeaves);
        made->renderQueue = engine::RenderQueue::cutout;
        made->isTwoSided = true;
        return made;
    }();
    return material;
}

// There is a single material, so this changes all foliage that uses it at once, and it lasts until
// the next call.
void ClearLeaves(float metres) { GetFoliageMaterial()->values.SetFloat("_ClearReach", metres); }

} // namespace world

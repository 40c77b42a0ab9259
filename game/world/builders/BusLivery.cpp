#include "game/world/builders/BusLivery.h"

#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "game/world/builders/BusParts.h"
#include "game/world/builders/StateBoards.h"
#include "game/world/builders/StateLooks.h"

#include <map>

namespace world {

using engine::Color;
using engine::Material;
using engine::Texture;
using engine::Vector4;

namespace {

// --- Patterns ---

struct Unpainted {
    std::shared_ptr<Texture> picture;
    BusPattern pattern;
};

std::vector<Unpainted> unpainted;

// The graphics card paints, so it waits for the first picture that anybody takes.
const engine::Token paints = engine::Camera::OnBeforeAny.Add([](engine::Camera&) {
    std::erase_if(unpainted, [](const Unpainted& next) {
        const auto brush = Material::Create("liverypattern", "Livery Pattern");
        brush->values.SetInt("_Pattern", static_cast<int>(next.pattern));
        brush->values.SetFloat("_PixelsAcross", static_cast<float>(next.picture->GetWidth()));
        return engine::Renderer::DrawInto(next.picture, *brush);
    });
});

std::shared_ptr<Texture> GetPattern(BusPattern pattern, PatternDetail detail) {
    static std::map<std::pair<BusPattern, PatternDetail>, std::shared_ptr<Texture>> pictures;
    std::shared_ptr<Texture>& picture = pictures[{pattern, detail}];
    if (!picture) {
        const int height = detail == PatternDetail::Fine ? 512 : 128;
        picture = Texture::Create(4 * height, height,
                                  {.isSrgb = false, .isTarget = true, .wrap = engine::TextureWrap::Clamp});
        unpainted.push_back({picture, pattern});
    }
    return picture;
}

// --- Names ---

// One picture with a row for each text, eight times as long as high.
struct Lettering {
    static constexpr int rows = 4;
    static constexpr float rowHeight = 1.0f / rows;
    static constexpr float letters = 0.8f; // share of a row's height
    static constexpr float reach = 0.020f; // of the distance field, in heights of the picture

    std::shared_ptr<Texture> picture;
    std::array<float, rows> widths{}; // of the texts, in heights of a row
};

enum class Row {
    Notice, // for those who follow
    Website,
    ShortName,
    Name
};

std::shared_ptr<Lettering> Letter(const std::array<std::string, Lettering::rows>& texts) {
    constexpr int height = 512;
    auto lettering = std::make_shared<Lettering>();
    SurfacePainter painter(height * 8 / Lettering::rows, height, Color::Clear(), 1);
    for (std::size_t row = 0; row < texts.size(); ++row) {
        if (texts[row].empty()) {
            continue;
        }
        const float middle = (static_cast<float>(row) + 0.5f) * Lettering::rowHeight;
        const float half = 0.5f * Lettering::letters * Lettering::rowHeight;
        const float length = 8 * Lettering::rowHeight;
        lettering->widths[row] =
            painter.WriteField(texts[row], {0.03f, middle - half}, {length - 0.03f, middle + half}, Lettering::reach) /
            Lettering::rowHeight;
    }
    lettering->picture = painter.MakeField();
    return lettering;
}

// Those that several buses wear are painted once.
std::shared_ptr<Lettering> GetLettering(const BusLivery& livery) {
    using Texts = std::array<std::string, Lettering::rows>;
    static std::map<Texts, std::weak_ptr<Lettering>> worn;
    const Texts texts{"KEEP DISTANCE  •  " + GetShownLook().words.keepDistance, livery.website, livery.shortName,
                      livery.name};
    std::shared_ptr<Lettering> lettering = worn[texts].lock();
    if (!lettering) {
        std::erase_if(worn, [](const auto& entry) { return entry.second.expired(); });
        lettering = Letter(texts);
        worn[texts] = lettering;
    }
    return lettering;
}

// --- Where the names are ---

struct TextRoom {
    float from; // along the bus
    float to;
    float middle; // upwards
    float height; // of the letters
};

// The middle and the size of a row's rectangle, with the letters as high as the room allows.
Vector4 Place(const Lettering& lettering, Row row, const TextRoom& room) {
    const float width = lettering.widths[static_cast<std::size_t>(row)];
    if (width <= 0) {
        return {0, -100, 1, 1};
    }
    const float height = std::min(room.height / Lettering::letters, (room.to - room.from) / width);
    return {0.5f * (room.from + room.to), room.middle, 8 * height, height};
}

// Between belt and windows, or below the belt. Doors and, down there, wheels take some of the length.
TextRoom FindRoomForName(const BusMeasures& bus, bool isLeft, bool isAbove) {
    constexpr float belt = 1.15f;
    constexpr float besideWheel = 0.85f;
    constexpr float longest = 4.4f;
    const float high = bus.sill - belt;
    TextRoom room{bus.rearAxle + besideWheel, bus.frontAxle - besideWheel, isAbove ? belt + 0.5f * high : 0.80f,
                  isAbove ? high - 0.06f : 0.50f};
    if (isLeft && bus.doorways.size() > 1) {
        const BusDoorway& door = bus.doorways.back();
        const float back = isAbove ? bus.back + 0.4f : room.from;
        const float front = isAbove ? bus.doorways.front().back : room.to;
        const bool isBehind = door.back - back > front - door.front;
        room.from = isBehind ? back : door.front;
        room.to = isBehind ? door.back : front;
    }
    const float middle = 0.5f * (room.from + room.to);
    if (isAbove && !(isLeft && bus.doorways.size() > 1)) { // over the wheels, too, which leave short buses little else
        const float reach = std::min(middle - bus.back, bus.doorways.front().back - middle) - 0.4f;
        room.from = middle - reach;
        room.to = middle + reach;
    }
    const float half = 0.5f * std::min(room.to - room.from - 0.3f, longest);
    room.from = middle - half;
    room.to = middle + half;
    return room;
}

// Above the belt, unless that is so narrow that the letters are much larger below it.
Vector4 PlaceName(const Lettering& lettering, const BusMeasures& bus, bool isLeft) {
    const Vector4 above = Place(lettering, Row::Name, FindRoomForName(bus, isLeft, true));
    const Vector4 below = Place(lettering, Row::Name, FindRoomForName(bus, isLeft, false));
    return below.w > 1.3f * above.w ? below : above;
}

// Round the middle of an end, where both sides meet.
TextRoom FindRoomAtEnd(const BusMeasures& bus, float end, float middle, float height) {
    const float along = GetLiveryPlace(bus, {1e-4f, middle, end}, {0, 0, end > 0 ? 1.0f : -1.0f}).x;
    return {along - 0.9f, along + 0.9f, middle, height};
}

std::vector<Vector4> PlaceTexts(const Lettering& lettering, const BusMeasures& bus) {
    const TextRoom site{bus.back + 0.45f, bus.rearAxle - 0.75f, 0.68f, 0.13f};
    const float height = 0.17f + 0.3f * bus.lift; // of the short name
    const Vector4 front =
        Place(lettering, Row::ShortName, FindRoomAtEnd(bus, bus.front, 1.16f + 0.6f * bus.lift, height));
    const Vector4 back =
        Place(lettering, Row::ShortName, FindRoomAtEnd(bus, bus.back, 1.35f + 0.75f * bus.lift, height));
    const Vector4 notice = Place(lettering, Row::Notice, FindRoomAtEnd(bus, bus.back, 1.56f + bus.lift, 0.15f));
    std::vector<Vector4> places;
    for (bool isLeft : {false, true}) {
        for (const Vector4& place :
             {PlaceName(lettering, bus, isLeft), Place(lettering, Row::Website, site), front, back, notice}) {
            places.push_back(place);
        }
    }
    return places;
}

// The pattern is drawn for a city bus of 12 m whose windows end this high; content/shaders/include/liveryplace.glsl has
// both.
constexpr float drawnHalf = 6.0f;
constexpr float drawnLintel = 2.95f;

} // namespace

void BusLivery::SetPatternColor(Color color) {
    wave = color;
    if (const BusLivery standard; color == standard.wave) {
        line = standard.line;
        skirt = standard.skirt;
        return;
    }
    const Color light = color.ToLinear();
    const float strongest = std::max({light.r, light.g, light.b, 0.02f});
    const auto darken = [strongest](float channel) { return channel * (0.20f + 0.32f * channel / strongest); };
    line = Lerp(light, Color{1.0f, 0.93f, 0.80f, 1.0f}, 0.62f).ToSrgb();
    skirt = Color{darken(light.r), darken(light.g), darken(light.b), 1.0f}.ToSrgb();
}

static float GetLightness(Color color) {
    const Color light = color.ToLinear();
    return 0.2126f * light.r + 0.7152f * light.g + 0.0722f * light.b;
}

Color GetContrast(Color color) { return GetLightness(color) > 0.18f ? Color::Black() : Color::White(); }

float MeasureContrast(Color a, Color b) {
    constexpr float stray = 0.05f; // light that falls on both
    const auto [darker, lighter] = std::minmax({GetLightness(a), GetLightness(b)});
    return (lighter + stray) / (darker + stray);
}

std::shared_ptr<Material> MakeBusPaint(const BusLivery& livery, const BusMeasures& bus) {
    auto paint = Material::Create("livery", "Livery");
    const float between = bus.frontAxle - bus.rearAxle;
    const float windows = bus.lintel - bus.sill;
    paint->values.SetVector("_Axles", Vector4{bus.rearAxle, 1 / between, drawnHalf - bus.front, 0});
    paint->values.SetVector("_Windows", Vector4{bus.sill, 1 / windows, drawnLintel - bus.lintel, 0});
    WearLivery(*paint, livery, bus);
    return paint;
}

void WearLivery(Material& paint, const BusLivery& livery, const BusMeasures& bus, PatternDetail detail) {
    engine::ShaderValues& values = paint.values;
    values.SetColor("_Color", livery.body);
    values.SetColor("_PatternColorR", livery.wave);
    values.SetColor("_PatternColorG", livery.line);
    values.SetColor("_PatternColorB", livery.skirt);
    values.SetColor("_TextColor", livery.text);
    values.SetColor("_TextEdge", GetContrast(livery.text));
    values.SetTexture("_PatternMap", GetPattern(livery.pattern, detail));
    const std::shared_ptr<Lettering> lettering = GetLettering(livery);
    if (values.GetTexture("_TextMap") != lettering->picture) {
        values.SetTexture("_TextMap", {lettering, lettering->picture.get()});
        values.SetVectors("_TextRects", PlaceTexts(*lettering, bus));
    }
}

} // namespace world

#include "game/world/tiles/dressing/YardBoards.h"

#include "game/world/builders/StateBoards.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/dressing/FuelStation.h"
#include "game/world/tiles/dressing/RoadPosters.h"

#include <algorithm>
#include <stdexcept>
#include <string>
#include <vector>

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

constexpr int boardWidth = 448;
constexpr int boardHeight = 192;
constexpr float aspect = static_cast<float>(boardWidth) / boardHeight;

Color Paint(std::uint32_t rgb, float dullness = 0.7f) { return Color::FromHex(rgb).WithAlpha(dullness); }

// --- What is drawn on them ---

void DrawDrop(SurfacePainter& painter, StationBrand brand) {
    const BrandColors& colors = GetColors(brand);
    const Color drop = Paint(colors.drop);
    painter.Circle({0.5f, 0.5f}, 0.36f, Paint(colors.ground));
    painter.Circle({0.5f, 0.4f}, 0.17f, drop);
    painter.Line({0.5f, 0.45f}, {0.5f, 0.72f}, 0.13f, drop);
}

void DrawPriceFields(SurfacePainter& painter) {
    for (const float low : {0.53f, 0.06f}) {
        painter.Rect({1.2f, low}, {aspect - 0.07f, low + 0.41f}, Paint(0x14161A, 0.5f), 0.03f);
    }
}

void DrawPumpFields(SurfacePainter& painter) {
    painter.Rect({0, 0}, {aspect, 1}, Paint(0xE6E7E2, 0.6f));
    for (const float low : {0.68f, 0.37f, 0.06f}) {
        painter.Rect({0.8f, low}, {aspect - 0.08f, low + 0.26f}, Paint(0x14161A, 0.4f), 0.02f);
    }
}

void DrawCup(SurfacePainter& painter, Color ground, Color ink) {
    painter.Rect({0.2f, 0.3f}, {0.62f, 0.62f}, ink, 0.08f);
    painter.Circle({0.68f, 0.48f}, 0.11f, ink);
    painter.Circle({0.68f, 0.48f}, 0.06f, ground);
    painter.Rect({0.12f, 0.18f}, {0.72f, 0.24f}, ink, 0.02f);
    for (const float x : {0.3f, 0.41f, 0.52f}) {
        painter.Line({x, 0.7f}, {x + 0.03f, 0.84f}, 0.03f, ink);
    }
}

void DrawSpanner(SurfacePainter& painter, Color ground, Color ink) {
    painter.Line({0.26f, 0.26f}, {0.6f, 0.7f}, 0.13f, ink);
    painter.Circle({0.62f, 0.72f}, 0.16f, ink);
    painter.Line({0.66f, 0.77f}, {0.78f, 0.93f}, 0.11f, ground);
    painter.Circle({0.24f, 0.24f}, 0.12f, ink);
    painter.Circle({0.24f, 0.24f}, 0.05f, ground);
}

void DrawFoam(SurfacePainter& painter, Color ground, Color ink) {
    painter.Circle({0.42f, 0.4f}, 0.2f, ink);
    painter.Line({0.42f, 0.48f}, {0.42f, 0.82f}, 0.12f, ink);
    painter.Circle({0.36f, 0.38f}, 0.07f, ground);
    painter.Circle({0.72f, 0.26f}, 0.1f, ink);
    painter.Circle({0.74f, 0.54f}, 0.06f, ink);
}

void DrawBus(SurfacePainter& painter, Color ground, Color ink) {
    painter.Rect({0.2f, 0.22f}, {0.74f, 0.86f}, ink, 0.08f);
    painter.Rect({0.26f, 0.48f}, {0.68f, 0.76f}, ground, 0.03f);
    painter.Circle({0.3f, 0.34f}, 0.05f, ground);
    painter.Circle({0.64f, 0.34f}, 0.05f, ground);
    painter.Rect({0.24f, 0.1f}, {0.36f, 0.24f}, ink, 0.02f);
    painter.Rect({0.58f, 0.1f}, {0.7f, 0.24f}, ink, 0.02f);
}

// --- Boards for a service: a sign on the left, what it is called on the right ---

struct Service {
    YardBoard board;
    std::uint32_t ground;
    std::uint32_t ink;
    void (*draw)(SurfacePainter&, Color ground, Color ink);
    const char* name;
    std::string StateWords::* localName;
};

constexpr Service services[] = {
    {YardBoard::Rest, 0x2D6FB4, 0xF8F8F4, DrawCup, "REST STOP", &StateWords::food},
    {YardBoard::Workshop, 0x1F6F5C, 0xFFF6E0, DrawSpanner, "BUS REPAIR", &StateWords::repair},
    {YardBoard::Wash, 0x1F6FB2, 0xF8F8F4, DrawFoam, "BUS WASH", &StateWords::wash},
    {YardBoard::Depot, 0x8A3B2A, 0xFFF6E0, DrawBus, "BUS DEPOT", &StateWords::depot},
};

const Service* FindService(YardBoard board) {
    const auto* found = std::ranges::find(services, board, &Service::board);
    return found == std::end(services) ? nullptr : found;
}

// --- All of them ---

// The first boards have the names of the brands, and all others are painted and written by somebody else.
StationBrand GetBrand(YardBoard board) {
    if (static_cast<std::size_t>(board) >= engine::memberCount<StationBrand>) {
        throw std::logic_error("Nobody paints the board " + std::string(engine::ToText(board)));
    }
    return static_cast<StationBrand>(board);
}

SurfacePainter PaintBoard(const StateLook& /*look*/, int layer) {
    const auto board = static_cast<YardBoard>(layer);
    SurfacePainter painter(boardWidth, boardHeight, Paint(0xF4F4F0), 3);
    if (const Service* service = FindService(board)) {
        painter.Rect({0, 0}, {aspect, 1}, Paint(service->ground));
        service->draw(painter, Paint(service->ground), Paint(service->ink));
    } else if (const RoadPoster* poster = FindRoadPoster(board)) {
        painter.Rect({0, 0}, {aspect, 1}, Paint(poster->ground));
        painter.Rect({0, 0}, {aspect, 0.045f}, Paint(poster->ink));
        poster->draw(painter);
    } else if (board == YardBoard::Restrooms) {
        painter.Rect({0, 0}, {aspect, 1}, Paint(0x2D6FB4));
    } else if (board == YardBoard::Prices) {
        DrawPriceFields(painter);
    } else if (board == YardBoard::Pump) {
        DrawPumpFields(painter);
    } else {
        DrawDrop(painter, GetBrand(board));
    }
    return painter;
}

struct Text {
    std::string text;
    Vector2 low, high;
    Color ink;
};

std::vector<Text> GetTexts(YardBoard board, const StateLook& look) {
    constexpr float right = aspect - 0.08f;
    const StateWords& words = look.words;
    if (const RoadPoster* poster = FindRoadPoster(board)) {
        const ShopSign& shop = look.signs.at(poster->sign);
        return {{shop.name, {1.06f, 0.44f}, {right, 0.88f}, Paint(poster->ink)},
                {shop.trade, {1.06f, 0.16f}, {right, 0.34f}, Paint(poster->ink)}};
    }
    const Color dark = Paint(0x2B2E33);
    const Color amber = Paint(0xFFB52E, 0.5f), green = Paint(0x8CE0A0, 0.4f);
    if (const Service* service = FindService(board)) {
        return {{service->name, {0.92f, 0.5f}, {right, 0.9f}, Paint(service->ink)},
                {words.*service->localName, {0.92f, 0.12f}, {right, 0.44f}, Paint(service->ink)}};
    }
    switch (board) {
    case YardBoard::Restrooms:
        return {{"TOILETS", {0.08f, 0.54f}, {right, 0.92f}, Paint(0xF8F8F4)},
                {words.toilets, {0.08f, 0.08f}, {right, 0.48f}, Paint(0xF8F8F4)}};
    case YardBoard::Prices:
        return {{"DIESEL", {0.08f, 0.59f}, {1.08f, 0.87f}, dark},
                {"50.00", {1.26f, 0.58f}, {aspect - 0.13f, 0.89f}, amber},
                {"PETROL", {0.08f, 0.12f}, {1.08f, 0.4f}, dark},
                {"61.40", {1.26f, 0.11f}, {aspect - 0.13f, 0.42f}, amber}};
    case YardBoard::Pump:
        return {{"SALE", {0.08f, 0.74f}, {0.72f, 0.88f}, dark},   {"0000.00", {0.88f, 0.71f}, {2.19f, 0.91f}, green},
                {"LITRES", {0.08f, 0.43f}, {0.72f, 0.57f}, dark}, {"000.00", {0.88f, 0.4f}, {2.19f, 0.6f}, green},
                {"PRICE", {0.08f, 0.12f}, {0.72f, 0.26f}, dark},  {"50.00", {0.88f, 0.09f}, {2.19f, 0.29f}, green}};
    default: // a brand
        constexpr const char* names[] = {"URJA", "NEELAM", "HARIT"};
        static_assert(std::size(names) == engine::memberCount<StationBrand>);
        const StationBrand brand = GetBrand(board);
        const BrandColors& colors = GetColors(brand);
        return {{names[static_cast<std::size_t>(brand)],
                 {0.98f, 0.42f},
                 {aspect - 0.1f, 0.92f},
                 Paint(brand == StationBrand::Harit ? colors.ground : colors.edge)},
                {words.fuel, {0.98f, 0.08f}, {aspect - 0.1f, 0.38f}, dark}};
    }
}

constexpr int mostTexts = 6; // on a pump

void WriteText(SurfacePainter& painter, const StateLook& look, int layer, int text) {
    const std::vector<Text> texts = GetTexts(static_cast<YardBoard>(layer), look);
    if (text < std::ssize(texts)) {
        const auto& [words, low, high, ink] = texts[static_cast<std::size_t>(text)];
        painter.Write(words, low, high, ink);
    }
}

} // namespace

Model BuildYardBoardFace(YardBoard board, float width) {
    return BuildBoardFace(static_cast<int>(board), {width, width / aspect});
}

std::shared_ptr<engine::Material> GetYardBoards() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("town", "Yard Boards");
        made->values.SetTexture("_Surfaces",
                                MakeStateBoards({.width = boardWidth,
                                                 .height = boardHeight,
                                                 .layers = engine::memberCount<YardBoard>,
                                                 .textsPerLayer = mostTexts,
                                                 .settings = {.isSrgb = false, .wrap = engine::TextureWrap::Clamp},
                                                 .paint = PaintBoard,
                                                 .write = WriteText}));
        made->values.SetVector("_LitSurfaces", engine::Vector4{-19, -19, -18, -10}); // all are signs, none a shop's
        return made;
    }();
    return material;
}

} // namespace world

#include "game/world/tiles/dressing/CityBoards.h"

#include "engine/core/Text.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/builders/SurfacePainter.h"
#include "game/world/map/WorldMap.h"
#include "game/world/names/LocalizationManager.h"

#include <algorithm>
#include <map>

namespace world {

using engine::Color;
using engine::Vector2;

namespace {

constexpr int width = 364;
constexpr int height = 156;
constexpr float aspect = static_cast<float>(width) / height;

struct Names {
    std::string local;
    std::string english;  // in capitals
    std::string busStand; // these words
    std::string stand;    // "KOYAMBEDU BUS STAND"
};

std::string GetStand(CityID city) {
    const std::vector<MapCity>& cities = WorldMap::Get().cities;
    const auto place = std::ranges::find(cities, city, &MapCity::city);
    const bool isNamed = place != cities.end() && !place->busStand.empty();
    return (isNamed ? engine::ToUpper(place->busStand) + " " : "") + "BUS STAND";
}

Names GetNames(CityID city, StateID state) {
    const std::string name = city == CityID::Default ? "Happy Journey" : std::string(engine::ToText(city));
    const StateLooks& looks = StateLooks::Get();
    return {.local = LocalizationManager::GetRegionalName(name, LocalizationManager::GetLanguage(state)),
            .english = engine::ToUpper(city == CityID::Default ? name : LocalizationManager::GetEnglishName(city)),
            .busStand = looks.states[looks.Find(state)].busStand,
            .stand = GetStand(city)};
}

void PaintArrow(SurfacePainter& painter, Vector2 from, Vector2 tip, Color ink) {
    const Vector2 way = (tip - from).Normalized(), aside{way.y, -way.x};
    painter.Line(from, tip, 0.075f, ink);
    painter.Line(tip - way * 0.16f + aside * 0.12f, tip, 0.07f, ink);
    painter.Line(tip - way * 0.16f - aside * 0.12f, tip, 0.07f, ink);
}

engine::Picture Paint(CityBoard board, CityID city, const Names& names) {
    static constexpr std::uint32_t grounds[] = {0x0E6A3C, 0xF2C22A, 0x1D4F8C, 0x0E6A3C, 0x0E6A3C};
    const Color ground = Color::FromHex(grounds[static_cast<int>(board)]).WithAlpha(0.7f);
    const Color ink = Color::FromHex(board == CityBoard::Town ? 0x16181A : 0xF6F6F0).WithAlpha(0.7f);
    SurfacePainter painter(width, height, ink, 5);
    painter.Rect({0.02f, 0.02f}, {aspect - 0.02f, 0.98f}, ground, 0.06f);
    const float left = board == CityBoard::Left ? 0.62f : 0.1f;
    const float right = aspect - (board == CityBoard::Ahead ? 0.42f : board == CityBoard::Right ? 0.62f : 0.1f);
    if (board == CityBoard::Ahead) {
        PaintArrow(painter, {aspect - 0.25f, 0.2f}, {aspect - 0.25f, 0.8f}, ink);
    } else if (board == CityBoard::Left) {
        PaintArrow(painter, {0.54f, 0.5f}, {0.12f, 0.5f}, ink);
    } else if (board == CityBoard::Right) {
        PaintArrow(painter, {aspect - 0.54f, 0.5f}, {aspect - 0.12f, 0.5f}, ink);
    }
    if (board == CityBoard::Stand) {
        const Color yellow = Color::FromHex(0xF8D048).WithAlpha(0.7f);
        const bool isNamed = city != CityID::Default;
        painter.Write((isNamed ? names.local + " " : "") + names.busStand, {0.1f, 0.64f}, {right, 0.94f}, ink);
        painter.Write(isNamed ? names.english : "", {0.1f, 0.37f}, {right, 0.62f}, ink);
        painter.Write(names.stand, {0.1f, 0.08f}, {right, 0.34f}, yellow);
    } else {
        painter.Write(names.local, {left, 0.48f}, {right, 0.92f}, ink);
        painter.Write(names.english, {left, 0.1f}, {right, names.local.empty() ? 0.9f : 0.45f}, ink);
    }
    return painter.GetPicture();
}

std::shared_ptr<engine::Material> Make(CityID city, StateID state) {
    const Names names = GetNames(city, state);
    const auto boards = engine::EnumValues<CityBoard>();
    auto texture = engine::Texture::Create(
        width, height,
        {.layers = static_cast<int>(boards.size()), .isSrgb = false, .wrap = engine::TextureWrap::Clamp});
    for (const CityBoard board : boards) {
        texture->Upload(Paint(board, city, names), static_cast<int>(board));
    }
    auto material = engine::Material::Create("town", "City Boards");
    material->values.SetTexture("_Surfaces", std::move(texture));
    material->values.SetVector("_LitSurfaces", engine::Vector4{-19, -19, -18, -10}); // all are signs, none a shop's
    return material;
}

} // namespace

Model BuildBoardFace(int picture, Vector2 size) {
    const float x = size.x * 0.5f, y = size.y * 0.5f;
    engine::MeshData mesh;
    mesh.AddQuad({x, -y, 0}, {x, y, 0}, {-x, y, 0}, {-x, -y, 0},
                 Color::White().WithAlpha(static_cast<float>(picture) / 255.0f));
    Model model;
    model.levels.push_back(std::move(mesh));
    return model;
}

Model BuildCityBoardFace(CityBoard board, float faceWidth) {
    return BuildBoardFace(static_cast<int>(board), {faceWidth, faceWidth / aspect});
}

std::shared_ptr<engine::Material> GetCityBoards(CityID city, StateID state) {
    static std::map<std::pair<CityID, StateID>, std::weak_ptr<engine::Material>> painted;
    std::weak_ptr<engine::Material>& known = painted[{city, state}];
    std::shared_ptr<engine::Material> material = known.lock();
    if (!material) {
        known = material = Make(city, state);
    }
    return material;
}

} // namespace world

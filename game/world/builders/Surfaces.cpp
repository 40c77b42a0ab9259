#include "game/world/builders/Surfaces.h"

#include "engine/maths/Flat.h"
#include "engine/render/GraphicsCard.h"
#include "engine/scene/Background.h"
#include "game/world/builders/Foliage.h"
#include "game/world/builders/ShopSigns.h"
#include "game/world/builders/StateLooks.h"
#include "game/world/builders/SurfacePaintings.h"

#include <algorithm>
#include <array>
#include <utility>

namespace world {

using engine::Color;
using engine::Vector3;

namespace {

StateID homeOfBuses = StateID::Default;

void PaintBoardsOfHome(SurfacePainter& painter) { PaintBusBoards(painter, StateLooks::Get().GetLook(homeOfBuses)); }

struct SurfaceRow {
    Surface surface;
    float size; // metres after which it repeats; 0 for panels
    void (*paint)(SurfacePainter&);
};

// In the order of the enumeration.
constexpr SurfaceRow surfaceTable[] = {
    {Surface::Plaster, 4.0f, PaintPlaster},
    {Surface::Concrete, 3.0f, PaintConcrete},
    {Surface::Brick, 1.15f, PaintBrick},
    {Surface::RoofTile, 2.0f, PaintRoofTile},
    {Surface::Sheet, 1.2f, PaintSheet},
    {Surface::Shutter, 1.2f, PaintShutter},
    {Surface::Wood, 1.0f, PaintWood},
    {Surface::Paving, 1.6f, PaintPaving},
    {Surface::Metal, 2.0f, PaintMetal},
    {Surface::Jali, 0.6f, PaintJali},
    {Surface::Leaves, 1.5f, PaintLeaves},
    {Surface::Glass, 3.0f, PaintGlass},
    {Surface::Asphalt, 4.0f, PaintAsphalt},
    {Surface::Soil, 4.0f, PaintSoil},
    {Surface::Turf, 4.0f, PaintTurf},
    {Surface::Kerb, 0, PaintKerb},
    {Surface::GrilleWindow, 0, PaintGrilleWindow},
    {Surface::WoodenWindow, 0, PaintWoodenWindow},
    {Surface::SlidingWindow, 0, PaintSlidingWindow},
    {Surface::PanelDoor, 0, PaintPanelDoor},
    {Surface::GrilleDoor, 0, PaintGrilleDoor},
    {Surface::Grocery, 0, PaintGrocery},
    {Surface::Tailor, 0, PaintTailor},
    {Surface::Hardware, 0, PaintHardware},
    {Surface::TeaStall, 0, PaintTeaStall},
    {Surface::FarUpper, 0, PaintFarUpper},
    {Surface::FarGround, 0, PaintFarGround},
    {Surface::Posters, 0, PaintPosters},
    {Surface::Lamplight, 0, PaintLamplight},
    {Surface::BusBoards, 0, PaintBoardsOfHome}, // the only one with text, which is for the main thread only
};

constexpr int surfaceCount = static_cast<int>(std::size(surfaceTable));

constexpr bool IsTableInOrder() {
    for (int i = 0; i < surfaceCount; ++i) {
        if (static_cast<int>(surfaceTable[i].surface) != i) {
            return false;
        }
    }
    return true;
}

static_assert(IsTableInOrder());

const SurfaceRow& RowOf(Surface surface) { return surfaceTable[static_cast<std::size_t>(surface)]; }

constexpr auto plainCount = static_cast<std::size_t>(Surface::BusBoards);

using Pictures = std::vector<engine::Picture>;

Pictures PaintPlainSurfaces() {
    Pictures pictures(plainCount);
    engine::ParallelFor(plainCount, 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            pictures[i] = PaintSurface(static_cast<Surface>(i), surfacePixels);
        }
    });
    return pictures;
}

bool isTextureMade = false;
Pictures paintedAhead; // until the texture takes them

std::shared_ptr<engine::Texture> GetSurfaceTexture() {
    static const std::shared_ptr<engine::Texture> texture = [] {
        isTextureMade = true;
        Pictures pictures = std::exchange(paintedAhead, {});
        if (pictures.empty()) {
            pictures = PaintPlainSurfaces();
        }
        if (pictures.size() == plainCount) {
            pictures.push_back(PaintSurface(Surface::BusBoards, surfacePixels));
        }
        auto made = engine::Texture::Create(surfacePixels, surfacePixels, {.layers = surfaceCount, .isSrgb = false});
        for (int i = 0; i < surfaceCount; ++i) {
            made->Upload(std::exchange(pictures[static_cast<std::size_t>(i)], {}), i);
        }
        return made;
    }();
    return texture;
}

std::shared_ptr<engine::Material> MakeMaterial(const char* shader, const char* name) {
    auto material = engine::Material::Create(shader, name);
    material->values.SetTexture("_Surfaces", GetSurfaceTexture());
    material->values.SetTexture("_ShopSigns", GetShopSignTexture());
    material->values.SetVector(
        "_LitSurfaces", engine::Vector4{static_cast<float>(Surface::GrilleWindow), static_cast<float>(Surface::Grocery),
                                        static_cast<float>(Surface::TeaStall), static_cast<float>(Surface::Lamplight)});
    material->values.SetFloat("_Asphalt", static_cast<float>(Surface::Asphalt));
    material->values.SetFloat("_Soil", static_cast<float>(Surface::Soil));
    material->values.SetFloat("_Turf", static_cast<float>(Surface::Turf));
    material->values.SetFloat("_PuddleScale", 0.22f); // some metres wide
    material->values.SetFloat("_PuddleEdge", 12.0f);  // with a clear shore
    return material;
}

} // namespace

engine::Task<> PaintTownAhead() {
    if (isTextureMade) {
        co_return;
    }
    Pictures pictures = co_await engine::InBackground([] { return PaintPlainSurfaces(); });
    pictures.push_back(PaintSurface(Surface::BusBoards, surfacePixels));
    co_await engine::NextFrame();
    BringToCard(*GetShopSignTexture());
    co_await engine::NextFrame();
    if (!isTextureMade) {
        paintedAhead = std::move(pictures);
        GetTownMaterial();
        co_await engine::NextFrame();
    }
    BringToCard(*GetSurfaceTexture());
    co_await engine::NextFrame();
    GetFoliageMaterial();
    co_await engine::NextFrame();
    BringToCard(GetPlantPictures());
    co_await engine::NextFrame();
}

void BringToCard(const engine::Texture& texture) {
    if (engine::FrameBudget::HasLimit()) {
        engine::GraphicsCard::Need();
        texture.GetHandle();
    }
}

void RegisterBuses(StateID home) {
    if (home != std::exchange(homeOfBuses, home)) {
        GetSurfaceTexture()->Upload(PaintSurface(Surface::BusBoards, surfacePixels),
                                    static_cast<int>(Surface::BusBoards));
    }
}

Color Coat(Surface surface, Color paint) { return paint.WithAlpha(static_cast<float>(surface) / 255.0f); }

float GetSurfaceSize(Surface surface) { return surface <= Surface::BusBoards ? RowOf(surface).size : 0.0f; }

void LaySurfaces(engine::MeshData& mesh, std::size_t firstVertex) {
    for (std::size_t i = firstVertex; i < mesh.vertices.size(); ++i) {
        engine::Vertex& vertex = mesh.vertices[i];
        const int index = engine::RoundToInt(vertex.color.a * 255.0f);
        const float size = index < surfaceCount ? surfaceTable[index].size : 0.0f;
        if (size <= 0) {
            continue;
        }
        const Vector3 normal = vertex.normal;
        const Vector3 place = vertex.position * (1.0f / size);
        if (std::fabs(normal.y) > 0.8f) {
            vertex.uv = FromAbove(place);
        } else if (std::fabs(normal.x) > std::fabs(normal.z)) {
            vertex.uv = {normal.x > 0 ? place.z : -place.z, place.y};
        } else {
            vertex.uv = {normal.z > 0 ? -place.x : place.x, place.y};
        }
    }
}

Surface GetSignSurface(int board) {
    return static_cast<Surface>(static_cast<int>(Surface::SignsA) + board / boardsPerSignSurface);
}

void LayBoard(engine::MeshData& mesh, int board) {
    constexpr float share = 1.0f / boardsPerSignSurface;
    for (std::size_t i = mesh.vertices.size() - 4; i < mesh.vertices.size(); ++i) {
        mesh.vertices[i].uv.y = share * (static_cast<float>(board % boardsPerSignSurface) + mesh.vertices[i].uv.y);
    }
}

engine::Picture PaintSurface(Surface surface, int size) {
    SurfacePainter painter(size, Color::White(), static_cast<std::uint32_t>(surface) + 1);
    painter.repeats = GetSurfaceSize(surface) > 0;
    RowOf(surface).paint(painter);
    return painter.GetPicture();
}

std::shared_ptr<engine::Material> GetTownMaterial() {
    static const std::shared_ptr<engine::Material> material = MakeMaterial("town", "Town");
    return material;
}

std::shared_ptr<engine::Material> MakeCabinMaterial() { return MakeMaterial("cabin", "Cabin"); }

std::shared_ptr<engine::Material> GetWheelMaterial() {
    static const std::shared_ptr<engine::Material> material = MakeMaterial("wheel", "Wheel");
    return material;
}

std::shared_ptr<engine::Material> GetRoadMaterial() {
    static const std::shared_ptr<engine::Material> material = MakeMaterial("road", "Road");
    return material;
}

std::shared_ptr<engine::Material> GetGroundMaterial(const engine::MeshData& land, bool isInHills) {
    // A little less than where noise lets the first of them show: see ground.glsl.
    constexpr float fieldsFrom = 0.2f, levelEnough = 0.945f;
    const bool hasFields = std::ranges::any_of(land.vertices, [](const auto& v) { return v.color.b > fieldsFrom; });
    const bool hasRock = std::ranges::any_of(land.vertices, [](const auto& v) { return v.normal.y < levelEnough; });
    const bool hasTea = hasFields && isInHills;
    static std::array<std::shared_ptr<engine::Material>, 8> materials;
    std::shared_ptr<engine::Material>& material = materials[hasFields + 2 * hasRock + 4 * hasTea];
    if (!material) {
        material = MakeMaterial("ground", "Ground");
        material->SetKeyword("FIELDS", hasFields);
        material->SetKeyword("TEA", hasTea);
        material->SetKeyword("ROCK", hasRock);
        material->renderQueue = engine::RenderQueue::cutout + 10;
    }
    return material;
}

} // namespace world

#include "game/world/lamps/StreetLamps.h"

#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/tiles/YardKinds.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace world {

using engine::Color;
using engine::MeshData;
using engine::Ref;
using engine::Vector3;

COMPONENT_CODE(StreetLightReference)

static std::vector<Ref<StreetLightReference>>& GetReferences() {
    static std::vector<Ref<StreetLightReference>> references;
    return references;
}

const std::vector<Ref<StreetLightReference>>& StreetLightReference::GetAll() { return GetReferences(); }

void StreetLightReference::WhenEnabled() { GetReferences().emplace_back(this); }

void StreetLightReference::WhenDisabled() { std::erase(GetReferences(), Ref<StreetLightReference>(this)); }

namespace {

std::vector<StreetLamp> ListLamps(const TilePlan& plan) {
    std::vector<StreetLamp> lamps;
    for (const PoleSpot& pole : plan.poles) {
        if (pole.hasLamp) {
            lamps.push_back({pole.position + pole.rotation * Vector3{-1.95f, 6.6f, 0}, 26, 20});
        }
    }
    for (const MedianLampSpot& spot : plan.medianLamps) { // both heads as one
        lamps.push_back({spot.position + spot.rotation * Vector3{0, medianLampHead.y, 0}, 38, 30});
    }
    for (const PlannedForecourt& court : plan.forecourts) { // under their roofs
        const YardKind& kind = GetYardKind(court.kind);
        for (const float along : {-9.0f, 0.0f, 9.0f}) {
            if (kind.roofLamps > 0) {
                lamps.push_back({court.position + court.rotation * Vector3{0, kind.roofLamps, along}, 7, 15});
            }
        }
        if (court.kind == ForecourtKind::FuelStation) { // where buses are washed
            lamps.push_back({court.washBay.position + Vector3{0, 5.0f, 0}, 16, 18});
        }
        if (kind.isLitBehind) { // before the building
            const float front = static_cast<float>(court.building.depth) * 0.5f + 1.4f;
            lamps.push_back({court.building.position + court.building.rotation * Vector3{0, 3.2f, front}, 5, 13});
        }
    }
    for (const PlannedToll& toll : plan.tolls) {
        for (const float across : {-6.0f, 6.0f}) {
            lamps.push_back({toll.position + toll.rotation * Vector3{across, 5.8f, 0}, 14, 22});
        }
    }
    for (const PlannedShelter& shelter : plan.shelters) {
        lamps.push_back({shelter.pavement + shelter.rotation * Vector3{-1.2f, 2.5f, -2.0f}, 4, 10});
    }
    return lamps;
}

// As the shader has it for lamps that are near.
float GetLight(const std::vector<StreetLamp>& lamps, Vector3 place) {
    float sum = 0.0f;
    for (const StreetLamp& lamp : lamps) {
        const Vector3 way = lamp.position - place;
        const float square = way.SquareLength();
        const float reach = 1.0f - square / (lamp.range * lamp.range);
        if (reach > 0.0f && way.y > 0.0f) {
            sum += lamp.intensity * way.y / std::sqrt(square) * reach * reach / (1.0f + 0.25f * square);
        }
    }
    return sum;
}

// A thin sheet over a road and its footpaths, with the light in the alpha of its corners.
void AddGlow(MeshData& mesh, const TilePlan& plan, int road, const std::vector<StreetLamp>& lamps) {
    constexpr float step = 3.0f, above = 0.05f, brightest = 4.0f, darkest = 0.01f;
    const PlannedRoad& planned = plan.GetRoad(road);
    std::vector<std::uint32_t> before;
    for (float distance = 0.0f; distance <= planned.curve.GetLength(); distance += step) {
        std::vector<std::uint32_t> row;
        std::vector<float> places;
        for (const float side : {-1.0f, 1.0f}) {
            const float edge = plan.GetEdge(road, distance, side);
            for (const float across :
                 {edge + footpathWidth, edge + 0.01f, edge, edge * 0.75f, edge * 0.5f, edge * 0.25f}) {
                places.push_back(side * across);
            }
        }
        std::ranges::sort(places);
        for (const float across : places) {
            const bool isFootpath = std::abs(across) > plan.GetEdge(road, distance, across) + 0.005f;
            Vector3 place = plan.Beside(road, distance, across);
            place.y += above + (isFootpath ? footpathHeight : 0.0f);
            const float light = std::min(GetLight(lamps, place) / brightest, 1.0f);
            row.push_back(mesh.AddVertex({place, Vector3::Up(), {}, Color::White().WithAlpha(light)}));
        }
        for (std::size_t i = 0; !before.empty() && i + 1 < row.size(); ++i) {
            if (places[i + 1] - places[i] < 0.1f) {
                continue; // the kerb's face
            }
            const std::array corners{before[i], row[i], row[i + 1], before[i + 1]};
            if (std::ranges::any_of(corners,
                                    [&](std::uint32_t each) { return mesh.vertices[each].color.a > darkest; })) {
                mesh.AddTriangle(corners[0], corners[1], corners[2]);
                mesh.AddTriangle(corners[0], corners[2], corners[3]);
            }
        }
        before = std::move(row);
    }
}

const std::shared_ptr<engine::Material>& GetGlowMaterial() {
    static const std::shared_ptr<engine::Material> material = [] {
        auto made = engine::Material::Create("lampglow", "Lamp Glow");
        made->renderQueue = engine::RenderQueue::transparent - 110; // below the shades of vehicles
        made->castsShadow = false;
        return made;
    }();
    return material;
}

} // namespace

void AddStreetLamps(engine::SceneObject& tile, const TilePlan& plan) {
    auto& reference = tile.AddComponent<StreetLightReference>();
    reference.lamps = ListLamps(plan);
    reference.streetLightParent = &tile.AddChild("Street Light");
    for (int road = 0; road < static_cast<int>(plan.roads.size()); ++road) {
        MeshData mesh;
        AddGlow(mesh, plan, road, reference.lamps);
        if (mesh.GetTriangleCount() > 0) {
            auto& renderer = reference.streetLightParent->AddChild("Glow").AddComponent<engine::MeshRenderer>();
            renderer.SetMesh(engine::Mesh::Create(std::move(mesh), "Lamp Glow"), GetGlowMaterial());
            renderer.mesh->Release();
            renderer.shadowCasting = engine::ShadowCasting::Off;
        }
    }
    reference.streetLightParent->SetActive(false);
}

} // namespace world

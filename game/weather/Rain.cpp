/*
 * Draws rain or snow as a cloud of drops that follows the camera, and tells the shaders which
 * places stay dry. Add builds the object, KeepDry names the bus, and from then on EachLateFrame
 * does the work: it reads the active sky, shows the shelters and, while something falls, updates
 * the drops. The mesh stays as it is between frames; only shader values and the object's position
 * change.
 */
#include "game/weather/Rain.h"

#include "engine/assets/Resources.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SceneLighting.h"
#include "game/sky/SkyWeatherSystem.h"
#include "game/world/dressing/Roof.h"

#include <algorithm>

using namespace engine;

namespace weather {

COMPONENT_CODE(Rain)

// Its shader lets them fall: the processor has nothing to do with them.
static std::shared_ptr<Mesh> MakeDrops(int count, float reach) {
    MeshData data;
    // A fixed seed gives the same drops each time for the same count and reach.
    Random random(1337);
    const auto chance = [&random] { return random.Range(0.0f, 1.0f); };
    for (int i = 0; i < count; ++i) {
        const Vector3 place{random.Range(-reach, reach), random.Range(-reach, reach), random.Range(-reach, reach)};
        const Color chances{chance(), chance(), chance(), 1.0f};
        // All four corners lie in one place and differ only in their texture coordinates, so the
        // quad has no area until the shader spreads it. The shared random numbers let the shader
        // treat the corners as one drop. 1000 drops make 4000 vertices.
        const std::uint32_t first = data.AddVertex({place, Vector3::Up(), {0, 0}, chances});
        data.AddVertex({place, Vector3::Up(), {0, 1}, chances});
        data.AddVertex({place, Vector3::Up(), {1, 1}, chances});
        data.AddVertex({place, Vector3::Up(), {1, 0}, chances});
        data.AddTriangle(first, first + 1, first + 2);
        data.AddTriangle(first, first + 2, first + 3);
    }
    return Mesh::Create(std::move(data), "Rain");
}

Rain& Rain::Add(SceneObject& parent) {
    SceneObject& object = parent.AddChild("Rain");
    Rain& rain = object.AddComponent<Rain>();
    rain._drops = Material::Create("rain", "Rain");
    rain._drops->renderQueue = RenderQueue::transparent - 50; // behind all glass
    rain._drops->isTwoSided = true;
    rain._drops->castsShadow = false;
    rain._renderer = &object.AddComponent<MeshRenderer>();
    rain._renderer->shadowCasting = ShadowCasting::Off;
    return rain;
}

void Rain::ShowDrops(const sky::PrecipitationDriver& weather) {
    // Building thousands of vertices is too slow for each frame, so it is done only when the
    // budget changes.
    if (_shownBudget != weather.particleBudget) {
        _shownBudget = weather.particleBudget;
        _renderer->SetMesh(MakeDrops(_shownBudget, weather.volumeExtent), _drops);
    }
    _drops->values.SetFloat("_Amount", weather.GetAmount());
    _drops->values.SetFloat("_Reach", weather.volumeExtent);
    ShaderGlobals::Get().SetVector("_Fall", weather.GetFall()); // also for the streaks below lamps
    _drops->SetKeyword("SNOW", weather.IsSnowing());
}

// The box is in the bus's own space. It is kept that way and turned into the world anew each
// frame, so it moves along with the bus.
void Rain::KeepDry(SceneObject& bus, const Bounds& inside) {
    _bus = &bus;
    _inside = inside;
}

// The next scene has neither this bus nor these roofs.
void Rain::WhenDisabled() {
    // Both are global and would outlast this component.
    sky::SkyWeatherSystem::ClearInteriorBox();
    ShaderGlobals::Get().SetFloat("_RoofCount", 0.0f);
}

void Rain::EachLateFrame() {
    constexpr float fastest = 40.0f; // m/s; beyond that the view has changed
    constexpr float least = 0.001f;
    const Ref<sky::SkyWeatherSystem> sky = sky::SkyWeatherSystem::Active;
    const Ref<Camera> camera = sky ? sky->GetTargetCamera() : nullptr;
    // Without a sky or camera, or with no drops to spend, nothing falls and the renderer is off.
    const bool falls = camera && sky->effects.GetAmount() > least && sky->effects.particleBudget > 0;
    _renderer->SetEnabled(falls);
    // Shelter is also needed after the rain, as long as the ground is wet: otherwise the road
    // below a roof would shine.
    if (camera && (falls || SceneLighting::Get().wetness > 0.0f)) {
        ShowShelter(camera->GetObject().GetPosition());
    }
    if (!falls) {
        return;
    }
    ShowDrops(sky->effects);
    const Vector3 place = camera->GetObject().GetPosition();
    // Must come before SetPosition, since the object still stands where the camera was last. 0.3 m
    // in 0.02 s are 15 m/s. The lower bound on the time avoids dividing by zero while the game
    // stands still.
    const Vector3 velocity = (place - GetObject().GetPosition()) / std::max(Time::GetDelta(), 1e-3f);
    GetObject().SetPosition(place);
    // A cut of 5 m in 0.02 s would be 250 m/s and smear the drops, so it counts as standing. So
    // does a long way made while it was dry, when the object didn't follow.
    _drops->values.SetVector("_Velocity", velocity.Length() < fastest ? velocity : Vector3::Zero());
}

// What wet.glsl keeps dry: the bus and below the roofs near the eye.
void Rain::ShowShelter(Vector3 eye) const {
    ShowRoofs(eye);
    if (_bus) {
        const Matrix4x4 toMiddle = Matrix4x4::Trs(-_inside.center, Quaternion::Identity(), Vector3::One());
        // Read from right to left: from the world into the bus, then to the middle of the box.
        // There the box lies evenly around zero, and its half sizes are enough to test a point.
        sky::SkyWeatherSystem::SetInteriorBox(toMiddle * _bus->GetWorldToLocal(), _inside.extents);
    }
}

void Rain::ShowRoofs(Vector3 eye) {
    constexpr std::size_t most = 4;
    constexpr float farthest = 250.0f, thickness = 0.5f; // metres
    std::vector<std::pair<float, const world::Roof*>> roofs;
    for (const Ref<world::Roof>& roof : world::Roof::GetAll()) {
        // Open roofs keep nothing dry, and far ones would only take a place from those nearby.
        if (const float away = Distance(roof->GetObject().GetPosition(), eye); away < farthest && !roof->isOpen) {
            roofs.emplace_back(away, roof.Get());
        }
    }
    // Pairs sort by distance first, so cutting the list to four keeps the nearest roofs.
    std::ranges::sort(roofs);
    roofs.resize(std::min(roofs.size(), most));
    std::vector<Vector4> values;
    for (const auto& [away, roof] : roofs) {
        const SceneObject& object = roof->GetObject();
        const Vector3 middle = object.TransformPoint(roof->bounds.center);
        const Vector3 half = roof->bounds.extents;
        const Vector3 right = object.GetRight();
        // Two vectors for each roof, so at most eight. The first holds the middle, with a height
        // half a metre below the top of the bounds, and half the width: a middle at 4 m with a
        // half height of 1 gives 4.5. The second holds the direction of the width on the ground
        // and half the depth. The height takes the roof to be upright, as only its turn about the
        // vertical is passed on.
        values.push_back({middle.x, middle.y + half.y - thickness, middle.z, half.x});
        values.push_back({right.x, -right.z, half.z, 0.0f});
    }
    // Set even when no roof is near: a count of 0 ends the shelter of those passed before.
    ShaderGlobals::Get().SetFloat("_RoofCount", static_cast<float>(roofs.size()));
    ShaderGlobals::Get().SetVectors("_Roofs", std::move(values));
}

} // namespace weather

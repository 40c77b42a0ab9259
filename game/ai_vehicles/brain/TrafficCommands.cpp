#include "game/ai_vehicles/brain/TrafficCommands.h"

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/ai_vehicles/brain/TrafficView.h"
#include "game/ai_vehicles/brain/VehicleRegistry.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <map>
#include <stdexcept>

namespace ai_vehicles {

using namespace engine;

namespace {

using Arguments = std::vector<std::string>;

std::string ToggleView(const Arguments&) {
    if (const Ref<TrafficView> view = Scenes::FindFirst<TrafficView>()) {
        view->GetObject().Destroy();
        return "";
    }
    SceneObject::Create("Traffic View").AddComponent<TrafficView>();
    return Format("{0} vehicles", VehicleRegistry::GetAll().size());
}

std::string CountReasons(const Arguments&) {
    std::map<std::string, int, std::less<>> counts;
    float speed = 0;
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        ++counts[std::string(brain->GetContext()->GetReason())];
        speed += brain->GetSpeed() * 3.6f;
    }
    const std::size_t count = VehicleRegistry::GetAll().size();
    std::string text = Format("{0} vehicles, {1:F0} km/h", count, count ? speed / static_cast<float>(count) : 0);
    for (const auto& [reason, many] : counts) {
        text += Format("\n{0,5}  {1}", many, reason.empty() ? "free" : reason);
    }
    return text;
}

} // namespace

void AddTrafficCommands() {
    Console::Add("traffic.view", "shows or hides what the drivers of AI vehicles think", ToggleView);
    Console::Add("traffic.count", "how many AI vehicles are held up by what", CountReasons);
}

} // namespace ai_vehicles

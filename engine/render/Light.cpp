#include "engine/render/Light.h"

namespace engine {

COMPONENT_CODE(Light)

namespace {

std::vector<Ref<Light>>& GetLights() {
    static auto* lights = new std::vector<Ref<Light>>;
    return *lights;
}

} // namespace

void Light::WhenEnabled() { GetLights().emplace_back(this); }
void Light::WhenDisabled() { std::erase(GetLights(), Ref<Light>(this)); }

const std::vector<Ref<Light>>& Light::GetAll() { return GetLights(); }

} // namespace engine

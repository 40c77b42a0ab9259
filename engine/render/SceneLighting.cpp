#include "engine/render/SceneLighting.h"

namespace engine {

SceneLighting& SceneLighting::Get() {
    static SceneLighting lighting;
    return lighting;
}

} // namespace engine

#pragma once
// EngineSoundBridge: lets a bus sound with an engine of many loops in place of the single one of VehicleSounds: one set
// for outside, one for inside. They are drawn in the background; until then the single loop is heard.
//
//   EngineSoundBridge::Install(bus, "Charged Six");

#include "engine/vehicle/EngineSoundSet.h"

namespace engine {
class VehicleController;
class VehicleSounds;
} // namespace engine

namespace vehicle {

struct EngineClips;

class EngineSoundBridge : public engine::Component {
    COMPONENT(EngineSoundBridge, Component)

public:
    // A kind that EngineClips doesn't know changes nothing.
    static void Install(engine::SceneObject& bus, const std::string& kind);

    bool IsReady() const { return _clips != nullptr; }
    const std::string& GetKind() const { return _kind; }

    FIELDS(_kind)

private:
    void WhenStarted();
    void WhenDisabled();
    void EachFrame();
    engine::Routine LoadSets();
    engine::EngineSoundSet& AddSet(bool isInside);

    std::string _kind;
    std::shared_ptr<const EngineClips> _clips;
    std::vector<engine::Ref<engine::EngineSoundSet>> _sets; // outside, inside
    engine::Ref<engine::VehicleController> _vehicle;
    engine::Ref<engine::VehicleSounds> _sounds;
};

} // namespace vehicle

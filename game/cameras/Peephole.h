#pragma once
// Peephole: a hole in the player's bus through which one sees, from behind, who is before it. It goes through all that
// is in the bus, too.

#include "engine/render/Material.h"
#include "game/cameras/SimCameraTarget.h"

#include <optional>

namespace cameras {

class Peephole {
public:
    Peephole() = default;
    Peephole(const Peephole&) = delete;
    ~Peephole() { Close(); }

    // While the ride loads: on the way one would notice how long its shaders take.
    void Prepare(const engine::SceneObject& bus);
    // In each frame, who is so many metres before its nose. For nobody the hole closes little by little.
    void Show(const SimCameraTarget& bus, std::optional<float> away);
    void Close(); // at once

private:
    void Open(const engine::SceneObject& bus);

    std::shared_ptr<engine::Material> _trim;                   // of this bus alone
    std::vector<std::shared_ptr<engine::Material>> _materials; // those with the hole, while it is open
    float _away = 0.0f;                                        // metres from the nose to the middle of what is seen
    float _radius = 0.0f;                                      // metres
};

} // namespace cameras

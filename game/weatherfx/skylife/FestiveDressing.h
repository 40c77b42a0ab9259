#pragma once
// FestiveDressing: decorations that hang only while there is something to celebrate. One switch is for all of them; one
// that was never asked decides by itself.
//
//   FestiveDressing::SetGlobal(false);

#include "engine/core/Event.h"
#include "engine/scene/SceneObject.h"
#include "game/world/tiles/TilePlan.h"

#include <optional>
#include <vector>

namespace weatherfx {

class FestiveDressing : public engine::Component {
    COMPONENT(FestiveDressing, Component)

public:
    static constexpr bool isOnePerObject = true;

    std::vector<engine::Ref<engine::SceneObject>> _parts; // what hangs there
    bool onWhenUnset = true;
    FIELDS(_parts, onWhenUnset)

    static void SetGlobal(bool on);
    static std::optional<bool> GetGlobal() { return _global; }
    static void ResetStatics();
    // As this installation was told last.
    static void ReadSwitch();

    // On festive days: hangs lights from lamp to lamp along the streets of a town's tile.
    static void DecorateStreets(engine::SceneObject& tile, const world::TilePlan& plan);

    bool IsOn() const { return _isOn; }
    void Apply(bool on);

private:
    void WhenEnabled();
    void WhenDisabled();

    static inline std::optional<bool> _global;
    static inline engine::Event<bool> _switched;
    bool _isOn = false;
};

} // namespace weatherfx

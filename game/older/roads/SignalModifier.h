#pragma once
// SignalModifier: gives the signals of a tile's junctions to the older SignalController, which lets one approach go
// after the other, whoever comes.

#include "engine/scene/Component.h"

namespace older {

class SignalModifier : public engine::Component {
    COMPONENT(SignalModifier, Component)

public:
    void Initialize();
};

} // namespace older

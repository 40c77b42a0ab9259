#pragma once
// RepairBayItem: a place at a workshop beside the road where a bus is mended. Each workshop of a tile has one.

#include "engine/scene/Component.h"

namespace facilities {

class StopMarker;

class RepairBayItem : public engine::Component {
    COMPONENT(RepairBayItem, Component)

public:
    engine::Ref<StopMarker> stopMarker;
    FIELDS(stopMarker)
};

void RegisterWorkshops();

} // namespace facilities

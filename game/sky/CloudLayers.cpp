#include "game/sky/CloudLayers.h"

#include "engine/maths/Maths.h"

namespace sky {

float& CloudLayers::operator[](int index) {
    float* const layers[Count] = {&cirrus, &cirrostratus, &cirrocumulus, &altocumulus};
    return *layers[index >= 0 && index < Count ? index : Count - 1];
}

void CloudLayers::Clamp() {
    for (int i = 0; i < Count; ++i) {
        (*this)[i] = engine::Clamp01((*this)[i]);
    }
}

CloudLayers CloudLayers::MoveTowards(const CloudLayers& from, const CloudLayers& to, float step) {
    CloudLayers moved;
    for (int i = 0; i < Count; ++i) {
        moved[i] = engine::MoveTowards(from[i], to[i], step);
    }
    return moved;
}

CloudLayers CloudLayers::Scale(const CloudLayers& layers, const CloudLayers& by) {
    CloudLayers scaled;
    for (int i = 0; i < Count; ++i) {
        scaled[i] = engine::Clamp01(layers[i] * by[i]);
    }
    return scaled;
}

} // namespace sky

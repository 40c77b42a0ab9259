#pragma once
// ShrinkToFit: a text that is too long for its place gets smaller there, as names of cities and buses do.

#include "engine/ui/Label.h"

#include <optional>

namespace ui {

// Down to `smallest`, or else to three fifths of its size.
inline void ShrinkToFit(engine::Label& label, std::optional<float> smallest = {}) {
    engine::TextStyle style = label.GetStyle();
    style.isAutoSized = true;
    style.largestSize = style.size;
    style.smallestSize = smallest.value_or(style.size * 0.6f);
    label.SetStyle(style);
}

} // namespace ui

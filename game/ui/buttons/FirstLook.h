#pragma once
// FirstLook: what has just come to a place can't be pressed yet: a tap that comes so soon was meant for what stood
// there before, or is the second half of a double one.
//
//   if (_firstLook.IsOver()) {
//       Buy();
//       _firstLook.Begin(); // at the next price
//   }

#include "engine/core/Time.h"

#include <algorithm>

namespace ui {

class FirstLook {
public:
    void Begin(double seconds = 0.4) { _end = engine::Time::GetUnscaledNow() + seconds; }
    void Prolong(double seconds) { _end = std::max(_end, engine::Time::GetUnscaledNow() + seconds); }
    bool IsOver() const { return engine::Time::GetUnscaledNow() >= _end; }

private:
    double _end = 0.0;
};

} // namespace ui

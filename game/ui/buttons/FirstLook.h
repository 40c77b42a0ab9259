#pragma once
// FirstLook: what has just come to a place can't be pressed yet: a tap that comes so soon was meant for what stood
// there before, or is the second half of a double one.
//
//   if (_firstLook.IsOver()) {
//       Buy();
//       _firstLook.Begin(); // at the next price
//   }

#include "engine/core/Time.h"

namespace ui {

class FirstLook {
public:
    void Begin() { _since = engine::Time::GetUnscaledNow(); }
    bool IsOver() const { return engine::Time::GetUnscaledNow() - _since >= shortest; }

private:
    static constexpr double shortest = 0.4; // seconds
    double _since = -shortest;
};

} // namespace ui

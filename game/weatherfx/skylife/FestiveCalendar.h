#pragma once
// FestiveCalendar: on which days streets are decorated.

#include "engine/core/DateTime.h"

namespace weatherfx {

class FestiveCalendar {
public:
    // Days of every year, and those that go by the moon: Holi at the full one, Diwali at the new one.
    static bool IsFestive(engine::DateTime day);
};

} // namespace weatherfx

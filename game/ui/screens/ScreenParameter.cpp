/*
 * Makes the parameters of requests: two forms of Create set the starting values, and the setters
 * adjust single fields in a chain.
 */
#include "game/ui/screens/ScreenParameter.h"

namespace ui {

ScreenParameter ScreenParameter::Create(Instruction openInstruction, Instruction closeInstruction) {
    // Appearance, speed and clearHistory keep the defaults of the struct: None, 0.25 s and false.
    return {.openInstruction = openInstruction, .closeInstruction = closeInstruction, .open = true, .data = {}};
}

ScreenParameter ScreenParameter::Create(Instruction openInstruction, Instruction closeInstruction, Appear appear,
                                        float speed, bool clearHistory, ScreenData data) {
    return {.openInstruction = openInstruction,
            .closeInstruction = closeInstruction,
            .open = false,
            .appear = appear,
            .speed = speed,
            .clearHistory = clearHistory,
            .data = std::move(data)};
}

// As a copy is returned, only the first setter in a chain changes the original: after
// p.SetAppear(a).SetSpeed(1), p has the new appearance but its old speed. Use the result of the
// chain.
ScreenParameter ScreenParameter::SetAppear(Appear value) {
    appear = value;
    return *this;
}

ScreenParameter ScreenParameter::SetSpeed(float seconds) {
    speed = seconds;
    return *this;
}

ScreenParameter ScreenParameter::SetData(ScreenData value) {
    data = std::move(value);
    return *this;
}

ScreenParameter ScreenParameter::SetClearHistory(bool value) {
    clearHistory = value;
    return *this;
}

ScreenParameter ScreenParameter::SetOpen(bool value) {
    open = value;
    return *this;
}

} // namespace ui

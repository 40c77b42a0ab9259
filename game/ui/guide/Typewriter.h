#pragma once
// Typewriter: writes a line letter by letter, as somebody says it. The line is laid out whole from the start, so that
// no word jumps to the next row while it is written, and tags are never half there.
//
//   co_await Typewriter::Write(text, "Hello! I am <b>Asha</b>.", 0.03f);

#include "engine/scene/Routine.h"
#include "engine/ui/Label.h"

#include <functional>
#include <string>

namespace ui {

struct Typewriter {
    // On the real clock: seconds a letter, half of it for a blank. The first two words stand there at once. `say` hears
    // each letter.
    static engine::Routine Write(engine::Ref<engine::Label> text, std::string line, float secondsALetter,
                                 std::function<void(char letter)> say = {});
};

} // namespace ui

#pragma once
// What a player can do and see: he taps on words, presses the back key, and reads what is shown.

#include "engine/World.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "game/StartUp.h"
#include "game/gameflow/menu/Greetings.h"
#include "game/ui/console/TapCommand.h"

#include <gtest/gtest.h>

#include <string>
#include <string_view>

namespace player {

using namespace engine;

using ui::GetMiddle;

inline Ref<Label> Find(std::string_view words) { return ui::FindShownText(words); }

inline bool Sees(std::string_view words) { return Find(words) != nullptr; }

// The menu opens on its home screen, without a new level, a finished task, a gift, a prize or a question before it.
inline void KeepGreetingsAway() {
    gameflow::Greetings::Remove("level up");
    gameflow::Greetings::Remove("milestone");
    gameflow::Greetings::Remove("daily reward");
    gameflow::Greetings::Remove("event reward");
    gameflow::Greetings::Remove("sign in");
}

// Until what has begun has come to rest.
inline void Wait(double seconds = 0.6) { World::StepFor(seconds); }

inline void Tap(std::string_view words) {
    const Ref<Label> label = Find(words);
    ASSERT_TRUE(label) << "nothing on the screen says \"" << words << "\"";
    Input::InjectTap(GetMiddle(*label));
    Wait();
}

// Twice in a hurry, at the same place whatever stands there by then.
inline void TapTwice(const Component& part, double pause = 0.1) {
    const Vector2 place = GetMiddle(part);
    for (int i = 0; i < 2; ++i) {
        Input::InjectTap(place);
        Wait(pause);
    }
    Wait();
}

inline void TapTwice(std::string_view words, double pause = 0.1) {
    const Ref<Label> label = Find(words);
    ASSERT_TRUE(label) << "nothing on the screen says \"" << words << "\"";
    TapTwice(*label, pause);
}

// The first button of this name, which is that of its icon.
inline void TapIcon(std::string_view name) {
    for (const Ref<Button>& button : Scenes::FindAll<Button>()) {
        if (button->GetObject().GetName() == name && GroupState::At(button->GetObject()).alpha >= 0.99f) {
            Input::InjectTap(GetMiddle(*button));
            return Wait();
        }
    }
    FAIL() << "no button on the screen has the icon " << name;
}

inline void Press(Key key) {
    Input::InjectKey(key, true);
    World::Step();
    Input::InjectKey(key, false);
    Wait();
}

inline void Press(GamepadButton button) {
    Input::InjectButton(button, true);
    World::Step();
    Input::InjectButton(button, false);
    Wait();
}

inline void PressBack() { Press(Key::Escape); }

} // namespace player

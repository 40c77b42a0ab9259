#include "game/ui/console/DeveloperConsole.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

static void Press(Key key) {
    Input::InjectKey(key, true);
    World::Step();
    Input::InjectKey(key, false);
    World::Step();
}

TEST(DeveloperConsole, RunsWhatIsWritten) {
    std::vector<std::string> heard;
    Console::Add("hear", "", [&heard](const std::vector<std::string>& words) {
        heard = words;
        return "well heard";
    });
    ui::DeveloperConsole::Create();
    World::Step();
    Press(Key::F1);
    Input::InjectText("hear \"two words\" more");
    World::Step();
    Press(Key::Enter);
    EXPECT_EQ(heard, (std::vector<std::string>{"two words", "more"}));

    // The next line can be written at once, and the last one comes back.
    heard.clear();
    Press(Key::Up);
    Press(Key::Enter);
    EXPECT_EQ(heard.size(), 2u);

    // The key that closes it doesn't also lead out of the game.
    Press(Key::Escape);
    EXPECT_FALSE(Input::isTyping);
    EXPECT_FALSE(Input::WasKeyReleased(Key::Escape));
    Press(Key::Escape);
    EXPECT_TRUE(Input::WasKeyReleased(Key::Escape));
    Console::Remove("hear");
    World::Clear();
}

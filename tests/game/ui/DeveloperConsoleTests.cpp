#include "game/ui/console/DeveloperConsole.h"

#include "engine/World.h"
#include "engine/core/Console.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

// So briefly that the frame in which it was let go can be looked at.
static void Strike(Key key) {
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
    Strike(Key::F1);
    Input::InjectText("hear \"two words\" more");
    World::Step();
    Strike(Key::Enter);
    EXPECT_EQ(heard, (std::vector<std::string>{"two words", "more"}));

    // The next line can be written at once, and the last one comes back.
    heard.clear();
    Strike(Key::Up);
    Strike(Key::Enter);
    EXPECT_EQ(heard.size(), 2u);

    // The key that closes it doesn't also lead out of the game.
    Strike(Key::Escape);
    EXPECT_FALSE(Input::isTyping);
    EXPECT_FALSE(Input::WasKeyReleased(Key::Escape));
    Strike(Key::Escape);
    EXPECT_TRUE(Input::WasKeyReleased(Key::Escape));
    Console::Remove("hear");
    World::Clear();
}

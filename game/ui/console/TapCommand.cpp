/*
 * Plays a user's input from console commands: taps, keys, gamepad, touches and text, and waits for
 * texts to show. A command checks its words, hands a coroutine to RunInTurn and answers with
 * nothing, so what goes wrong later is found in the log. Each coroutine holds a Turn with a number
 * and starts when the number before it is done; the Turn's destructor then lets the next one go.
 * "then" queues any other command in the same way, and lends its own number through handedOn to a
 * command that takes a turn itself.
 */
#include "game/ui/console/TapCommand.h"

#include "engine/core/Console.h"
#include "engine/core/Log.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/ui/console/AfterCommand.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <ranges>
#include <stdexcept>
#include <utility>

using namespace engine;

namespace ui {

// What is still fading in or out doesn't count as shown, so a tap waits for the end of the fade.
static bool IsShown(const Component& part) { return GroupState::At(part.GetObject()).alpha >= 0.99f; }

// What lies on top comes first. Only below the canvases, of which there are few: it is asked in each frame, and a world
// has thousands of objects.
static std::vector<Ref<Label>> FindLabels() {
    std::vector<Ref<Label>> labels;
    for (const Ref<Canvas>& canvas : Canvas::GetAll() | std::views::reverse) {
        // An inner canvas is left out because the search below its outermost one finds its labels
        // already; they would come twice.
        if (canvas->IsOutermost()) {
            std::ranges::copy(canvas->GetObject().GetComponentsInChildren<Label>(), std::back_inserter(labels));
        }
    }
    return labels;
}

Ref<Label> FindShownText(std::string_view words) {
    Ref<Label> found;
    for (const Ref<Label>& label : FindLabels()) {
        const std::string& text = label->GetLayout().plainText;
        if (text.find(words) == std::string::npos || !IsShown(*label)) {
            continue;
        }
        if (text == words) {
            return label;
        }
        // The first label that merely holds the words is kept while the search goes on for an
        // exact one. For "Play", a label "Play again" is noted, but a later "Play" is returned
        // instead.
        found = found ? found : label;
    }
    return found;
}

Vector2 GetMiddle(const Component& part) {
    const auto corners = part.GetComponent<RectTransform>()->GetWorldCorners();
    // Corners 0 and 2 lie opposite each other, so their mean is the middle: (100, 40) and (300,
    // 80) give (200, 60).
    return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
}

bool IsUncovered(const RectTransform& target) {
    const std::vector<PointerHit> hits = EventSystem::RaycastAll(GetMiddle(target));
    // Only the first hit counts. A label on a button passes because the button that is hit is its
    // parent, and a button passes when the hit is on something inside it. With no hit at all,
    // nothing lies over the target.
    return hits.empty() || target.GetObject().IsChildOf(*hits.front().object) ||
           hits.front().object->IsChildOf(target.GetObject());
}

namespace {

constexpr double longestWait = 20.0;  // real seconds, for a screen that is still being loaded
constexpr double longestLook = 120.0; // as until a bus has come to its stand
constexpr double reaction = 0.1;      // as fast as anybody taps
constexpr double settling = 0.5;      // after a tap, for the screen that it opens

// Numbers begin at 1. lastAsked is the newest one given out and lastDone the highest one finished,
// so everything between them is waiting or running.
int lastAsked = 0;
int lastDone = 0;
int handedOn = 0; // the turn that the command which runs right now may take; 0 is none

// However a command ends, the next one may follow. What still waits when the game ends was never done.
struct Turn {
    std::string command;
    // A lent number is taken out of handedOn at once, so only one Turn can have it; the next one
    // made draws a new number.
    int number = handedOn > 0 ? std::exchange(handedOn, 0) : ++lastAsked;
    bool isOver = false;
    bool isHandedOn = false;

    ~Turn() {
        // After a hand-over lastDone stays as it is, since the Turn that took the number will
        // raise it. Otherwise max keeps the count from going back.
        lastDone = isHandedOn ? lastDone : std::max(lastDone, number);
        // The destructor also runs when a waiting coroutine is destroyed; isOver is still false
        // then, and the command is reported.
        if (!isOver) {
            Log::Error("the game ended before this was done: " + command);
        }
    }
};

Ref<RectTransform> FindTarget(std::string_view words) {
    // A shown text goes before a button whose object has that name.
    if (const Ref<Label> label = FindShownText(words)) {
        return label->GetComponent<RectTransform>();
    }
    for (const Ref<Button>& button : Scenes::FindAll<Button>()) {
        if (button->GetObject().GetName() == words && IsShown(*button)) {
            return button->GetComponent<RectTransform>();
        }
    }
    return {};
}

} // namespace

static auto AwaitTurn(const Turn& turn) {
    // Turn 1 has nothing to wait for, as lastDone starts at 0; turn 5 waits until lastDone is 4.
    return Until([number = turn.number] { return lastDone >= number - 1; });
}

Task<> RunInTurn(std::string command, Routine steps) {
    // The Turn has to be made before the first co_await. Numbers then follow the order in which
    // commands are given, and RunThen can see right after a command whether it took the lent
    // number.
    Turn turn{.command = std::move(command)};
    co_await AwaitTurn(turn);
    // An error of the steps ends here, so the commands behind this one still get their turn.
    try {
        co_await steps;
    } catch (const std::exception& error) {
        Log::Error(turn.command + ": " + error.what());
    }
    // Set after an error too: that is logged already, and the destructor would report the command
    // a second time.
    turn.isOver = true;
}

Routine TapOn(Ref<Component> part) {
    Input::InjectTap(GetMiddle(*part));
    co_await RealSeconds(settling);
}

Routine TapWords(std::string words) {
    const double end = Time::GetRealNow() + longestWait;
    co_await Until([words, end] {
        const Ref<RectTransform> target = FindTarget(words);
        // Finding the target isn't enough: input must be enabled and nothing may lie over its
        // middle, or the tap would go elsewhere. The wait ends in the same way when the time is
        // up.
        return (target && EventSystem::isEnabled && IsUncovered(*target)) || Time::GetRealNow() > end;
    });
    co_await RealSeconds(reaction);
    // Looked up afresh, because the screen can change during the reaction time. This search also
    // tells success from a wait that ran out: without a target it throws.
    const Ref<RectTransform> target = FindTarget(words);
    if (!target) {
        throw std::runtime_error("nothing on the screen says \"" + words + "\"");
    }
    co_await TapOn(target);
}

namespace {

std::string RunTap(const std::vector<std::string>& words) {
    if (words.empty()) {
        throw std::invalid_argument("which text?");
    }
    RunInTurn("tap " + Join(words, " "), TapWords(Join(words, " ")));
    return "";
}

Routine LookFor(std::string words) {
    const double end = Time::GetRealNow() + longestLook;
    co_await Until([words, end] { return FindShownText(words) || Time::GetRealNow() > end; });
    // The wait doesn't say why it ended, so the label is searched for once more.
    const Ref<Label> label = FindShownText(words);
    if (!label) {
        throw std::runtime_error("nothing on the screen says \"" + words + "\"");
    }
    Log::Info("seen: " + Join(Split(label->GetLayout().plainText, '\n'), " "));
}

std::string See(const std::vector<std::string>& words) {
    RunInTurn("see " + Join(words, " "), LookFor(Join(words, " ")));
    return "";
}

// A command that takes a turn itself, as "tap", has this one.
Task<> RunThen(std::string command) {
    Turn turn{.command = command};
    co_await AwaitTurn(turn);
    // Lent just for the call of RunAndLog. If this is turn 4 and the command is "tap", its Turn
    // takes 4 as well; lastDone is 3 by now, so it needn't wait. With a new number it would wait
    // for commands that were given after this one.
    handedOn = turn.number;
    RunAndLog(command);
    turn.isOver = true;
    // A 0 here means that the command took the number, and its own Turn will finish it. Any other
    // value means that nobody did: it is withdrawn, so no later command can pick it up, and this
    // Turn finishes it.
    turn.isHandedOn = std::exchange(handedOn, 0) == 0;
    co_await NextFrame(); // what "picture" saves is drawn before the next command changes it
}

std::string Then(const std::vector<std::string>& words) {
    RunThen(JoinCommand(words));
    return "";
}

Routine WaitFor(double seconds) { co_await RealSeconds(seconds); }

// For as long as a tap takes, or so many seconds.
Routine Hold(std::function<void(bool isDown)> press, double seconds) {
    press(true);
    // Without a number the callers pass 0.0, which becomes 0.05 seconds between press and release.
    co_await RealSeconds(std::max(seconds, 0.05));
    press(false);
    co_await RealSeconds(settling);
}

Routine WriteText(std::string text) {
    constexpr std::size_t longestName = 100;
    // The backspaces come first and remove up to 100 characters before the cursor. With "Tom" in
    // the field, three of them delete and the others find nothing.
    Input::InjectText(std::string(longestName, '\b') + text);
    co_await RealSeconds(reaction);
}

std::string Type(const std::vector<std::string>& words) {
    RunInTurn("type " + Join(words, " "), WriteText(Join(words, " ")));
    return "";
}

std::string Wait(const std::vector<std::string>& words) {
    RunInTurn("wait " + Join(words, " "), WaitFor(ReadNumber<double>(words, 0, 0.0)));
    return "";
}

template <class Name>
Name FindName(const std::vector<std::string>& words) {
    // No word and an unknown word end alike, in an error that offers the last value of the enum as
    // an example.
    const auto known = words.empty() ? std::nullopt : FromText<Name>(words[0]);
    if (!known) {
        throw std::invalid_argument("which one? For example " + std::string(ToText(EnumValues<Name>().back())));
    }
    return *known;
}

std::string PressKey(const std::vector<std::string>& words) {
    // The name is looked up before RunInTurn, so a wrong one fails right away and takes no number.
    const auto press = [key = FindName<Key>(words)](bool isDown) { Input::InjectKey(key, isDown); };
    RunInTurn("key " + Join(words, " "), Hold(press, ReadNumber<double>(words, 1, 0.0)));
    return "";
}

// A trigger is pulled, and a stick pushed, all the way.
std::string PressButton(const std::vector<std::string>& words) {
    Input::InjectGamepad(true);
    // Axes are tried before buttons. "pad RightTrigger 3" holds the axis at 1 for three seconds
    // and then sets it to 0; a name that is no axis goes on to FindName, which throws if it is no
    // button either.
    if (const auto axis = words.empty() ? std::nullopt : FromText<GamepadAxis>(words[0])) {
        const auto push = [axis](bool isPushed) { Input::InjectAxis(*axis, isPushed ? 1.0f : 0.0f); };
        RunInTurn("pad " + Join(words, " "), Hold(push, ReadNumber<double>(words, 1, 0.0)));
        return "";
    }
    const auto press = [button = FindName<GamepadButton>(words)](bool isDown) { Input::InjectButton(button, isDown); };
    RunInTurn("pad " + Join(words, " "), Hold(press, ReadNumber<double>(words, 1, 0.0)));
    return "";
}

// A finger crosses the screen: places in shares of it, from the bottom left.
Routine Drag(Vector2 from, Vector2 to, double seconds) {
    const Vector2 screen = Window::GetSize();
    const int finger = Input::InjectNewTouch(from * screen);
    constexpr double step = 0.03;
    // In 0.4 seconds the finger moves 13 times, from 7.5% of the way at 0.03 to 97.5% at 0.39, and
    // the end of the touch brings it exactly to its goal. With 0 seconds the loop is skipped, so
    // nothing is divided by 0.
    for (double passed = step; passed < seconds; passed += step) {
        co_await RealSeconds(step);
        Input::InjectTouch(finger, TouchPhase::Moved, Lerp(from, to, static_cast<float>(passed / seconds)) * screen);
    }
    Input::InjectTouch(finger, TouchPhase::Ended, to * screen);
    co_await RealSeconds(settling);
}

std::string DragFinger(const std::vector<std::string>& words) {
    if (words.size() < 4) {
        throw std::invalid_argument("from where to where? For example drag 0.3 0.5 0.6 0.5");
    }
    const auto read = [&words](std::size_t i) { return ReadNumber<float>(words, i); };
    // Without a fifth word the drag takes 0.4 seconds.
    RunInTurn("drag " + Join(words, " "),
              Drag({read(0), read(1)}, {read(2), read(3)}, ReadNumber<double>(words, 4, 0.4)));
    return "";
}

} // namespace

void AddTapCommand() {
    Console::Add("drag", "X Y TO_X TO_Y [SECONDS]: drags a finger, in shares of the screen", &DragFinger);
    Console::Add("key", "NAME [SECONDS]: presses a key, as \"key Enter\"", &PressKey);
    Console::Add("pad", "NAME [SECONDS]: presses a button of the gamepad, or an axis, as \"pad RightTrigger 3\"",
                 &PressButton);
    Console::Add("see", "TEXT: prints all of the text that says this; an error unless that shows soon", &See);
    Console::Add("then", "COMMAND: runs it once the taps before it are done", &Then);
    Console::Add("type", "TEXT: writes it into the field that was tapped, in place of what stands there", &Type);
    Console::Add("wait", "SECONDS: the taps after it come so much later", &Wait);
    Console::Add("tap", "TEXT: taps what says this, or the button with the icon of this name, once it shows", &RunTap);
}

} // namespace ui

#include "game/ui/ride/RideKeys.h"

#include <algorithm>
#include <array>
#include <utility>

using namespace engine;

namespace ui {

namespace {

using Pad = GamepadButton;

constexpr const char* inDrawer = "↓ …"; // the ring goes on from there

constexpr std::array plans{
    RideKeyPlan{RideKey::Throttle, "Throttle, brake", Key::W, {}, "RT", "", Key::Up},
    RideKeyPlan{RideKey::Brake, "Throttle, brake", Key::S, {}, "LT", "", Key::Down},
    RideKeyPlan{RideKey::Backward, "Backward (automatic)", Key::S, {}, "2 × LT", "2 × S"},
    RideKeyPlan{RideKey::SteerLeft, "Steering", Key::A, {}, "left stick", "", Key::Left},
    RideKeyPlan{RideKey::SteerRight, "Steering", Key::D, {}, "left stick", "", Key::Right},
    RideKeyPlan{RideKey::Engine, "Engine", Key::E, Pad::North},
    RideKeyPlan{RideKey::Doors, "Doors", Key::F, Pad::West},
    RideKeyPlan{RideKey::Handbrake, "Handbrake", Key::Space, Pad::South},
    RideKeyPlan{RideKey::Horn, "Horn", Key::H, Pad::LeftStick},
    RideKeyPlan{RideKey::Lights, "Lights, high beams", Key::L, Pad::Up},
    RideKeyPlan{RideKey::HighBeams, "Lights, high beams", Key::K},
    RideKeyPlan{RideKey::LeftIndicator, "Indicators", Key::Z, Pad::Left},
    RideKeyPlan{RideKey::RightIndicator, "Indicators", Key::X, Pad::Right},
    RideKeyPlan{RideKey::Hazards, "Hazard lights", Key::C, {}, inDrawer},
    RideKeyPlan{RideKey::GearUp, "Gear up, down", Key::Period, Pad::RightShoulder},
    RideKeyPlan{RideKey::GearDown, "Gear up, down", Key::Comma, Pad::LeftShoulder},
    RideKeyPlan{RideKey::Drawer, "More switches", Key::Tab, Pad::Down},
    RideKeyPlan{RideKey::Wipers, "Wipers", Key::J, {}, inDrawer},
    RideKeyPlan{RideKey::CabinLight, "Cabin light", Key::Digit0, {}, inDrawer},
    RideKeyPlan{RideKey::Comforts, "Comforts", Key::Digit1, {}, inDrawer, "1 – 5"}, // from left to right
    RideKeyPlan{RideKey::Tow, "Tow service", Key::T, {}, inDrawer},
    RideKeyPlan{RideKey::View, "Next view", Key::V, Pad::East},
    RideKeyPlan{RideKey::LookAround, "Look around", Key::None, {}, "right stick", "drag"},
    RideKeyPlan{RideKey::Mirrors, "Mirrors", Key::N, {}, inDrawer},
    RideKeyPlan{RideKey::Seats, "Seats on contracts", Key::P, Pad::RightStick},
    RideKeyPlan{RideKey::Cooling, "Air conditioning", Key::G, Pad::Back},
    RideKeyPlan{RideKey::Radio, "Radio, stations", Key::O, {}, inDrawer},
    RideKeyPlan{RideKey::PreviousStation, "Radio, stations", Key::Digit7, {}, inDrawer},
    RideKeyPlan{RideKey::PlayRadio, "Radio, stations", Key::Digit8, {}, inDrawer},
    RideKeyPlan{RideKey::NextStation, "Radio, stations", Key::Digit9, {}, inDrawer},
    RideKeyPlan{RideKey::Mute, "Mute the bus", Key::U},
    RideKeyPlan{RideKey::Cruise, "Cruise control", Key::B, {}, inDrawer},
    RideKeyPlan{RideKey::Slower, "Cruise control", Key::Minus, Pad::LeftShoulder},
    RideKeyPlan{RideKey::Faster, "Cruise control", Key::Equals, Pad::RightShoulder},
    RideKeyPlan{RideKey::WayToFuel, "Way to fuel", Key::M, {}, "↓ ← A"},
    RideKeyPlan{RideKey::WayToRest, "Way to a rest stop", Key::Q, {}, "↓ → A"},
    RideKeyPlan{RideKey::WayToWash, "Way to a wash", Key::Digit6, {}, "↓ ↓ ↓ ↓ A"},
    RideKeyPlan{RideKey::CancelWay, "Cancel the way", Key::Backspace, {}, inDrawer},
    RideKeyPlan{RideKey::Needs, "Eat or sleep", Key::R, Pad::Down},                   // with nothing left
    RideKeyPlan{RideKey::ReopenOffer, "Reopen an offer", Key::R, Pad::RightShoulder}, // the west one opens doors
    RideKeyPlan{RideKey::Journey, "Journey and cash", Key::Slash, {}, inDrawer},
    RideKeyPlan{RideKey::Photos, "Photo mode", Key::I, {}, inDrawer},
    RideKeyPlan{RideKey::SelfDriving, "Self-driving", Key::Y, {}, "↓ A"},
    RideKeyPlan{RideKey::SkipBoarding, "Skip the boarding", Key::Tab, Pad::North},
    RideKeyPlan{RideKey::SellToAll, "Tickets for all", Key::Tab, Pad::North},
    RideKeyPlan{RideKey::UseOnFoot, "On foot: use", Key::E, Pad::South},
    RideKeyPlan{RideKey::RunOnFoot, "On foot: run", Key::LeftShift, Pad::LeftStick},
    RideKeyPlan{RideKey::Close, "Close, No", Key::Escape, Pad::East},
    RideKeyPlan{RideKey::Pause, "Pause", Key::Escape, Pad::Start},
};

static_assert(plans.size() == memberCount<RideKey>);
static_assert(std::ranges::all_of(plans, [](const RideKeyPlan& plan) {
    return &plan == &plans[static_cast<std::size_t>(plan.id)];
}));

// Actions that share a key or a button. They never meet, or whoever comes first takes the press.
constexpr std::pair<RideKey, RideKey> sharers[] = {
    {RideKey::Brake, RideKey::Backward},      {RideKey::Engine, RideKey::SkipBoarding},
    {RideKey::Engine, RideKey::SellToAll},    {RideKey::Engine, RideKey::UseOnFoot},
    {RideKey::Handbrake, RideKey::UseOnFoot}, {RideKey::Horn, RideKey::RunOnFoot},
    {RideKey::GearUp, RideKey::Faster},       {RideKey::GearUp, RideKey::ReopenOffer},
    {RideKey::GearDown, RideKey::Slower},     {RideKey::Drawer, RideKey::Needs},
    {RideKey::Drawer, RideKey::SkipBoarding}, {RideKey::Drawer, RideKey::SellToAll},
    {RideKey::View, RideKey::Close},          {RideKey::Faster, RideKey::ReopenOffer},
    {RideKey::Needs, RideKey::ReopenOffer},   {RideKey::SkipBoarding, RideKey::SellToAll},
    {RideKey::Close, RideKey::Pause},
};

constexpr bool DoClash(const RideKeyPlan& one, const RideKeyPlan& other) {
    const bool isSame = (one.key != Key::None && one.key == other.key) || (one.button && one.button == other.button);
    return isSame && one.id < other.id && std::ranges::find(sharers, std::pair(one.id, other.id)) == std::end(sharers);
}

constexpr bool DoAnyClash() {
    for (const RideKeyPlan& one : plans) {
        if (std::ranges::any_of(plans, [&one](const RideKeyPlan& other) { return DoClash(one, other); })) {
            return true;
        }
    }
    return false;
}

static_assert(!DoAnyClash(), "two actions on one key");

// Only a whole way through the drawer is shown.
std::string GetCap(RideKey id) {
    const std::string button = GetPrint(id, Hands::Gamepad);
    return button == inDrawer ? "" : button;
}

} // namespace

const RideKeyPlan& GetPlan(RideKey id) { return plans.at(static_cast<std::size_t>(id)); }

// --- As printed ---

std::string GetPrint(Key key) {
    switch (key) {
    case Key::None:
        return "";
    case Key::Escape:
        return "Esc";
    case Key::Backspace:
        return "Bksp";
    case Key::LeftShift:
        return "Shift";
    case Key::Comma:
        return ",";
    case Key::Period:
        return ".";
    case Key::Slash:
        return "/";
    case Key::Minus:
        return "−";
    case Key::Equals:
        return "+";
    default:
        return std::string(key >= Key::Digit0 && key <= Key::Digit9 ? ToText(key).substr(5) : ToText(key));
    }
}

std::string GetPrint(GamepadButton button) {
    constexpr std::array prints{"A", "B", "X", "Y", "Back", "≡", "LS", "RS", "LB", "RB", "↑", "↓", "←", "→"};
    static_assert(prints.size() == memberCount<GamepadButton>);
    return prints.at(static_cast<std::size_t>(button));
}

std::string GetPrint(RideKey id, Hands hands) {
    const RideKeyPlan& plan = GetPlan(id);
    const std::string words = hands == Hands::Gamepad ? plan.onGamepad : plan.onKeyboard;
    return !words.empty()            ? words
           : hands != Hands::Gamepad ? GetPrint(plan.key)
           : plan.button             ? GetPrint(*plan.button)
                                     : "";
}

std::string NameKeys(std::string text, Hands hands) {
    for (std::size_t begin = text.find('{'); begin != std::string::npos; begin = text.find('{', begin + 1)) {
        const std::size_t end = text.find('}', begin);
        const auto name = end != std::string::npos ? text.substr(begin + 1, end - begin - 1) : "";
        if (const std::optional<RideKey> key = FromText<RideKey>(name)) {
            text.replace(begin, end - begin + 1, GetPrint(*key, hands));
        }
    }
    return text;
}

// --- On the screen ---

bool WasPressed(RideKey id) {
    const RideKeyPlan& plan = GetPlan(id);
    return Input::WasKeyPressed(plan.key) || (plan.button && Input::WasPressed(*plan.button));
}

bool IsHeld(RideKey id) {
    const RideKeyPlan& plan = GetPlan(id);
    return Input::IsKeyHeld(plan.key) || (plan.arrow && Input::IsKeyHeld(*plan.arrow)) ||
           (plan.button && Input::IsHeld(*plan.button));
}

void TakePress(RideKey id) {
    const RideKeyPlan& plan = GetPlan(id);
    Input::TakePress(plan.key);
    if (plan.button) {
        Input::TakePress(*plan.button);
    }
}

ButtonKey& AnswerKeys(Button& control, RideKey id) { return AnswerKeys(control, GetPlan(id).key, GetPlan(id).button); }

KeyCap& AddKeyCap(SceneObject& parent, RideKey id) { return AddKeyCap(parent, GetPrint(id, Hands::Keys), GetCap(id)); }

KeyCap& AddEdgeKeyCap(SceneObject& control, RideKey id, CapSide side) {
    return AddEdgeKeyCap(control, GetPrint(id, Hands::Keys), GetCap(id), side);
}

std::vector<RideKeyLine> ListRideKeys() {
    std::vector<RideKeyLine> lines;
    const auto add = [](std::string& line, const std::string& print) {
        line += line == print || print.empty() ? "" : line.empty() ? print : "  " + print;
    };
    for (const RideKeyPlan& plan : plans) {
        if (lines.empty() || lines.back().name != plan.name) {
            lines.push_back({.name = plan.name, .keys = {}, .buttons = {}});
        }
        add(lines.back().keys, GetPrint(plan.id, Hands::Keys));
        add(lines.back().buttons, GetPrint(plan.id, Hands::Gamepad));
    }
    return lines;
}

} // namespace ui

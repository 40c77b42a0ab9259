#pragma once
// FestiveParts: what screens of gifts and luck have in common: painted things that stand before the yard and move a
// little.
//
//   SceneObject& stage = AddStage(root, {20, 20, 640, 128}, {980, 960});
//   AddPainted(stage, "Wheel", [] { return ui::PaintWheel(8, 4); }, {792, 792});

#include "engine/animation/Tween.h"
#include "engine/core/DateTime.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Image.h"
#include "game/ui/painting/PaintedImage.h"

namespace menus {

// --- Room ---

// Keeps the size that it was designed in, and is scaled to fill as much of its parent as it can.
class FitInside : public engine::Component {
    COMPONENT(FitInside, Component)

public:
    engine::Vector2 size;
    float largest = 1.2f;
    FIELDS(size, largest)

private:
    void WhenEnabled() { EachLateFrame(); }
    void EachLateFrame();
};

// `room` are the margins to the edges of the screen: left, bottom, right, top.
engine::SceneObject& AddStage(engine::SceneObject& root, engine::Vector4 room, engine::Vector2 size);

// --- Motion ---

// Hangs and sways; Push gives it a knock.
class Sway : public engine::Component {
    COMPONENT(Sway, Component)

public:
    float degrees = 1.5f;
    float seconds = 4.0f; // to and fro
    float phase = 0.0f;   // of its swing, 0..1
    FIELDS(degrees, seconds, phase)

    void Push(float by) { _push = by; }

private:
    void EachFrame();

    float _push = 0.0f; // degrees, dying away
};

// Turns for ever.
class Turning : public engine::Component {
    COMPONENT(Turning, Component)

public:
    float degreesASecond = 8.0f;
    FIELDS(degreesASecond)

private:
    void EachFrame();
};

// Petals that fall over the whole screen.
class PetalRain : public engine::Component {
    COMPONENT(PetalRain, Component)

public:
    std::vector<engine::Ref<engine::RectTransform>> petals;
    FIELDS(petals)

private:
    void EachFrame();
};
void AddPetalRain(engine::SceneObject& root);

// They wander and glow.
class Fireflies : public engine::Component {
    COMPONENT(Fireflies, Component)

public:
    std::vector<engine::Ref<engine::Image>> flies;
    FIELDS(flies)

private:
    void EachFrame();
};
void AddFireflies(engine::SceneObject& parent);

// Coins leap out of something and fall.
class CoinFountain : public engine::Component {
    COMPONENT(CoinFountain, Component)

public:
    std::vector<engine::Ref<engine::RectTransform>> coins;
    FIELDS(coins)

    void Leap();
    void Hide();

private:
    void EachFrame();

    float _passed = 0.0f; // seconds
};
// `mouth` is counted from the middle of the parent's lower edge.
CoinFountain& AddCoinFountain(engine::SceneObject& parent, engine::Vector2 mouth);

// From nothing, a little over its size, and back.
engine::Tween& PopIn(engine::SceneObject& object, float delay, float seconds = 0.4f);
// Small at first, and by way of a place above the one where it stays.
engine::Routine JumpIn(engine::Ref<engine::RectTransform> panel, engine::Vector2 from, engine::Vector2 over,
                       engine::Vector2 to);

// "04:05:06"
std::string ToClockText(engine::TimeSpan left);

} // namespace menus

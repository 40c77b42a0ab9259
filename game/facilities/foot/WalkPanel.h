#pragma once
// WalkPanel: what the driver has to know while he walks about at a rest stop: what he can spend, how hungry and tired
// he is, how many of his passengers are back in the bus and how long the others will take. Signs over the picture say
// where the places are that he can use.

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/ride/Amounts.h"

#include <string>
#include <vector>

namespace facilities {

class WalkPanel : public engine::Component {
    COMPONENT(WalkPanel, Component)

public:
    // On a canvas, in its upper left corner.
    static WalkPanel& Add(engine::SceneObject& canvas, engine::SceneObject& safeArea);

    struct State {
        engine::Vector3 position; // where he is
        int cash = 0;
        float food = 1.0f; // 0..1, 1 is satisfied
        float sleep = 1.0f;
        int visitors = 0;  // passengers who have got out
        int back = 0;      // of them
        float wait = 0.0f; // seconds in which the others should be
        bool areAllBack = false;
        float timeLeft = 0.0f;  // seconds; 0 without a limit
        bool isCovered = false; // a paper lies there, and he goes nowhere
    };
    void Show(const State& state);

    struct Place {
        std::string name;
        engine::Ref<engine::SceneObject> point; // the sign stands there
    };
    void SetPlaces(std::vector<Place> places);

    engine::Ref<engine::Label> _cash;
    engine::Ref<ui::ConditionBar> _food;
    engine::Ref<ui::ConditionBar> _sleep;
    engine::Ref<engine::Label> _passengers;
    engine::Ref<engine::Label> _timeLeft;
    engine::Ref<engine::Label> _howTo; // walk, for who sees no stick on the screen
    engine::Ref<engine::SceneObject> _signs;
    FIELDS(_cash, _food, _sleep, _passengers, _timeLeft, _howTo, _signs)

private:
    void EachLateFrame();
    float GetTurnTo(engine::Vector3 point, const engine::RectTransform& sign) const;
    void PutSign(const Place& place, engine::SceneObject& sign) const;
    void KeepSignsApart() const;

    std::vector<Place> _places; // each has its sign
    engine::Vector3 _position;
    bool _isCovered = false;
};

} // namespace facilities

#pragma once
// Texts that show a value by themselves, each beside the label that it writes to.

#include "engine/ui/Label.h"

#include <string>

namespace ui {

// A number with two digits in places of their own, as the countdown of a traffic light.
class TwoDigitNumberText : public engine::Component {
    COMPONENT(TwoDigitNumberText, Component)

public:
    int GetValue() const { return _value; }
    void SetValue(int value); // from 100 on the tens have more than one digit

    engine::Ref<engine::Label> _tensDigit;
    engine::Ref<engine::Label> _onesDigit;
    FIELDS(_tensDigit, _onesDigit, _value)

private:
    int _value = 0;
};

// The time that is left: "2h 5m 10s", or nothing when it is over.
class TimerText : public engine::Component {
    COMPONENT(TimerText, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Label>;

    void UpdateTimer(float seconds);
};

class CustomText : public engine::Component {
    COMPONENT(CustomText, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Label>;

    void UpdateText(float value);
    void UpdateText(int value);
    void UpdateText(std::string text);
};

// A text that fades to and fro: "Tap to continue". Switched off it is fully visible.
class PulsateText : public engine::Component {
    COMPONENT(PulsateText, Component)

public:
    engine::Ref<engine::Label> GetText(); // that of its own object, unless it has another one

    engine::Ref<engine::Label> _text;
    float _pulseSpeed = 1.0f; // of its alpha, a second
    float _minAlpha = 0.3f;
    float _maxAlpha = 1.0f;
    FIELDS(_text, _pulseSpeed, _minAlpha, _maxAlpha, _increasing)

private:
    void WhenEnabled();
    void EachFrame();
    void WhenDisabled();
    engine::Ref<engine::Label> FindText();

    bool _increasing = true;
};

// A line that may be longer than its place: it rests, runs to its end there, rests, and begins anew.
class RunningText : public engine::Component {
    COMPONENT(RunningText, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Label>;

    // Gives it a place of that width, as its parent.
    static RunningText& Add(engine::Label& line, float width);

    float speed = 50.0f; // units a second
    float rest = 2.5f;   // seconds
    FIELDS(speed, rest)

private:
    void EachFrame();

    std::string _shown;
    float _hidden = 0.0f; // of its width
    float _time = 0.0f;   // since it began
};

} // namespace ui

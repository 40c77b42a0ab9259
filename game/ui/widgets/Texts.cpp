/*
 * Components that write to labels: two digits, a remaining time, plain values, a fading text and a
 * line that runs through a narrow place. The first three write when somebody calls them.
 * PulsateText and RunningText work in each frame and keep their progress in fields between the
 * frames.
 */
#include "game/ui/widgets/Texts.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Maths.h"
#include "engine/ui/Mask.h"
#include "game/foundation/helpers/Utils.h"
#include "game/ui/ride/RideParts.h"

#include <algorithm>

using namespace engine;

namespace ui {

COMPONENT_CODE(TwoDigitNumberText)
COMPONENT_CODE(TimerText)
COMPONENT_CODE(CustomText)
COMPONENT_CODE(PulsateText)
COMPONENT_CODE(RunningText)

void TwoDigitNumberText::SetValue(int value) {
    _value = value;
    // 42 is split into 2 and 4, and 7 is shown as 07.
    _onesDigit->SetText(std::to_string(value % 10));
    _tensDigit->SetText(std::to_string(value / 10));
}

void TimerText::UpdateTimer(float seconds) {
    GetComponent<Label>()->SetText(seconds <= 0.0f ? std::string() : foundation::Utils::TimeFormat(seconds));
}

void CustomText::UpdateText(float value) { UpdateText(Format("{0}", value)); }

void CustomText::UpdateText(int value) { UpdateText(std::to_string(value)); }

void CustomText::UpdateText(std::string text) { GetComponent<Label>()->SetText(std::move(text)); }

// --- PulsateText ---

Ref<Label> PulsateText::FindText() {
    if (!_text) {
        _text = GetComponent<Label>();
    }
    return _text;
}

Ref<Label> PulsateText::GetText() {
    if (!FindText()) {
        Log::Error("[PulsateText/Text_get]: _text reference is not available! (" + Describe() + ")");
    }
    return _text;
}

void PulsateText::WhenEnabled() {
    if (!FindText()) {
        Log::Error("PulsateText needs a text component on its object. (" + Describe() + ")");
        SetEnabled(false);
    }
}

void PulsateText::EachFrame() {
    if (!_text) {
        return;
    }
    Color color = _text->GetColor();
    // The direction turns at the limits only, so the defaults take 0.7 seconds from 0.3 up to 1.
    color.a += (_increasing ? _pulseSpeed : -_pulseSpeed) * Time::GetDelta();
    if (color.a > _maxAlpha) {
        // Set back to the limit, so that a long frame can't leave the alpha beyond it.
        color.a = _maxAlpha;
        _increasing = false;
    } else if (color.a < _minAlpha) {
        color.a = _minAlpha;
        _increasing = true;
    }
    _text->SetColor(color);
}

void PulsateText::WhenDisabled() {
    if (_text) {
        _text->SetColor(_text->GetColor().WithAlpha(1.0f));
    }
}

// --- RunningText ---

RunningText& RunningText::Add(Label& line, float width) {
    // The masked place goes between the line and its former parent, so the line needs a parent
    // before this is called.
    SceneObject& place = line.GetObject().GetParent()->AddChild("Place");
    FixSize(place.AddComponent<RectTransform>(), {width, 1.28f * line.GetStyle().size});
    place.AddComponent<Mask>();
    line.GetObject().SetParent(&place);
    return line.GetObject().AddComponent<RunningText>();
}

void RunningText::EachFrame() {
    Label& line = *GetComponent<Label>();
    RectTransform& rect = *GetComponent<RectTransform>();
    const Vector2 place = GetObject().GetParent()->GetComponent<RectTransform>()->GetSize();
    // A new text is measured and starts from its beginning. The place's width counts for _hidden
    // only at this moment.
    if (_shown != line.GetText()) {
        _shown = line.GetText();
        _hidden = std::max(line.GetPreferredSize().x - place.x, 0.0f);
        _time = 0.0f;
    }
    _time += Time::GetDelta();
    // With 100 hidden units and the defaults a round takes 2.5 + 2 + 2.5 = 7 seconds.
    if (_time > 2.0f * rest + _hidden / speed) {
        _time = 0.0f;
    }
    // Below zero during the first rest and beyond _hidden during the second; the clamp makes both
    // of them stand still.
    const float run = Clamp((_time - rest) * speed, 0.0f, _hidden);
    rect.Place({0, 0.5f}, {-run, 0}, {place.x + _hidden, place.y});
}

} // namespace ui

#include "game/ui/widgets/Texts.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/foundation/helpers/Utils.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(TwoDigitNumberText)
COMPONENT_CODE(TimerText)
COMPONENT_CODE(CustomText)
COMPONENT_CODE(PulsateText)

void TwoDigitNumberText::SetValue(int value) {
    _value = value;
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
    color.a += (_increasing ? _pulseSpeed : -_pulseSpeed) * Time::GetDelta();
    if (color.a > _maxAlpha) {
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

} // namespace ui

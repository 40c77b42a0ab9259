#pragma once
// UIColoredBar: a bar whose colour says how well it is filled. Its image's material does the drawing: the shader
// "fillbar", or any other with a number _FillAmount.

#include "engine/ui/Image.h"

namespace ui {

class UIColoredBar : public engine::Component {
    COMPONENT(UIColoredBar, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::Image>;

    float GetFillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount); // held within 0..1

    // What the shader gets for an empty and for a full bar.
    float _fillAmountMin = 0.1f;
    float _fillAmountMax = 0.87f;

    FIELDS(_fillAmount, _fillAmountMin, _fillAmountMax)

private:
    void WhenCreated();

    float _fillAmount = 0.0f;
    bool _hasOwnMaterial = false; // clones come with that of their sample
};

} // namespace ui

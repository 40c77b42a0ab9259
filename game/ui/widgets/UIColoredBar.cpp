/*
 * Maps an amount of 0..1 to the shader's range and writes it to a material of the bar's own.
 */
#include "game/ui/widgets/UIColoredBar.h"

#include "engine/core/Log.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(UIColoredBar)

void UIColoredBar::WhenCreated() {
    if (_fillAmountMin > _fillAmountMax) {
        Log::Warning("fill amount min max reset!");
        _fillAmountMin = 0.1f;
        _fillAmountMax = 0.87f;
    }
    SetFillAmount(_fillAmount);
}

void UIColoredBar::SetFillAmount(float amount) {
    _fillAmount = Clamp01(amount);
    Image& image = *GetComponent<Image>();
    // Done on the first call only. Writing to a shared material would change the other images that
    // use it.
    if (!std::exchange(_hasOwnMaterial, true)) {
        image.material = image.material ? image.material->Copy() : Material::Create("fillbar", "Fill bar");
    }
    image.material->values.SetFloat("_FillAmount", Lerp(_fillAmountMin, _fillAmountMax, _fillAmount));
}

} // namespace ui

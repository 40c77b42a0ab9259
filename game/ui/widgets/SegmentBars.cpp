/*
 * Spreads one amount over a chain of images, or rebuilds a row of pips from a hidden sample.
 */
#include "game/ui/widgets/SegmentBars.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(MultiImageFillBar)
COMPONENT_CODE(LevelBarUI)

void MultiImageFillBar::SetFillAmount(float amount) {
    _fillAmount = Clamp01(amount);
    const float share = 1.0f / static_cast<float>(_fillers.size());
    float start = 0.0f;
    for (const Ref<Image>& filler : _fillers) {
        // Stretches the image's own part to 0..1: at 0.6 four images get 2.4, 1.4, 0.4 and -0.6.
        filler->SetFillAmount((_fillAmount - start) / share);
        start += share;
    }
}

void LevelBarUI::Initialize(int maxNoOfBars, int currentLevel) {
    for (const Ref<Image>& bar : std::exchange(_barImages, {})) {
        if (bar) {
            bar->GetObject().Destroy();
        }
    }
    SceneObject& sample = _sampleBarImage->GetObject();
    // Copies are made from an active sample, so that they are active too.
    sample.SetActive(true);
    for (int i = 0; i < maxNoOfBars; ++i) {
        Image& bar = Instantiate(*_sampleBarImage, sample.GetParent());
        bar.GetObject().ResetLocalPose();
        bar.SetSprite(i < currentLevel ? _selectedSprite : _normalSprite);
        _barImages.emplace_back(&bar);
    }
    sample.SetActive(false);
}

} // namespace ui

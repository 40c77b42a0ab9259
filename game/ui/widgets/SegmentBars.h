#pragma once
// Bars that consist of several pieces. MultiImageFillBar: its images fill one after the other, as along a route.
// LevelBarUI: one pip for each level that something can have.

#include "engine/ui/Image.h"

#include <vector>

namespace ui {

class MultiImageFillBar : public engine::Component {
    COMPONENT(MultiImageFillBar, Component)

public:
    float GetFillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount); // held within 0..1
    void AddImage(engine::Ref<engine::Image> image) { _fillers.push_back(image); }
    void Clear() { _fillers.clear(); } // leaves the images as they are

    FIELDS(_fillers, _fillAmount)

private:
    std::vector<engine::Ref<engine::Image>> _fillers;
    float _fillAmount = 0.0f;
};

class LevelBarUI : public engine::Component {
    COMPONENT(LevelBarUI, Component)

public:
    // Builds the pips anew.
    void Initialize(int maxNoOfBars, int currentLevel);
    const std::vector<engine::Ref<engine::Image>>& GetBars() const { return _barImages; }

    engine::Ref<engine::Image> _sampleBarImage; // is copied, and hidden itself
    engine::Ref<engine::Sprite> _selectedSprite;
    engine::Ref<engine::Sprite> _normalSprite;

    FIELDS(_sampleBarImage, _selectedSprite, _normalSprite)

private:
    std::vector<engine::Ref<engine::Image>> _barImages;
};

} // namespace ui

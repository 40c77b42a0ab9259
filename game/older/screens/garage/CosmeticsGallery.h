#pragma once
// CosmeticsGallery: all parts that buses can wear, by themselves: three places on the stage, for wheels, parts of the
// body and trinkets, of which each shows one.

#include "game/garage/customization/CustomizationGameObject.h"
#include "game/older/screens/OlderPage.h"

namespace older {

class CosmeticsGallery : public OlderPage {
    COMPONENT(CosmeticsGallery, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void OnCloseStart() override;

private:
    void AddPlaces();
    std::vector<const garage::CustomizationOptionPath*> GetParts(int place) const;
    void Show(int place, int part);

    std::vector<engine::Ref<garage::CustomizationGameObject>> _places;
    std::vector<int> _shown; // by place
};

} // namespace older

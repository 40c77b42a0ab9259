#pragma once
// CustomizationScreenController: the first customization screen. The player fills a cart for the bus in the yard, looks
// it through and pays for all of it at once; or he takes a whole look that was made for its model.

#include "game/garage/customization/LookShop.h"
#include "game/older/screens/OlderPage.h"
#include "game/ui/widgets/ColorPicker.h"

namespace older {

class CustomizationScreenController : public OlderPage {
    COMPONENT(CustomizationScreenController, OlderPage)

public:
    engine::Ref<ui::ColorPicker> _colorPicker; // for a colour of his own
    FIELDS(_colorPicker)

protected:
    void OnInit() override;
    OlderView Describe() const override;
    void AddControls(engine::SceneObject& column) override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void Act() override;
    void OnSubMenuClosed() override;

private:
    bool IsShowingPackages() const;
    std::vector<garage::LookOffer> GetOffers() const; // of the open zone
    OlderCard MakeCard(const garage::LookOffer& offer) const;
    OlderView DescribePackages() const;
    OlderView DescribeCheckOut() const;
    void ShowPlace(); // the part of the bus that the open zone is about
    void ShowBus();
    void SwitchCamera(const garage::GarageCustomizationsParameter& option);
    void PickColor(engine::Color color, float h, float s, float v);
    void Buy();

    std::string _selectedTruckUniqueID; // none without a bus
    engine::Ref<garage::VehicleSO> _model;
    garage::LookShop _shop;
    bool _isCheckingOut = false;
    bool _isTryingPackages = false;
};

} // namespace older

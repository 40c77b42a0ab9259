#pragma once
// ShowroomManager: the first showroom: the models class by class, with their figures, and a colour for the new bus.
// What he buys comes in that colour; the paint costs what it costs later, too.

#include "game/garage/catalogue/VehicleInfoSO.h"
#include "game/garage/customization/TruckCustomizationSO.h"
#include "game/older/screens/InterMenuLoadingScreen.h"
#include "game/older/screens/OlderPage.h"

#include <set>

namespace older {

class ShowroomManager : public OlderPage {
    COMPONENT(ShowroomManager, OlderPage)

public:
    engine::Ref<InterMenuLoadingScreen> _loading; // while a bus is made that wasn't there before
    FIELDS(_loading)

protected:
    void AddControls(engine::SceneObject& column) override;
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override;
    void OnCard() override;
    void Act() override;

private:
    std::vector<engine::Ref<garage::VehicleSO>> GetModels() const; // of the chosen class
    const std::vector<garage::ColorCustomizationValue>& GetColors() const;
    career::ItemBuyValueData GetTotalPrice() const;
    engine::Routine LoadTruck();
    void PaintNewBus();

    engine::Ref<garage::VehicleSO> _model;
    std::set<garage::VehicleID> _loaded; // models that he has seen here
    int _color = 0;                      // of GetColors; the first is the company's
};

} // namespace older

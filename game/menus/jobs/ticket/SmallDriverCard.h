#pragma once
// SmallDriverCard: somebody who could drive a contract, as a card: the player, a hired driver, or the way to hire one.

#include "game/company/drivers/EmployeeInfo.h"
#include "game/ui/buttons/CardButton.h"

namespace menus {

class SmallDriverCard : public engine::Component {
    COMPONENT(SmallDriverCard, Component)

public:
    static constexpr engine::Vector2 size{176.0f, 208.0f};

    static void Build(ui::CardButton& sample);

    void ShowPlayer();
    void ShowDriver(const company::EmployeeSO& driver, bool isDriving);
    void ShowAdd();

    company::EmployeeID employeeID = company::EmployeeID::None; // none is the player, or the way to hire somebody
    bool isAdd = false;

    engine::Ref<engine::SceneObject> driverImage;
    engine::Ref<engine::Label> driverNameText;
    engine::Ref<engine::SceneObject> lockIcon; // he is on the road
    FIELDS(employeeID, isAdd, driverImage, driverNameText, lockIcon)

private:
    engine::SceneObject& Clear(const std::string& name, bool isLocked);
};

} // namespace menus

#include "game/menus/PriceRow.h"

#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"

using namespace engine;

namespace menus {

Button& AskBeside(SceneObject& row, Button& price, ui::CanvasScreenControllerSO& screens, std::string question,
                  std::string message) {
    Button& rest = row.AddComponent<Button>();
    const auto pay = [price = Ref(&price)] {
        if (price) {
            price->Click();
        }
    };
    rest.OnClicked.Add(&rest, [=, price = Ref(&price), &screens] {
        if (price) {
            ui::ShowPopUp(screens, ui::PopUpData::YesAndNo(question, message, pay, "Yes", "No").SetWaring(true));
        }
    });
    return rest;
}

} // namespace menus

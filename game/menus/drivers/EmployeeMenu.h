#pragma once
// EmployeeMenu: the company's drivers, beside the map on which their buses crawl: who drives, who waits, and the slots
// that are free or for sale. Behind each lies a page of his own, and behind a free slot those who want to come.
//
//   UpdateScreen(screens::drivers, ScreenParameter::OpenExclusive());

#include "engine/ui/Controls.h"
#include "game/menus/drivers/DriverDesk.h"
#include "game/ui/Theme.h"
#include "game/ui/screens/CanvasScreen.h"

#include <vector>

namespace menus {

class EmployeeMenu : public ui::CanvasScreen {
    COMPONENT(EmployeeMenu, CanvasScreen)

public:
    template <class T>
    using Ref = engine::Ref<T>;

    static void Build(engine::SceneObject& root);

    Ref<engine::SceneObject> _content; // of the paper
    FIELDS(_content)

protected:
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnSubMenuClosed() override { OpenCurrentEmployeeTab(); }

private:
    struct Row {
        engine::SceneObject& object; // a button
        engine::Label& status;
        engine::SceneObject& end;
    };
    struct Countdown {
        company::EmployeeID driver = company::EmployeeID::None;
        Ref<engine::Label> text;
    };

    void EachFrame();

    void StartPage(bool isSubMenu);
    void OpenCurrentEmployeeTab();
    void AddSlots(engine::SceneObject& list);
    void OpenHireTab();
    void ShowEmployee(company::EmployeeID driver);
    void AddDeeds(const company::EmployeeSO& driver, const company::EmployeeSaveItem& item);
    Row AddRow(engine::SceneObject& list, const company::EmployeeSO* driver, std::string name, std::string status);
    void AddDeed(const char* words, ui::ButtonKind kind, std::function<void(const DriverDesk&)> deed,
                 std::optional<ui::Icon> icon = std::nullopt);
    DriverDesk GetDesk();

    std::vector<Countdown> _countdowns;
    Ref<engine::Label> _adHireText;                         // how long he stays who came for an advertisement
    company::EmployeeID _shown = company::EmployeeID::None; // whose page it is
};

} // namespace menus

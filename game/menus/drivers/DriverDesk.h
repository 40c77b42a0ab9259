#pragma once
// DriverDesk: what the player does with his drivers, on the job board as on their own screen. What is in the way he is
// told, with a way to do something about it.
//
//   DriverDesk desk(screens, [this] { Fill(); });
//   desk.Hire(driver);

#include "game/company/drivers/EmployeeInfo.h"
#include "game/company/slots/CommonSlotSO.h"

#include <functional>

namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

class DriverDesk {
public:
    using EmployeeID = company::EmployeeID;

    // `onChanged` may come later, as after an advertisement: it makes sure that whoever shows drivers is still there.
    DriverDesk(ui::CanvasScreenControllerSO& screens, std::function<void()> onChanged)
        : _screens(screens), _onChanged(std::move(onChanged)) {}

    // For his price, or for an advertisement, once the player has said yes.
    void Hire(const company::EmployeeSO& driver) const;
    void Fire(const company::EmployeeSO& driver) const;

    // The next one that is sold; null when the company has all.
    static const company::SlotData* FindNextSlot();
    // Of the headquarters; -1 when no level opens it.
    static int GetRequiredLevel(const company::SlotData& slot);
    static bool IsForSale(const company::SlotData& slot); // the headquarters are large enough
    void BuySlot() const;

    void SkipTime(EmployeeID driver) const; // for an advertisement
    void Collect(EmployeeID driver) const;
    void CallBack(EmployeeID driver) const;

private:
    void TellOfLimit(const company::EmployeeSO& driver) const; // who can't be hired
    void HireForAd(const company::EmployeeSO& driver) const;
    void CelebrateHire(const company::EmployeeSO& driver, const char* method, int cost) const;
    // Or says from when on they can grow. `unlocks` begins the sentence about what that brings.
    void AskForLargerHeadquarters(int requiredLevel, const char* title, const std::string& unlocks) const;
    void PayFor(const company::SlotData& slot) const;

    ui::CanvasScreenControllerSO& _screens;
    std::function<void()> _onChanged;
};

// "Driving, 3h 20m", "Finished" ...
std::string GetDriverStatus(const company::EmployeeSaveItem& driver);
std::string GetTripTime(const company::EmployeeSO& driver); // "13.3h", whatever the way
// For whoever thinks of drivers, or of a bus for them: "4 to 20 hours".
std::string GetTripTimes();

} // namespace menus

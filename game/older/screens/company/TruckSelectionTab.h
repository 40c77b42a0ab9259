#pragma once
// TruckSelectionTab: the first list of the company's buses: the chosen one is that in the yard, and all its parts are
// mended at once. Beside it the trips of hired drivers, whose pay is claimed here, too.

#include "game/garage/record/GarageSaveData.h"
#include "game/older/screens/OlderPage.h"

namespace company {
struct EmployeeSaveItem;
}

namespace older {

class TruckSelectionTab : public OlderPage {
    COMPONENT(TruckSelectionTab, OlderPage)

protected:
    OlderView Describe() const override;
    void Begin() override;
    void OnTab() override { Begin(); }
    void OnCard() override;
    void Act() override;

private:
    void EachFrame(); // trips go on while he looks
    OlderView DescribeBuses() const;
    OlderView DescribeRuns() const;
    garage::GarageSaveData::Bus GetBus() const;      // the chosen one; null for one that he rents
    const company::EmployeeSaveItem* GetRun() const; // null without one

    int _second = 0; // that the paper shows
};

} // namespace older

#pragma once
// BusRepairPopup: asks whether a bus is to be mended, and how it is paid for. For screens outside a ride.

#include <functional>
#include <string>

namespace career {
class ICurrencyResolver;
}
namespace ui {
class CanvasScreenControllerSO;
}

namespace facilities {

struct BusRepairPopup {
    // `trigger` is for reports. `wallet` lives as long as the pop-up may be open.
    static void Open(const std::string& uniqueID, ui::CanvasScreenControllerSO& screens,
                     career::ICurrencyResolver& wallet, const std::function<void()>& onRepaired,
                     const std::string& trigger);
};

} // namespace facilities

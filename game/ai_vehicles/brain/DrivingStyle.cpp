/*
 * Copies the settings that make a driver's style between his full settings and a separate style
 * value, in either direction. One list of field pairs serves both ways, and the function handed to
 * it decides which side is written. Taking down and restoring therefore cover the same fields, and
 * a driver setting that is not in the list keeps its value when a style is applied.
 */
#include "game/ai_vehicles/brain/DrivingStyle.h"

#include <utility>

namespace ai_vehicles {

namespace {

// Calls `copy` for each setting of a style with the driver's and the style's own.
template <class Driver, class Style, class Copy>
void ForEachSetting(Driver& driver, Style& style, Copy copy) {
    copy(driver.CruiseSpeedKMH, style.CruiseSpeedKMH);
    copy(driver.DesiredSpeedRatio, style.DesiredSpeedRatio);
    copy(driver.ObeySpeedLimits, style.ObeySpeedLimits);
    copy(driver.SpeedLimitScale, style.SpeedLimitScale);
    copy(driver.StopGap, style.StopGap);
    copy(driver.EmergencyBrakeDistance, style.EmergencyBrakeDistance);
    copy(driver.OvertakeSpeedRatio, style.OvertakeSpeedRatio);
    copy(driver.LaneChangeCooldown, style.LaneChangeCooldown);
    copy(driver.MinRearTTC, style.MinRearTTC);
    copy(driver.AllowFreeOvertake, style.AllowFreeOvertake);
    copy(driver.AllowFreePassWithDestination, style.AllowFreePassWithDestination);
    copy(driver.PassTargetSpeedRatio, style.PassTargetSpeedRatio);
    copy(driver.JamResolveTime, style.JamResolveTime);
    copy(driver.HornBlockedTime, style.HornBlockedTime);
    copy(driver.PassRetryDelay, style.PassRetryDelay);
}

} // namespace

DrivingStyle DrivingStyle::From(const DriverSettings& driver) {
    DrivingStyle style;
    // The driver is const here and the style is const in ApplyTo, so an assignment the wrong way
    // round does not compile.
    ForEachSetting(driver, style, [](const auto& ofDriver, auto& ofStyle) { ofStyle = ofDriver; });
    return style;
}

void DrivingStyle::ApplyTo(DriverSettings& driver) const {
    ForEachSetting(driver, *this, [](auto& ofDriver, const auto& ofStyle) { ofDriver = ofStyle; });
}

} // namespace ai_vehicles

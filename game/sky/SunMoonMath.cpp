#include "game/sky/SunMoonMath.h"

#include <algorithm>
#include <cmath>

namespace sky {

using engine::Quaternion;
using engine::Vector3;

static constexpr double degree = 0.017453292519943295;

// Its upper edge touches the horizon, as the air bends its light.
static constexpr double sunriseAltitude = -0.833;

double SunMoonMath::SinD(double degrees) { return std::sin(degrees * degree); }

double SunMoonMath::CosD(double degrees) { return std::cos(degrees * degree); }

double SunMoonMath::AsinD(double sine) { return std::asin(std::clamp(sine, -1.0, 1.0)) / degree; }

double SunMoonMath::Atan2D(double y, double x) { return std::atan2(y, x) / degree; }

static double Wrap(double value, double length) {
    const double rest = std::fmod(value, length);
    return rest < 0.0 ? rest + length : rest;
}

double SunMoonMath::Wrap360(double degrees) { return Wrap(degrees, 360.0); }

double SunMoonMath::Wrap180(double degrees) { return Wrap360(degrees + 180.0) - 180.0; }

double SunMoonMath::Wrap24(double hours) { return Wrap(hours, 24.0); }

double SunMoonMath::Wrap01(double share) { return share - std::floor(share); }

double SunMoonMath::JulianDay(int year, int month, int day, double hourUtc) {
    const int a = (14 - month) / 12;
    const int y = year + 4800 - a;
    const int m = month + 12 * a - 3;
    const int number = day + (153 * m + 2) / 5 + 365 * y + y / 4 - y / 100 + y / 400 - 32045;
    return number + (hourUtc - 12.0) / 24.0;
}

double SunMoonMath::DaysSinceJ2000(int year, int month, int day, double localHour, double utcOffsetHours) {
    return JulianDay(year, month, day, localHour - utcOffsetHours) - 2451545.0;
}

double SunMoonMath::LocalSiderealTimeDeg(double days, double longitude) {
    return Wrap360(Wrap360(280.46061837 + 360.98564736629 * days) + longitude);
}

double SunMoonMath::ObliquityDeg(double days) { return 23.439291 - 0.0000003563 * days; }

SunMoonMath::Equatorial SunMoonMath::EclipticToEquatorial(double longitude, double latitude, double obliquity) {
    const double ascension =
        Atan2D(SinD(longitude) * CosD(latitude) * CosD(obliquity) - SinD(latitude) * SinD(obliquity),
               CosD(longitude) * CosD(latitude));
    const double sine = SinD(longitude) * CosD(latitude) * SinD(obliquity) + SinD(latitude) * CosD(obliquity);
    return {Wrap360(ascension), AsinD(sine)};
}

SunMoonMath::Horizontal SunMoonMath::HourAngleToHorizontal(double hourAngle, double declination, double latitude) {
    const double sine = SinD(declination) * SinD(latitude) + CosD(hourAngle) * CosD(declination) * CosD(latitude);
    const double azimuth =
        Atan2D(-SinD(hourAngle) * CosD(declination),
               SinD(declination) * CosD(latitude) - CosD(hourAngle) * CosD(declination) * SinD(latitude));
    return {Wrap360(azimuth), AsinD(sine)};
}

Vector3 SunMoonMath::HorizontalToDirection(Horizontal place, double northYaw) {
    const double level = CosD(place.altitude);
    const double turn = place.azimuth + northYaw;
    return {static_cast<float>(level * SinD(turn)), static_cast<float>(SinD(place.altitude)),
            static_cast<float>(level * CosD(turn))};
}

SunMoonMath::Sun SunMoonMath::SunEquatorial(double days) {
    const double anomaly = Wrap360(357.5291 + 0.98560028 * days);
    const double meanLongitude = Wrap360(280.459 + 0.98564736 * days);
    const double longitude =
        Wrap360(meanLongitude + 1.9148 * SinD(anomaly) + 0.02 * SinD(2.0 * anomaly) + 0.0003 * SinD(3.0 * anomaly));
    return {EclipticToEquatorial(longitude, 0.0, ObliquityDeg(days)), longitude};
}

double SunMoonMath::SunriseHourAngleDeg(double latitude, double declination) {
    const double level = CosD(latitude) * CosD(declination);
    if (std::fabs(level) < 1e-9) { // at a pole
        const double side = latitude > 0.0 ? 1.0 : latitude < 0.0 ? -1.0 : 0.0;
        return SinD(sunriseAltitude) < SinD(declination) * side ? 180.0 : 0.0;
    }
    const double cosine = (SinD(sunriseAltitude) - SinD(latitude) * SinD(declination)) / level;
    return cosine <= -1.0 ? 180.0 : cosine >= 1.0 ? 0.0 : std::acos(cosine) / degree;
}

SunMoonMath::Moon SunMoonMath::MoonEcliptic(double days) {
    const double longitude = Wrap360(218.3165 + 13.17639648 * days);
    const double anomaly = Wrap360(134.9634 + 13.06499295 * days);
    const double fromNode = Wrap360(93.2721 + 13.22935024 * days);
    const double fromSun = Wrap360(297.8502 + 12.19074912 * days);
    const double sunAnomaly = Wrap360(357.5291 + 0.98560028 * days);
    const double m = anomaly, f = fromNode, d2 = 2.0 * fromSun, s = sunAnomaly;
    return {Wrap360(longitude + 6.2888 * SinD(m) + 1.274 * SinD(d2 - m) + 0.6583 * SinD(d2) + 0.2136 * SinD(2.0 * m) -
                    0.1851 * SinD(s) - 0.1143 * SinD(2.0 * f) + 0.0588 * SinD(d2 - 2.0 * m) +
                    0.0572 * SinD(d2 - m - s) + 0.0533 * SinD(d2 + m) + 0.0459 * SinD(d2 - s) + 0.041 * SinD(s - m) -
                    0.0348 * SinD(fromSun) - 0.0305 * SinD(s + m)),
            5.1282 * SinD(f) + 0.2806 * SinD(m + f) + 0.2777 * SinD(m - f) + 0.1732 * SinD(d2 - f) +
                0.0554 * SinD(d2 - m + f) + 0.0463 * SinD(d2 - m - f) + 0.0326 * SinD(d2 + f),
            385000.6 - 20905.4 * CosD(m) - 3699.1 * CosD(d2 - m) - 2955.9 * CosD(d2) - 569.9 * CosD(2.0 * m)};
}

SunMoonMath::Horizontal SunMoonMath::MoonPosition(double days, double latitude, double longitude) {
    constexpr double earthRadius = 6378.14; // km
    const Moon moon = MoonEcliptic(days);
    const Equatorial place = EclipticToEquatorial(moon.longitude, moon.latitude, ObliquityDeg(days));
    Horizontal seen = HourAngleToHorizontal(LocalSiderealTimeDeg(days, longitude) - place.rightAscension,
                                            place.declination, latitude);
    seen.altitude -= AsinD(earthRadius / moon.distance) * CosD(seen.altitude);
    return seen;
}

double SunMoonMath::MoonPhase01(double moonLongitude, double sunLongitude) {
    return Wrap360(moonLongitude - sunLongitude) / 360.0;
}

double SunMoonMath::ApparentSolarTime01(double hourAngle) { return Wrap01((hourAngle + 180.0) / 360.0); }

double SunMoonMath::NormalizedSolarTime01(double hourAngle, double sunriseHourAngle) {
    const double rise = std::clamp(sunriseHourAngle, 2.0, 178.0);
    const double angle = Wrap180(hourAngle);
    if (angle < -rise) {
        return (angle + 180.0) * 0.25 / (180.0 - rise);
    }
    return angle <= rise ? 0.5 + angle * 0.25 / rise : 0.75 + (angle - rise) * 0.25 / (180.0 - rise);
}

Quaternion SunMoonMath::StarRotation(double siderealTime, double latitude, double northYaw) {
    const Vector3 pole = HorizontalToDirection({0.0, latitude}, northYaw);
    const Vector3 spring = HorizontalToDirection(HourAngleToHorizontal(siderealTime, 0.0, latitude), northYaw);
    return Quaternion::LookRotation(spring, pole);
}

} // namespace sky

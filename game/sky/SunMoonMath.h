#pragma once
// SunMoonMath: where sun and moon stand, to a fraction of a degree. All angles are degrees; azimuth counts from north
// over east, 0..360; times are days since noon of 1 January 2000 (UTC).

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"

namespace sky {

struct SunMoonMath {
    struct Equatorial {
        double rightAscension;
        double declination;
    };

    struct Horizontal {
        double azimuth;
        double altitude;
    };

    struct Sun {
        Equatorial place;
        double eclipticLongitude;
    };

    struct Moon {
        double longitude;
        double latitude;
        double distance; // km
    };

    static double SinD(double degrees);
    static double CosD(double degrees);
    static double AsinD(double sine);
    static double Atan2D(double y, double x);
    static double Wrap360(double degrees); // 0..360
    static double Wrap180(double degrees); // -180..180
    static double Wrap24(double hours);
    static double Wrap01(double share);

    static double JulianDay(int year, int month, int day, double hourUtc);
    static double DaysSinceJ2000(int year, int month, int day, double localHour, double utcOffsetHours);
    static double LocalSiderealTimeDeg(double days, double longitude);
    static double ObliquityDeg(double days);
    static Equatorial EclipticToEquatorial(double longitude, double latitude, double obliquity);
    static Horizontal HourAngleToHorizontal(double hourAngle, double declination, double latitude);
    static engine::Vector3 HorizontalToDirection(Horizontal place, double northYaw);

    static Sun SunEquatorial(double days);
    // How far the sun turns from where it rises to noon: 0 when it never rises, 180 when it never sets.
    static double SunriseHourAngleDeg(double latitude, double declination);
    static Moon MoonEcliptic(double days);
    static Horizontal MoonPosition(double days, double latitude, double longitude);
    static double MoonPhase01(double moonLongitude, double sunLongitude); // 0 new, 0.5 full

    // The time of day by the sun, 0..1: midnight is 0, noon 0.5.
    static double ApparentSolarTime01(double hourAngle);
    // As well, but the sun rises at 0.25 and sets at 0.75, however long the day is.
    static double NormalizedSolarTime01(double hourAngle, double sunriseHourAngle);
    // Of the sphere of the stars.
    static engine::Quaternion StarRotation(double siderealTime, double latitude, double northYaw);
};

} // namespace sky

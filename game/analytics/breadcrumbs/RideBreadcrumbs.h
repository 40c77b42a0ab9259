#pragma once
// RideBreadcrumbs: the last eight things that happened on a ride, for the report of one that came to nothing:
// "stuck@310,tow_offer@325".

#include <string>

namespace analytics {

class RideBreadcrumbs {
public:
    static void Reset(); // a ride begins
    static void Push(const std::string& tag);
    // At most 100 characters: the oldest are left out.
    static std::string Snapshot();
};

} // namespace analytics

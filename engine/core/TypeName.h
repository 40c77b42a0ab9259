#pragma once
// The name of a C++ type as people write it, for logs and profiles.

#include <string>
#include <typeinfo>

namespace engine {

// "traffic.GPSController"
std::string GetFullTypeName(const std::type_info& type);
// "GPSController"
std::string GetShortTypeName(const std::type_info& type);

} // namespace engine

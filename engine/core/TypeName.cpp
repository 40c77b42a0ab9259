#include "engine/core/TypeName.h"

#include "engine/core/Text.h"

#include <cxxabi.h>
#include <memory>

namespace engine {

std::string GetFullTypeName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                          std::free);
    return ReplaceAll(readable ? readable.get() : type.name(), "::", ".");
}

std::string GetShortTypeName(const std::type_info& type) {
    const std::string name = GetFullTypeName(type);
    return name.substr(name.rfind('.') + 1); // all of it when there is no dot
}

} // namespace engine

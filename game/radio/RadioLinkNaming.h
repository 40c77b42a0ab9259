#pragma once
// RadioLinkNaming: finds the address of a station in what the player pastes or types, and a name for it.

#include <string>

namespace radio {

class RadioLinkNaming {
public:
    // The first address of a page in a text; none without one.
    static std::string ExtractUrl(const std::string& text);
    // Also "radio.example.org/live", without the beginning.
    static bool TryNormalizeTypedLink(const std::string& text, std::string& link);
    static std::string NameFromUrl(const std::string& address); // empty when it has nothing that could be a name
    // What a station's server calls it, and its page.
    static std::string NameFromIcy(const std::string& name, const std::string& address);
};

} // namespace radio

/*
 * Checks the form of a link before the device gets it, and logs a link that isn't opened. The
 * check looks at the scheme and what directly follows it, not at whether the address exists.
 */
#include "game/foundation/helpers/SafeUrl.h"

#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "game/foundation/logging/GameDebug.h"

namespace foundation {

bool SafeUrl::IsWellFormed(const std::string& url) {
    const std::string lower = engine::ToLower(engine::Trim(url));
    for (const unsigned char c : lower) {
        // The ends are trimmed, so a blank found here is inside the link. As unsigned, bytes above
        // 0x7F don't turn negative and count as control characters.
        if (c <= ' ' || c == 0x7F) {
            return false;
        }
    }
    for (const std::string_view scheme : {"http://", "https://"}) {
        if (lower.starts_with(scheme)) {
            const std::string host = lower.substr(scheme.size());
            // Position 0 means that a separator stands where the host should begin.
            return !host.empty() && host.find_first_of("/?#:@") != 0;
        }
    }
    for (const std::string_view scheme : {"mailto:", "market:"}) {
        if (lower.starts_with(scheme)) {
            return lower.size() > scheme.size();
        }
    }
    return false;
}

bool SafeUrl::Open(const std::string& url) {
    if (!IsWellFormed(url)) {
        GameDebug::LogWarning("[SafeUrl] Not opening malformed link: '" + url + "'");
        return false;
    }
    if (!engine::Device::OpenLink(std::string(engine::Trim(url)))) {
        GameDebug::LogWarning("[SafeUrl] No app could open '" + url + "': there is nothing to open it with");
        return false;
    }
    return true;
}

} // namespace foundation

#pragma once
// SafeUrl: opens links outside the game, but only those that are well formed: pages, mails and store entries.

#include <string>

namespace foundation {

class SafeUrl {
public:
    // False, with a line in the log, when it can't be opened.
    static bool Open(const std::string& url);
    static bool IsWellFormed(const std::string& url); // blanks around it don't matter
};

} // namespace foundation

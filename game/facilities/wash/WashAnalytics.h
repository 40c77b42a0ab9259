#pragma once
// WashAnalytics: reports that the player was offered a wash, and what came of it.

#include <string>

namespace facilities {

class WashAnalytics {
public:
    static void LogPromptShown(float dirt, int cashCost, bool isAdOffered, bool isOwned);
    // `outcome` is "washed", "insufficient_cash", "ad_unavailable" or "closed"; `method` is "cash", "ad" or "none".
    static void LogAction(const std::string& outcome, const std::string& method, int cost, float dirt, bool isOwned);
};

} // namespace facilities

#include "game/analytics/breadcrumbs/RideBreadcrumbs.h"

#include "engine/core/Time.h"

#include <deque>

using engine::Time;

namespace analytics {

static constexpr std::size_t mostTags = 8;
static constexpr std::size_t longestText = 100;

static std::deque<std::string> tags; // with their seconds, the oldest first
static double rideStart = 0.0;       // real seconds

void RideBreadcrumbs::Reset() {
    tags.clear();
    rideStart = Time::GetRealNow();
}

void RideBreadcrumbs::Push(const std::string& tag) {
    tags.push_back(tag + "@" + std::to_string(static_cast<int>(Time::GetRealNow() - rideStart)));
    if (tags.size() > mostTags) {
        tags.pop_front();
    }
}

std::string RideBreadcrumbs::Snapshot() {
    std::string text;
    for (auto tag = tags.rbegin(); tag != tags.rend(); ++tag) {
        const std::string longer = text.empty() ? *tag : *tag + "," + text;
        if (longer.size() > longestText) {
            break;
        }
        text = longer;
    }
    return text;
}

} // namespace analytics

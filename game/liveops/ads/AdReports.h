#pragma once
// AdReports: counts and reports what becomes of advertisements, and lets InterstitialGate hold them back.

namespace liveops {

class AdReports {
public:
    static void Listen(); // at start-up
};

} // namespace liveops

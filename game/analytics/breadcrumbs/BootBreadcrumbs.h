#pragma once
// BootBreadcrumbs: the steps of the start, for the first three starts of each version. The last step stays on the disk,
// so that a start that died half way is told of by the next one.
//
//   BootBreadcrumbs::Start("update_check");
//   BootBreadcrumbs::Done("update_check", {}, true);

#include <string>

namespace analytics {

class BootBreadcrumbs {
public:
    static void ResetStatics(); // each start of the game begins with it

    static void Start(const std::string& step, const std::string& detail = {}) { Mark(step + "_start", detail, true); }
    static void Done(const std::string& step, const std::string& detail, bool ok) { Mark(step + "_done", detail, ok); }
    static void Note(const std::string& step, const std::string& detail = {}) { Mark(step, detail, true); }
    // Never throws: it must not stop the start.
    static void Mark(const std::string& step, const std::string& detail, bool ok);

    // Reports what has gathered, once somebody takes reports.
    static void Flush();
    static void SetBackendReady(bool isReady);
};

} // namespace analytics

#pragma once
// CloudRecords: brings the records of this machine and their copies in the cloud together, so that nothing is lost and
// nothing counts twice. Each copy says which copies of each installation it knows: what this one has seen already
// isn't merged again. Balances are sums of what each installation has added; a bus that was sold anywhere is gone.
// What would take much from the player waits until he has agreed: see Belongings.h.

#include "game/liveops/cloud/CloudFolder.h"

namespace liveops {

class CloudRecords {
public:
    struct Upload {
        std::string name;
        CloudHeader header;
        std::string text;
        std::string author; // for a copy that may not replace those of others, as they aren't merged yet
    };

    struct Result {
        std::vector<Upload> uploads;
        std::string question;    // to the player. Until he agrees to what it says, nothing has changed
        bool hasChanged = false; // a record here
    };

    static const std::vector<std::string>& GetNames();

    // Takes over what others have done if `merges` says so, and says what is to be written. One write changes all
    // records.
    static Result Update(const CloudFolder::Copies& copies, bool merges, const std::string& agreed = {});

    // A lost record of the player begins at nothing. What he had at the last copy is known without the folder, too: to
    // be called before it is read.
    static void RestoreMoney();

    // A record that could not be read and started anew is taken from the cloud as it is there.
    static void FollowLosses();
};

} // namespace liveops

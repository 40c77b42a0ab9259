#pragma once
// BusStuckDiagnostic: tells the log what a bus touches when it is thrown up or gets stuck. On the object of its body.

#include "engine/physics/Body.h"

#include <vector>

namespace devtools {

class BusStuckDiagnostic : public engine::Component {
    COMPONENT(BusStuckDiagnostic, Component)

public:
    static constexpr bool isOnePerObject = true;

    float stuckSpeed = 1.5f;    // m/s over the ground
    float stuckDuration = 0.4f; // seconds
    float upwardSpike = 0.75f;  // m/s that it rises faster from one step to the next
    float logCooldown = 1.0f;   // seconds between reports
    bool alsoLogEveryContact = false;
    FIELDS(stuckSpeed, stuckDuration, upwardSpike, logCooldown, alsoLogEveryContact)

private:
    struct ContactInfo {
        std::string text; // its lines in a report
    };

    void WhenTouched(const engine::Contact& contact) { Note(contact); }
    void WhileTouching(const engine::Contact& contact) { Note(contact); }
    void Note(const engine::Contact& contact);
    void EachPhysicsStep();
    void Report(std::string_view kind, const std::string& headline);

    std::vector<ContactInfo> _contacts; // since the last step
    float _prevVelY = 0.0f;
    double _slowSince = -1.0; // not slow
    double _lastLog = -99.0;
};

} // namespace devtools

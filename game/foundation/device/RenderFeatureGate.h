#pragma once
// RenderFeatureGate: features of the picture that can be switched off from afar, or for single kinds of devices. What
// was fetched is kept, so that it is known at the next start before anything is drawn.

#include <functional>
#include <string>
#include <string_view>

namespace foundation {

class RenderFeatureGate {
public:
    // `otherwise` when nobody has decided.
    static bool Read(std::string_view key, bool otherwise);
    static bool IsWindshieldRainEnabled() { return Read("zel_ff_windshield_rain_enabled", true); }
    // Its graphics card fails at all that wet roads need.
    static bool IsOnCrashingDevice();

    // Before the first scene.
    static void ApplyDrawBatcherFlag();
    static void SetDrawBatcher(bool on);

    // Values have been fetched. `valueOf` gives the text of a key, empty when there is none.
    using Values = std::function<std::string(std::string_view key)>;
    static void ApplyRemote(const Values& valueOf);

    // Tells reports of crashes what device this is.
    static void ReportProfileToCrashReporter(
        const std::function<void(std::string_view key, const std::string& value)>& setKey);

private:
    static void Store(std::string_view key, const Values& valueOf);
};

} // namespace foundation

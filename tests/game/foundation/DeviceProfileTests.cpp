// Rules that tell how single kinds of devices are treated, also when they come from afar.

#include "engine/core/StoredSettings.h"
#include "engine/core/Workers.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureLimits.h"
#include "game/foundation/device/LowRamBudget.h"
#include "game/foundation/device/RenderFeatureGate.h"
#include "tests/game/career/CareerTest.h"

namespace foundation::profiles {
namespace {

constexpr const char* document = R"({
  "revision": "7", "fallback": "plain",
  "profiles": [{"id": "plain"}, {"id": "old", "shader": "LITE", "flags": ["road_lite"]}, {"id": "odd"}],
  "android": [
    {"id": "off", "disabled": true, "profile": "odd"},
    {"id": "weak", "family": "adreno", "modelMax": 700, "osMax": 30, "profile": "old"},
    {"id": "broken pattern", "gpu": "(TM", "osMin": 29, "profile": "odd"}],
  "overlays": {"android": [{"soc": "MT67", "flags": ["Road_Lite", "low_ram_budget"]}]}})";

class DeviceProfile : public career::CareerTest {
protected:
    ~DeviceProfile() override {
        DeviceProfiles::SimulatedFacts.reset();
        DeviceProfiles::ResetStatics();
    }

    static DeviceFacts MakePhone(const char* card, int osVersion = 0, const char* soc = "") {
        DeviceFacts facts;
        facts.platform = DevicePlatform::Android;
        facts.gpuName = card;
        facts.ParseGpu();
        facts.osVersion = osVersion;
        facts.soc = soc;
        return facts;
    }

    static const DeviceProfileResult& Start() {
        DeviceProfiles::ResetStatics();
        return DeviceProfiles::GetCurrent();
    }
};

TEST_F(DeviceProfile, IsThatOfTheFirstRuleThatMatches) {
    DeviceRuleSet rules;
    std::string error;
    ASSERT_TRUE(DeviceRuleSet::TryParse(document, rules, error)) << error;
    const struct {
        DeviceFacts facts;
        const char* profile;
        const char* rule;
    } phones[] = {{MakePhone("Adreno (TM) 610"), "old", "weak"}, // nobody knows its system
                  {MakePhone("Adreno (TM) 610", 31), "odd", "broken pattern"},
                  {MakePhone("Adreno (TM)", 28), "plain", "none"}, // nor its model
                  {MakePhone("Mali-G52", 33), "plain", "none"},
                  {DeviceFacts(), "plain", "none"}};
    for (const auto& [facts, profile, rule] : phones) {
        const DeviceProfileResult result = DeviceProfiles::Resolve(facts, rules, RuleSource::Remote);
        EXPECT_EQ(result.Profile.id, profile) << facts.ToString();
        EXPECT_EQ(result.RuleId, rule) << facts.ToString();
    }
    const DeviceProfileResult result =
        DeviceProfiles::Resolve(MakePhone("Adreno 506", 0, "MT6765"), rules, RuleSource::Remote,
                                {.extraFlags = DeviceProfiles::ParseFlags("a, b;b")});
    EXPECT_EQ(result.Profile.flags, (std::vector<std::string>{"road_lite", "low_ram_budget", "a", "b"}));
    EXPECT_EQ(result.Overlays, (std::vector<std::string>{"overlay", "pref-flags"}));
}

TEST_F(DeviceProfile, ComesFromAfarFromTheNextStartOn) {
    DeviceProfiles::SimulatedFacts = MakePhone("Adreno (TM) 610");
    EXPECT_EQ(Start().Source, RuleSource::BuiltIn);
    EXPECT_TRUE(DeviceProfiles::StoreRemoteRules(document));
    EXPECT_EQ(DeviceProfiles::GetCurrent().Source, RuleSource::BuiltIn);
    EXPECT_EQ(Start().Revision, "7");
    EXPECT_TRUE(RenderFeatureGate::IsOnCrashingDevice());
    for (const char* nonsense : {"{", R"({"schema": 2})", R"({"profiles": [{"id": "a"}]})",
                                 R"({"profiles": [{"id": "default"}], "ios": [{"profile": "b"}]})"}) {
        EXPECT_FALSE(DeviceProfiles::StoreRemoteRules(nonsense)) << nonsense;
        EXPECT_EQ(Start().Revision, "7") << "the last good ones stay";
    }
    DeviceProfiles::StoreRemoteRules(" {} ");
    EXPECT_EQ(Start().Source, RuleSource::BuiltIn);
}

TEST_F(DeviceProfile, SwitchesFeaturesFromAfarUntilNobodySaysSo) {
    const auto fetch = [](std::string value) {
        RenderFeatureGate::ApplyRemote([&](std::string_view key) { return key.starts_with("zel_ff") ? value : ""; });
        return RenderFeatureGate::IsWindshieldRainEnabled();
    };
    EXPECT_FALSE(fetch(" False "));
    EXPECT_TRUE(fetch("0"));
    EXPECT_FALSE(fetch("false"));
    EXPECT_TRUE(fetch(""));
}

TEST_F(DeviceProfile, MakesPicturesAndThreadsFewerOnSmallMachines) {
    const engine::TextureLimits before = engine::TextureLimits::Get();
    const int workers = engine::GetWorkerCount();
    DeviceProfileResult device;
    EXPECT_FALSE(LowRamBudget::Apply(device));
    device.Profile.flags = {"tex_mip_limit_1",   "TEX_MIP_LIMIT_2",   "tex_mip_limit_4",  "tex_mip_limit_-1",
                            "stream_budget_256", "stream_budget_200", "stream_budget_16", "low_ram_budget"};
    EXPECT_TRUE(LowRamBudget::Apply(device));
    EXPECT_EQ(LowRamBudget::ReadCurrent().StreamingMemoryMB, 200.0f);
    EXPECT_EQ(engine::GetWorkerCount(), std::min(workers, 2));
    std::atomic<int> sum{0};
    engine::ParallelFor(100, 1, [&](std::size_t first, std::size_t) { sum += static_cast<int>(first); });
    EXPECT_EQ(sum, 4950);
    const engine::Picture picture = engine::Picture::Filled(256, 64, engine::Color::White());
    EXPECT_EQ(engine::Texture::FromPicture(picture)->GetWidth(), 128) << "no smaller than 32 pixels";
    EXPECT_EQ(engine::Texture::FromPicture(picture, {.hasMips = false})->GetWidth(), 256) << "of the interface";
    engine::TextureLimits::Get() = before;
    engine::SetWorkerCount(workers);
}

} // namespace
} // namespace foundation::profiles

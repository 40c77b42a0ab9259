// What the performance analyzer says of frames whose truth is known.

#include "engine/core/Console.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/devtools/analyzer/PerfMonitor.h"
#include "game/devtools/analyzer/PerfSceneCensus.h"
#include "game/devtools/analyzer/PerfSessionRecorder.h"
#include "tests/game/career/CareerTest.h"

#include <algorithm>
#include <fstream>

namespace devtools {
namespace {

using namespace engine;

class Analyzer : public career::CareerTest {
protected:
    static PerfSample MakeFrame(float milliseconds, float draws = PerfSample::Missing) {
        PerfSample sample;
        sample.frameMs = milliseconds;
        sample.drawCalls = draws;
        return sample;
    }

    static std::vector<std::string> ReadLines(const std::filesystem::path& file) {
        std::vector<std::string> lines = Split(Files::Read(file).value_or(""), '\n');
        EXPECT_EQ(lines.back(), "") << "the last line ends, too";
        lines.pop_back();
        return lines;
    }

    static std::ptrdiff_t CountRows(const std::vector<std::string>& lines) {
        return std::ranges::count_if(lines, [](const std::string& line) { return std::isdigit(line.front()) != 0; });
    }
};

TEST_F(Analyzer, SaysWhatAFrameWaitsFor) {
    PerfTierBudget thirty; // frames a second
    PerfTierBudget sixty{.targetFps = 60};
    const struct {
        float main, wait, render, gpu, frame;
        const PerfTierBudget& tier;
        bool isSuspect;
        PerfBound bound;
        float confidence;
        const char* says;
    } cases[] = {
        {26, 20, 14, 9, 33.3f, thirty, false, PerfBound::PresentLimited, 1, "Roughly 58% of the frame is idle"},
        {30, -1, 28, -1, 40, thirty, false, PerfBound::Mixed, 0.35f, "within 12% of each other (30.0 ms vs 28.0 ms)"},
        {30, -1, 20, -1, 40, thirty, false, PerfBound::CpuMain, 0.833f, "33.3 ms budget — 20% over"},
        {20, -1, 10, 50, 25, sixty, true, PerfBound::CpuMain, 1, "GPU (not measured)"},
        {-1, -1, -1, 30, 33, thirty, false, PerfBound::Gpu, 0.5f, "The GPU takes 30.0 ms"},
        {-1, -1, -1, 30, 33, thirty, true, PerfBound::Unknown, 0, "unavailable"},
    };
    for (const auto& expected : cases) {
        PerfSample sample = MakeFrame(expected.frame);
        sample.cpuMainMs = expected.main;
        sample.cpuPresentWaitMs = expected.wait;
        sample.cpuRenderMs = expected.render;
        sample.gpuMs = expected.gpu;
        const BoundResult result = BoundAnalyzer::Analyze(sample, &expected.tier, expected.isSuspect);
        EXPECT_EQ(result.bound, expected.bound) << expected.says;
        EXPECT_NEAR(result.confidence, expected.confidence, 0.01f) << expected.says;
        EXPECT_NE(result.detail.find(expected.says), std::string::npos) << result.detail;
        EXPECT_EQ(result.gpuMs, expected.gpu);
    }
}

TEST_F(Analyzer, KnowsTheSlowestFramesAndFramesOfTwoKinds) {
    PerfHistory history(300);
    for (int i = 0; i < 250; ++i) {
        history.Add(MakeFrame(i == 7 ? 100 : i == 90 ? 60 : 10, i % 2 == 0 ? 100 : 207));
    }
    EXPECT_FLOAT_EQ(history.OnePercentLowFps(250), 1000.0f / 80) << "the slowest two";
    EXPECT_FLOAT_EQ(history.OnePercentLowFps(165), 1000.0f / 60) << "the slowest of the newest";
    EXPECT_EQ(history.GetItem(7).frameMs, 100);
    EXPECT_EQ(history.GetItem(250).frameMs, PerfSample::Missing);
    EXPECT_FALSE(history.Aggregate(PerfField::GpuMs, 250).IsValid());

    const PerfModeSplit split = history.DetectModes(PerfField::DrawCalls, 200);
    EXPECT_TRUE(split.detected);
    EXPECT_EQ(split.lowCount, 100);
    EXPECT_FLOAT_EQ(split.threshold, 153.5f);
    EXPECT_EQ(split.GetMultiple(), 2);
    EXPECT_FLOAT_EQ(history.LowModeRenderMeans(200, split).drawCalls, 100);
    EXPECT_FALSE(history.DetectModes(PerfField::DrawCalls, 23).detected) << "too few to tell";

    PerfHistory small(3);
    for (int i = 0; i < 20; ++i) {
        small.Add(MakeFrame(static_cast<float>(i)));
    }
    EXPECT_EQ(small.GetCount(), 8);
    EXPECT_EQ(small.GetItem(0).frameMs, 12);
    EXPECT_EQ(small.Aggregate(PerfField::FrameMs, 2).p50, 18.5f);
}

TEST_F(Analyzer, GradesByTheDevice) {
    const DeviceFacts real = Device::Get();
    const struct {
        int memory, processors;
        DeviceTier tier;
    } devices[] = {
        {3000, 8, DeviceTier::Low}, {4096, 4, DeviceTier::Low}, {4096, 6, DeviceTier::Mid}, {0, 1, DeviceTier::Mid}};
    for (const auto& device : devices) {
        DeviceFacts facts = real;
        facts.memoryMegabytes = device.memory;
        facts.processorCount = device.processors;
        Device::Override(facts);
        EXPECT_EQ(PerfBudget::DetectTier(), device.tier) << device.memory;
    }
    Device::Override(real);
    const PerfThreshold threshold{90, 160};
    EXPECT_EQ(threshold.Grade(90), PerfSeverity::Warning);
    EXPECT_EQ(threshold.Grade(160), PerfSeverity::Critical);
    EXPECT_EQ(threshold.Grade(PerfSample::Missing), PerfSeverity::Info);
    EXPECT_EQ(PerfThreshold{}.Grade(1e9f), PerfSeverity::Info) << "switched off";
}

TEST_F(Analyzer, DoesNotTrustAGraphicsCardThatTakesLongerThanItsFrames) {
    FrameTimingSource source;
    const auto measure = [&source](int count, double card) {
        for (int i = 0; i < count; ++i) {
            PerfSample sample = MakeFrame(10);
            source.Fill(sample, FrameTimings{.main = 9, .graphicsCard = card});
            EXPECT_EQ(sample.gpuMs, card > 0 ? static_cast<float>(card) : PerfSample::Missing);
        }
    };
    for (int i = 0; i < 120; ++i) {
        EXPECT_FALSE(source.IsLikelyDisabled());
        PerfSample sample;
        source.Fill(sample, std::nullopt);
    }
    EXPECT_TRUE(source.IsLikelyDisabled());
    measure(50, 0); // no answer: doesn't count
    measure(120, 13);
    measure(120, 5);
    EXPECT_FALSE(source.IsGpuTimingSuspect());
    measure(121, 13);
    EXPECT_FALSE(source.IsGpuTimingSuspect()) << "not before it has seen enough";
    measure(119, 5);
    EXPECT_TRUE(source.IsGpuTimingSuspect());
}

TEST_F(Analyzer, LeavesOutTheFirstFramesAfterEachStart) {
    PerfCollector collector(100);
    int changes = 0;
    collector.InsightsChanged.Add([&changes] { ++changes; });
    const auto tick = [&collector](int count) {
        for (int i = 0; i < count; ++i) {
            collector.Tick(0.02f);
        }
    };
    tick(10);
    EXPECT_FLOAT_EQ(collector.GetLatest().frameMs, 20);
    EXPECT_GT(collector.GetLatest().systemUsedMB, 1);
    EXPECT_EQ(collector.GetSampleCount(), 0);
    tick(25);
    EXPECT_EQ(collector.GetSampleCount(), 25);
    EXPECT_FLOAT_EQ(collector.GetSmoothed().fps, 50);
    EXPECT_EQ(collector.GetSmoothed().drawCalls, PerfSample::Missing) << "nothing is drawn here";
    EXPECT_EQ(changes, 1);
    collector.Dispose();
    tick(11);
    EXPECT_EQ(collector.GetSampleCount(), 26);
}

TEST_F(Analyzer, NamesTheWorstFirst) {
    PerfTierBudget tier;
    PerfSample sample = MakeFrame(20);
    sample.batches = 495;       // 0.9 of what is critical
    sample.triangles = 540'000; // 0.6
    sample.textureMB = 700;     // beyond it
    sample.shadowCasters = 301;
    PerfHistory history(1800);
    for (int i = 0; i < 599; ++i) {
        history.Add(MakeFrame(i < 300 ? 10 : 15));
    }
    InsightEngine engine;
    const PerfCapabilities all{.renderCounters = true, .frameTimings = true};
    const auto rebuild = [&] { return engine.Rebuild(sample, &history, &tier, {}, all, {}, {}); };
    const auto getTitles = [&engine] {
        std::vector<std::string> titles;
        for (const PerfInsight& insight : engine.GetInsights()) {
            if (insight.severity != PerfSeverity::Info) {
                titles.push_back(insight.title);
            }
        }
        return titles;
    };
    EXPECT_TRUE(rebuild());
    EXPECT_EQ(getTitles(), (std::vector<std::string>{"Texture memory  700 MB", "Batches  495", "Triangles  540k",
                                                     "Shadow casters  301"}));
    EXPECT_EQ(engine.GetCriticalCount(), 1);
    EXPECT_EQ(engine.GetWarningCount(), 3);

    history.Add(MakeFrame(15));
    EXPECT_FALSE(rebuild()) << "the frame says the same";
    sample.frameMs = 21;
    EXPECT_TRUE(rebuild());
    EXPECT_EQ(getTitles()[1], "Sustained-load drop  50% slower") << "critical, too, and without a meter";
}

TEST_F(Analyzer, WritesARowForEachFrameAndWhereTheSceneChanged) {
    PerfCollector collector(8);
    PerfSessionRecorder recorder;
    recorder.Source = &collector;
    PerfSample sample = MakeFrame(16.66666f);
    sample.frame = 5;
    sample.gpuMs = 4;
    sample.totalUsedMB = 60;
    recorder.Write(sample);
    EXPECT_EQ(recorder.GetRowCount(), 0) << "not yet";
    ASSERT_TRUE(recorder.Start("Main Menu/2"));
    const std::filesystem::path file = recorder.GetCurrentPath();
    EXPECT_TRUE(file.filename().string().starts_with("perf-Main-Menu-2-"));
    for (int i = 0; i < 70; ++i) {
        recorder.Write(sample);
    }
    EXPECT_EQ(CountRows(ReadLines(file)), 64) << "all at once";
    const std::string before = Scenes::GetActive().GetName();
    Scenes::Register({.buildIndex = 9901, .name = "Analyzed", .build = [](Scene&) {}});
    Scenes::Load(9901);
    World::Step();
    World::Step();
    for (int i = 0; i < 30; ++i) {
        recorder.Write(sample);
    }
    recorder.AutoCensus = false;
    ASSERT_TRUE(recorder.Start("")) << "ends the other one";

    const std::vector<std::string> lines = ReadLines(file);
    EXPECT_EQ(CountRows(lines), 100);
    const auto change = std::ranges::find(lines, "# scene changed at row 70: '" + before + "' -> 'Analyzed'");
    ASSERT_NE(change, lines.end());
    EXPECT_EQ(CountRows({lines.begin(), change}), 70);
    EXPECT_EQ(*(change - 1), "5,0,16.667,,,,,4,,,,,,,60,,,,,,,");
    const std::string census = (change + 1)->substr(std::string("# census=").size());
    EXPECT_TRUE(std::filesystem::exists(file.parent_path() / census)) << *(change + 1);
    EXPECT_EQ(lines[lines.size() - 3], "# --- session end: 100 rows ---");
    EXPECT_TRUE(recorder.GetCurrentPath().filename().string().starts_with("perf-session-"));
}

// The panel, as one looks at it and presses its buttons.
class AnalyzerPanel : public Analyzer {
protected:
    AnalyzerPanel() {
        Window::SetSize(1280, 720);
        Start();
    }

    static void Start() {
        PerfMonitor::Bootstrap();
        World::StepFor(1);
    }
    static PerfMonitor& GetMonitor() { return *PerfMonitor::GetInstance(); }
    static ImmediateGui& GetGui() { return *GetMonitor().GetComponent<ImmediateGui>(); }
    static bool Says(std::string_view text) { return GetGui().IsEnabled() && GetGui().Find(text); }

    static PerfHudMode PressKey() {
        Input::InjectKey(Key::F2, true);
        World::Step();
        Input::InjectKey(Key::F2, false);
        World::Step();
        return GetMonitor().GetMode();
    }
    static void Tap(std::string_view text) {
        const std::optional<GuiRect> place = GetGui().Find(text);
        ASSERT_TRUE(place) << text;
        const float scale = GetGui().GetScale();
        Input::InjectTap({(place->x + place->width / 2) * scale, 720 - (place->y + place->height / 2) * scale});
        World::StepFor(0.3);
    }
    static int TapCorner(int taps, double pause) {
        for (int i = 0; i < taps; ++i) {
            Input::InjectTap({1270, 710});
            World::StepFor(pause);
        }
        return static_cast<int>(GetMonitor().GetMode());
    }
};

TEST_F(AnalyzerPanel, IsShownByAKeyOrFingersAndStaysForTheNextStart) {
    EXPECT_FALSE(GetGui().IsEnabled());
    EXPECT_EQ(PressKey(), PerfHudMode::Compact);
    EXPECT_TRUE(Says("16.7 ms"));
    Tap("16.7 ms");
    EXPECT_TRUE(Says("PERFORMANCE ANALYZER"));
    for (const char* scale : {"1.2", "1.4", "1.6", "0.8"}) {
        Tap("A±");
        EXPECT_EQ(FormatNumber(GetMonitor().GetHudScale(), "0.0"), scale);
    }
    GetMonitor().SetHudScale(5);
    EXPECT_EQ(GetMonitor().GetHudScale(), 3);
    GetMonitor().SetHudScale(1);

    World::Clear();
    Start();
    EXPECT_TRUE(Says("PERFORMANCE ANALYZER"));
    EXPECT_EQ(PressKey(), PerfHudMode::Hidden);

    EXPECT_EQ(TapCorner(5, 0.6), 0) << "too slow";
    EXPECT_EQ(TapCorner(5, 0.2), 1);
    World::StepFor(1);
    TapCorner(2, 0.2);
    Input::InjectTap({640, 360}); // elsewhere
    World::StepFor(0.2);
    EXPECT_EQ(TapCorner(4, 0.1), 1);
    for (int finger = 0; finger < 3; ++finger) {
        Input::InjectTouch(finger, TouchPhase::Began, {600, 300});
    }
    World::Step();
    EXPECT_EQ(GetMonitor().GetMode(), PerfHudMode::Full);
}

TEST_F(AnalyzerPanel, ShowsWhatWasMeasured) {
    GetMonitor().SetMode(PerfHudMode::Full);
    for (int i = 0; i < 40; ++i) { // a slow frame after every three
        World::Step(i % 4 == 3 ? 0.05 : 0.01);
    }
    World::Step(0.25); // long enough for new texts
    PerfHistory& history = GetMonitor().GetCollector().GetHistory();
    EXPECT_TRUE(Says(FormatNumber(history.AverageFps(history.GetCount()), "0") + " FPS"));
    EXPECT_TRUE(Says("4 FPS")) << "the slowest";
    EXPECT_TRUE(Says(BoundAnalyzer::Ms(GetMonitor().GetCollector().GetBound().cpuMainBusyMs)));
    EXPECT_GT(GetMonitor().GetCollector().GetSelfCostMs(), 0);

    Tap("Memory");
    EXPECT_TRUE(Says("Process total"));
    EXPECT_TRUE(Says(FormatNumber(GetMonitor().GetCollector().GetSmoothed().systemUsedMB, "0") + " MB"));
    Tap("Insights");
    EXPECT_TRUE(Says(GetMonitor().GetCollector().GetInsights().GetInsights().front().title));
    Tap("✕");
    EXPECT_EQ(GetMonitor().GetMode(), PerfHudMode::Hidden);
}

TEST_F(AnalyzerPanel, RecordsForAsLongAsAsked) {
    std::string file;
    EXPECT_FALSE(Console::Run("perf.record soon", file));
    ASSERT_TRUE(Console::Run("perf.record 1 Ride", file));
    World::StepFor(2);
    EXPECT_NEAR(static_cast<double>(CountRows(ReadLines(file))), 60, 1);

    GetMonitor().SetMode(PerfHudMode::Full);
    World::Step();
    World::Step();
    Tap("● REC");
    EXPECT_TRUE(GetMonitor().GetRecorder().IsRecording());
    World::StepFor(5);
    Tap("■");
    EXPECT_FALSE(GetMonitor().GetRecorder().IsRecording());
    EXPECT_GT(CountRows(ReadLines(GetMonitor().GetRecorder().GetCurrentPath())), 300);
}

TEST_F(Analyzer, DrawsTheHighestOfWhatSharesAColumn) {
    PerfHistory history(100);
    for (int i = 0; i < 32; ++i) {
        history.Add(MakeFrame(i == 9 ? 30 : i >= 30 ? PerfSample::Missing : 10));
    }
    EXPECT_EQ(PerfGraph::AutoMax(history, PerfField::FrameMs, 32, 25), 50) << "the next round number";
    EXPECT_EQ(PerfGraph::AutoMax(history, PerfField::GpuMs, 32, 0.6f), 1);
    PerfGraph graph(10, 31);
    EXPECT_EQ(graph.GetPicture().width, 16) << "no smaller one";
    graph.Begin(30);
    graph.AddSeries(history, PerfField::FrameMs, Color::White(), 32, 0.5f, 1);
    graph.AddThreshold(20, Color::FromHex(0xFF0000), true);
    graph.AddThreshold(31, Color::FromHex(0xFF0000), true); // above all
    const auto alphaAt = [&](int x, int y) { return RoundToInt(graph.GetPicture().GetPixel(x, y).a * 100); };
    const struct {
        int x, y, alpha;
    } pixels[] = {{0, 10, 100}, {0, 9, 50}, {0, 11, 0},   {4, 30, 100},
                  {4, 29, 50},  {15, 0, 0}, {1, 20, 100}, {5, 20, 0}};
    for (const auto& [x, y, alpha] : pixels) {
        EXPECT_EQ(alphaAt(x, y), alpha) << x << " " << y;
    }
}

TEST_F(Analyzer, SaysWhenATableCanNotBeWritten) {
    std::filesystem::create_directories(Files::GetDataFolder());
    std::ofstream(PerfSessionRecorder::GetSessionFolder()) << "a file is in the way";
    const LogRecorder log;
    PerfSessionRecorder recorder;
    EXPECT_FALSE(recorder.Start("Ride"));
    EXPECT_FALSE(recorder.IsRecording());
    EXPECT_TRUE(log.Contains("Could not start a recording: "));
    EXPECT_TRUE(PerfSceneCensus::WriteReport().empty());
}

TEST_F(Analyzer, CountsWhatASceneHasToDraw) {
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    MeshData data;
    data.AddBox({}, Vector3::One());
    const std::shared_ptr<Mesh> box = Mesh::Create(std::move(data), "Box");
    const std::shared_ptr<Material> paint = Material::Create("lit", "Paint");
    const auto add = [&](Vector3 place, ShadowCasting shadows = ShadowCasting::On) -> MeshRenderer& {
        MeshRenderer& renderer = SceneObject::Create("Thing").AddComponent<MeshRenderer>();
        renderer.GetObject().SetPosition(place);
        renderer.SetMesh(box, paint);
        renderer.shadowCasting = shadows;
        return renderer;
    };
    add({0, 0, 10});
    add({0, 0, 20}).materials = {paint, paint};
    add({0, 0, 30}).GetOverrides().SetFloat("_Any", 1);
    add({0, 0, -10}); // behind the camera
    add({0, 0, -10}, ShadowCasting::ShadowsOnly);
    add({1, 0, 10}, ShadowCasting::ShadowsOnly);

    const CensusResult census = PerfSceneCensus::Analyze(&camera);
    EXPECT_EQ(census.totalRenderers, 6);
    EXPECT_EQ(census.visibleRenderers, 3);
    EXPECT_EQ(census.visibleSubmeshes, 4);
    EXPECT_EQ(census.shadowOnlyRenderers, 1);
    ASSERT_EQ(census.materials.size(), 1u);
    EXPECT_EQ(census.materials[0].submeshes, 7);
    EXPECT_EQ(census.materials[0].renderers, 6);
    EXPECT_EQ(census.materials[0].visible, 4);
    EXPECT_EQ(census.materials[0].exampleObjects, std::vector<std::string>{"Thing"});
    EXPECT_EQ(census.CollapsibleByMeshAndMaterial(), 2) << "the second slot stands alone";
    ASSERT_EQ(census.layers.size(), 1u);
    EXPECT_FLOAT_EQ(census.layers[0].p50, 20);

    const std::string report = census.ToReport();
    for (const char* line :
         {"camera=Eye\n", "\n  submeshes in view   4   <- rough floor for draw submissions\n",
          "\n        4       3       1        10m      20m      28m       30m  Default\n",
          "\n         4  ON          Paint  [lit]  (overrides on 1 of 4)\n", "\n            at: Thing\n"}) {
        EXPECT_NE(report.find(line), std::string::npos) << line << report;
    }
    camera.GetObject().Destroy();
    World::Step();
    const CensusResult all = PerfSceneCensus::Analyze();
    EXPECT_EQ(all.visibleRenderers, 4) << "without a camera all are seen";
    EXPECT_NE(all.ToReport().find("camera=none (no frustum cull)\n"), std::string::npos);
}

TEST_F(Analyzer, KnowsShadersThatNobodyCanDrawWith) {
    const struct {
        std::vector<std::string> passes;
        bool cannotRender;
    } cases[] = {{{"ForwardBase", "ShadowCaster"}, true},
                 {{"ForwardBase", ""}, false},
                 {{"PipelineForward", "ForwardBase"}, false},
                 {{}, false}};
    for (const auto& [passes, cannotRender] : cases) {
        CensusShader shader;
        PerfSceneCensus::ClassifyShader(shader, passes);
        EXPECT_EQ(shader.cannotRender, cannotRender) << shader.lightModes;
    }
}

} // namespace
} // namespace devtools

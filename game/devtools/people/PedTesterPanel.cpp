// The page on which one lets somebody of the street do things, and has all of them checked.

#include "engine/core/Format.h"
#include "game/devtools/analyzer/PerfPanels.h"
#include "game/devtools/people/PedActionTests.h"
#include "game/devtools/people/PedestrianSystemTester.h"
#include "game/devtools/testground/TestGround.h"

using namespace engine;

namespace devtools {

namespace {

// A single panel over the crowd of a PedestrianSystemTester: buttons for the crowd, one button for
// each action test, and the results of the self-test. The panel keeps nothing but the tester and
// its own height; selection, last outcome and results are asked of the tester in each drawing. The
// three parts share one layout and move it downwards, so their order in Draw is their order on the
// screen.
class PedTesterPanel : public Component {
    COMPONENT(PedTesterPanel, Component)

public:
    using RequiredComponents = ComponentList<ImmediateGui, PedestrianSystemTester>;

private:
    void WhenStarted() {
        // The tester has to be there first, as the crowd is reached through it. Five people are
        // spawned before following is switched over.
        _tester = GetComponent<PedestrianSystemTester>();
        _tester->GetCrowd().Spawn(5);
        _tester->ToggleFollow();
        GetComponent<ImmediateGui>()->OnDraw.Add(this, &PedTesterPanel::Draw);
    }

    void Draw(ImmediateGui& gui);
    void DrawCrowd(ImmediateGui& gui, PerfLayout& layout);
    void DrawActions(ImmediateGui& gui, PerfLayout& layout);
    void DrawResults(ImmediateGui& gui, PerfLayout& layout);

    // Made at run time.
    Ref<PedestrianSystemTester> _tester;
    float _end = 0.0f; // of what is on it, in the last frame
};

COMPONENT_CODE(PedTesterPanel)

const TestPages pages = {
    {"people", TestBase::Footpaths, "somebody of the street does what one tells him, and is checked",
     &AddTester<PedTesterPanel>},
};

void PedTesterPanel::Draw(ImmediateGui& gui) {
    gui.SetScale(PerfSkin::FitToScreen());
    const GuiRect area = gui.GetSafeArea();
    // The background comes before the content, so its height is the one found in the last drawing;
    // the panel takes on its proper size from the second drawing on.
    const GuiRect panel{area.x + 6, area.y + 6, 360, _end - area.y};
    gui.Fill(panel, PerfSkin::Backdrop, 12);
    gui.Outline(panel, PerfSkin::Line, 1, 12);
    PerfLayout layout(panel, 10);
    DrawCrowd(gui, layout);
    DrawActions(gui, layout);
    DrawResults(gui, layout);
    _end = layout.y;
}

void PedTesterPanel::DrawCrowd(ImmediateGui& gui, PerfLayout& layout) {
    TestCrowd& crowd = _tester->GetCrowd();
    // Person and index are read once, before the buttons. A button that changes the selection acts
    // at once, but the heading shows it only in the next drawing.
    const TestCrowd::Ped ped = crowd.GetSelectedPed();
    const int index = crowd.GetSelectedIndex();
    PerfPanels::InfoRow(gui, layout.Row(18, 4), Format("PERSON {0} OF {1}", index + 1, crowd.GetCount()),
                        ped ? ped->GetCurrentActionId() : "—");
    GuiRect row = layout.Row(22, 4);
    // Holds the row by reference, so once row is set anew below, the same places 0 to 4 lie on the
    // second line.
    const auto press = [&](int place, std::string_view label, bool isOn = false) {
        return PerfSkin::FlatButton(gui, PerfLayout::Cell(row, place, 5), label, isOn);
    };
    if (press(0, "‹")) {
        crowd.SetSelectedIndex(index - 1);
    }
    if (press(1, "›")) {
        crowd.SetSelectedIndex(index + 1);
    }
    if (press(2, "+1")) {
        crowd.Spawn();
    }
    if (press(3, "+10")) {
        crowd.Spawn(10);
    }
    if (press(4, "None")) {
        crowd.DespawnAll();
    }
    row = layout.Row(22, 10);
    if (press(0, "Follow", _tester->IsFollowing())) {
        _tester->ToggleFollow();
    }
    // The button is asked first and the person second; the other way round the button would vanish
    // whenever nobody is selected.
    if (press(1, "Send off") && ped) {
        _tester->SendToRandom(*ped);
    }
    if (press(2, "Remove") && ped) {
        // Needs somebody as well, and like the button above it does nothing when pressed without
        // him.
        crowd.Despawn(ped);
    }
    if (press(3, "All walk")) {
        _tester->WanderAll();
    }
    if (press(4, "All stop")) {
        _tester->StopAll();
    }
}

void PedTesterPanel::DrawActions(ImmediateGui& gui, PerfLayout& layout) {
    constexpr int columns = 4;
    const std::span<const PedActionTest> tests = GetPedActionTests();
    // The heading also carries what the tester says of the last forced action.
    PerfPanels::SectionHeader(gui, layout.Row(16, 6), "LET HIM", _tester->GetLastForce());
    GuiRect row;
    for (int i = 0; i < static_cast<int>(tests.size()); ++i) {
        row = i % columns == 0 ? layout.Row(20, 4) : row;
        // Turns "ped_idle" into "idle". An id shorter than four characters would make substr
        // throw.
        const std::string_view name = std::string_view(tests[static_cast<std::size_t>(i)].id).substr(4); // "ped_"
        if (PerfSkin::FlatButton(gui, PerfLayout::Cell(row, i % columns, columns), name)) {
            // The place in the table stands for the test, so the tester has to look it up in the
            // same table.
            _tester->ForceSelected(i);
        }
    }
}

void PedTesterPanel::DrawResults(ImmediateGui& gui, PerfLayout& layout) {
    layout.y += 6;
    if (PerfSkin::FlatButton(gui, layout.Row(24, 8), "Check all that makes him live", _tester->IsTestRunning())) {
        _tester->StartSelfTest();
    }
    // The results are read in each drawing, so the list follows whatever the tester holds at that
    // moment.
    for (const PedestrianSystemTester::Result& result : _tester->GetResults()) {
        const GuiRect row = layout.Row(15, 0);
        const Color color = result.pass ? PerfSkin::Good : PerfSkin::Bad;
        gui.Fill({row.x, row.y + 5, 6, 6}, color, 3);
        // The detail is measured first and gets its place at the right edge; the name has what is
        // left after the dot. In a row of 340 with a detail of 56, the detail takes 60 and the
        // name 340 - 12 - 60 = 268.
        const float detail = gui.Measure(result.detail, PerfSkin::Small).x + 4;
        gui.Text({row.x + 12, row.y, row.width - 12 - detail, row.height}, result.name, PerfSkin::Small,
                 result.pass ? PerfSkin::TextMid : color);
        gui.Text({row.GetRight() - detail, row.y, detail, row.height}, result.detail, PerfSkin::Mono,
                 PerfSkin::TextDim);
    }
}

} // namespace

} // namespace devtools

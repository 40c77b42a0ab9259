// PedTestGround: what people of the street feel and notice, and what they do when that changes. F brings somebody, X
// removes the selected one, C all, and Tab selects the next.

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "game/devtools/analyzer/PerfPanels.h"
#include "game/devtools/people/PedestrianSystemTester.h"
#include "game/devtools/testground/TestGround.h"

#include <algorithm>

using namespace engine;
using people::AlertState;
using people::PedestrianContextElement;
using people::PedestrianNeedsElement;
using people::PedestrianThreatElement;
using people::PedState;

namespace devtools {

namespace {

// Joins the crowd of a PedestrianSystemTester to keys and two panels: a list of everybody on the
// left, and the mind of the selected one on the right. The crowd and the selection live in the
// tester, so the keys, the list and the details work on the same state. The details read the
// elements of his context anew in each drawing, and the feeling buttons write into those same
// elements.
class PedTestGround : public Component {
    COMPONENT(PedTestGround, Component)

public:
    using RequiredComponents = ComponentList<ImmediateGui, PedestrianSystemTester>;

    // Read once, at the start; a later change brings nobody.
    int _initialSpawnCount = 5;
    FIELDS(_initialSpawnCount)

private:
    void WhenStarted();
    void EachFrame();
    // Expects 1 for forward or -1 for back, and a crowd that isn't empty.
    void SelectNext(int way);

    void Draw(ImmediateGui& gui);
    void DrawList(ImmediateGui& gui, GuiRect area);
    void DrawDetails(ImmediateGui& gui, GuiRect area);

    // Usable only after WhenStarted has set the tester.
    TestCrowd& GetCrowd() const { return _tester->GetCrowd(); }

    // Made at run time.
    Ref<PedestrianSystemTester> _tester; // follows whoever is selected
    // Kept here because the panel is built anew in each drawing and would otherwise lose its place
    // in the list.
    float _scroll = 0.0f;
    float _detailsEnd = 0.0f; // in the last frame
};

COMPONENT_CODE(PedTestGround)

const TestPages pages = {
    {"people's minds", TestBase::Footpaths, "what people of the street feel and notice, and what they do about it",
     &AddTester<PedTestGround>},
};

void PedTestGround::WhenStarted() {
    // This comes first, since GetCrowd goes through it.
    _tester = GetComponent<PedestrianSystemTester>();
    GetCrowd().Spawn(_initialSpawnCount);
    _tester->ToggleFollow();
    GetComponent<ImmediateGui>()->OnDraw.Add(this, &PedTestGround::Draw);
}

void PedTestGround::EachFrame() {
    // Letters typed into a text field would otherwise spawn and remove people.
    if (Input::isTyping) {
        return;
    }
    if (Input::WasKeyPressed(Key::F)) {
        GetCrowd().Spawn();
    }
    if (Input::WasKeyPressed(Key::X) && GetCrowd().GetSelectedPed()) {
        GetCrowd().Despawn(GetCrowd().GetSelectedPed());
    }
    if (Input::WasKeyPressed(Key::C)) {
        GetCrowd().DespawnAll();
    }
    // An empty crowd must not get to SelectNext, which divides by the count.
    if (Input::WasKeyPressed(Key::Tab) && GetCrowd().GetCount() > 0) {
        SelectNext(Input::IsKeyHeld(Key::LeftShift) ? -1 : 1);
    }
}

void PedTestGround::SelectNext(int way) {
    const int count = GetCrowd().GetCount();
    // Wraps at both ends. With five people, forward from 4 gives (4 + 1 + 5) % 5 = 0, and back
    // from 0 gives 4. A selection of -1 is kept for forward, which leads to 0, but raised to 0 for
    // back, which leads to the last one. The added count keeps the sum from being negative before
    // the remainder is taken.
    GetCrowd().SetSelectedIndex((std::max(GetCrowd().GetSelectedIndex(), way > 0 ? -1 : 0) + way + count) % count);
}

// --- The panels ---

// Names of all flags.
std::string DescribeState(PedState state) {
    std::vector<std::string> names;
    for (const PedState flag : EnumValues<PedState>()) {
        // The state can hold several flags at once, so each value of the enum is tested by itself
        // and the names are joined.
        if (HasAnyOf(state, flag)) {
            names.emplace_back(ToText(flag));
        }
    }
    return names.empty() ? "None" : Join(names, ", ");
}

void PedTestGround::Draw(ImmediateGui& gui) {
    gui.SetScale(PerfSkin::FitToScreen());
    const GuiRect screen = gui.GetSafeArea();
    // Thirty units for each person and two more rows for the headings, so five people need 210; a
    // longer list stops short of the screen's end and scrolls.
    const float height = std::min(static_cast<float>(GetCrowd().GetCount() + 2) * 30, screen.height - 20);
    DrawList(gui, {screen.x + 10, screen.y + 10, 200, height});
    // DrawDetails follows the selected pedestrian without a check, so it must not be called when
    // nobody is selected.
    if (GetCrowd().GetSelectedPed()) {
        // The panel's background is drawn before its content is laid out, so its height comes from
        // the previous drawing. It starts 10 below the screen's top, and as that offset isn't
        // taken off the height, 10 remain free under the last row.
        DrawDetails(gui, {screen.GetRight() - 330, screen.y + 10, 320, _detailsEnd - screen.y}); // beside him
    }
}

void PedTestGround::DrawList(ImmediateGui& gui, GuiRect area) {
    constexpr float rowHeight = 30.0f;
    gui.Fill(area, PerfSkin::Backdrop, 10);
    PerfLayout layout(area, 6);
    gui.Text(layout.Row(22, 0), Format("Peds: {0}", GetCrowd().GetCount()), PerfSkin::Bold);
    gui.Text(layout.Row(20, 4), "Tab=Select  F=Spawn  X=Kill  C=Clear", PerfSkin::Tiny);
    // The list gets what the two headings have left of the panel, less a margin of 6 at the
    // bottom.
    const GuiRect list{layout.area.x, layout.y, layout.area.width, area.GetBottom() - layout.y - 6};
    // The height given is that of all rows together, and the rows inside are placed from 0 and not
    // from the panel's corner.
    gui.BeginScroll(list, rowHeight * static_cast<float>(GetCrowd().GetCount()), _scroll);
    for (int i = 0; i < GetCrowd().GetCount(); ++i) {
        const TestCrowd::Ped ped = GetCrowd().GetPeds()[static_cast<std::size_t>(i)];
        // Somebody may have no context, or none with this element; he is still listed and can be
        // selected, with "uninit" for his state.
        const Ref<foundation::AIContext> context = ped->GetContext();
        const auto mind = context ? context->TryGet<PedestrianContextElement>() : nullptr;
        const GuiRect row{0, rowHeight * static_cast<float>(i), list.width - 8, rowHeight - 4};
        if (PerfSkin::FlatButton(gui, row, Format("[{0}] {1}", i, mind ? DescribeState(mind->State) : "uninit"),
                                 i == GetCrowd().GetSelectedIndex(), PerfSkin::Warn)) {
            GetCrowd().SetSelectedIndex(i);
        }
    }
    gui.EndScroll();
}

void DrawBar(ImmediateGui& gui, GuiRect row, std::string_view name, float value) {
    // High values are the bad ones: above 0.7 is red and above 0.4 a warning. Callers therefore
    // turn good values round, so that an energy of 0.2 is passed as 0.8 and shown as bad.
    const Color color = value > 0.7f ? PerfSkin::Bad : value > 0.4f ? PerfSkin::Warn : PerfSkin::Good;
    gui.Text({row.x, row.y, 60, row.height}, name, PerfSkin::Small);
    PerfSkin::Meter(gui, {row.x + 64, row.y + 4, row.width - 110, row.height - 8}, value, color);
    gui.Text({row.GetRight() - 40, row.y, 40, row.height}, FormatNumber(value, "P0"), PerfSkin::Mono);
}

// What is there shines.
void DrawChips(ImmediateGui& gui, PerfLayout& layout, std::initializer_list<std::pair<std::string_view, bool>> chips) {
    constexpr int columns = 3;
    layout.y += 4;
    GuiRect row;
    int place = 0;
    for (const auto& [name, isThere] : chips) {
        // A new row is taken at every third chip and kept for the two after it, which is why it is
        // declared outside the loop. Nine chips fill three rows.
        row = place % columns == 0 ? layout.Row(14, 4) : row;
        PerfSkin::ChipLabel(gui, PerfLayout::Cell(row, place++ % columns, columns), name,
                            isThere ? PerfSkin::Good : PerfSkin::TextDim.WithAlpha(0.6f));
    }
}

// Buttons that let him feel something at once.
static void DrawFeelings(ImmediateGui& gui, PerfLayout& layout, PedestrianNeedsElement& needs,
                         PedestrianThreatElement& around) {
    PerfPanels::SectionHeader(gui, layout.Row(20, 6), "LET HIM FEEL");
    // The lambdas capture nothing and so convert to the function pointer, whose type also settles
    // their auto parameters.
    const struct {
        const char* label;
        void (*change)(PedestrianNeedsElement& needs, PedestrianThreatElement& around);
    } changes[] = {
        {"Threat 0.8",
         [](auto&, auto& around) {
             // Level and alert state are separate fields, so both are set here, and "Calm" sets
             // both back.
             around.alertState = AlertState::Alert;
             around.ThreatLevel = 0.8f;
         }},
        {"Hunger 0.9", [](auto& needs, auto&) { needs.Hunger = 0.9f; }},
        {"Thirst 0.9", [](auto& needs, auto&) { needs.Thirst = 0.9f; }},
        {"NPC Near", [](auto&, auto& around) { around.HasNearbyNPC = true; }},
        {"Calm",
         [](auto&, auto& around) {
             around.ThreatLevel = 0.0f;
             around.alertState = AlertState::Calm;
         }},
        {"Full Rest",
         [](auto& needs, auto&) {
             // Health and everything he notices stay as they are.
             needs.Hunger = needs.Thirst = needs.Stress = 0.0f;
             needs.Energy = 1.0f;
         }},
    };
    GuiRect row;
    for (std::size_t i = 0; i < std::size(changes); ++i) {
        row = i % 3 == 0 ? layout.Row(22, 4) : row;
        if (PerfSkin::FlatButton(gui, PerfLayout::Cell(row, static_cast<int>(i % 3), 3), changes[i].label)) {
            // Writes into the living elements at once. The bars above were drawn before this, so
            // they show the change from the next drawing on.
            changes[i].change(needs, around);
        }
    }
}

void PedTestGround::DrawDetails(ImmediateGui& gui, GuiRect area) {
    gui.Fill(area, PerfSkin::Backdrop, 10);
    PerfLayout layout(area, 10);
    const TestCrowd::Ped ped = GetCrowd().GetSelectedPed();
    const Ref<foundation::AIContext> context = ped->GetContext();
    PerfPanels::SectionHeader(gui, layout.Row(18, 4), Format("PERSON {0}", GetCrowd().GetSelectedIndex()),
                              ped->GetCurrentActionId());
    // Without a context the three stay null, and one test below covers that as well as a missing
    // element.
    const auto mind = context ? context->TryGet<PedestrianContextElement>() : nullptr;
    const auto needs = context ? context->TryGet<PedestrianNeedsElement>() : nullptr;
    const auto around = context ? context->TryGet<PedestrianThreatElement>() : nullptr;
    if (!mind || !needs || !around) {
        gui.Text(layout.Row(15, 0), "He doesn't think.", PerfSkin::Small);
        // Leaving here keeps the height from the last complete drawing, as _detailsEnd is set only
        // at the end.
        return;
    }
    const auto say = [&](std::string_view name, const std::string& value) {
        PerfPanels::InfoRow(gui, layout.Row(15, 0), name, value);
    };
    say("State", DescribeState(mind->State));
    say("Idle for", Format("{0:F1} s", mind->IdleTimer));
    say("Is there", Format("{0}", mind->DestinationReached));
    say("Waypoint", Format("{0}", mind->CurrentWaypointId));

    PerfPanels::SectionHeader(gui, layout.Row(20, 4), "NEEDS");
    DrawBar(gui, layout.Row(16, 0), "Hunger", needs->Hunger);
    DrawBar(gui, layout.Row(16, 0), "Thirst", needs->Thirst);
    DrawBar(gui, layout.Row(16, 0), "Stress", needs->Stress);
    // Energy and health are turned round here, so that a long bar means trouble as it does for
    // hunger.
    DrawBar(gui, layout.Row(16, 0), "Tired", 1 - needs->Energy);
    DrawBar(gui, layout.Row(16, 2), "Hurt", 1 - needs->Health);
    DrawChips(gui, layout, {{"Medkit", needs->HasMedkit}, {"Cigarette", needs->HasCigarette}});

    PerfPanels::SectionHeader(gui, layout.Row(20, 4), "NOTICES");
    DrawBar(gui, layout.Row(16, 0), "Threat", around->ThreatLevel);
    DrawBar(gui, layout.Row(16, 2), "Social", around->SocialUrge);
    say("Alert", Format("{0}", around->alertState));
    say("Work", Format("{0}{1}", around->JobType, around->IsOnDuty ? ", on duty" : ""));
    // For food, drink and hiding places a waypoint id below 0 means that none is known; 0 is an id
    // like the others.
    DrawChips(gui, layout,
              {{"Somebody", around->HasNearbyNPC},
               {"Player", around->IsPlayerNearby},
               {"Something odd", around->NearbyInterestingObject},
               {"Bench", around->NearbyBenchExists()},
               {"Wall", around->NearbyWallExists()},
               {"Shop", around->NearbyShopExists()},
               {"Food", around->FoodSourceWaypointId >= 0},
               {"Drink", around->DrinkSourceWaypointId >= 0},
               {"Hiding place", around->HidingSpotWaypointId >= 0}});

    DrawFeelings(gui, layout, *needs, *around);
    // Taken after the last row, so the next drawing fits the background to what was really shown.
    _detailsEnd = layout.y;
}

} // namespace

} // namespace devtools

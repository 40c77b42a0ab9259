/*
 * Shows a fixed table of jobs and sends the chosen one to the home screen. Build makes the frame
 * and an empty list, and OnInit adds a row for each job. "Take" asks first; a yes opens the home
 * screen with the job as its data, where DemoHome::OnOpenStart reads it. The table itself doesn't
 * change, and the pay is shown but not added to the cash here.
 */
#include "engine/core/Format.h"
#include "game/devtools/demo/DemoScreens.h"
#include "game/foundation/helpers/CashFormatUtility.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace devtools {

COMPONENT_CODE(DemoJobs)

static const std::vector<DemoJob> jobs = {
    {"Chennai", "Madurai", 462, 38, "10:45", 8450},
    {"Salem", "Bengaluru", 201, 40, "11:10", 4200},
    {"Kochi", "Thiruvananthapuram", 196, 27, "11:25", 3900},
    {"Vijayawada", "Hyderabad", 274, 35, "12:00", 5300},
    {"Coimbatore", "Ooty", 86, 22, "12:20", 2750},
    {"Mysuru", "Hampi", 418, 31, "13:05", 7600},
    {"Pune", "Mumbai", 149, 40, "13:30", 3450},
    {"Jaipur", "Delhi", 281, 36, "14:10", 5650},
};

// Far ones stand out.
static Color GetColor(const DemoJob& job) {
    // The limits themselves belong to the nearer group: 462 km is berry, 400 and 201 are sun, 200
    // and 196 are sky.
    return job.kilometres > 400 ? colors::berry : job.kilometres > 200 ? colors::sun : colors::sky;
}

void DemoJobs::Build(SceneObject& root) {
    DemoJobs& screen = root.AddComponent<DemoJobs>();
    const ScreenFrame frame = AddScreenFrame(screen, "Jobs", 1400.0f);
    LinearLayout& list = AddList(frame.content, "List");
    list.GetObject().GetParent()->AddComponent<LayoutElement>().flexibleSize.y = 1.0f;
    screen.rows = &list.GetObject();
}

void DemoJobs::OnInit() {
    CanvasScreen::OnInit();
    for (const DemoJob& job : jobs) {
        AddJob(job);
    }
}

void DemoJobs::AddJob(const DemoJob& job) {
    const std::string details =
        Format("{0} km · {1} passengers · leaves at {2}", job.kilometres, job.passengers, job.departure);
    const ListRow row = AddListRow(*rows, Icon::Route, job.from + " – " + job.to, details, GetColor(job));
    // The end of the row holds two things here, the pay and the button, and needs a gap between
    // them.
    row.end.GetComponent<LinearLayout>()->spacing = gap;
    AddText(row.end, "<sprite name=Cash> " + foundation::CashFormatUtility::ToCashFormat(job.pay), TextKind::Number);
    // Captures a reference, which is good only because the job lies in the constant table. A job
    // made on the spot would be gone by the time of the click.
    AddButton(row.end, "Take", ButtonKind::Good).OnClicked.Add(this, [this, &job] { AskToTake(job); });
}

void DemoJobs::AskToTake(const DemoJob& job) {
    // Runs after AskToTake has returned, when the player says yes, so it too relies on the job
    // outliving this call.
    const auto take = [this, &job] {
        GetScreenController()->OpenScreenExclusive(screens::home, Appear::None, 0.25f, job);
    };
    ShowPopUp(*GetScreenController(),
              PopUpData::YesAndNo("To " + job.to + "?", "The bus will be on the road until tonight.", take,
                                  "Take the job", "Not now"));
}

} // namespace devtools

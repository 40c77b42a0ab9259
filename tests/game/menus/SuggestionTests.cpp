// A goal of the career that needs a job with an advertisement leads to such a job.

#include "game/menus/MenuScreens.h"
#include "game/menus/jobs/NewJobMenu.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenTable.h"
#include "tests/game/menus/MenuTest.h"

using namespace player;

namespace menus {
namespace {

class SuggestionTest : public MenuTest {
protected:
    static Ref<NewJobCard> FindCard(bool isAdJob) {
        for (const auto& card : Scenes::FindAll<NewJobCard>()) {
            if (card->GetJob().isAdJob == isAdJob) {
                return card;
            }
        }
        return {};
    }
};

} // namespace

TEST_F(SuggestionTest, PointsAtAnAdJobUntilThePlayerChoosesAnother) {
    ui::GetScreenController(menuScreens)
        ->UpdateScreen(ui::screens::jobs, ui::ScreenParameter::OpenExclusive().SetData(true));
    Wait(3.0);
    const Ref<NewJobCard> card = FindCard(true);
    ASSERT_TRUE(card);
    const NewJobMenu& board = *Scenes::FindFirst<NewJobMenu>();
    const JobSuggesionController& suggestion = *board._suggestion;
    EXPECT_TRUE(suggestion.IsOver(card->GetObject()));
    EXPECT_EQ(board.GetCurrentSelectedJob()->id, card->GetJob().id);
    EXPECT_TRUE(suggestion._messageText->GetText().starts_with(card->GetJob().quickJobContractorName));

    Input::InjectTap(GetMiddle(*FindCard(false)));
    Wait(1.0);
    EXPECT_FALSE(suggestion.IsOver(card->GetObject()));
    board._tabSelector->Choose(NewJobMenu::contractsTab); // the tickets go, the pointer stays for the next time
    Wait(1.0);
    EXPECT_TRUE(suggestion._highlightRect);
}

} // namespace menus

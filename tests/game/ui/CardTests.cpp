#include "engine/World.h"
#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "game/ui/buttons/CardButtonsSelector.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace ui;

namespace {

class Cards : public testing::Test {
protected:
    Cards() {
        SceneObject& canvas = SceneObject::Create("Canvas");
        canvas.SetActive(false);
        canvas.AddComponent<Canvas>();
        row = &canvas.AddChild("Row");
        row->AddComponent<RectTransform>();
        selector = &canvas.AddComponent<CardButtonsSelector>();
        selector->_sampleCardButton = &AddCard();
        selector->_nextButton = &AddArrow(canvas, selector->_nextButtonCanvas);
        selector->_previousButton = &AddArrow(canvas, selector->_previousButtonCanvas);
        selector->OnCardButtonSelected.Add(
            [this](Ref<CardButton> card) { reported.push_back(card ? card->GetObject().GetSiblingIndex() : -1); });
        canvas.SetActive(true);
    }

    ~Cards() override { World::Clear(); }

    CardButton& AddCard() const {
        SceneObject& object = row->AddChild("Card");
        CardButton& card = object.AddComponent<CardButton>();
        object.AddComponent<ButtonArray>().SetBtns({&object.AddComponent<Button>()});
        card._markerGO = &object.AddChild("Marker");
        return card;
    }

    static Button& AddArrow(SceneObject& canvas, Ref<CanvasGroup>& group) {
        SceneObject& arrow = canvas.AddChild("Arrow");
        group = &arrow.AddComponent<CanvasGroup>();
        return arrow.AddComponent<Button>();
    }

    // The places of the cards that are marked.
    std::vector<int> GetMarked() const {
        std::vector<int> marked;
        for (const Ref<CardButton>& card : selector->GetCardButtons()) {
            EXPECT_EQ(card->IsSelected(), card->GetMarker()->IsActive());
            if (card->IsSelected()) {
                marked.push_back(card->GetObject().GetSiblingIndex());
            }
        }
        return marked;
    }

    void Tap(std::size_t card) const { selector->GetCardButtons()[card]->GetBtnArray()->GetBtns()[0]->Click(); }

    SceneObject* row;
    CardButtonsSelector* selector;
    std::vector<int> reported;
};

using Places = std::vector<int>;

} // namespace

TEST_F(Cards, AreSelectedOneAtATime) {
    int made = 0;
    selector->Initialize<Image>(4, [&made](Image&, int index) { EXPECT_EQ(index, made++); });
    EXPECT_EQ(made, 4);
    EXPECT_EQ(GetMarked(), Places{});
    selector->_previousButton->Click(); // before anything is selected
    EXPECT_EQ(GetMarked(), Places{3});
    Tap(2);
    Tap(2); // selected already
    EXPECT_EQ(GetMarked(), Places{2});
    selector->_nextButton->Click();
    selector->_nextButton->Click(); // round to the first
    EXPECT_EQ(GetMarked(), Places{0});
    selector->_previousButton->Click();
    selector->SetMiddleCardAsSelected();
    selector->SetFirstCardAsSelected();
    selector->SetLastCardAsSelected();
    selector->OnCardSelected(9);
    EXPECT_EQ(reported, (Places{3, 2, 3, 0, 3, 2, 0, 3}));
    EXPECT_EQ(GetMarked(), Places{3});
}

TEST_F(Cards, AreUsedAgain) {
    for (const int count : {5, 2, 1, 0, 3}) {
        selector->Initialize<Image>(count);
        EXPECT_EQ(static_cast<int>(selector->GetCardButtons().size()), count);
        EXPECT_EQ(selector->_nextButtonCanvas->alpha, count > 1 ? 1.0f : 0.0f) << count;
        EXPECT_FALSE(selector->GetSelectedCard());
        int shown = 0;
        for (const SceneObject* card : row->GetChildren()) {
            shown += card->IsActive();
        }
        EXPECT_EQ(shown, count);
        EXPECT_EQ(row->GetChildCount(), 6); // never more than were needed at once, and the sample
        if (count > 0) {
            Tap(0);
        }
    }
}

TEST_F(Cards, CanBeUnmarkedWhereTheSelectorSaysSo) {
    selector->IsSelectable = false;
    selector->Initialize<Image>(3);
    Tap(1);
    EXPECT_EQ(GetMarked(), Places{1});
    Tap(1);
    EXPECT_EQ(GetMarked(), Places{});
    EXPECT_EQ(reported, (Places{1, 1}));
}

TEST_F(Cards, JoinAndLeaveTheList) {
    selector->Initialize<Image>(1);
    EXPECT_EQ(selector->_nextButtonCanvas->alpha, 0.0f);
    CardButton& added = AddCard();
    selector->AddCard(&added, 0);
    EXPECT_EQ(selector->_nextButtonCanvas->alpha, 1.0f);
    Tap(0);
    EXPECT_EQ(selector->GetSelectedCard().Get(), &added);

    selector->RemoveCard(&added);
    reported.clear();
    selector->SetCardAsSelected(&added, false);
    EXPECT_FALSE(selector->GetSelectedCard());
    EXPECT_TRUE(reported.empty());
    selector->SetCardAsSelected(&added, true);
    EXPECT_EQ(reported.size(), 1u);

    // The arrows do nothing once all cards are gone.
    Tap(0);
    selector->RemoveCard(selector->GetCardButtons()[0]);
    selector->_nextButton->Click();
    selector->_previousButton->Click();
    EXPECT_EQ(reported.size(), 2u);
}

TEST_F(Cards, ComplainWithoutAnyCards) {
    const LogRecorder log;
    selector->SetMiddleCardAsSelected();
    selector->SetCardAsSelected(0);
    selector->SetCardAsSelected({}, true);
    selector->NextButtonListener();
    selector->Initialize();
    for (const char* line : {"[CardButtonsSelector/SetMiddleCardAsSelected]: No Cards to set as selected!",
                             "[CardButtonsSelector/SetCardAsSelected]: Invalid index to set as selected!",
                             "[CardButtonsSelector/SetCardAsSelected]: Card to set as selected is null!",
                             "No Card selected to move to next", "Card Buttons are not setup in the editor"}) {
        EXPECT_TRUE(log.Contains(line)) << line;
    }
}

#pragma once
// TesterPanel: a card at the left edge, over all screens, with what a page offers: buttons for its deeds, and a text
// that says how things stand. "tap WORDS" on the console presses such a button, too.
//
//   TesterPanel& panel = TesterPanel::Add(GetObject());
//   panel.AddButton("Add a bus", this, &GarageSaveDataDisplay::CreateTruckSaveDataForTesting);
//   panel.Say([] { return "Buses: " + std::to_string(GarageSaveData::Instance()->truckSaveDatas.size()); });

#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

#include <functional>
#include <string>

namespace devtools {

class TesterPanel : public engine::Component {
    COMPONENT(TesterPanel, Component)

public:
    // Becomes a child of the tester, and goes with it.
    static TesterPanel& Add(engine::SceneObject& tester);

    template <class... Listener>
    engine::Button& AddButton(std::string words, Listener... listener) {
        engine::Button& button = AddButton(std::move(words));
        button.OnClicked.Add(listener...);
        return button;
    }
    engine::Button& AddButton(std::string words); // somebody else listens to it
    engine::Label& AddText(std::string text);
    void Say(std::function<std::string()> describe); // asked each frame, below what is there already
    engine::SceneObject& GetColumn() const { return *_column; }

private:
    void EachFrame();

    struct Line {
        engine::Ref<engine::Label> label;
        std::function<std::string()> describe;
    };

    engine::Ref<engine::SceneObject> _column; // made at run time, as the lines
    std::vector<Line> _lines;
};

} // namespace devtools

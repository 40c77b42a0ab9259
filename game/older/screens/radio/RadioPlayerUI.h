#pragma once
// RadioPlayerUI: the first radio, a page with the player's stations as cards. It plays on the same radio as the bar in
// today's rides, where older.show doesn't lead.

#include "game/older/screens/OlderPage.h"

namespace older {

class RadioPlayerUI : public OlderPage {
    COMPONENT(RadioPlayerUI, OlderPage)

public:
    engine::Ref<engine::InputField> nameInput;
    engine::Ref<engine::InputField> urlInput;
    engine::Ref<engine::Button> previous;
    engine::Ref<engine::Button> next;
    engine::Ref<engine::Button> add;
    FIELDS(nameInput, urlInput, previous, next, add)

protected:
    OlderView Describe() const override;
    void AddControls(engine::SceneObject& column) override;
    void OnInit() override;
    void Begin() override;
    void OnCard() override;
    void Act() override;

private:
    void AddStationFromLink();

    std::string _problem; // in a sentence
};

} // namespace older

#pragma once
// LetterPanel: letters on the screen for whoever holds a gamepad. They come up by themselves whenever he writes into an
// InputField, and type into that as a keyboard does: its limit, cursor and events are the field's own.
//
// The ring goes from letter to letter, and A writes the one that it lies on. X takes the last one back, and Y writes a
// blank. Start and "Done" put the panel away and lead on to what the page is for, as Enter does. B leads back to the
// field, in which then stands what stood there before. Fingers may use the letters, too, while they are there; whoever
// goes on with a keyboard doesn't need them any more. What lies over them, as the developer's console, has none.
//
// Each word begins with a capital where the field's placeholder does, as names do and links don't. A field that would
// lie below the letters is pushed up as long as they are there, with all that is on the screen.

#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "game/ui/buttons/FirstLook.h"

#include <optional>
#include <vector>

namespace ui {

class LetterPanel : public engine::Component {
    COMPONENT(LetterPanel, Component)

public:
    static constexpr int executionOrder = -205; // before the ring, and all that its buttons would press below it

    static void Create(); // once, for all scenes
    static bool IsOpen();

private:
    void WhenCreated();
    void WhenDisabled() { PushUp(0.0f); }
    void EachFrame();
    bool IsNeeded(const engine::Ref<engine::InputField>& field) const;
    void AddLetters(engine::SceneObject& column);
    void AddLastRow(engine::SceneObject& column);
    void Show(bool isOpen);
    void Finish();
    void TakeButtons();
    bool IsDeleting();
    void KeepInSight(const engine::InputField& field);
    void PushUp(float pixels);
    bool HasCapitals() const;
    void PrintLetters();

    engine::Ref<engine::SceneObject> _cover; // all of it; keeps pointers from what lies below
    engine::Ref<engine::CanvasGroup> _group;
    engine::Ref<engine::RectTransform> _letters;
    std::vector<engine::Ref<engine::Label>> _prints; // of the letters
    engine::Ref<engine::Label> _casePrint;
    bool _areCapitals = false;           // on the prints
    std::optional<bool> _wishesCapitals; // until the panel closes; else as the text asks for them
    float _pushed = 0.0f;                // how far all below was moved up, in pixels
    FirstLook _deletePause;
    static inline engine::Ref<LetterPanel> _instance;
};

} // namespace ui

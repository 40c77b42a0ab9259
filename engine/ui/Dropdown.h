#pragma once
// Dropdown: one of several options, chosen from a list that opens on a tap. The list looks like the control.

#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"

#include <string>
#include <vector>

namespace engine {

class Dropdown : public Selectable {
    COMPONENT(Dropdown, Selectable)

public:
    const std::vector<std::string>& GetOptions() const { return _options; }
    // Keeps the value if there is still such an option. Raises no event.
    void SetOptions(std::vector<std::string> options);

    // The place of the chosen option; 0 when there are none.
    int GetValue() const { return _value; }
    void SetValue(int value); // raises the event when it changes
    void SetValueSilently(int value);

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(_list); }

    Ref<Label> label;                          // shows the option; the texts of the list look the same
    BoxStyle listLook;                         // in the colour of the control
    Color chosenColor{0.0f, 0.0f, 0.0f, 0.2f}; // behind the option that is chosen now
    Event<int> OnChanged;

    FIELDS(_options, _value, label, listLook, chosenColor, OnChanged)

protected:
    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachLateFrame() override;
    virtual void WhenPointerClicked(PointerEvent& event);

private:
    void AddPanel(SceneObject& cover, Rect control);
    void AddRow(SceneObject& rows, int option, float height);
    void ShowOption();

    std::vector<std::string> _options;
    int _value = 0;
    Ref<SceneObject> _list; // covers the canvas, so that a tap elsewhere closes it
};

} // namespace engine

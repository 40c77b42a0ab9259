#pragma once
// NightUI: a small window with controls for whoever tunes the weather: sliders, switches and lists that write into the
// values they were given.
//
//   _window = &NightUI::RunWindow("Rain Control", {12, 12}, 300);
//   _window->Section("Rain");
//   _window->Slider("Rain", RainLevel, 0, 1);
//
// Close it before the values go. A finger drags it, and taps on its head and its sections fold them.

#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"

#include <functional>
#include <string>
#include <vector>

namespace weatherfx {

class NightUI : public engine::Component {
    COMPONENT(NightUI, Component)

public:
    using Action = std::function<void()>;

    // Its upper left corner counts from that of the screen, in pixels of one 1080 high.
    static NightUI& RunWindow(std::string heading, engine::Vector2 corner, float expandedWidth);
    static void Close(engine::Ref<NightUI>& window);

    bool IsMinimised() const { return _isMinimised; }
    void SetMinimised(bool minimised);

    // What is added from now on stands in it.
    void Section(std::string heading);
    void Label(std::function<std::string()> text); // asked in each frame
    void Toggle(std::string label, bool& value, Action changed = {});
    void Slider(std::string label, float& value, float least, float most, Action changed = {});
    // One below the other, or side by side in columns; the current one is marked.
    void List(std::vector<std::string> names, std::function<int()> current, std::function<void(int)> choose,
              int columns = 1);

private:
    void EachLateFrame();
    void WhenDragged(engine::PointerEvent& event);
    engine::SceneObject& GetPlace() const { return _section ? *_section : *_body; }

    engine::Ref<engine::SceneObject> _body;    // all made at run time
    engine::Ref<engine::SceneObject> _section; // the last one
    std::vector<Action> _refresh;
    float _width = 0.0f;
    bool _isMinimised = false;
};

} // namespace weatherfx

#pragma once
// DeveloperConsole: F1 opens a line over any scene in which developers run the commands of engine::Console. Arrow up
// brings back what was written before.

#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"

#include <string>
#include <vector>

namespace ui {

class DeveloperConsole : public engine::Component {
    COMPONENT(DeveloperConsole, Component)

public:
    static constexpr int executionOrder = 10; // after its field, which lets go of the keyboard on Enter
    using RequiredComponents = engine::ComponentList<engine::Canvas>;

    // Once, for all scenes.
    static void Create();

private:
    void WhenCreated();
    void EachFrame();
    void Show(bool isOpen);
    void Run(const std::string& line);
    void Print(const std::string& text);

    engine::Ref<engine::SceneObject> _panel;
    engine::Ref<engine::InputField> _input;
    engine::Ref<engine::Label> _output;
    std::vector<std::string> _printed; // lines, the newest last
    std::vector<std::string> _written;
    std::size_t _recalled = 0; // counted from the newest
};

} // namespace ui

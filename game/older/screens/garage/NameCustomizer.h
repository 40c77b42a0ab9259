#pragma once
// NameCustomizer: tries out how a name looks on a bus: its words, letters and colour. Nothing of it is kept; the
// company's own name is designed in BrandMenuController.

#include "engine/ui/InputField.h"
#include "game/older/screens/OlderPage.h"
#include "game/ui/widgets/ColorPicker.h"

namespace older {

class NameCustomizer : public OlderPage {
    COMPONENT(NameCustomizer, OlderPage)

public:
    engine::Ref<engine::InputField> truckNameInputField;
    engine::Ref<ui::ColorPicker> colorPicker;
    engine::Ref<engine::Label> textToChange; // over the bus, which wears the same words
    FIELDS(truckNameInputField, colorPicker, textToChange)

protected:
    void OnInit() override;
    void AddControls(engine::SceneObject& column) override;
    OlderView Describe() const override;
    void Begin() override;
    void OnCard() override { ChangeTruckNameFont(); }
    void Act() override { Leave(); }

private:
    void ChangeText(const std::string& text);
    void ChangeFontColor(engine::Color color, float h, float s, float v);
    void ChangeTruckNameFont();
    void ShowBus();
};

} // namespace older

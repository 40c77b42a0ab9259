#include "game/older/screens/garage/NameCustomizer.h"

#include "engine/scene/Scene.h"
#include "engine/text/Font.h"
#include "game/garage/BusOutfit.h"
#include "game/garage/GarageInfo.h"
#include "game/garage/record/GarageSaveData.h"
#include "game/menus/YardBus.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/widgets/WidgetLooks.h"

using namespace engine;
using namespace ui;
using menus::YardBus;

namespace older {

COMPONENT_CODE(NameCustomizer)

static const std::vector<std::shared_ptr<Font>>& GetFonts() {
    static const std::vector<std::shared_ptr<Font>> fonts{
        Font::Create({"Noto Sans"}, "Plain"), Font::Create({"Noto Serif"}, "Newspaper"),
        Font::Create({"Noto Serif Display"}, "Elegant"), Font::Create({"DejaVu Serif"}, "Sturdy"),
        Font::Create({"DejaVu Sans Mono"}, "Typewriter")};
    return fonts;
}

void NameCustomizer::AddControls(SceneObject& column) {
    truckNameInputField = &AddInputField(column, "The name");
    truckNameInputField->characterLimit = 24;
    colorPicker = &AddColorWheel(column, 300.0f);
    textToChange = &ShowAsWritten(AddLine(GetObject(), " ", 92.0f, colors::sky));
    textToChange->GetComponent<RectTransform>()
        ->SetPivot({0.5f, 0.0f})
        .SetAnchors({0, 0}, {1, 0})
        .SetOffsets({60.0f, 300.0f}, {-660.0f, 420.0f});
    CenterText(*textToChange);
}

void NameCustomizer::OnInit() {
    OlderPage::OnInit();
    truckNameInputField->OnChanged.Add(this, &NameCustomizer::ChangeText);
    colorPicker->OnColorChanged.Add(this, &NameCustomizer::ChangeFontColor);
}

void NameCustomizer::Begin() {
    const world::BusLivery company = garage::GetCompanyLivery();
    truckNameInputField->SetTextSilently(company.name);
    textToChange->SetText(company.name);
    textToChange->SetColor(colors::sky);
    ChooseCard(0);
    ChangeTruckNameFont();
    ShowBus();
}

OlderView NameCustomizer::Describe() const {
    OlderView view{.heading = "Lettering", .text = "Only to try: nothing is kept.", .action = "Apply"};
    for (const std::shared_ptr<Font>& font : GetFonts()) {
        view.cards.push_back({.picture = Icon::Edit, .title = font->GetName(), .font = font});
    }
    return view;
}

void NameCustomizer::ChangeText(const std::string& text) {
    textToChange->SetText(text);
    ShowBus();
}

void NameCustomizer::ChangeFontColor(Color color, float /*h*/, float /*s*/, float /*v*/) {
    textToChange->SetColor(color);
    ShowBus();
}

void NameCustomizer::ChangeTruckNameFont() {
    TextStyle style = textToChange->GetStyle();
    style.font = GetFonts().at(static_cast<std::size_t>(GetCard()));
    textToChange->SetStyle(style);
}

void NameCustomizer::ShowBus() {
    const garage::GarageSaveData::Bus own = garage::GarageSaveData::GetHomeScreenBus();
    const Ref<YardBus> yard = Scenes::FindFirst<YardBus>();
    if (!yard) {
        return;
    }
    garage::BusOutfit outfit = own ? garage::GetOutfit(*own) : garage::BusOutfit(garage::GetCompanyLivery());
    outfit.livery.name = textToChange->GetText();
    outfit.livery.text = textToChange->GetColor();
    yard->Show(own ? own->truckBuildSaveData
                   : garage::GarageInfo::Get().truckInfo->vehicleSOs.front()->GenerateBaseTruck(),
               outfit);
}

} // namespace older

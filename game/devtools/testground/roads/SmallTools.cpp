/*
 * Shows random place names in English and in a regional script, and saves numbered screenshots.
 * The signboard panel is built first with its labels, buttons and name tables; its buttons then
 * lead to one shared function that finds the table of a language, picks a name and fills both
 * labels. The screenshot component waits for a key, looks for a free number, has the console take
 * the picture and stores the number to try next.
 */
#include "game/devtools/testground/roads/SmallTools.h"

#include "engine/assets/Resources.h"
#include "engine/core/Console.h"
#include "engine/core/Files.h"
#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/ui/Theme.h"

#include <algorithm>
#include <filesystem>

using namespace engine;
using foundation::GameDebug;
using world::LanguageType;
using world::LocalizationSO;

namespace devtools {

COMPONENT_CODE(Tester)
COMPONENT_CODE(Screenshot)

// --- Names on signboards ---

Tester& Tester::Add(SceneObject& screen) {
    // Everything that WhenStarted and the buttons use is set here, so WhenStarted must not run
    // before this is through: it follows the button references without a test.
    Image& panel = ui::AddPanel(screen, "Signboard", ui::PanelKind::Card);
    panel.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {760, 400});
    LinearLayout& column = ui::AddColumn(panel.GetObject());
    column.GetComponent<RectTransform>()->Stretch(40, 40, 40, 40);
    auto& tester = panel.GetObject().AddComponent<Tester>();
    tester.localizationText = &ui::AddText(column.GetObject(), "-", ui::TextKind::Display);
    tester.englishText = &ui::AddText(column.GetObject(), "-", ui::TextKind::Heading, ui::colors::softInk);
    SceneObject& row = ui::AddRow(column.GetObject()).GetObject();
    tester.tamilButton = &ui::AddButton(row, "Tamil");
    tester.teluguButton = &ui::AddButton(row, "Telugu");
    tester.hindiButton = &ui::AddButton(row, "Hindi");
    tester.localizationInfo = Resources::Load<world::LocalizationInfo>("World/Names");
    return tester;
}

void Tester::WhenStarted() {
    tamilButton->OnClicked.Add(this, &Tester::ChangeTextToTamil);
    teluguButton->OnClicked.Add(this, &Tester::ChangeTextToTelugu);
    hindiButton->OnClicked.Add(this, &Tester::ChangeTextToHindi);
}

Ref<LocalizationSO> Tester::FindSO(LanguageType languageType) const {
    const auto& tables = localizationInfo->localizationSOs;
    // The search compares the language of each table, and the first match wins if two tables share
    // one.
    const auto found = std::ranges::find(tables, languageType, [](const auto& table) { return table->languageType; });
    return found == tables.end() ? nullptr : *found;
}

void Tester::ChangeText(LanguageType language) {
    const Ref<LocalizationSO> table = FindSO(language);
    // An empty table is turned away like a missing one, because there would be no index to draw
    // from it. Both labels keep their earlier text.
    if (!table || table->localizationValues.empty()) {
        return GameDebug::LogWarning(Format("There are no names in {0}.", language), this);
    }
    const int count = static_cast<int>(table->localizationValues.size());
    // The count is the upper end and must itself never be drawn: with five names the valid indices
    // are 0 to 4.
    const int chosen = Random::Shared().Range(0, count);
    const std::string& name = table->localizationValues[static_cast<std::size_t>(chosen)].englishName;
    englishText->SetText(name);
    // The English name is also the key for the regional one, so both labels show the same place.
    localizationText->SetText(world::LocalizationManager::GetRegionalName(name, language));
}

// --- Numbered pictures ---

void Screenshot::EachFrame() {
    if (!Input::WasKeyPressed(Key::S)) {
        return;
    }
    constexpr const char* counter = "ImageName";
    constexpr float larger = 2.0f;
    int number = StoredSettings::GetInt(counter);
    // The number is captured by reference, so each call builds the path from its present value.
    // Captured by value, the loop below would test the same file for ever.
    const auto getFile = [&] { return Files::GetDataFolder() / "pictures" / Format("Image {0}.png", number); };
    // With 3 stored and pictures 3 and 4 on disk, this stops at 5; picture 5 is taken and 6 is
    // stored.
    while (std::filesystem::exists(getFile())) {
        ++number; // the settings may have been lost
    }
    const Vector2 size = Window::GetSize() * larger;
    std::string output;
    // The quotes keep the path together as one argument, since the file name itself has a space in
    // it. A window of 1280 by 720 is written as 2560x1440, without decimals.
    Console::Run(Format("picture \"{0}\" {1:F0}x{2:F0} 1", getFile().string(), size.x, size.y), output);
    GameDebug::Log("screenshot taken");
    StoredSettings::SetInt(counter, number + 1);
}

} // namespace devtools

/*
 * Turns the stored settings into cards. GetRows holds a table in which each row belongs to a tab,
 * and each choice knows how to tell whether it is set and how to set it. Describe lists the rows
 * of the open tab and marks what is chosen; OnCard finds the same row again and hands the choice
 * to SettingsSaveData::Change. They are linked by position alone, so both must count rows and
 * cards in the order of the table. The cloud's tab has no rows and is handled apart, by
 * DescribeCloud and UseCloud.
 */
#include "game/older/screens/career/InGameSettingsMenu.h"

#include "engine/core/Format.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/settings/NewSettingsScreen.h"

#include <cmath>
#include <functional>
#include <string_view>

using foundation::ControllerType;
using foundation::LayOutType;
using foundation::QualityPreset;
using foundation::SettingsSaveData;
using liveops::CloudSaveService;
using ui::Icon;

namespace older {

COMPONENT_CODE(InGameSettingsMenu)

namespace {

// Describe recognises the row of the quality by this name to add a fact to it, so the table has to
// use the same constant.
constexpr std::string_view qualityRow = "Quality";

// The settings are handed to both functions at each call and not kept in them, so a choice can
// stay in a static table.
struct Choice {
    std::string name;
    std::function<bool(const SettingsSaveData&)> isChosen;
    std::function<void(SettingsSaveData&)> choose;
};

// The tab is an index into the tabs of Describe: 0 controls, 1 graphics, 2 music. The name is a
// view and doesn't own its text, so it needs one that lives as long as the table, such as a
// literal.
struct Row {
    int tab;
    std::string_view name;
    Icon icon;
    std::vector<Choice> choices;
};

// Makes a choice for one field with one value. getOwner leads from the settings to the part that
// holds the field, so the same code serves the settings themselves and the graphics in them.
template <class Owner, class T>
Choice MakeChoice(std::string name, Owner& (*getOwner)(SettingsSaveData&), T Owner::* setting, T value) {
    return {.name = std::move(name),
            .isChosen =
                [=](const SettingsSaveData& settings) {
                    // The cast is there because getOwner takes settings that can be changed; here
                    // the field is only read. The comparison is exact, so a value that none of the
                    // choices holds leaves the whole row unmarked.
                    return getOwner(const_cast<SettingsSaveData&>(settings)).*setting == value;
                },
            .choose = [=](SettingsSaveData& settings) { getOwner(settings).*setting = value; }};
}

// Older versions chose by another name.
Choice MakeQuality(std::string name, QualityPreset preset) {
    // Reads the preset but writes two fields, which is why MakeChoice with its single field isn't
    // enough.
    return {
        .name = std::move(name),
        .isChosen = [preset](const SettingsSaveData& settings) { return settings.graphicsSaveData.Preset == preset; },
        .choose =
            [preset](SettingsSaveData& settings) {
                settings.graphicsSaveData.Preset = preset;
                // The cast relies on both enums giving the same numbers to the same qualities.
                settings.graphicsSaveData.GraphicsType = static_cast<foundation::GraphicsType>(preset);
            }};
}

// Leads to the settings themselves, for fields that don't lie in a part of their own.
SettingsSaveData& GetSettings(SettingsSaveData& settings) { return settings; }
foundation::GraphicsSaveData& GetGraphics(SettingsSaveData& settings) { return settings.graphicsSaveData; }

// Makes a card for every 25 percent up to 100: from 0 that is five cards, from 50 it is 50, 75 and
// 100.
std::vector<Choice> MakeSteps(float SettingsSaveData::* setting, int lowest = 0) {
    std::vector<Choice> steps;
    for (int percent = lowest; percent <= 100; percent += 25) {
        const float value = static_cast<float>(percent) / 100.0f;
        // Half a step of tolerance lets a value from a finer control mark its nearest card: 0.6 is
        // 0.1 away from 50 % and 0.15 from 75 %, so 50 % is marked.
        steps.push_back(
            {.name = engine::Format("{0} %", percent),
             .isChosen =
                 [=](const SettingsSaveData& settings) { return std::fabs(settings.*setting - value) < 0.125f; },
             .choose = [=](SettingsSaveData& settings) { settings.*setting = value; }});
    }
    return steps;
}

const std::vector<Row>& GetRows() {
    using Settings = SettingsSaveData;
    using Graphics = foundation::GraphicsSaveData;
    // Built at the first call and kept, so the references that GetRow returns stay valid.
    static const std::vector<Row> rows{
        {0,
         "Steering",
         Icon::Steering,
         {MakeChoice("Wheel", &GetSettings, &Settings::controllerType, ControllerType::Steering),
          MakeChoice("Buttons", &GetSettings, &Settings::controllerType, ControllerType::Button),
          MakeChoice("Tilt", &GetSettings, &Settings::controllerType, ControllerType::Tilt)}},
        {0,
         "Tilting",
         Icon::Steering,
         {MakeChoice("Calm", &GetSettings, &Settings::tiltSensitivity, 0.6f),
          MakeChoice("Usual", &GetSettings, &Settings::tiltSensitivity, Settings().tiltSensitivity),
          MakeChoice("Lively", &GetSettings, &Settings::tiltSensitivity, 1.6f)}},
        {0,
         "Layout",
         Icon::Menu,
         {MakeChoice("Layout 1", &GetSettings, &Settings::layOutType, LayOutType::Layout1),
          MakeChoice("Layout 2", &GetSettings, &Settings::layOutType, LayOutType::Layout2)}},
        {0, "Buttons", Icon::Eye, MakeSteps(&Settings::transparencyValue, 50)}, // how well one sees them
        {0, "Wheel", Icon::Steering, MakeSteps(&Settings::steeringSensitivityPercent)},
        {0,
         "Arrows on the road",
         Icon::Route,
         {MakeChoice("On", &GetSettings, &Settings::showGuideArrows, true),
          MakeChoice("Off", &GetSettings, &Settings::showGuideArrows, false)}},
        {1,
         qualityRow,
         Icon::Eye,
         {MakeQuality("Low", QualityPreset::Low), MakeQuality("Medium", QualityPreset::Mid),
          MakeQuality("High", QualityPreset::High), MakeQuality("Ultra High", QualityPreset::Ultra)}},
        {1,
         "Shadows",
         Icon::Sun,
         {MakeChoice("On", &GetGraphics, &Graphics::isShadowsOn, true),
          MakeChoice("Off", &GetGraphics, &Graphics::isShadowsOn, false)}},
        {1,
         "Traffic",
         Icon::Bus,
         {MakeChoice("Low", &GetGraphics, &Graphics::AICount, 10),
          MakeChoice("Medium", &GetGraphics, &Graphics::AICount, 20),
          MakeChoice("High", &GetGraphics, &Graphics::AICount, 30)}},
        {2, "Sound", Icon::Sound, MakeSteps(&Settings::volume)},
        {2, "Radio", Icon::Radio, MakeSteps(&Settings::radioVolume)}};
    return rows;
}

} // namespace

// Counts only the rows of the given tab, as the number goes down just where the tab fits. Tab 1
// with list 2 skips the controls, passes "Quality" and "Shadows" and returns "Traffic". A number
// below zero or past the last row ends in the exception.
static const Row& GetRow(int tab, int list) {
    for (const Row& row : GetRows()) {
        if (row.tab == tab && list-- == 0) {
            return row;
        }
    }
    throw std::out_of_range("no such row of settings");
}

// --- The cloud ---

static constexpr int cloudTab = 3;
static constexpr int saveCard = 0; // beside that to load

// Shows one card or two, depending on whether he is signed in. UseCloud asks the same question
// first, since card 0 means "Sign in" in one case and "Save" in the other.
static void DescribeCloud(OlderView& view) {
    if (!CloudSaveService::IsSignedIn()) {
        view.cards = {{.picture = Icon::Share, .title = "Sign in"}};
        view.text = "Your progress can be the same on all your machines.";
        return;
    }
    view.cards = {{.picture = Icon::Up, .title = "Save"}, {.picture = Icon::Down, .title = "Load"}};
    view.text = CloudSaveService::Get()->GetStatus();
}

// He signs in where he can name a folder.
void InGameSettingsMenu::UseCloud() {
    if (!CloudSaveService::IsSignedIn()) {
        // The tab is asked for before the screen is opened, so that the request is already there
        // when it comes up.
        ui::NewSettingsScreen::RequestTab(ui::SettingsID::SignInTab);
        GetScreenController()->UpdateScreen(ui::screens::settings, ui::ScreenParameter::OpenExclusive());
        return;
    }
    // Saving and loading report their end through this, perhaps after the page has gone. It
    // therefore holds a Ref and tests it before the refresh.
    const auto tellEnd = [page = engine::Ref(this)] {
        if (page) {
            page->Refresh();
        }
    };
    // Read before the choice is taken back in the next line; afterwards the card's number would no
    // longer tell saving from loading.
    const bool isSave = GetCard() == saveCard;
    ChooseCard(-1); // so that it can be pressed again
    isSave ? CloudSaveService::Get()->SaveData(tellEnd) : CloudSaveService::Get()->LoadData(tellEnd);
}

// --- What it shows and does ---

float InGameSettingsMenu::GetCameraFar() {
    switch (SettingsSaveData::Instance()->graphicsSaveData.Preset) {
    case QualityPreset::Low:
        return 250.0f;
    case QualityPreset::Mid:
        return 300.0f;
    case QualityPreset::High:
        return 400.0f;
    case QualityPreset::Ultra:
        // Ultra shares the last return with any stored number that isn't one of the presets.
        break;
    }
    return 500.0f;
}

OlderView InGameSettingsMenu::Describe() const {
    OlderView view{.tabs = {"Controls", "Graphics", "Music", "Cloud"},
                   .heading = "Settings",
                   .text = "A tap on a card is enough: it acts at once."};
    // Has to come before GetRow, which would throw for a tab without rows.
    if (GetTab() == cloudTab) {
        DescribeCloud(view);
        return view;
    }
    for (const Row& row : GetRows()) {
        if (row.tab == GetTab()) {
            // The lists get the rows in table order, the order in which GetRow counts them, so the
            // number of a list leads back to its row.
            view.lists.emplace_back(row.name);
        }
    }
    const auto settings = SettingsSaveData::Instance();
    const Row& open = GetRow(GetTab(), GetList());
    if (open.name == qualityRow) {
        view.facts = {{"Sight in those days", engine::Format("{0} m", GetCameraFar())}};
    }
    for (const Choice& choice : open.choices) {
        view.cards.push_back(
            {.picture = open.icon, .title = choice.name, .note = choice.isChosen(*settings) ? "Chosen" : ""});
    }
    return view;
}

// Passes the choice's own function to Change, which is all that a tap needs. A card number outside
// the row makes at() throw before anything is changed.
void InGameSettingsMenu::OnCard() {
    if (GetTab() == cloudTab) {
        UseCloud();
    } else {
        SettingsSaveData::Change(GetRow(GetTab(), GetList()).choices.at(static_cast<std::size_t>(GetCard())).choose);
    }
}

} // namespace older

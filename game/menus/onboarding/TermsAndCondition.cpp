#include "game/menus/onboarding/TermsAndCondition.h"

#include "engine/device/Device.h"
#include "game/career/links/PublicLinks.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/career/FestiveParts.h"
#include "game/menus/yard/YardFrame.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/settings/NewSettingsScreen.h"

using namespace engine;
using namespace ui;
using career::PublicLinks;

namespace menus {

COMPONENT_CODE(TermsAndCondition)

namespace {

struct Paragraph {
    Icon icon;
    const char* title;
    const char* text;
};

// Read in a quarter of a minute.
constexpr Paragraph terms[] = {
    {Icon::Bus, "Only a game", "Never play while you drive on a real road."},
    {Icon::Cash, "Play money", "Cash, gems and keys have no value outside the game."},
    {Icon::Lock, "Your saves are yours", "They stay on this device, with notes on how you play."},
    {Icon::People, "Names for all", "Choose one that you would paint on a real bus."}};

// A switch with a word; every change of it opens the page.
Ref<Toggle> AddPage(SceneObject& row, const char* name, const std::string& address) {
    if (address.empty()) {
        return {};
    }
    Toggle& toggle = AddToggle(row);
    AddLine(row, name, 32.0f, colors::ink, false);
    return &toggle;
}

} // namespace

void TermsAndCondition::Build(SceneObject& root) {
    TermsAndCondition& screen = root.AddComponent<TermsAndCondition>();
    const PublicLinks& links = PublicLinks::Get();
    const bool hasPages = !links.policyURL.empty() || !links.termsURL.empty();
    AddNightfall(root, 900, 0.75f);
    Image& window = AddPanel(root, "Terms", PanelKind::Window);
    window.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1180, hasPages ? 960.0f : 860.0f});
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.isVertical = true;
    column.expandsWidth = true;
    column.spacing = 17.0f;
    column.padding = {56, 38, 56, 38};
    SceneObject& paper = window.GetObject();
    AddHeading(paper, "Welcome aboard");
    AddText(paper, "Before you take the wheel:", TextKind::Body, colors::softInk);
    for (const Paragraph& paragraph : terms) {
        SceneObject& row = AddRow(paper, 26.0f).GetObject();
        AddIcon(row, paragraph.icon, 58.0f, colors::sky);
        LinearLayout& texts = AddColumn(row, 2.0f);
        texts.expandsWidth = true;
        texts.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
        AddLine(texts.GetObject(), paragraph.title, 34.0f, colors::ink);
        Label& text = AddText(texts.GetObject(), paragraph.text, TextKind::Small, colors::softInk);
        TextStyle style = text.GetStyle();
        style.size = 30.0f;
        text.SetStyle(style);
    }
    if (hasPages) {
        SceneObject& pages = AddRow(paper, 24.0f).GetObject();
        screen.privacyPolicyToggle = AddPage(pages, "Privacy policy", links.policyURL);
        screen.termsServicesToggle = AddPage(pages, "Terms of service", links.termsURL);
    }
    AddSpace(paper);
    screen.agreeButton = &AddButton(paper, "Agree", ButtonKind::Primary, Icon::Check);
    FixHeight(*screen.agreeButton, 104.0f);
    AddMenuKey(*screen.agreeButton, MenuKey::Yes);
    screen.signInButton = &AddButton(paper, "I have played on another machine", ButtonKind::Quiet);
}

void TermsAndCondition::OnInit() {
    CanvasScreen::OnInit();
    agreeButton->OnClicked.Add(this, &TermsAndCondition::Agree);
    signInButton->OnClicked.Add(this, [this] {
        OnSignInButtonClicked.Raise();
        NewSettingsScreen::RequestTab(SettingsID::SignInTab);
        GetScreenController()->UpdateScreen(screens::settings, ScreenParameter::OpenAndFocus());
    });
    const auto open = [this](const Ref<Toggle>& toggle, const std::string& address) {
        if (toggle) {
            toggle->OnChanged.Add(this, [address](bool) { Device::OpenLink(address); });
        }
    };
    open(privacyPolicyToggle, PublicLinks::Get().policyURL);
    open(termsServicesToggle, PublicLinks::Get().termsURL);
}

void TermsAndCondition::Agree() {
    career::PlayerData::Instance()->isAgreedToTermsAndCondition = true;
    career::PlayerData::Save();
    OnAgreeButtonClicked.Raise(); // whoever listens opens the next screen in its place
}

} // namespace menus

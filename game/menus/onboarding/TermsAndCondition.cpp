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

constexpr Paragraph terms[] = {
    {Icon::Bus, "A game, not a driving lesson",
     "Roads, buses and prices are made up. On a real road keep to its rules, and play only where nobody waits for you "
     "to "
     "steer."},
    {Icon::Cash, "Play money",
     "Cash, gems and keys are worth something in this game alone. They can't be bought or sold for real money."},
    {Icon::Lock, "Your saves are yours",
     "Your company is kept on this device. The game also notes there how it is played; you can delete both whenever "
     "you "
     "like."},
    {Icon::People, "Names that others can read", "Give your company a name that you would paint on a real bus."}};

// A switch with a word; every change of it opens the page.
Ref<Toggle> AddPage(SceneObject& paper, const char* name, const std::string& address) {
    if (address.empty()) {
        return {};
    }
    SceneObject& row = AddRow(paper, 18.0f).GetObject();
    Toggle& toggle = AddToggle(row);
    AddLine(row, name, 32.0f, colors::ink, false);
    return &toggle;
}

} // namespace

void TermsAndCondition::Build(SceneObject& root) {
    TermsAndCondition& screen = root.AddComponent<TermsAndCondition>();
    AddNightfall(root, 900, 0.75f);
    Image& window = AddPanel(root, "Terms", PanelKind::Window);
    window.GetComponent<RectTransform>()->Place({0.5f, 0.5f}, {}, {1180, 930});
    LinearLayout& column = window.GetObject().AddComponent<LinearLayout>();
    column.isVertical = true;
    column.expandsWidth = true;
    column.spacing = 17.0f;
    column.padding = {56, 38, 56, 38};
    SceneObject& paper = window.GetObject();
    AddHeading(paper, "Welcome aboard");
    AddText(paper, "Before you take the wheel, four things that we agree on:", TextKind::Body, colors::softInk);
    for (const Paragraph& paragraph : terms) {
        SceneObject& row = AddRow(paper, 26.0f).GetObject();
        AddIcon(row, paragraph.icon, 58.0f, colors::sky);
        LinearLayout& texts = AddColumn(row, 2.0f);
        texts.expandsWidth = true;
        texts.GetObject().AddComponent<LayoutElement>().flexibleSize.x = 1.0f;
        AddLine(texts.GetObject(), paragraph.title, 34.0f, colors::ink);
        Label& text = AddText(texts.GetObject(), paragraph.text, TextKind::Small, colors::softInk);
        TextStyle style = text.GetStyle();
        style.size = 28.0f;
        text.SetStyle(style);
    }
    const PublicLinks& links = PublicLinks::Get();
    screen.privacyPolicyToggle = AddPage(paper, "Privacy policy", links.policyURL);
    screen.termsServicesToggle = AddPage(paper, "Terms of service", links.termsURL);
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
        NewSettingsScreen::RequestTab(SettingsID::SignInTab);
        GetScreenController()->UpdateScreen(screens::settings, ScreenParameter::OpenAdditive());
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

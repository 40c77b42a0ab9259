#include "game/liveops/cloud/AccountTab.h"

#include "engine/ui/InputField.h"
#include "game/liveops/cloud/CloudSaveService.h"
#include "game/ui/Theme.h"
#include "game/ui/settings/NewSettingsScreen.h"

#include <stdexcept>

using namespace engine;

namespace liveops {

namespace {

class AccountPanel : public Component {
    COMPONENT(AccountPanel, Component)

public:
    static void Build(SceneObject& panel) {
        AccountPanel& account = panel.AddComponent<AccountPanel>();
        SceneObject& row = ui::AddSetting(panel, ui::Icon::Share, "Cloud folder");
        account.folder = &ui::AddInputField(row, "/home/me/Synced");
        account.folder->GetObject().GetOrAddComponent<LayoutElement>().preferredSize.x = 620.0f;
        account.status = &ui::AddText(panel, " ", ui::TextKind::Body, ui::colors::softInk);
        SceneObject& buttons = ui::AddRow(panel).GetObject();
        account.signIn = &ui::AddButton(buttons, "Sign in", ui::ButtonKind::Good, ui::Icon::Check);
        account.load = &ui::AddButton(buttons, "Load", ui::ButtonKind::Info, ui::Icon::Down);
        account.save = &ui::AddButton(buttons, "Save", ui::ButtonKind::Info, ui::Icon::Up);
        account.signOut = &ui::AddButton(buttons, "Sign out", ui::ButtonKind::Quiet);
    }

    Ref<InputField> folder;
    Ref<Label> status;
    Ref<Button> signIn;
    Ref<Button> load;
    Ref<Button> save;
    Ref<Button> signOut;
    FIELDS(folder, status, signIn, load, save, signOut)

private:
    void WhenCreated() {
        signIn->OnClicked.Add(this, &AccountPanel::SignIn);
        load->OnClicked.Add(this, [] { CloudSaveService::Get()->LoadData(); });
        save->OnClicked.Add(this, [] { CloudSaveService::Get()->SaveData(); });
        signOut->OnClicked.Add(this, [this] {
            CloudSaveService::Get()->SignOut();
            _problem.clear();
        });
    }

    void WhenEnabled() { folder->SetText(CloudSaveService::GetFolder()); }

    void SignIn() {
        try {
            CloudSaveService::Get()->SignIn(folder->GetText());
            _problem.clear();
        } catch (const std::invalid_argument& problem) {
            _problem = problem.what();
        }
    }

    void EachFrame() {
        const bool isSignedIn = CloudSaveService::IsSignedIn();
        signIn->GetObject().SetActive(!isSignedIn);
        load->GetObject().SetActive(isSignedIn && CloudSaveService::askCanLoad());
        save->GetObject().SetActive(isSignedIn);
        signOut->GetObject().SetActive(isSignedIn);
        folder->SetInteractable(!isSignedIn);
        const std::string& last = CloudSaveService::Get()->GetStatus();
        status->SetText(!_problem.empty() ? _problem
                        : !isSignedIn     ? "Choose a folder that a sync program keeps the same on all your machines."
                        : last.empty()    ? "Your progress is kept there."
                                          : last);
    }

    std::string _problem; // with the folder; made at run time
};

COMPONENT_CODE(AccountPanel)

} // namespace

void AddAccountTab() { ui::NewSettingsScreen::AddTab({ui::SettingsID::SignInTab, "Account", &AccountPanel::Build}); }

} // namespace liveops

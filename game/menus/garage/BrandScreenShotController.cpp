#include "game/menus/garage/BrandScreenShotController.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/StoredSettings.h"
#include "engine/device/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/UiTweens.h"
#include "game/career/player/PlayerData.h"
#include "game/menus/yard/YardCamera.h"
#include "game/services/gallery/Gallery.h"
#include "game/ui/popups/PopUpData.h"
#include "game/ui/ride/RideParts.h"
#include "game/ui/screens/CanvasScreenControllerSO.h"
#include "game/ui/screens/ScreenFrame.h"

using namespace engine;
using namespace ui;

namespace menus {

COMPONENT_CODE(BrandScreenShotController)

void BrandScreenShotController::Build(SceneObject& root) {
    auto& screen = root.AddComponent<BrandScreenShotController>();
    Image& album = root.AddChild("Album").AddComponent<Image>(); // looks out where the screen has another shape
    album.SetColor(colors::night);
    album.GetComponent<RectTransform>()->Stretch();
    Image& picture = root.AddChild("Picture").AddComponent<Image>();
    picture.keepsAspect = true;
    picture.GetComponent<RectTransform>()->Stretch(0, 0, 0, 0);
    screen._takenScreenShotImage = &picture;
    AddBar(screen);
    Button& save = AddButton(root, "Save", ButtonKind::Primary, Icon::Check);
    save.GetComponent<RectTransform>()->Place({1, 0}, {-48.0f, 48.0f}, {320.0f, 104.0f});
    AddMenuKey(save, MenuKey::Yes);
    screen._saveBtn = &save;
    screen.share = &AddButton(root, "Share", ButtonKind::Dark, Icon::Share);
    screen.share->GetComponent<RectTransform>()->Place({1, 0}, {-392.0f, 48.0f}, {280.0f, 104.0f});
    screen._captureSoundSource = &root.AddComponent<AudioSource>();
    screen._captureSoundSource->spatialBlend = 0.0f;
}

void BrandScreenShotController::OnInit() {
    CanvasScreen::OnInit();
    _saveBtn->OnClicked.Add(this, &BrandScreenShotController::SaveScreenShot);
    share->OnClicked.Add(this, &BrandScreenShotController::SaveAndShare);
}

void BrandScreenShotController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _takenScreenShotImage->SetColor(Color::Black());
    _saveBtn->SetInteractable(false);
    share->SetInteractable(false);
    YardCamera::OpenHall();
    StartRoutine(TakeScreenShot());
}

void BrandScreenShotController::OnCloseStart() {
    CanvasScreen::OnCloseStart();
    YardCamera::ShowYard();
}

Routine BrandScreenShotController::TakeScreenShot() {
    co_await Seconds(1.1); // until the lamps burn
    const auto taken = YardCamera::Photograph({{0.04f, 0.06f}, {0.96f, 0.84f}}, 1920, 1080);
    _picture = taken->Read();
    _takenScreenShotImage->SetOwnSprite(std::make_shared<Sprite>("Brand Card", taken));
    _captureSoundSource->PlayOneShot(Resources::Load<AudioClip>("Sounds/Garage/Shutter"));
    ColorTo(*_takenScreenShotImage, Color::White(), 0.25f).SetUnscaled();
    _saveBtn->SetInteractable(true);
    share->SetInteractable(true);
}

// Where it lies; empty when it couldn't be written.
static std::filesystem::path SaveToAlbum(const Picture& picture) {
    constexpr const char* counter = "screenshotcount";
    const int count = StoredSettings::GetInt(counter);
    StoredSettings::SetInt(counter, count + 1);
    StoredSettings::Save();
    return services::Gallery::Save(picture, "Zelmora", Format("Screenshot {0}", count));
}

void BrandScreenShotController::SaveScreenShot() {
    const bool isSaved = !SaveToAlbum(_picture).empty();
    ShowPopUp(
        *GetScreenController(),
        isSaved ? PopUpData::Ok("Screenshot Saved!", "Your screenshot was saved successfully to the gallery.", {}, "Ok")
                : PopUpData::Ok("Save Failed", "Unable to save your screenshot.", {}, "Ok"));
}

// The system's own program for pictures opens it, from which he sends it where he likes. Words for it are in the
// clipboard.
void BrandScreenShotController::SaveAndShare() {
    const std::filesystem::path file = SaveToAlbum(_picture);
    const bool isShared = !file.empty() && Device::OpenFile(file);
    Device::SetClipboardText(career::PlayerData::Instance()->companyName + " is on the road! Come along. #BusGame");
    Log::Info(std::string("Share result: ") + (isShared ? "opened" : "nothing opens pictures here"));
    if (isShared) {
        GetScreenController()->GoBack();
    } else {
        ShowPopUp(*GetScreenController(),
                  PopUpData::Ok("Share",
                                file.empty() ? "Unable to save your screenshot."
                                             : "Your screenshot is in " + file.parent_path().string() + ".",
                                {}, "Ok"));
    }
}

} // namespace menus

#include "game/menus/garage/BrandScreenShotController.h"

#include "engine/core/Format.h"
#include "engine/core/StoredSettings.h"
#include "engine/scene/Scene.h"
#include "game/menus/YardBus.h"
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
    Image& picture = root.AddChild("Picture").AddComponent<Image>();
    picture.keepsAspect = true;
    picture.GetComponent<RectTransform>()->Stretch(0, 0, 0, 0);
    screen._takenScreenShotImage = &picture;
    AddBar(screen);
    Button& save = AddButton(root, "Save", ButtonKind::Primary, Icon::Check);
    save.GetComponent<RectTransform>()->Place({1, 0}, {-48.0f, 48.0f}, {320.0f, 104.0f});
    AddMenuKey(save, MenuKey::Yes);
    screen._saveBtn = &save;
}

void BrandScreenShotController::OnInit() {
    CanvasScreen::OnInit();
    _saveBtn->OnClicked.Add(this, &BrandScreenShotController::SaveScreenShot);
}

void BrandScreenShotController::OnOpenStart() {
    CanvasScreen::OnOpenStart();
    _takenScreenShotImage->SetColor(Color::Black());
    _saveBtn->SetInteractable(false);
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
    _takenScreenShotImage->SetColor(Color::White());
    _saveBtn->SetInteractable(true);
}

void BrandScreenShotController::SaveScreenShot() {
    constexpr const char* counter = "screenshotcount";
    const int count = StoredSettings::GetInt(counter);
    const bool isSaved = !services::Gallery::Save(_picture, "Zelmora", Format("Screenshot {0}", count)).empty();
    if (isSaved) {
        StoredSettings::SetInt(counter, count + 1);
        StoredSettings::Save();
    }
    ShowPopUp(
        *GetScreenController(),
        isSaved ? PopUpData::Ok("Screenshot Saved!", "Your screenshot was saved successfully to the gallery.", {}, "Ok")
                : PopUpData::Ok("Save Failed", "Unable to save your screenshot.", {}, "Ok"));
}

} // namespace menus

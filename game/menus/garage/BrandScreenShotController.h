#pragma once
// BrandScreenShotController: a picture of the company's bus in its hall, with the company's name above it, that the
// player may keep among his own.

#include "engine/audio/AudioSource.h"
#include "engine/scene/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "game/ui/screens/CanvasScreen.h"
#include "game/ui/screens/ScreenNames.h"

namespace menus {

inline constexpr ui::ScreenName brandCardScreen{"Brand Card"};

class BrandScreenShotController : public ui::CanvasScreen {
    COMPONENT(BrandScreenShotController, CanvasScreen)

public:
    static void Build(engine::SceneObject& root);

    engine::Ref<engine::Image> _takenScreenShotImage;
    engine::Ref<engine::Button> _saveBtn;
    engine::Ref<engine::Button> share;
    engine::Ref<engine::AudioSource> _captureSoundSource;
    FIELDS(_takenScreenShotImage, _saveBtn, share, _captureSoundSource)

protected:
    void OnInit() override;
    void OnOpenStart() override;
    void OnCloseStart() override;

private:
    engine::Routine TakeScreenShot();
    void SaveScreenShot();
    void SaveAndShare();

    engine::Picture _picture;
};

} // namespace menus

#include "game/ui/popups/CommonPopup.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/saving/RecordStore.h"

using namespace engine;

namespace ui {

COMPONENT_CODE(CommonPopup)

void CommonPopup::Create() {
    SceneObject& object = SceneObject::Create("CommonPopup");
    object.AddComponent<Canvas>().order = 1000; // over everything that a scene shows
    CommonPopup& popup = object.AddComponent<CommonPopup>();
    popup._confirmationScreen = &AddConfirmationScreen(object);
}

void CommonPopup::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    Scenes::KeepAcrossLoads(GetObject());
    foundation::saving::SaveTextFile::OnSaveFailedDiskFull.Add(this, &CommonPopup::ShowStorageFullAlert);
}

void CommonPopup::ShowStorageFullAlert() {
    if (_confirmationScreen) {
        _confirmationScreen->InitializeOkay("Storage Full",
                                            "Your device is out of storage, so your progress couldn't be saved. Please "
                                            "free up some space to avoid losing progress.",
                                            "Okay");
    }
}

} // namespace ui

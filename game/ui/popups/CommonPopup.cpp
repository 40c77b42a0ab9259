#include "game/ui/popups/CommonPopup.h"

#include "engine/core/Files.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/saving/SaveRecord.h"

#include <utility>

using namespace engine;
using foundation::saving::SaveGameEnum;
using foundation::saving::SaveTextFile;

namespace ui {

COMPONENT_CODE(CommonPopup)

void CommonPopup::Create() {
    SceneObject& object = SceneObject::Create("CommonPopup");
    object.AddComponent<Canvas>().order = 1000; // over everything that a scene shows
    CommonPopup& popup = object.AddComponent<CommonPopup>();
    popup._confirmationScreen = &AddConfirmationScreen(object);
    popup.TellOfStart();
}

void CommonPopup::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    Scenes::KeepAcrossLoads(GetObject());
    SaveTextFile::OnSaveFailedDiskFull.Add(this, &CommonPopup::ShowStorageFullAlert);
    foundation::AnySaveRecord::OnStartedAnew.Add(this, &CommonPopup::TellOfLoss);
}

// The way back says no to a question and leads out of a notice, and nowhere else with the same press.
void CommonPopup::EachFrame() {
    const bool isWayBack = Input::WasKeyPressed(Key::Escape) || Input::WasPressed(GamepadButton::East);
    if (!isWayBack || Input::isTyping || !_confirmationScreen->IsOpen()) {
        return;
    }
    Input::TakePress(Key::Escape);
    Input::TakeRelease(Key::Escape);
    Input::TakePress(GamepadButton::East);
    _confirmationScreen->IsQuestion() ? _confirmationScreen->CancelBtnFun() : _confirmationScreen->ConformBtnFun();
}

// The first records are read and saved before there is anything to see.
void CommonPopup::TellOfStart() {
    const SaveTextFile& store = SaveTextFile::Instance();
    for (const SaveGameEnum record : store.startedAnew) {
        TellOfLoss(record);
    }
    if (store.HasUnsaved()) {
        ShowStorageFullAlert();
    }
}

void CommonPopup::TellOfLoss(SaveGameEnum record) {
    const bool isMadeAnew = record == SaveGameEnum::RouteSaveData || record == SaveGameEnum::CheckPointSaveData ||
                            record == SaveGameEnum::JobSaveData; // he won't miss anything
    if (!_confirmationScreen || isMadeAnew) {
        return;
    }
    if (!SaveTextFile::Instance().areAllLost) {
        _confirmationScreen->InitializeOkay("Save Damaged",
                                            "A part of your progress couldn't be read, so it starts anew. The damaged "
                                            "file was kept beside your saves.",
                                            "Okay");
    } else if (!std::exchange(_hasToldOfAll, true)) {
        _confirmationScreen->InitializeOkay("New Start",
                                            "Your saves can't be opened on this computer, so you begin anew. They are "
                                            "kept in " +
                                                (Files::GetDataFolder() / "Temp").string() +
                                                ". If you brought them from another computer, start this version of "
                                                "the game there once, and copy them again.",
                                            "Okay");
    }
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

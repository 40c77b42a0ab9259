#pragma once
// CommonPopup: the one dialog that outlives all scenes. It also tells the player when the device has no room for his
// progress, or when a part of it couldn't be read.

#include "engine/scene/Component.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/ui/popups/ConfirmationScreen.h"

namespace ui {

class CommonPopup : public engine::Component {
    COMPONENT(CommonPopup, Component)

public:
    static constexpr int executionOrder = -210; // before all that its keys would press below it

    // None before the first scene stands.
    static engine::Ref<CommonPopup> GetInstance() { return _instance; }
    static void Create();

    engine::Ref<ConfirmationScreen> GetConfirmationScreen() const { return _confirmationScreen; }
    void ShowStorageFullAlert();

    engine::Ref<ConfirmationScreen> _confirmationScreen;

    FIELDS(_confirmationScreen)

private:
    void WhenCreated();
    void EachFrame();
    void TellOfStart();
    void TellOfLoss(foundation::saving::SaveGameEnum record);

    static inline engine::Ref<CommonPopup> _instance;
    bool _hasToldOfAll = false; // that none of his saves can be opened
};

} // namespace ui

#include "game/ui/messages/Toast.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Selectable.h"
#include "game/ui/focus/FocusArea.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/guards/SafeAreaMechanism.h"
#include "game/ui/messages/InGameMessageService.h"
#include "game/ui/messages/RideMessages.h"
#include "game/ui/messages/ToastMessageSystem.h"

#include <map>
#include <memory>

using namespace engine;

namespace ui {

namespace {

// Outlives scenes, and keeps what its toasts have said: few different things.
class CommonToasts : public Component {
    COMPONENT(CommonToasts, Component)

public:
    Ref<ToastMessageSystem> toasts;
    FIELDS(toasts)

    static CommonToasts& Get() {
        if (!_instance) {
            SceneObject& object = SceneObject::Create("CommonToasts");
            object.AddComponent<Canvas>().order = 900; // below the dialog that outlives scenes, too
            CommonToasts& common = object.AddComponent<CommonToasts>();
            common.toasts = &AddToasts(AddSafeArea(object), insideTopBar);
            common.toasts->_sampleToastMessage->isUnscaled = true;
            common.toasts->_sampleToastMessage->leavesWhenTouched = true;
            common.toasts->_maxToastCount = 1;
            Scenes::KeepAcrossLoads(object);
            _instance = &common;
        }
        return *_instance;
    }

    static void HoldBack(bool areHeldBack) {
        if (areHeldBack || _instance) { // which may have gone with all scenes
            Get()._areHeldBack = areHeldBack;
        }
    }

    void Show(const std::string& text) {
        std::unique_ptr<CommonMessageSO>& message = _messages[text];
        if (!message) {
            message = std::make_unique<CommonMessageSO>();
            message->messageId = text;
            message->message = text;
            message->messageType = MessageType::Toast;
        }
        GetSystem().ShowToast(message.get(), MessageDisplayPriority::Medium);
    }

    // During a ride they wait for their turn among its own, below the next stop.
    ToastMessageSystem& GetSystem() const {
        const Ref<MessageRouter> ride = Scenes::FindFirst<MessageRouter>();
        return *(ride ? ride->_toastSystem : toasts);
    }

private:
    // In the top bar if it can be, as below it lies what the screen is about. Buttons stay free, also those of a screen
    // that opens meanwhile.
    void EachLateFrame() {
        constexpr double pause = 0.25; // seconds
        constexpr float padding = 44.0f, step = 110.0f, lowest = 700.0f;
        toasts->SetHeldBack(_areHeldBack || FocusArea::WantsQuiet());
        const Ref<ToastMessage> toast = toasts->_toastParent->GetComponentInChildren<ToastMessage>();
        if (!toast) {
            _placed = nullptr; // the same one comes again, with other words
            return;
        }
        if (toast == _placed && Time::GetUnscaledNow() - _placedAt < pause) {
            return;
        }
        _top = toast == _placed ? _top : insideTopBar;
        _placed = toast;
        _placedAt = Time::GetUnscaledNow();
        const Vector2 size{toast->_messageTxt->GetPreferredSize().x + 2 * padding, 100.0f};
        while (_top < lowest && CoversButton(_top, size)) {
            _top += step;
        }
        toasts->_toastParent->GetComponent<RectTransform>()->SetAnchoredPosition({0, -_top});
    }

    bool CoversButton(float top, Vector2 size) const {
        constexpr float step = 40.0f; // no button is smaller
        const Vector2 screen = Window::GetSize();
        const float scale = Canvas::FindOutermost(GetObject())->GetScale();
        for (float x = -0.5f * size.x; x <= 0.5f * size.x; x += step) {
            for (float y = top; y <= top + size.y; y += step) {
                const std::vector<PointerHit> hits =
                    EventSystem::RaycastAll({0.5f * screen.x + x * scale, screen.y - y * scale});
                const Ref<Selectable> control =
                    hits.empty() ? Ref<Selectable>() : hits.front().object->GetComponentInParents<Selectable>();
                if (control && !IsCover(*control)) {
                    return true;
                }
            }
        }
        return false;
    }

    std::map<std::string, std::unique_ptr<CommonMessageSO>> _messages;
    Ref<ToastMessage> _placed;
    double _placedAt = 0.0;
    float _top = insideTopBar;
    bool _areHeldBack = false;

    static inline Ref<CommonToasts> _instance;
};

COMPONENT_CODE(CommonToasts)

} // namespace

void ShowToast(const std::string& text) { CommonToasts::Get().Show(text); }

void WithdrawToast(const std::string& text) { CommonToasts::Get().GetSystem().DisableToastByMessageID(text); }

void HoldToastsBack(bool areHeldBack) { CommonToasts::HoldBack(areHeldBack); }

} // namespace ui

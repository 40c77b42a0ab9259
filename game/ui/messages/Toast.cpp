#include "game/ui/messages/Toast.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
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
            common.toasts->_maxToastCount = 1; // below the top bar it would cover what the screen is about
            Scenes::KeepAcrossLoads(object);
            _instance = &common;
        }
        return *_instance;
    }

    void Show(const std::string& text) {
        std::unique_ptr<CommonMessageSO>& message = _messages[text];
        if (!message) {
            message = std::make_unique<CommonMessageSO>();
            message->messageId = text;
            message->message = text;
            message->messageType = MessageType::Toast;
        }
        // During a ride they wait for their turn among its own, below the next stop.
        const Ref<MessageRouter> ride = Scenes::FindFirst<MessageRouter>();
        (ride ? ride->_toastSystem : toasts)->ShowToast(message.get(), MessageDisplayPriority::Medium);
    }

private:
    std::map<std::string, std::unique_ptr<CommonMessageSO>> _messages;

    static inline Ref<CommonToasts> _instance;
};

COMPONENT_CODE(CommonToasts)

} // namespace

void ShowToast(const std::string& text) { CommonToasts::Get().Show(text); }

} // namespace ui

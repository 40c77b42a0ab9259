#include "game/devtools/testground/roads/ObjectLogs.h"

#include "engine/core/Format.h"
#include "engine/core/Text.h"
#include "game/foundation/Layers.h"
#include "game/foundation/logging/GameDebug.h"

using namespace engine;
using foundation::GameDebug;

namespace devtools {

COMPONENT_CODE(LogCollision)
COMPONENT_CODE(LogRectTransformInfo)
COMPONENT_CODE(LogScrollViewInfo)
COMPONENT_CODE(ImageEncodeToText)

static void LogMeeting(const SceneObject& other) {
    GameDebug::Log(Format("collision log  collides with : {0} of layer {1}", other.GetName(),
                          static_cast<foundation::Layer>(other.GetLayer())),
                   &other);
}

void LogCollision::WhenTouched(const Contact& contact) { LogMeeting(*contact.otherObject); }

void LogCollision::WhenTriggerEntered(Collider& other) { LogMeeting(other.GetObject()); }

void LogRectTransformInfo::Log() const {
    const RectTransform& place = *GetComponent<RectTransform>();
    const Vector2 anchored = place.GetAnchoredPosition();
    const Rect rect = place.GetRect();
    GameDebug::Log(Format("anchored position 2D : {0}", anchored), this);
    GameDebug::Log(
        Format("anchored position 3D : {0}", Vector3{anchored.x, anchored.y, GetObject().GetLocalPosition().z}), this);
    GameDebug::Log(Format("position : {0}", GetObject().GetPosition()), this);
    GameDebug::Log(Format("rect : {0} to {1}", rect.min, rect.max), this);
}

void LogScrollViewInfo::WhenStarted() {
    GetComponent<ScrollView>()->OnScrolled.Add(this, &LogScrollViewInfo::OnScrolled);
}

void LogScrollViewInfo::OnScrolled(Vector2 position) {
    GameDebug::Log(Format("scroll pos {0}\nhorizontal normalized pos {1}\nvertical normalized pos{2}\n", position,
                          position.x, position.y));
}

void ImageEncodeToText::WhenStarted() {
    const std::vector<std::uint8_t> png = img->Read().EncodePng();
    GameDebug::Log(ToBase64({reinterpret_cast<const char*>(png.data()), png.size()}));
}

} // namespace devtools

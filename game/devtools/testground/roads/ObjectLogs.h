#pragma once
// Components that write into the log what the engine knows of their object. Hang one onto whatever behaves strangely:
//
//   bus.AddComponent<LogCollision>();

#include "engine/physics/Body.h"
#include "engine/render/Texture.h"
#include "engine/ui/ScrollView.h"

namespace devtools {

// Logs what touches the object, and what comes into its trigger.
class LogCollision : public engine::Component {
    COMPONENT(LogCollision, Component)

private:
    void WhenTouched(const engine::Contact& contact);
    void WhenTriggerEntered(engine::Collider& other);
};

// Where a part of the interface lies.
class LogRectTransformInfo : public engine::Component {
    COMPONENT(LogRectTransformInfo, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::RectTransform>;

    void Log() const;
};

// How far a list was scrolled, whenever it moves.
class LogScrollViewInfo : public engine::Component {
    COMPONENT(LogScrollViewInfo, Component)

public:
    using RequiredComponents = engine::ComponentList<engine::ScrollView>;

private:
    void WhenStarted();
    void OnScrolled(engine::Vector2 position);
};

// A picture as text, to be pasted into a bug report: a PNG in Base64.
class ImageEncodeToText : public engine::Component {
    COMPONENT(ImageEncodeToText, Component)

public:
    std::shared_ptr<engine::Texture> img;
    FIELDS(img)

private:
    void WhenStarted();
};

} // namespace devtools

#pragma once
// InterMenuLoadingScreen: covers a menu while it is busy for a moment, and says with what.
//
//   loading.Open("Preparing the bus ...");

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/foundation/scene/RotateAroundLocalAxis.h"

#include <string>

namespace older {

class InterMenuLoadingScreen : public engine::Component {
    COMPONENT(InterMenuLoadingScreen, Component)

public:
    // Over all that `root` has so far; closed.
    static InterMenuLoadingScreen& Add(engine::SceneObject& root);

    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _text;
    engine::Ref<foundation::RotateAroundLocalAxis> _loadingImage;
    FIELDS(_container, _text, _loadingImage)

    void Open(const std::string& message);
    void Close();
};

} // namespace older

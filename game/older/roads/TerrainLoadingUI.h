#pragma once
// TerrainLoadingUI: covers the picture, and lets the sound go, until there is a road.

#include "engine/scene/Routine.h"
#include "engine/ui/Canvas.h"

namespace older {

class TerrainLoadingUI : public engine::Component {
    COMPONENT(TerrainLoadingUI, Component)

public:
    // Closed, over all else of the scene.
    static TerrainLoadingUI& Add(engine::Scene& scene);

    void Open();
    void Close();
    engine::Ref<engine::CanvasGroup> GetContainer(); // that of its own object, unless it has another one

    engine::Ref<engine::CanvasGroup> _container;
    FIELDS(_container)

private:
    void WhenDestroyed();
    void Fade(engine::Routine fade);

    engine::RoutineRef _audioCorutine;
    bool _isOpen = false;
};

} // namespace older

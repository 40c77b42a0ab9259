#pragma once
// GlassReference: the glass of a bus, and how it looks from either side. From inside one looks through it, from outside
// it mirrors what is around.

#include "engine/render/Material.h"
#include "engine/scene/Component.h"

#include <vector>

namespace vehicle {

class GlassReference : public engine::Component {
    COMPONENT(GlassReference, Component)

public:
    std::vector<std::shared_ptr<engine::Material>> glass; // of this bus alone: the windscreen, and all other panes
    float _interiorGlassMetallic = 0.4f;                  // share of what glass usually mirrors
    float _interiorGlassSmoothness = 1.0f;
    float _exteriorGlassMetallic = 1.0f;
    float _exteriorGlassSmoothness = 1.0f;
    float interiorAlpha = 0.12f; // share of the view that a pane holds back
    float exteriorAlpha = 0.34f;

    FIELDS(glass, _interiorGlassMetallic, _interiorGlassSmoothness, _exteriorGlassMetallic, _exteriorGlassSmoothness,
           interiorAlpha, exteriorAlpha)

    void SetGlassProperties(float metallic, float smoothness, float alpha);
    void ShowFromInside() { SetGlassProperties(_interiorGlassMetallic, _interiorGlassSmoothness, interiorAlpha); }
    void ShowFromOutside() { SetGlassProperties(_exteriorGlassMetallic, _exteriorGlassSmoothness, exteriorAlpha); }
};

} // namespace vehicle

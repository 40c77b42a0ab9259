#pragma once
// ReRouteUI: offers the driver a way to the nearest fuel station, rest stop or wash, and takes it back as long as he is
// on it. It lies over the road, beside what he looks at. It only asks: the ride leads him there.

#include "engine/core/Event.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/ui/ride/KeyCap.h"

namespace engine {
class Scene;
}

namespace facilities {

GAME_ENUM(ReRouteType, int, None, FuelStation, RestStop, WeightCheck, Wash)

class ReRouteUI : public engine::Component {
    COMPONENT(ReRouteUI, Component)

public:
    // For a scene that is being built.
    static ReRouteUI& Add(engine::Scene& scene);

    void Initialize(ReRouteType reRouteType, const std::string& message);
    // Where he is on his way to by his own choice, so that he can call it off; None is nowhere. A question covers it.
    void ShowWay(ReRouteType way);
    void Close(); // the question
    bool IsAsking() const { return _container->interactable; }
    ReRouteType GetQuestion() const { return IsAsking() ? _selectedReRouteType : ReRouteType::None; }
    bool IsLeading() const { return _cancelContainer->interactable; }
    // For as long as something else has its place.
    void SetHidden(bool isHidden) { _screen->Show(!isHidden); }

    engine::Event<ReRouteType> OnReRoute; // he wants to go there
    engine::Event<> OnCancel;             // no longer

    // --- What it is built of ---

    engine::Ref<engine::CanvasGroup> _screen;
    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<engine::Label> _description;
    engine::Ref<engine::CanvasGroup> _cancelContainer;
    engine::Ref<engine::Label> _navigatingToText;
    engine::Ref<ui::KeyCap> _cancelKey;
    FIELDS(_screen, _container, _description, _cancelContainer, _navigatingToText, _cancelKey)

    // For its buttons.
    void Confirm();
    void RerouteCancel() { OnCancel.Raise(); }

private:
    ReRouteType _selectedReRouteType = ReRouteType::None; // on offer
    ReRouteType _way = ReRouteType::None;
};

} // namespace facilities

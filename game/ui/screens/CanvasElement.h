#pragma once
// CanvasElement: a part of the interface that fades in and out: the base of screens, toasts and cards.
//
//   toast.OpenCanvas(0.2f).OnComplete([] { ... });      // with a callback for this time only
//   toast.onCloseComplete.Add(this, &ToastQueue::ShowNext);   // for every time
//
// What is closed stays an active object: it is invisible and takes no pointers. All fades go on while the world is
// held.

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/foundation/helpers/ExtendedComponent.h"

namespace ui {

class CanvasScreenControllerSO;

// How an element is opening or closing now, or did last. A new one takes its place and drops its callbacks.
struct CanvasElementAction {
    engine::Ref<engine::Tween> tween;
    engine::Event<> onStart;
    engine::Event<> onComplete;

    // Takes what Event::Add takes: an object and its method, or a lambda.
    template <class... Listener>
    CanvasElementAction& OnStart(Listener... listener) {
        onStart.Add(listener...);
        return *this;
    }

    template <class... Listener>
    CanvasElementAction& OnComplete(Listener... listener) {
        onComplete.Add(listener...);
        return *this;
    }

    CanvasElementAction& Kill();
};

class CanvasElement : public foundation::ExtendedComponent {
    COMPONENT(CanvasElement, ExtendedComponent)

public:
    using RequiredComponents = engine::ComponentList<engine::RectTransform>;

    // Neither before it is first opened or closed.
    virtual bool IsOpen() const { return _isOpen; }
    bool IsClose() const { return _isClose; }

    // Fades, unless it is open or closed already. The flags above change when the fade starts, in the next frame. What
    // is told to close takes no more taps from then on, and of two orders in one frame the later one counts.
    CanvasElementAction& OpenCanvas(float seconds = 0.1f);
    CanvasElementAction& CloseCanvas(float seconds = 0.1f);
    // At once, without callbacks.
    virtual void ForceOpen();
    virtual void ForceClose();

    engine::Event<float> onOpenStart; // with the seconds that it will take
    engine::Event<> onOpenComplete;
    engine::Event<float> onCloseStart;
    engine::Event<> onCloseComplete;

    engine::CanvasGroup& GetCanvasGroup(); // of its object, where one is added if need be
    void SetCanvasGroup(engine::Ref<engine::CanvasGroup> group) { _canvasGroup = group; }
    engine::RectTransform& GetRectTransform();
    void SetRectTransform(engine::Ref<engine::RectTransform> rect) { _rectTransform = rect; }
    // What moves and grows when it opens: the first object below with the tag "AnimateRect", else its own.
    engine::RectTransform& GetAnimateRect();
    void SetAnimateRect(engine::Ref<engine::RectTransform> rect) { _animateRect = rect; }

    // Where it is known while it is enabled. None for elements that nobody looks for.
    engine::Ref<CanvasScreenControllerSO> GetScreenController() const { return _screenController; }
    void SetScreenController(engine::Ref<CanvasScreenControllerSO> controller) { _screenController = controller; }

    // For elements that outlive scenes, as the loading screen: their fades aren't stopped when a scene ends.
    bool outlivesScenes = false;

    // Makes it ready before it has ever been active.
    void ExternalInit();
    bool IsInitialized() const { return _initialized; }

    FIELDS(_screenController, _canvasGroup, _rectTransform, _animateRect, outlivesScenes, onOpenStart, onOpenComplete,
           onCloseStart, onCloseComplete)

protected:
    // For what derives from it; each calls that of its base first.
    virtual void OnInit() { _initialized = true; } // once, when it is created
    virtual void Enable() {}
    virtual void Disable() {}
    virtual void OnOpenStart();
    virtual void OnOpenCompleted();
    virtual void OnCloseStart();
    virtual void OnCloseCompleted();

    virtual void WhenCreated();
    virtual void WhenEnabled();
    virtual void WhenDisabled();

    // Makes this tween the present transition, with OnOpenStart and OnOpenCompleted or their counterparts.
    CanvasElementAction& BeginOpen(engine::Tween& tween);
    CanvasElementAction& BeginClose(engine::Tween& tween);

    CanvasElementAction _action;

    // Whether it was told so and hasn't begun yet.
    bool IsAboutToOpen() const { return _next == NextStep::Open && _action.tween; }
    bool IsAboutToClose() const { return _next == NextStep::Close && _action.tween; }

private:
    friend class CanvasScreenControllerSO;

    enum class NextStep {
        None,
        Open,
        Close
    };

    void SetOpenFlags(bool isOpen);
    CanvasElementAction& Begin(engine::Tween& tween);
    float GetTransitionSeconds() const;

    engine::Ref<CanvasScreenControllerSO> _screenController;
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<engine::RectTransform> _rectTransform;
    engine::Ref<engine::RectTransform> _animateRect;
    bool _isOpen = false;
    bool _isClose = false;
    NextStep _next = NextStep::None;
    bool _initialized = false;
};

// Brings the element's content up from half its height below; for screens that are open already.
engine::Tween& MoveUp(CanvasElement& canvasElement, float seconds, engine::Ease ease);

} // namespace ui

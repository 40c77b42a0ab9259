#pragma once
// Focus: what the ring lies on, how it came there, and what a press there does. FocusArea.h says what players see of
// it; FocusSearch.h knows the page, PressGuard.h when a press counts, and WayBack.h where it was before.

#include "engine/ui/InputField.h"
#include "game/ui/focus/FocusSearch.h"
#include "game/ui/focus/HeldArrows.h"
#include "game/ui/focus/PressGuard.h"
#include "game/ui/focus/WayBack.h"

#include <cstdint>
#include <string>

namespace ui {

class Focus {
public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Selectable = engine::Selectable;
    using Vector2 = engine::Vector2;

    void EachFrame(); // once, whichever of the areas calls it

    Ref<Selectable> GetControl() const { return _control && _control->IsActiveAndEnabled() ? _control : nullptr; }
    Ref<Selectable> GetTarget() const { return GetControl() && _shownTarget ? _shownTarget : GetControl(); }
    Ref<Selectable> GetFirstStep() const { return GetControl() ? _firstStep : nullptr; }
    void Follow(const Selectable& last, Selectable& next);

    PressGuard guard;

private:
    // He has said yes to it. What the question lay over may be hidden until the next frame.
    struct Agreed {
        Ref<Selectable> deed;
        std::int64_t until = 0; // frame
    };

    // By his arrows
    void UseMenu(const Areas& open);
    Vector2 TakeStep(bool isMenuOpen);
    void Move(Vector2 direction);
    bool IsWaiting() const;
    Ref<Selectable> FindFirstStep(Vector2 direction) const;
    Ref<Selectable> FindStep(Vector2 direction);

    // By itself
    void Find(const Areas& open);
    bool IsLaidOut() const;
    void KeepInSight() const;
    bool IsOfLastPage(const Areas& open);
    bool IsOnSameWay(const Areas& open, const Ref<Selectable>& last) const;
    void Remember() { _wayBack.Remember(*_control, _pageDeed, _control == _watched); }
    void Leave();

    // Pressing
    Ref<Selectable> FindTarget(const Areas& open) const;
    void Press(const Areas& open);
    bool IsMeant(const Selectable& price) const;
    void AskFor(const Ref<Selectable>& deed);
    void PressAgreed();
    void RememberDeed(const Areas& open);
    void KeepTarget(const Areas& open);

    // Writing
    void FollowWriting(const Areas& open);
    void TakeLetters(const Areas& open);
    Ref<engine::InputField> FindField(const Areas& open) const;

    Ref<Selectable> _control;       // it lies there
    bool _isChosen = false;         // he has moved it there himself
    std::int64_t _arrival = 0;      // the frame in which it came or went elsewhere by itself, or a tab changed the page
    Ref<engine::SceneObject> _page; // on which it was in the last frame
    std::int64_t _lastFrame = -1;

    Ref<Selectable> _shownTarget; // what Enter would press, as key caps show it
    Ref<Selectable> _shownFor;    // what it lay on then
    Ref<Selectable> _firstStep;   // from the way out, as they show it, too
    std::string _pageDeed;        // what the deed says; empty where there is none

    Ref<Selectable> _paid;    // a price on which he has pressed, or to which it has returned: it asks from now on
    Ref<Selectable> _watched; // the advertisement that he has begun last
    Agreed _agreed;
    Ref<engine::InputField> _edited;
    Ref<Selectable> _written; // the field that he has just filled in

    HeldArrows _arrows;
    WayBack _wayBack;
};

} // namespace ui

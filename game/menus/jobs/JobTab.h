#pragma once
// JobTab: one tab of the job board: what its list shows, and what the large button does about the chosen entry. It
// stands on the row of its filters, which is active while the player is on this tab.
//
// A new one: a class with Fill and Take, and a line in NewJobMenu::Build.

#include "engine/scene/Component.h"

namespace jobs {
struct JobLevelData;
}
namespace ui {
class CanvasScreenControllerSO;
}

namespace menus {

class NewJobMenu;

class JobTab : public engine::Component {
public:
    template <class T>
    using Ref = engine::Ref<T>;

    void Open();
    void Close();
    bool IsOpen() const { return GetObject().IsActiveSelf(); }
    virtual void Take() = 0; // the large button
    // What opens a job that can't be taken now, in the words of the button: "Buy an office". Empty for others.
    virtual std::string GetUnlockWords(const jobs::JobLevelData&) const { return {}; }
    virtual void OnSubMenuClosed() {} // the player goes back while something of this tab lies over the board
    virtual const char* GetRefreshEvent() const { return nullptr; } // the channel that brings other jobs, if any does

protected:
    virtual void Fill() = 0; // on an empty board

    NewJobMenu& GetBoard() const;
    ui::CanvasScreenControllerSO& GetScreens() const;
};

} // namespace menus

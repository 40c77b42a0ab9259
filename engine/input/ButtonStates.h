#pragma once
// ButtonStates: which buttons of a device are held, and which went down or up in this frame.

#include <bitset>
#include <utility>
#include <vector>

namespace engine {

class ButtonStates {
public:
    static constexpr std::size_t most = 128;

    bool IsHeld(std::size_t button) const { return button < most && _held[button]; }
    bool WasPressed(std::size_t button) const { return button < most && _pressed[button]; }
    bool WasReleased(std::size_t button) const { return button < most && _released[button]; }

    // Counts from the next frame on. One that goes down and up between two frames was pressed and released in one.
    void Change(std::size_t button, bool isDown) {
        if (button < most) {
            _changes.emplace_back(button, isDown);
        }
    }

    void TakePress(std::size_t button) { _pressed.reset(button); }

    // Its next release isn't told.
    void TakeRelease(std::size_t button) {
        _released.reset(button);
        _taken[button] = _held[button];
    }

    void ReleaseAll() {
        for (std::size_t button = 0; button < most; ++button) {
            Change(button, false);
        }
    }

    void BeginFrame() {
        _pressed.reset();
        _released.reset();
        for (const auto& [button, isDown] : std::exchange(_changes, {})) {
            if (_held[button] != isDown) { // a held key repeats its press
                _held[button] = isDown;
                const bool isTaken = !isDown && _taken[button];
                _taken.reset(button);
                (isDown ? _pressed : _released)[button] = !isTaken;
            }
        }
    }

private:
    std::bitset<most> _held;
    std::bitset<most> _pressed;
    std::bitset<most> _released;
    std::bitset<most> _taken;
    std::vector<std::pair<std::size_t, bool>> _changes;
};

} // namespace engine

#pragma once
// TouchStates: the fingers on the screen, frame by frame.
//
// Every finger is seen going down in one frame and coming up in a later one, however fast it was and however long the
// frame took: what comes too early waits for the next frame.

#include "engine/input/Input.h"

#include <vector>

namespace engine {

class TouchStates {
public:
    const std::vector<Touch>& GetAll() const { return _touches; }

    // Counts from the next frame on.
    void Change(int id, TouchPhase phase, Vector2 position) { _changes.push_back({id, phase, position, {}}); }

    // For a finger that comes down: the smallest id that none has.
    int GetFreeId() const;

    // Every finger is gone without having come up.
    void CancelAll();

    void BeginFrame();

private:
    Touch* Find(int id);
    bool TryApply(const Touch& change); // false when it has to wait

    std::vector<Touch> _touches;
    std::vector<Touch> _changes;
};

} // namespace engine

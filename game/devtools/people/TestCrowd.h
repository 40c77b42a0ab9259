#pragma once
// TestCrowd: people of the street whom a developer lets come and go on the footpaths around the camera, one of them
// selected. They are those of the game, with all that they know and do; only how many there are he says himself.

#include "engine/render/Camera.h"
#include "game/people/street/UtilityPedestrian.h"

#include <vector>

namespace devtools {

class TestCrowd {
public:
    using Ped = engine::Ref<people::UtilityPedestrian>;

    // The object that stands for the player's bus: people notice it, and think less often far from it. At first the
    // main camera.
    void SetFocus(engine::Ref<engine::SceneObject> focus);
    engine::Ref<engine::SceneObject> GetFocus() const { return _focus; }

    // In the order in which they came.
    const std::vector<Ped>& GetPeds() const { return _peds; }
    int GetCount() const { return static_cast<int>(_peds.size()); }
    int GetSelectedIndex() const { return _selected; } // -1 is nobody
    void SetSelectedIndex(int index);                  // held within those who are there
    Ped GetSelectedPed() const { return _selected >= 0 ? _peds[static_cast<std::size_t>(_selected)] : nullptr; }

    Ped Spawn(); // none where there are no footpaths
    void Spawn(int count);
    // He stands there, with time for somebody.
    static void PutBefore(const people::UtilityPedestrian& somebody, people::UtilityPedestrian& ped);
    void Despawn(Ped ped);
    void DespawnNewest(int count);
    void DespawnAll() { DespawnNewest(GetCount()); }

    // Places on footpaths where people come from, within 60 m of the focus.
    const std::vector<int>& GetSpawnPoints();

private:
    void Prepare();

    std::vector<Ped> _peds;
    int _selected = -1;
    engine::Ref<engine::SceneObject> _focus;
    std::vector<int> _spawnPoints; // their waypoints
    int _graphVersion = -1;        // for which these were found
    engine::Vector3 _center;       // around which they lie
};

} // namespace devtools

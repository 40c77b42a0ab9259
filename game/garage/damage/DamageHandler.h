#pragma once
// DamageHandler: crashes leave their marks on a bus, part by part, until it is repaired. The player's own bus keeps
// them in the garage; one that is lent has them for the ride only.
//
//   DamageHandler::Attach(bus, uniqueID);   // as it is
//   handler.Enable();                       // and from now on each crash adds to it

#include "engine/physics/Body.h"
#include "game/garage/damage/DamageVisualizers.h"
#include "game/garage/record/GarageSaveData.h"

#include <string>
#include <vector>

namespace garage {

// A part, and how damaged it is. A hit within its reach damages it, and more so the farther it is from the middle,
// unless all of it is shaken alike.
struct DamageableTruckPart {
    std::string DamageId;
    engine::Vector3 Origin;               // in the bus's own space
    float DamageDistanceThreshold = 3.0f; // metres
    bool isShakenWhole = false;
    std::vector<std::unique_ptr<IDamageVisualizer>> damageVisualizers;
    float Damage = 0.0f; // 0..1

    void ApplyDamage(float more); // or less
};

class DamageHandler : public engine::Component {
    COMPONENT(DamageHandler, Component)

public:
    static DamageHandler& Attach(engine::SceneObject& bus, const std::string& uniqueID);

    // The bus that one sees now; an empty id is one that is lent for a ride. None when it isn't there.
    static engine::Ref<DamageHandler> FindLive(const std::string& uniqueID);

    void Enable();
    void Store(); // in the garage, when something has changed

    void RepairAll() { ChangeAll(-2.0f); }
    void DamageAll(float share = 1.0f) { ChangeAll(share); }

    std::vector<DamageData> GetDamages() const; // of parts that have any
    void SetDamages(const std::vector<DamageData>& damages);

    void HandleDamage(const engine::Contact& collision);

private:
    void WhenDisabled() { Store(); }
    void WhenQuitting() { Store(); }
    void EachFrame();

    void AddParts();
    DamageableTruckPart& AddPart(std::string id, engine::Vector3 origin, float reach);
    void AddDents(DamageableTruckPart& part, std::vector<engine::Vector3> places);
    void AddPane(DamageableTruckPart& part, const std::string& name, float threshold);
    void ChangeAll(float more);

    // All made at run time.
    std::vector<DamageableTruckPart> _parts;
    DV_TruckEngine* _engine = nullptr;
    std::shared_ptr<engine::Material> _paint;
    std::size_t _dentCount = 0;
    std::string _uniqueID;
    double _lastCollisionTime = 0.0; // seconds of the game's clock
    bool _isListening = false;
    bool _hasChanged = false;
};

} // namespace garage

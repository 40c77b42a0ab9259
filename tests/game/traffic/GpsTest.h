#pragma once
// GpsTest: a bus without an engine on tiles that are roads alone, and a GPS that leads it.

#include "engine/World.h"
#include "engine/core/Time.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/gps/GPSController.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/traffic/tiles/TilePaths.h"
#include "game/world/tiles/TileTemplates.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace traffic {

using engine::Quaternion;
using engine::Ref;
using engine::SceneObject;
using engine::Vector3;

class Receiver : public engine::Object, public IGPSUpdateReciver {
public:
    void OnGPSUpdate(const GPSInfoData& info) override { told.push_back(info); }

    std::vector<GPSInfoData> told;
};

class GpsTest : public testing::Test {
protected:
    void SetUp() override {
        SceneObject& object = SceneObject::Create("GPS");
        object.SetActive(false);
        gps = &object.AddComponent<GPSController>();
        gps->_runtimePlayerData = &player;
        gps->RegisterGPSUpdateReciver(&receiver);
        object.SetActive(true);
        bus = &SceneObject::Create("Bus");
        gps->NoPathAvailable.Add(&*gps, [this](GPSNoPathReason reason) { reasons.push_back(reason); });
    }
    void TearDown() override {
        engine::World::Clear();
        player.ResetData();
    }

    static void Lay(std::string_view name, Vector3 position,
                    decltype(&TilePaths::FillRoads) fill = &TilePaths::FillRoads) {
        auto& paths = engine::CreateAsset<LocalPathAsset>("paths");
        fill(*world::TileTemplates::GetPlan(name), paths);
        SceneObject& tile = SceneObject::Create(std::string(name));
        tile.SetPosition(position);
        LocalPathCollection::RegisterPlacement(&paths, &tile);
    }

    void Begin(Vector3 position, float yaw = 0) {
        bus->SetPose(position, Quaternion::Euler(0, yaw, 0));
        player.SetPlayer(bus);
        gps->Initialize(RuntimePathMergeSystem::GetInstance()->GetPathQuery());
    }

    static void Wait(float seconds) {
        for (const double end = engine::Time::GetNow() + seconds; engine::Time::GetNow() < end;) {
            engine::World::Step();
        }
    }

    // On to the route's next points, as a driver would.
    void Drive(float metres) {
        while (metres > 0 && gps->HasPath()) {
            const std::vector<Vector3>& points = receiver.told.back().route->gpsPoints;
            const bool isAtFirst = points.size() > 1 && Distance(points[0], bus->GetPosition()) < 3;
            const Vector3 way = points[isAtFirst ? 1 : 0] - bus->GetPosition();
            bus->SetPose(bus->GetPosition() + way.Normalized() * 2, Quaternion::LookRotation(way));
            metres -= 2;
            engine::World::Step();
        }
    }

    // Where the route first comes to a junction.
    TrafficSignal& AddSignal() {
        const GPSRoute& way = *receiver.told.back().route;
        const int stopLine = WaypointSystemRegistry::Get("Vehicle")->TagBit("JunctionStart");
        const auto line = std::ranges::find_if(way.waypointIds, [stopLine](int id) {
            return (RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(id)->tags & stopLine) != 0;
        });
        SceneObject& post = SceneObject::Create("Signal");
        post.SetPosition(way.gpsPoints.at(static_cast<std::size_t>(line - way.waypointIds.begin())));
        TrafficSignal& signal = post.AddComponent<TrafficSignal>();
        Wait(2);
        return signal;
    }

    foundation::RuntimePlayerData player;
    Receiver receiver;
    Ref<GPSController> gps;
    Ref<SceneObject> bus;
    std::vector<GPSNoPathReason> reasons;
};

} // namespace traffic

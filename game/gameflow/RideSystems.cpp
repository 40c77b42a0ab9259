// The systems of a ride, in their order. A new one is added here, and to the same place in tools/borders.txt.

#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/AutopilotCinematicLink.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/GroundSystem.h"
#include "game/gameflow/ride/IntermediateStopSystem.h"
#include "game/gameflow/ride/OnFootSystem.h"
#include "game/gameflow/ride/PauseSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideBoot.h"
#include "game/gameflow/ride/RideCameraSystem.h"
#include "game/gameflow/ride/RideClock.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideFeatureAnalytics.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideScreen.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/RoadEventSystem.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/ride/TerrainGate.h"
#include "game/gameflow/ride/TollSystem.h"
#include "game/gameflow/ride/WashSystem.h"
#include "game/gameflow/ride/WeatherFxSystem.h"
#include "game/gameflow/score/RideScore.h"
#include "game/gameflow/tutorial/FirstTutorialEvent.h"
#include "game/gameflow/tutorial/RideHints.h"

using engine::Ref;
using engine::SceneObject;

namespace gameflow {

template <class T>
void GameManager::AddSystem(Ref<T>& place) {
    T& system = GetObject().AddComponent<T>();
    system._ride = this;
    place = &system;
    _systems.emplace_back(&system);
}

GameManager& GameManager::Add(SceneObject& object) {
    GameManager& ride = object.AddComponent<GameManager>();
    ride._gameData = GameData::Load();
    ride.AddSystem(ride.time);
    ride.AddSystem(ride.attention);
    ride.AddSystem(ride.screen);
    ride.AddSystem(ride.route);
    ride.AddSystem(ride.traffic);
    ride.AddSystem(ride.assets);
    ride.AddSystem(ride.bus);
    ride.AddSystem(ride.destination);
    ride.AddSystem(ride.checkPoints);
    ride.AddSystem(ride.gate);
    ride.AddSystem(ride.gps);
    ride.AddSystem(ride.stops);
    ride.AddSystem(ride.clock);
    ride.AddSystem(ride.camera);
    ride.AddSystem(ride.rest);
    ride.AddSystem(ride.detours);
    ride.AddSystem(ride.shelters);
    ride.AddSystem(ride.tolls);
    ride.AddSystem(ride.driver);
    ride.AddSystem(ride.foot);
    ride.AddSystem(ride.wash);
    ride.AddSystem(ride.care);
    ride.AddSystem(ride.ground);
    ride.AddSystem(ride.cinematic);
    ride.AddSystem(ride.weather);
    ride.AddSystem(ride.cabin);
    ride.AddSystem(ride.pause);
    ride.AddSystem(ride.weatherFx);
    ride.AddSystem(ride.roadEvents);
    ride.AddSystem(ride.score);
    ride.AddSystem(ride.features);
    ride.AddSystem(ride.end);
    ride.AddSystem(ride.tutorial);
    ride.AddSystem(ride.hints);
    ride.AddSystem(ride.boot);
    return ride;
}

} // namespace gameflow

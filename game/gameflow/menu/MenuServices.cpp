// The services that the menu's screens share. A new one is one more line.

#include "engine/assets/Resources.h"
#include "game/career/places/BusPlaces.h"
#include "game/career/places/CityInfo.h"
#include "game/career/places/StateSO.h"
#include "game/career/player/AvatarInfo.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/menu/MainMenuController.h"
#include "game/garage/GarageInfo.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/routes/TerrainPrefab.h"

using engine::Resources;

namespace gameflow {

// Collects the services in a local set, each under its own type, and then moves them into the
// container that the caller will own.
std::unique_ptr<foundation::ContainerImpl> MainMenuController::MakeContainer() {
    foundation::ComponentSetImpl services;
    // Turns a Ref into the plain pointer that registration takes. An empty Ref is still registered
    // under its type, as null, so a missing asset does not stop the others.
    const auto add = [&services]<class Service>(const Ref<Service>& service) {
        services.RegisterSingleton(service ? &*service : nullptr);
    };
    services.RegisterSingleton(this);
    add(topBarMenu);
    // Rides
    add(GameData::Load());
    // Buses
    services.RegisterSingleton(&garage::GarageInfo::Get());
    add(garage::GarageInfo::Get().vehicleAmenitiesInfo);
    // The map
    add(routeInfo);
    services.RegisterSingleton(&world::RegionSO::Get());
    add(world::TerrainPrefabInfo::Load());
    // The company
    services.RegisterSingleton(&career::StateSO::Get());
    services.RegisterSingleton(&career::CityInfo::Get());
    add(Resources::Load<career::FactoryInfo>("Career/Factories"));
    add(Resources::Load<career::DepotInfo>("Career/Depots"));
    add(Resources::Load<career::AvatarInfo>("Career/Avatars"));

    // Both interfaces lead to the controller that was registered above as this, so a screen can
    // ask for either one without knowing MainMenuController.
    services.RegisterInterface<career::ICurrencyResolver, MainMenuController>();
    services.RegisterInterface<IMenuController, MainMenuController>();
    // C++ leaves the order of these three arguments open, so none of the Take calls may rely on
    // another having run first.
    return std::make_unique<foundation::ContainerImpl>(services.TakeComponents(), services.TakeInternalComponents(),
                                                       services.TakeInterfaces());
}

} // namespace gameflow

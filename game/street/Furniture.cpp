// Poles and wires, signals, the bus stop, signs, and what is parked at the kerb.

#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "game/street/StreetSite.h"
#include "game/world/GivesWay.h"
#include "game/world/builders/ContactShade.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/vehicles/VehicleClasses.h"

namespace street {

using engine::Color;
using engine::Quaternion;
using engine::Vector3;
using world::ModelAsset;

namespace {

const world::DetailDistances small = {30, 75, 160};
const world::DetailDistances tall = {35, 100, 450};

// Gives each piece the town's material. What needs another, as the wires do, replaces it on the
// asset before placing it.
ModelAsset Make(const char* name, world::Model model, const world::DetailDistances& distances) {
    return ModelAsset::Make(name, std::move(model), world::GetTownMaterial(), distances);
}

// Off by day; StreetNight switches it on.
void AddLamp(engine::SceneObject& pole) {
    engine::SceneObject& head = pole.AddChild("Lamp");
    // In the pole's own space, so it turns with the pole. It isn't read from the model: if
    // BuildPole moves its lamp, this has to follow.
    head.SetLocalPosition({-1.95f, 6.6f, 0});
    auto& light = head.AddComponent<engine::Light>();
    light.color = Color::FromHex(0xFFD9A0);
    light.intensity = 26;
    light.range = 20;
    light.SetEnabled(false);
}

void AddPoles(engine::SceneObject& parent, StreetSite& site) {
    constexpr float spacing = 34.0f;
    // The three kinds are made once and placed many times. Wires can't be shared like this, since
    // each span has its own ends.
    const ModelAsset plain = Make("Pole", world::BuildPole({}), tall);
    const ModelAsset withLamp = Make("Pole", world::BuildPole({.hasLamp = true}), tall);
    const ModelAsset withTransformer = Make("Pole", world::BuildPole({.hasLamp = true, .hasTransformer = true}), tall);
    const world::Road& road = site.roads.main;
    std::vector<Vector3> before;
    int number = 0;
    for (float distance = 15; distance < road.curve.GetLength(); distance += spacing, ++number) {
        const bool isInTown = distance > StreetRoads::townStart && distance < StreetRoads::townEnd;
        const RoadSide place = FindRoadSide(road, distance, 1, isInTown ? 0.55f : 2.2f);
        // Counted over all poles, also those outside the town: numbers 3, 10, 17 and so on get a
        // transformer if they stand in town. Both kinds used in town have a lamp in the model,
        // which is why AddLamp goes by isInTown alone.
        const ModelAsset& asset = !isInTown ? plain : number % 7 == 3 ? withTransformer : withLamp;
        // In town the foot is raised by the height of the pavement; outside, it is set on the
        // land, which may lie higher or lower than the road.
        const Vector3 foot = isInTown ? place.position + Vector3{0, 0.15f, 0} : site.land.OnGround(place.position);
        const Quaternion rotation = place.LookAlong();
        engine::SceneObject& pole = asset.Place(parent, foot, rotation);
        if (isInTown) {
            AddLamp(pole);
        }
        site.Take(foot, 0.7f);
        std::vector<Vector3> ends;
        for (const Vector3& point : world::GetWirePoints()) {
            // The wire points belong to the pole's model, so they are turned with the pole and
            // then moved to its foot.
            ends.push_back(foot + rotation * point);
        }
        // The first pole has nothing to be joined to. The ends already hold their final positions,
        // so the wires are placed at the origin without a turn.
        if (!before.empty()) {
            ModelAsset wires = Make("Wires", world::BuildWires(before, ends, 0.55f), {70, 220});
            wires.material = world::GetWireMaterial();
            wires.castsShadow = false;
            wires.Place(parent, {}, Quaternion::Identity());
        }
        // Only after the wires are built, as they need the ends of both poles.
        before = std::move(ends);
    }
}

void AddCrossing(engine::SceneObject& parent, const StreetSite& site) {
    // The number chooses the light that the model shows. Nothing here changes it later: the main
    // road has green for good, and the side road red.
    const ModelAsset red = Make("Signal", world::BuildSignal(0), small);
    const ModelAsset green = Make("Signal", world::BuildSignal(2), small);
    const world::Road& road = site.roads.main;
    // They look at those who come: on the left against the road's direction, on the right along it.
    const RoadSide left = FindRoadSide(road, StreetRoads::crossing - 3.6f, -1, 0.5f);
    const RoadSide right = FindRoadSide(road, StreetRoads::crossing + 3.6f, 1, 0.5f);
    const Vector3 kerb{0, 0.16f, 0};
    green.Place(parent, left.position + kerb, Quaternion::LookRotation(-left.forward));
    green.Place(parent, right.position + kerb, Quaternion::LookRotation(right.forward));
    // Measured along the side road, 9 from its beginning.
    const RoadSide mouth = FindRoadSide(site.roads.side, 9, 1, 0.5f);
    red.Place(parent, mouth.position + kerb, Quaternion::LookRotation(mouth.forward));
}

void AddBusStop(engine::SceneObject& parent, StreetSite& site) {
    const ModelAsset shelter = Make("Bus Shelter", world::BuildBusShelter(4), tall);
    const ModelAsset sign = Make("Bus Stop Sign", world::BuildRoadSign(world::RoadSign::BusStop), small);
    const ModelAsset bench = Make("Bench", world::BuildBench(), small);
    const ModelAsset bin = Make("Bin", world::BuildBin(), small);
    const world::Road& road = site.roads.main;
    // `along` counts from the stop in the road's direction, negative before it, and `back` from
    // the edge of the road away from it. The sign thus stands 6.5 past the middle of the shelter
    // and the bench 7 before it.
    const auto stand = [&](const ModelAsset& asset, float along, float back) {
        const RoadSide place = FindRoadSide(road, StreetRoads::busStop + along, -1, back);
        asset.Place(parent, place.position + Vector3{0, 0.165f, 0}, place.LookAtRoad());
    };
    stand(shelter, 0, 2.0f);
    stand(sign, 6.5f, 0.5f);
    stand(bin, -4.6f, 1.8f);
    stand(bench, -7.0f, 1.9f);
    // A small green lies behind the stop.
    for (float along : {-9.0f, 0.0f, 9.0f}) {
        const RoadSide place = FindRoadSide(road, StreetRoads::busStop + along, -1, pavementWidth);
        // Three claims, 9 apart and 5 beyond the pavement, follow the road better than a single
        // large one would. They have to be made before anything else is put there.
        site.Take(place.position + place.away * 5, 4.0f);
    }
}

void AddSigns(engine::SceneObject& parent, const StreetSite& site) {
    const ModelAsset limit = Make("Sign", world::BuildLimitSign(50), small);
    const ModelAsset school = Make("Sign", world::BuildRoadSign(world::RoadSign::School), small);
    const ModelAsset milestone = Make("Milestone", world::BuildMilestone(), small);
    const auto stand = [&](const ModelAsset& asset, float distance, float side, float back) {
        const RoadSide place = FindRoadSide(site.roads.main, distance, side, back);
        // On side -1 the sign looks against the road's direction, on side 1 along it.
        const Quaternion rotation = Quaternion::LookRotation(place.forward * side); // towards those who come
        asset.Place(parent, site.land.OnGround(place.position), rotation);
    };
    // Each limit stands 15 outside the town, on the side of those who are driving in: -1 at the
    // start, 1 at the end.
    stand(limit, StreetRoads::townStart - 15, -1, 1.2f);
    stand(school, StreetRoads::townStart - 62, -1, 1.2f);
    stand(limit, StreetRoads::townEnd + 15, 1, 1.2f);
    // At 100, 300, 500 and so on, but only where the density is below 0.2, so the built-up part
    // has none.
    for (float distance = 100; distance < site.roads.main.curve.GetLength(); distance += 200) {
        if (StreetRoads::GetDensity(distance) < 0.2f) {
            stand(milestone, distance, -1, 1.0f);
        }
    }
    for (std::uint32_t i = 0; i < 3; ++i) {
        // They stand at 340, 670 and 1000, each with its own picture, so the main road has to
        // reach beyond 1000.
        const float distance = 340 + 330 * static_cast<float>(i);
        const RoadSide place = FindRoadSide(site.roads.main, distance, -1, 7);
        Make("Billboard", world::BuildBillboard(i + 1), tall)
            .Place(parent, site.land.OnGround(place.position),
                   Quaternion::LookRotation(place.away * -0.55f - place.forward));
    }
}

// Over the road before the temple, from house to house.
void AddBunting(engine::SceneObject& parent, const StreetSite& site) {
    for (int i = 0; i < 6; ++i) {
        // Six strings, from 26 before the temple to 26.5 after it. Their heights alternate between
        // 6.3 and 6.9, and the right end lies 3 further on, so they cross the road at a slant.
        const float distance = StreetRoads::temple - 26 + 10.5f * static_cast<float>(i);
        const Vector3 up{0, i % 2 ? 6.9f : 6.3f, 0};
        const RoadSide left = FindRoadSide(site.roads.main, distance, -1, pavementWidth + 0.6f);
        const RoadSide right = FindRoadSide(site.roads.main, distance + 3, 1, pavementWidth + 0.2f);
        // Each is built between its own two ends in final positions, hence a model for each and no
        // offset when it is placed.
        ModelAsset bunting = Make("Bunting", world::BuildBunting(left.position + up, right.position + up), {160});
        bunting.castsShadow = false;
        bunting.Place(parent, {}, Quaternion::Identity());
    }
}

// Nobody drives on where a road ends.
void CloseEnds(engine::SceneObject& parent, const StreetSite& site) {
    const ModelAsset barrier = Make("Barrier", world::BuildBarrier(), small);
    const auto close = [&](const world::Road& road, float distance) {
        const world::RoadPoint point = road.curve.At(distance);
        // Gives three barriers, at -3, -0.9 and 1.2; the next would be at 3.3, past the limit.
        for (float across = -3; across <= 3; across += 2.1f) {
            barrier.Place(parent, point.Beside(across), Quaternion::LookRotation(point.forward));
        }
    };
    // Both ends of the main road are closed, but only the far end of the side road: its beginning
    // has to stay open for those who turn in.
    close(site.roads.main, 2);
    close(site.roads.main, site.roads.main.curve.GetLength() - 2);
    close(site.roads.side, site.roads.side.curve.GetLength() - 2);
}

void AddParked(engine::SceneObject& parent, StreetSite& site) {
    using world::VehicleKind;
    const ModelAsset carts[] = {Make("Fruit Cart", world::BuildFruitCart(1), small),
                                Make("Fruit Cart", world::BuildFruitCart(2), small)};

    // A reference, so the draws go on in the site's own sequence. One draw more or less here
    // changes what is parked after it, and whatever uses site.random later.
    engine::Random& random = site.random;
    const auto findPose = [&](float distance, float side, float out, float turn) {
        // `out` is negated because it counts from the edge into the road, while FindRoadSide
        // counts away from it.
        const RoadSide place = FindRoadSide(site.roads.main, distance, side, -out);
        return std::pair(place.position,
                         Quaternion::LookRotation(place.forward * -side) * Quaternion::Euler(0, turn, 0));
    };
    const auto park = [&](VehicleKind kind, float distance, float side, float out, float turn) {
        const auto [position, rotation] = findPose(distance, side, out, turn);
        engine::SceneObject& vehicle =
            world::ParkVehicle(parent, kind, position, rotation, static_cast<std::uint32_t>(random.Range(0, 65536)));
        const world::ColliderBox box = world::GetVehicleBox(kind);
        vehicle.AddComponent<engine::BoxCollider>().SetBox(box.center, box.size);
        // The mass comes from the vehicle's class, so a truck and a scooter differ when something
        // runs into them.
        vehicle.AddComponent<world::GivesWay>().mass = world::VehicleClasses::Get(kind).mass;
    };
    for (float side : {-1.0f, 1.0f}) {
        // The step of 5 to 15 is also drawn after a `continue`, so the stretches kept free use up
        // random numbers too.
        for (float distance = StreetRoads::townStart + 20; distance < StreetRoads::townEnd - 15;
             distance += random.Range(5.0f, 15.0f)) {
            const bool isAtCrossing = std::fabs(distance - StreetRoads::crossing) < 13;
            const bool isAtJunction = std::fabs(distance - StreetRoads::junction) < 16;
            // Only side -1 is kept free here, since the stop is on that side; the crossing and the
            // junction are kept free on both.
            const bool isAtStop = side < 0 && std::fabs(distance - StreetRoads::busStop) < 28;
            if (isAtCrossing || isAtJunction || isAtStop) {
                continue;
            }
            // One draw decides: 30% three-wheelers, 25% cars, 30% rows of scooters, 10% fruit
            // carts, and the last 5% leave the place empty.
            const float chance = random.Value();
            if (chance < 0.30f) {
                park(VehicleKind::ThreeWheeler, distance, side, 0.85f, random.Range(-4.0f, 4.0f));
            } else if (chance < 0.55f) {
                park(world::VehicleClasses::Choose(world::parkedCars, random.Value()), distance, side, 1.0f,
                     random.Range(-3.0f, 3.0f));
            } else if (chance < 0.85f) {
                const int row = random.Range(2, 6); // side by side, their tails to the kerb
                for (int i = 0; i < row; ++i) {
                    park(VehicleKind::Scooter, distance + 0.85f * static_cast<float>(i), side, 1.0f,
                         62 + random.Range(-7.0f, 7.0f));
                }
                // Moves the loop itself on, past the row: 4 scooters take 3.4, and the usual
                // random step is added to that.
                distance += 0.85f * static_cast<float>(row);
            } else if (chance < 0.95f) {
                const auto [position, rotation] = findPose(distance, side, 0.8f, 90 + random.Range(-8.0f, 8.0f));
                const ModelAsset& asset = carts[random.Range(0, 2)];
                engine::SceneObject& cart = asset.Place(parent, position, rotation);
                // Carts don't go through `park`, as they have no VehicleKind: the mass is set by
                // hand and the shade takes its size from the model.
                cart.AddComponent<world::GivesWay>().mass = 160;
                const Vector3 size = asset.bounds.GetSize();
                world::AddContactShade(cart, {size.x, size.z});
            }
        }
    }
    park(VehicleKind::Truck, StreetRoads::townEnd - 20, 1, 1.35f, 0);
}

} // namespace

// Poles and the bus stop make their claims on the site here, and of these steps only AddParked
// draws from site.random. A new step that draws before it would change all that is parked.
void BuildFurniture(engine::SceneObject& parent, StreetSite& site) {
    AddPoles(parent, site);
    AddCrossing(parent, site);
    AddBusStop(parent, site);
    AddSigns(parent, site);
    AddBunting(parent, site);
    CloseEnds(parent, site);
    AddParked(parent, site);
}

} // namespace street

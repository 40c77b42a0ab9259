/*
 * Puts a tile's landmarks and market stalls on it, as its plan lists them, and adds mist to tiles
 * in the hills. AddLandmarks makes a placer for one tile, which takes models from a set that is
 * shared between tiles and stands them on the ground, on the water or on the plan's lifted height.
 * What moves gets its component here and runs by itself from then on. The collider boxes gather in
 * the TilePlacer while things are placed, and go to the caller's list at the end.
 */
#include "game/world/tiles/dressing/LandmarkPlacer.h"

#include "game/world/builders/Landmarks.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/dressing/TilePlacer.h"
#include "game/world/tiles/dressing/HillMist.h"
#include "game/world/tiles/dressing/MovingThings.h"

namespace world {

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

// The models that tiles have in common. Building them takes a while, so it happens once; flags are
// missing here because their shape depends on the road.
struct Models {
    ModelAsset tower, blades, pavilion, lighthouse, viaduct, engine, carriage;
    std::vector<ModelAsset> boats, beachedBoats, stalls;

    Models() {
        // Takes the model by value and moves it on, so that the large meshes aren't copied on
        // their way into the asset.
        const auto make = [](const char* name, Model model, DetailDistances distances) {
            return ModelAsset::Make(name, std::move(model), GetTownMaterial(), std::move(distances));
        };
        tower = make("Turbine", BuildTurbineTower(), {300, 3000});
        blades = make("Blades", BuildTurbineBlades(), {3000});
        pavilion = make("Pavilion", BuildPavilion(), {120, 1200});
        lighthouse = make("Lighthouse", BuildLighthouse(), {200, 3000});
        viaduct = make("Viaduct", BuildViaduct(), {600, 3000});
        engine = make("Engine", BuildCarriage(true), {200, 1500});
        carriage = make("Carriage", BuildCarriage(false), {200, 1500});
        // The seed gives six variants of boats and stalls, from which the placer picks.
        for (std::uint32_t seed = 0; seed < 6; ++seed) {
            boats.push_back(make("Boat", BuildFishingBoat(seed), {90, 900}));
            // The same boat under another name: on the beach it is placed without Afloat and so
            // lies still.
            beachedBoats.push_back(boats.back());
            beachedBoats.back().name = "Beached Boat";
            stalls.push_back(make("Stall", BuildMarketStall(seed), {55, 260}));
        }
    }

    static const Models& Get() {
        // Built at the first call and kept until the program ends, so references to it stay valid.
        static const Models models;
        return models;
    }
};

class LandmarkPlacer {
public:
    // Keeps a reference to the plan, which has to outlive the placer.
    LandmarkPlacer(SceneObject& parent, const TilePlan& plan) : _placer(parent, plan.description.seed), _plan(plan) {}

    void Place(const TileLandmark& landmark) {
        const Models& models = Models::Get();
        const Quaternion turn = Quaternion::Euler(0, landmark.turn, 0);
        const Vector3 ground = _plan.OnGround(landmark.place);
        // The level of the tile's first water counts for whatever floats here; a tile without
        // water takes 0.
        const float water = _plan.description.waters.empty() ? 0.0f : _plan.description.waters.front().level;
        const Vector3 afloat{ground.x, water, ground.z};
        // Turn and scale of the landmark apply to each model that is put this way; `scale` comes
        // on top of the landmark's own.
        const auto put = [&](const ModelAsset& model, Vector3 position, float scale = 1) -> SceneObject& {
            return _placer.Put(model, position, turn, landmark.scale * scale);
        };
        switch (landmark.kind) {
        case LandmarkKind::WindTurbine: {
            SceneObject& tower = put(models.tower, ground);
            // The blades are a child of the tower and go with its pose. Their first angle comes
            // from the place, so that turbines in a row don't turn in step: at x = 100 and x = 130
            // they are 30 degrees apart.
            SceneObject& blades = models.blades.PlaceWithoutColliders(tower, {0, turbineHub, 3.4f},
                                                                      Quaternion::Euler(0, 0, landmark.place.x));
            blades.AddComponent<Rotor>();
            WarningLamp::Add(tower, turbineHub + 3.0f);
            break;
        }
        case LandmarkKind::Ghats:
        case LandmarkKind::Houseboat:
        case LandmarkKind::SteelBridge:
        case LandmarkKind::TempleTower:
            break; // as the part of the country has them: see LandmarkModifier and BuildingModifier
        case LandmarkKind::WaterTemple: // its pavilions
            for (const float x : {-13.0f, 13.0f}) {
                // The offset is turned with the temple, so the pavilions keep their places beside
                // it whichever way it looks.
                put(models.pavilion, afloat + turn * Vector3{x, 1.2f, 8.0f});
            }
            break;
        case LandmarkKind::Pavilion:
            put(models.pavilion, ground);
            break;
        case LandmarkKind::FishingBoat:
            // Afloat sets the whole rotation in each frame. Without the turn handed over here, the
            // bow would swing round to 0 degrees.
            put(_placer.Pick(models.boats), afloat).AddComponent<Afloat>().turn = landmark.turn;
            break;
        case LandmarkKind::BeachedBoat:
            put(_placer.Pick(models.beachedBoats), ground + Vector3{0, 0.35f, 0});
            break;
        case LandmarkKind::Lighthouse:
            Beacon::Add(put(models.lighthouse, ground));
            break;
        case LandmarkKind::Viaduct:
            put(models.viaduct, _plan.Lift(landmark.place));
            // The train gets the same pose as the viaduct, so its x axis runs along with it.
            AddTrain(_plan.Lift(landmark.place), turn);
            break;
        }
    }

    // Over the road from house to house, and over the view from behind a bus.
    void HangFlags() {
        constexpr float spacing = 22.0f, reach = 8.4f, height = 7.8f;
        const TileRoad& road = _plan.GetRoad(0).road;
        // Keeps 30 metres away from both ends of the town. From 0 to 200 metres, lines hang at 30,
        // 52 and so on up to 162; a town of 60 metres or less gets none.
        for (float distance = road.townFrom + 30; distance < road.townTo - 30; distance += spacing) {
            const Vector3 up{0, height, 0};
            // Each line is a mesh of its own, since its ends follow the road. It crosses at a
            // slant: the right end is 5 metres further on than the left one.
            ModelAsset flags = ModelAsset::Make(
                "Flags",
                BuildBunting(_plan.Beside(0, distance, -reach) + up, _plan.Beside(0, distance + 5, reach) + up),
                GetTownMaterial(), {70, 200});
            flags.castsShadow = false;
            // The mesh already holds the places along the road, so the object itself stays at the
            // origin.
            flags.PlaceWithoutColliders(_placer.GetParent(), {}, Quaternion::Identity());
        }
    }

    void PlaceStall(const PropSpot& spot) {
        _placer.Put(_placer.Pick(Models::Get().stalls), spot.position, spot.rotation);
    }

    // To be called after the last thing has been placed, for it hands over what has gathered until
    // then.
    std::vector<engine::StaticBox> TakeBoxes() { return _placer.TakeBoxes(); }

private:
    // The engine has to be the first child: TrainRun lines the children up in their order, from
    // the front backwards. That is also why they can all start at the same spot here.
    void AddTrain(Vector3 middle, Quaternion turn) {
        constexpr int carriages = 8;
        SceneObject& train = _placer.GetParent().AddChild("Train");
        train.SetLocalPose(middle, turn);
        Models::Get().engine.PlaceWithoutColliders(train, {}, Quaternion::Identity());
        for (int i = 0; i < carriages; ++i) {
            Models::Get().carriage.PlaceWithoutColliders(train, {}, Quaternion::Identity());
        }
        train.AddComponent<TrainRun>();
    }

    TilePlacer _placer;
    // Not owned.
    const TilePlan& _plan;
};

} // namespace

void AddLandmarks(SceneObject& tile, const TilePlan& plan, std::vector<engine::StaticBox>& boxes) {
    // Stands before the early return, as a tile in the hills needs its mist even without landmarks
    // or stalls.
    if (plan.description.IsInHills()) {
        tile.AddComponent<HillMist>();
    }
    if (plan.description.landmarks.empty() && plan.stalls.empty()) {
        return;
    }
    LandmarkPlacer placer(tile.AddChild("Landmarks"), plan);
    for (const TileLandmark& landmark : plan.description.landmarks) {
        placer.Place(landmark);
    }
    for (const PropSpot& spot : plan.stalls) {
        placer.PlaceStall(spot);
    }
    if (plan.description.IsVillage()) {
        placer.HangFlags();
    }
    // Adds to the list and leaves what the caller already has in it.
    for (engine::StaticBox& box : placer.TakeBoxes()) {
        boxes.push_back(box);
    }
}

} // namespace world

/*
 * Puts the GPS together under one object: a controller that tells the arrows and the map about the
 * route, and a camera that renders the map into a picture. All parts share one player resource, so
 * setting the player there reaches the controller, the map and the camera alike.
 */
#include "game/traffic/gps/Gps.h"

#include "engine/assets/Resources.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/Layers.h"
#include "game/traffic/gps/GPSArrowManager.h"
#include "game/traffic/gps/GPSMap.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/ui/Theme.h"

namespace traffic {

using engine::SceneObject;

static GPSCameraRenderThrottle& AddMapCamera(SceneObject& object, const Gps& gps) {
    auto& camera = object.AddComponent<engine::Camera>();
    camera.target = gps.picture;
    // Sees just the layer on which AddToMap puts things, so the world itself stays out of the
    // picture.
    camera.cullingMask = foundation::MaskOf({foundation::Layer::Minimap});
    camera.clear = engine::CameraClear::Color;
    camera.background = ui::colors::night;
    camera.order = -10; // before the picture that shows it
    camera.nearClip = 20.0f;
    camera.farClip = 900.0f;
    camera.hasShadows = false;
    camera.hasPostEffects = false;
    object.AddComponent<GPSCamera>()._runtimePlayerData = gps.player;
    return object.AddComponent<GPSCameraRenderThrottle>();
}

Gps AddGps(SceneObject& parent) {
    constexpr int pictureSize = 384; // pixels
    Gps gps;
    gps.player = engine::Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    gps.picture = engine::Texture::Create(pictureSize, pictureSize,
                                          {.hasMips = false, .isTarget = true, .wrap = engine::TextureWrap::Clamp});
    gps.controller = &parent.AddComponent<GPSController>();
    gps.controller->_runtimePlayerData = gps.player;
    // Needs the "Vehicle" waypoint system to be in the registry by now.
    gps.controller->_gpsAllowedTags = WaypointSystemRegistry::Get("Vehicle")->TagBit("Gps");

    auto& arrows = parent.AddChild("Arrows").AddComponent<GPSArrowManager>();
    gps.arrows = &arrows.GetObject();
    auto& map = GPSMap::Build(parent.AddChild("Map"), gps.player);
    gps.controller->RegisterGPSUpdateReciver(&arrows);
    gps.controller->RegisterGPSUpdateReciver(&map);
    // Comes after the picture and the player are set, because the camera copies both from the
    // struct.
    gps.throttle = &AddMapCamera(parent.AddChild("Map Camera"), gps);
    return gps;
}

} // namespace traffic

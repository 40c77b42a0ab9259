#pragma once
// VehicleFittings: wheels, seats, mirrors and what else several kinds of vehicles have.

#include "game/world/vehicles/Limbs.h"
#include "game/world/vehicles/VehicleShell.h"

namespace world::vehicles {

struct WheelLook {
    std::uint32_t rim = 0xB4B8BC;
    float share = 0.64f; // of the rim
};

// One in the vehicle's middle is seen from both sides. Wheels don't roll; the pattern on their rims does.
void AddWheel(engine::MeshData& mesh, engine::Vector3 hub, float radius, float width, int detail, int flags,
              WheelLook look = {});
// Four wheels; `front` is the place of the front ones on the right, `rear` that of the rear ones along z.
void AddAxles(engine::MeshData& mesh, engine::Vector3 front, float rear, float radius, float width, int detail,
              WheelLook look = {});
void AddSeat(engine::MeshData& mesh, engine::Vector3 place, float width, engine::Color color, float back = 0.55f);
// Two thin arms on the windscreen, which reaches from `cowl` up to `header` along z.
void AddWipers(engine::MeshData& mesh, const Shell& shell, float cowl, float header);
void AddMirrors(engine::MeshData& mesh, engine::Vector3 place, engine::Vector3 size, engine::Color color);
// Somebody who holds a steering wheel of this radius, tilted by degrees. His legs are there when his right foot is.
void AddDriver(engine::MeshData& mesh, engine::Vector3 hip, engine::Vector3 wheel, float radius, float tilt,
               engine::Vector3 foot = {});

inline constexpr engine::Color seatCloth = Of(Stuff::Cloth, 0x4A4640);

} // namespace world::vehicles

// Panes of the road's vehicles, and the glow of their lamps, which is added to what lies behind it.

#define POSES_VERTICES
#include "surface.glsl"

uniform float _Night; // by day nobody sees a glow

const uint pane = 0u, headGlow = 1u, tailGlow = 2u, leftGlow = 3u, rightGlow = 4u, pool = 5u, doorPane = 6u;

// Bits of the instance's lamps.
const uint headLamps = 1u, rearLamps = 2u | 4u, brakeLamps = 4u, leftSignals = 8u, rightSignals = 16u, highBeams = 128u;

// Those that light this kind of glow.
uint GetLamps(uint kind) {
    return kind == headGlow || kind == pool ? headLamps : kind == tailGlow ? rearLamps : kind == leftGlow ? leftSignals : rightSignals;
}

#ifdef VERTEX
#include "door.glsl"

// What isn't lit has no size, and costs nothing.
void PoseVertex(inout vec3 place, inout vec3 normal) {
    uint kind = uint(vertexColor.a * 255.0 + 0.5);
    if (kind == doorPane) {
        TurnLeaf(place, normal);
    } else if (kind != pane && (instanceBits.y & GetLamps(kind)) == 0u) {
        place = vec3(0.0);
    }
}
#endif

#ifdef FRAGMENT
#include "glassmirror.glsl"

// How much sky a pane mirrors. Trees and houses beside the road hide some of it, and pass by as one drives.
float GetOpenSky(Surface surface) {
    const float away = 30.0, highest = 0.34; // metres, and their height as a share of that
    vec3 direction = reflect(surface.view, surface.normal);
    vec2 place = surface.position.xz + away * direction.xz;
    float top = highest * smoothstep(0.3, 0.7, textureLod(_CoarseNoiseTex, place * 0.011, 0.0).r);
    return mix(0.25, 1.0, smoothstep(-0.02, 0.02, direction.y - top));
}

void DescribeSurface(inout Surface surface) {
    uint kind = uint(surface.vertexColor.a * 255.0 + 0.5);
    if (kind == pane || kind == doorPane) {
        float grazing = 1.0 - abs(dot(surface.view, surface.normal));
        float mirrored = mix(0.16, 1.0, pow(grazing, 4.0));
        surface.color = vec3(0.012, 0.022, 0.022);
        surface.alpha = mirrored + (1.0 - mirrored) * 0.34;
        surface.smoothness = 1.0;
        surface.glint = 0.2;
        surface.reflectivity = 0.18 / 0.44 * GetOpenSky(surface);
        MirrorPicture(surface);
        return;
    }
    vec2 from = surface.uv * 2.0 - 1.0;
    float fade = max(1.0 - length(from), 0.0);
    fade *= sqrt(fade);
    vec3 light = vec3(0.0);
    float facing = max(-dot(surface.view, surface.normal), 0.0);
    if (kind == headGlow) {
        light = vec3(1.0, 0.74, 0.42) * 0.75;
    } else if (kind == tailGlow) {
        light = vec3(1.0, 0.02, 0.01) * ((surface.userValue & brakeLamps) != 0u ? 0.9 : 0.2);
    } else if (kind == leftGlow || kind == rightGlow) {
        light = vec3(1.0, 0.28, 0.02) * 0.8;
    } else if (kind == pool) {
        float along = surface.uv.y;
        fade = sqrt(max(1.0 - abs(from.x), 0.0)) * smoothstep(0.0, 0.18, along) * (1.0 - along);
        light = vec3(1.0, 0.80, 0.50) * 0.16;
        facing = 1.0;
    }
    if ((kind == headGlow || kind == pool) && (surface.userValue & highBeams) != 0u) {
        light *= 2.2;
    }
    surface.color = vec3(0.0);
    surface.alpha = 0.004;
    light *= mix(0.12, 1.0, _Night);
    surface.emission = light * (fade * fade * facing / surface.alpha);
}
#endif

// How much light falls on a place.

#include "fog.glsl"
#include "shadow.glsl"

vec3 GetAmbient(vec3 normal) {
    vec3 poles = normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb;
    return mix(ambientEquator.rgb, poles, abs(normal.y));
}

// `wrap` lets light round the edge, as on leaves.
float GetSunFacing(vec3 normal, float wrap) {
    return max((dot(normal, sunDirection.xyz) + wrap) / (1.0 + wrap), 0.0);
}

// By moonlight eyes hardly see red: without this, blossoms would glow. White stays white.
vec3 DullByNight(vec3 color) {
    float redness = clamp(1.0 - min(color.g, color.b) / max(color.r, 1e-3), 0.0, 1.0);
    return color * vec3(1.0 - 0.65 * redness * moonPlace.w, 1.0, 1.0);
}

// Two rows of lamps along the ceiling of a room. Beside it the ground is lit through the windows. `beyond` is how far
// `place` is outside of its walls.
vec3 GetRoomLight(vec3 place, vec3 beyond, vec3 normal) {
    if (beyond.z > 1.0 || beyond.y > 1.5 || beyond.x > 6.0) {
        return vec3(0.0);
    }
    vec3 facing = mat3(offsetToRoom) * normal;
    if (max(beyond.x, beyond.y) > 0.0) {
        float side = max(beyond.x, 0.0);
        vec2 way = normalize(vec2(-sign(place.x) * (side + 0.3), 0.35 - place.y));
        float falls = max(dot(facing.xy, way), 0.0) * smoothstep(6.0, 0.3, side) * smoothstep(0.0, 0.5, side);
        return roomLight.rgb * (0.20 * roomSize.w * falls * smoothstep(1.0, -1.0, beyond.z));
    }
    vec3 towardsWall = step(vec3(-0.13), beyond) * sign(place);
    if (dot(towardsWall, facing) > 0.35) {
        return vec3(0.0); // the outer side of wall or roof
    }
    float sum = 0.22;
    for (float row = -0.62; row < 1.0; row += 1.24) {
        vec2 way = vec2(row - place.x, roomSize.y - 0.1 - place.y);
        float distance = length(way) + 0.01;
        sum += max(dot(facing.xy, way) / distance, 0.0) / (0.85 + distance);
    }
    return roomLight.rgb * (sum * mix(roomSize.w, roomLight.w, smoothstep(3.0, 1.0, roomSize.z - place.z)));
}

uniform sampler2D _StreetLightMap; // see StreetLightMap.h: how bright, from where, how high the lamps hang
// The middle of the near half and 1 over its size, and from where on heights are counted; the same of the far half, and
// how much of the lamps is lit.
uniform vec4 _StreetLightBands[2];

vec3 GetStreetLight(vec3 offset, vec3 normal) {
    vec2 near = (offset.xz + (cameraPosition.xz - _StreetLightBands[0].xy)) * _StreetLightBands[0].z;
    vec2 far = (offset.xz + (cameraPosition.xz - _StreetLightBands[1].xy)) * _StreetLightBands[1].z;
    bool isNear = max(abs(near.x), abs(near.y)) < 0.49;
    vec2 uv = isNear ? vec2(0.5 * near.x + 0.25, near.y + 0.5) : vec2(0.5 * clamp(far.x, -0.498, 0.498) + 0.75, far.y + 0.5);
    vec4 lamps = textureLod(_StreetLightMap, uv, 0.0);
    vec2 side = lamps.gb * 2.0 - 1.0;
    vec3 way = vec3(side.x, sqrt(max(1.0 - dot(side, side), 0.0)), side.y);
    float below = clamp(0.5 * (lamps.a * 128.0 + _StreetLightBands[0].w - offset.y - cameraPosition.y) + 0.5, 0.0, 1.0);
    float light = 8.0 * lamps.r * lamps.r * below * max(dot(normal, way), 0.0);
    return vec3(1.0, 0.69, 0.35) * (light * _StreetLightBands[1].w);
}

// How they shine on a wet road: what it mirrors hangs over a place farther away, and is long towards the eye.
vec3 GetStreetShine(vec3 offset, vec3 view) {
    const float lampHeight = 8.0;
    vec2 place = offset.xz + view.xz * (lampHeight / max(-view.y, 0.08));
    vec2 near = (place + (cameraPosition.xz - _StreetLightBands[0].xy)) * _StreetLightBands[0].z;
    vec4 lamps = textureLod(_StreetLightMap, vec2(0.5 * near.x + 0.25, near.y + 0.5), 0.0);
    vec2 side = lamps.gb * 2.0 - 1.0;
    vec2 way = normalize(view.xz);
    float along = dot(side, way), across = side.x * way.y - side.y * way.x;
    float light = lamps.r * lamps.r * lamps.r / ((1.0 + 40.0 * across * across) * (1.0 + 0.4 * along * along));
    return vec3(1.0, 0.69, 0.35) * (3.0 * light * _StreetLightBands[1].w);
}

// Wide along the ground. Of a dipped headlamp little rises above its axis.
float GetHeadlamp(vec3 direction, vec4 axis, float narrowness) {
    float up = direction.y - axis.y;
    float side = direction.x * axis.z - direction.z * axis.x;
    float dipped = 1.0 - 0.88 * smoothstep(-0.012, 0.045, up);
    return smoothstep(0.0, 0.5, dot(direction.xz, axis.xz)) * exp(-narrowness * side * side) * mix(exp(-34.0 * up * up), dipped, axis.w);
}

#ifdef LAMPS
// Headlamps, and lamps that shine all around. A loop that asks at its beginning whether it goes on takes a round more than
// it has to, where there is no graphics card.
vec3 GetNearLamps(vec3 offset, vec3 normal) {
    vec3 sum = vec3(0.0);
    int i = 0;
    do { // without any lamp the first one is black
        vec3 way = lampOffsets[i].xyz - offset;
        float squared = dot(way, way);
        float reach = max(1.0 - squared * lampOffsets[i].w, 0.0);
        vec3 direction = way * inversesqrt(max(squared, 1e-4));
        float facing = dot(normal, direction);
        float narrowness = lampLights[i].w;
        float shine;
        if (narrowness > 0.0) { // rough asphalt and grass throw back much of what grazes them
            shine = smoothstep(0.0, 0.02, facing) * (0.42 + 0.58 * facing) * smoothstep(0.5, 9.0, sqrt(squared)) *
                    GetHeadlamp(-direction, lampDirections[i], narrowness);
        } else {
            shine = max(facing, 0.0) / (1.0 + 0.25 * squared);
        }
        sum += lampLights[i].rgb * (shine * reach * reach);
    } while (++i < lampCount.x);
    return sum;
}
#endif

// From the lamps near the camera. By day they are left out: even an empty loop takes its time.
vec3 GetLampLight(vec3 offset, vec3 normal) {
    vec3 sum = vec3(0.0);
#ifdef LAMPS
    vec3 place = (offsetToRoom * vec4(offset, 1.0)).xyz;
    vec3 beyond = abs(place) - roomSize.xyz;
    if (_StreetLightBands[1].w > 0.0) {
        float inside = smoothstep(0.0, -0.1, max(beyond.x, max(beyond.y, beyond.z)));
        sum = GetStreetLight(offset, normal) * mix(1.0, 0.2, inside); // the roof keeps most of it out
    }
    sum += GetNearLamps(offset, normal);
    if (roomSize.w + roomLight.w > 0.0) {
        sum += GetRoomLight(place, beyond, normal);
    }
#endif
    return sum;
}

// How brightly drops in the air shine: light reaches them from all sides, and most of it goes on the way that it came. So
// they are brightest before a lamp. For corners: whatever is made of drops is too soft to need it for each pixel.

#include "light.glsl"

#ifdef VERTEX
#ifdef LAMPS
// From the windows of the lit bus, and from the lamps at its tail.
vec3 GetBusLight(vec3 place) {
    vec3 beyond = abs(place) - roomSize.xyz;
    float beside = smoothstep(5.0, 0.3, beyond.x) * smoothstep(1.0, -1.0, beyond.z) * smoothstep(3.0, 1.0, beyond.y);
    vec3 toTail = vec3(abs(place.x) - 0.8 * roomSize.x, place.y + roomSize.y, place.z + roomSize.z + 0.6);
    return roomLight.rgb * (0.22 * roomSize.w * beside) +
           vec3(1.0, 0.05, 0.03) * (1.1 * min(roomSize.w, 1.0) / (1.0 + 1.2 * dot(toTail, toTail)));
}
#endif

// `glitter` is how much brighter lamps make them than a veil of mist.
vec3 GetAirLight(vec3 offset, float glitter) {
    vec3 view = NormalizeOr(offset, vec3(0.0, 0.0, 1.0));
    float towardsSun = max(dot(view, sunDirection.xyz), 0.0);
    vec3 sum = (ambientSky.rgb + ambientEquator.rgb) * (0.45 + 0.5 * moonPlace.w); // or one would see none in dark land
    sum += sunLight.rgb * (0.4 + 0.3 * towardsSun * towardsSun);
#ifdef LAMPS
    sum += 0.7 * glitter * GetStreetLight(offset, vec3(0.0, 1.0, 0.0));
    int i = 0;
    do { // asks at its end, as in light.glsl
        vec3 way = lampOffsets[i].xyz - offset;
        float squared = dot(way, way);
        float reach = max(1.0 - squared * lampOffsets[i].w, 0.0);
        vec3 direction = way * inversesqrt(max(squared, 1e-4));
        float before = max(dot(view, direction), 0.0);
        float narrowness = lampLights[i].w;
        float up = -direction.y - lampDirections[i].y;
        float shine = narrowness > 0.0 ? GetHeadlamp(-direction, lampDirections[i], narrowness) * smoothstep(0.4, 0.0, up)
                                       : 1.0 / (1.0 + 0.25 * squared);
        sum += lampLights[i].rgb * (min(glitter * shine * reach * reach * (0.25 + 0.75 * before * before), 0.8));
    } while (++i < lampCount.x);
    sum += GetBusLight((offsetToRoom * vec4(offset, 1.0)).xyz);
#endif
    return sum;
}
#endif

#ifdef FRAGMENT
#ifdef WET
uniform sampler2D _BehindGlass; // distances in alpha; see behindglass.glsl
#endif

// 0 where something solid begins, so that mist has no edge there; only wet roads know how far away that is.
float GetRoom(float depth) {
#ifdef WET
    float behind = textureLod(_BehindGlass, gl_FragCoord.xy * pictureSize.zw, 0.0).a;
    return behind < 1.01 ? 1.0 : clamp((behind - 1.0 / gl_FragCoord.w) / depth, 0.0, 1.0);
#else
    return 1.0;
#endif
}
#endif

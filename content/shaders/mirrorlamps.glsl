// The lights that the picture shows, gathered in few cells: wet ground draws them out into streaks. Small lamps would
// flicker if each were looked for. Alpha is their distance, times the sum of their colours.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _BehindGlass; // the picture at half the size, with distances in alpha

layout(location = 0) out vec4 pixel;

// What of a place in the picture is a lamp. White must be much brighter than a colour: walls and cabins are lit, too.
vec3 GetLamp(vec3 light) {
    const float most = 6.0;
    float brightest = max(max(light.r, max(light.g, light.b)), 0.01);
    float white = min(light.r, min(light.g, light.b)) / brightest;
    float shine = brightest / (1.0 + 12.0 * white * white * white);
    return light * (smoothstep(0.9, 1.8, shine) * min(1.0, most / brightest));
}

void main() {
    ivec2 size = textureSize(_BehindGlass, 0);
    ivec2 cells = ivec2(gl_FragCoord.xy / uv + 0.5);
    ivec2 cell = ivec2(gl_FragCoord.xy);
    ivec2 low = cell * size / cells;
    ivec2 high = (cell + 1) * size / cells;
    vec4 sum = vec4(0.0);
    for (int y = low.y; y < high.y; ++y) {
        for (int x = low.x; x < high.x; ++x) {
            vec4 seen = texelFetch(_BehindGlass, ivec2(x, y), 0);
            vec3 lamp = GetLamp(seen.rgb * timeAndExposure.y);
            sum += vec4(lamp, min(seen.a, 400.0) * (lamp.r + lamp.g + lamp.b));
        }
    }
    ivec2 count = high - low;
    pixel = sum / float(max(count.x * count.y, 1));
}
#endif

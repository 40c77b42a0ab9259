// Wet asphalt isn't smooth: what it mirrors runs down, and lamps become long streaks. Puddles are smoother.

#include "frame.glsl"
#include "fullscreen.glsl"

#ifdef FRAGMENT
uniform sampler2D _Light;
uniform sampler2D _Mirror;      // see mirror.glsl
uniform sampler2D _Lamps;       // see mirrorlamps.glsl
uniform sampler2D _BehindGlass; // distances in alpha
uniform float _ReflLod;         // 0 is the sharpest
#pragma default(_ReflLod, 1)

layout(location = 0) out vec4 pixel; // alpha: how much of it the ground mirrors

// 0 on a film of water, 1 in a puddle: which mirrors more. wet.glsl says how much.
float GetPuddle(float share, vec3 view) {
    float grazing = 1.0 + min(view.y, 0.0);
    return smoothstep(0.4, 0.8, share / (0.09 + 0.6 * grazing * grazing * grazing));
}

// What the ground around mirrors, above and below in the picture.
vec3 GetBlurred(vec4 middle, float puddle) {
    float reach = mix(5.2, 0.8, puddle) * (0.5 + 0.5 * _ReflLod) * pictureSize.w;
    vec4 sum = vec4(middle.rgb, 1.0);
    for (int i = 1; i <= 3; ++i) {
        float weight = exp(-0.2 * float(i * i));
        vec2 away = vec2(0.0, float(i) * reach);
        vec4 above = textureLod(_Mirror, uv + away, 0.0);
        vec4 below = textureLod(_Mirror, uv - away, 0.0);
        float ground = min(above.a, 1.0) + min(below.a, 1.0); // elsewhere all is 0
        sum += vec4(above.rgb + below.rgb, ground) * weight;
    }
    return sum.rgb / sum.a;
}

// An upright plane through the eye, from which places in it are (ahead, up). In the picture it is a line. `height` is a
// place in the picture, from -1 to 1.
struct Plane {
    vec2 side;  // it is at side.x + side.y * height
    vec2 start; // what is seen there lies at (start + slope * height) * distance
    vec2 slope;
};

Plane GetPlane(vec2 way) {
    vec2 across = vec2(way.y, -way.x);
    vec3 right = clipToDirection[0].xyz, up = clipToDirection[1].xyz, middle = clipToDirection[2].xyz;
    vec2 side = -vec2(dot(middle.xz, across), dot(up.xz, across)) / dot(right.xz, across);
    vec3 start = middle + right * side.x, slope = up + right * side.y;
    return Plane(side, vec2(dot(start.xz, way), start.y), vec2(dot(slope.xz, way), slope.y));
}

// Lamps shine on all water between them and the eye that leans a little the right way. That lies in the upright plane
// through both, as do all lamps that a place mirrors. What it mirrors anyway, `mirrored` metres away, hides others.
vec3 GetStreaks(vec3 place, float puddle, float mirrored) {
    float rough = mix(0.17, 0.08, puddle);
    float narrow = 1.0 / (rough * rough);
    vec2 here = vec2(length(place.xz), place.y);
    vec2 view = normalize(here);
    Plane plane = GetPlane(place.xz / here.x);
    float wave = textureLod(_NoiseTex, (place.xz + cameraPosition.xz) * 0.31, 3.0).r - 0.5; // finer ones make beads of a streak
    int rows = textureSize(_Lamps, 0).y;
    vec3 sum = vec3(0.0);
    for (int row = int(uv.y * float(rows)); row < rows; ++row) {
        float y = (float(row) + 0.5) / float(rows);
        float height = 2.0 * y - 1.0;
        float x = 0.5 + 0.5 * (plane.side.x + plane.side.y * height) + 0.006 * wave;
        vec4 lamp = textureLod(_Lamps, vec2(x, y), 0.0);
        float brightness = lamp.r + lamp.g + lamp.b;
        if (brightness > 0.002) {
            float distance = lamp.a / brightness;
            vec2 halfway = normalize((plane.start + plane.slope * height) * distance - here) - view;
            float isAbove = step(1e-3, halfway.y); // lit paint is as bright as a lamp, and would mirror itself
            float lean = halfway.x / max(halfway.y, 1e-3);
            float share = isAbove / (1.0 + lean * lean * narrow);
            float hidden = clamp(0.3 * (distance - mirrored), 0.0, 1.0) * smoothstep(-0.12, -0.04, lean);
            sum += lamp.rgb * (share * share * (1.0 - 0.95 * hidden));
        }
    }
    sum *= mix(0.6, 1.3, smoothstep(-0.22, 0.22, wave)); // or they would look like beams
    return sum / (1.0 + 0.12 * max(sum.r, max(sum.g, sum.b)));
}

void main() {
    vec4 middle = textureLod(_Mirror, uv, 0.0);
    if (middle.a == 0.0) {
        pixel = vec4(0.0);
        return;
    }
    vec3 ray = (clipToDirection * vec4(uv * 2.0 - 1.0, 1.0, 0.0)).xyz;
    float share = textureLod(_Light, uv, 0.0).a - 1.0;
    float puddle = GetPuddle(share, normalize(ray));
    vec3 streaks = GetStreaks(ray * textureLod(_BehindGlass, uv, 0.0).a, puddle, middle.a - 1.0);
    pixel = vec4(GetBlurred(middle, puddle) + streaks / timeAndExposure.y, share);
}
#endif

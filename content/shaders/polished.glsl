// A floor of red oxide, polished by hand until it mirrors what stands on it: that stands below it, upside down. A kolam of
// white rice flour lies round the stage.

#include "surface.glsl"

uniform vec4 _Stage; // where its middle is; the radius of its ring
uniform float _Power;
#pragma default(_Power, 1)

#ifdef FRAGMENT
const float turn = 6.2831853;

float Cover(float away, float pixel) { return clamp(0.5 - away / pixel, 0.0, 1.0); }

// Petals, loops and dots round the stage. `far` and `angle` from its middle.
float GetKolam(float far, float angle, float pixel) {
    const float count = 36.0;
    float radius = _Stage.w + 0.95;
    float width = radius * turn / count;
    float x = (fract(angle / turn * count) - 0.5) * width;
    float y = far - radius;
    float line = 0.028;
    // Two rows of petals, the second one between those of the first.
    float petal = abs(length(vec2(x * 1.25, y * 0.62)) - 0.44);
    float other = abs(length(vec2((abs(x) - width * 0.5) * 1.25, (y - 0.42) * 0.62)) - 0.44);
    float white = Cover(petal - line, pixel) * step(-0.30, y);
    white = max(white, Cover(other - line, pixel) * step(0.40, y));
    white = max(white, Cover(length(vec2(x, y - 0.22)) - 0.075, pixel));
    white = max(white, Cover(length(vec2(abs(x) - width * 0.5, y - 0.86)) - 0.06, pixel));
    white = max(white, Cover(abs(y + 0.30) - line, pixel));
    white = max(white, Cover(abs(y + 0.42) - line * 0.6, pixel));
    return white;
}

void DescribeSurface(inout Surface surface) {
    vec2 place = surface.position.xz;
    float coarse = texture(_NoiseTex, place * 0.07).r;
    float fine = texture(_NoiseTex, place * 0.53).r;
    vec3 red = mix(vec3(0.075, 0.014, 0.010), vec3(0.14, 0.030, 0.018), coarse) * (0.85 + 0.3 * fine);
    vec2 pixels = max(fwidth(place), vec2(1e-4));
    vec2 slab = min(fract(place / 3.0), 1.0 - fract(place / 3.0)) * 3.0;
    float brass = max(Cover(slab.x - 0.008, pixels.x) * min(1.0, 0.016 / pixels.x), Cover(slab.y - 0.008, pixels.y) * min(1.0, 0.016 / pixels.y));
    red = mix(red, vec3(0.42, 0.26, 0.08), 0.25 * brass);

    vec2 from = place - _Stage.xz;
    float far = length(from);
    float pixel = max(fwidth(far), 1e-4);
    float kolam = abs(far - _Stage.w - 1.2) < 1.6 ? GetKolam(far, atan(from.y, from.x), pixel * 1.2) : 0.0;
    kolam *= 0.70 + 0.3 * smoothstep(0.3, 0.6, fine);
    surface.color = mix(red, vec3(0.74, 0.70, 0.62), kolam);

    float glow = exp(-abs(far - _Stage.w) * 3.4) * 0.16 + Cover(abs(far - _Stage.w) - 0.035, pixel) * 5.0;
    surface.emission = vec3(1.0, 0.66, 0.30) * glow * _Power;

    float grazing = 1.0 - max(-surface.view.y, 0.0);
    float mirrored = mix(0.08, 0.95, pow(grazing, 3.2)) * (1.0 - 0.75 * kolam) * (0.82 + 0.25 * coarse);
    surface.alpha = 1.0 - mirrored;
    surface.emission /= max(surface.alpha, 0.05);
    surface.smoothness = 0.85;
    surface.reflectivity = 0.0;
    surface.glint = 0.35;
}
#endif

// Dents in lacquered metal: what it mirrors bends, creases run through them, and where they are deep the paint is off.

uniform float _Dented;   // 1 when there are any
uniform vec4 _Dents[12]; // their middles, in the object's own space; w is how deep they are, 0..1

#ifdef FRAGMENT

const float dentRadius = 0.75; // metres
const float dentDepth = 0.25;

void DentPaint(inout Surface surface) {
    vec3 place = surface.objectPosition;
    vec2 side = vec2(place.z + place.x, place.y);
    float folds = textureLod(_NoiseTex, side * 0.45, 2.7).r; // sheet metal has few, and long ones
    float fine = texture(_NoiseTex, side * vec2(1.9, 2.6)).r;
    float crease = abs(folds - 0.5);
    float deepest = 0.0, depth = 0.0;
    for (int i = 0; i < 12; ++i) {
        vec3 away = (place - _Dents[i].xyz) / dentRadius;
        float inside = max(1.0 - dot(away, away), 0.0) * _Dents[i].w;
        deepest = max(deepest, inside);
        depth += inside * inside;
    }
    depth *= dentDepth * (0.5 + 3.6 * crease);
    vec3 right = dFdx(surface.offset), up = dFdy(surface.offset);
    vec3 alongRight = cross(up, surface.normal), alongUp = cross(surface.normal, right);
    float area = dot(right, alongRight);
    vec3 slope = sign(area) * (dFdx(depth) * alongRight + dFdy(depth) * alongUp);
    surface.normal = NormalizeOr(abs(area) * surface.normal + slope, surface.normal);
    float scratches = texture(_NoiseTex, side * vec2(0.7, 14.0)).r;
    float bare = smoothstep(0.56, 0.72, 0.75 * deepest + 0.45 * scratches) * step(0.05, deepest);
    vec3 metal = mix(vec3(0.16, 0.15, 0.14), vec3(0.20, 0.09, 0.05), fine); // some of it rusts already
    surface.color = mix(surface.color, metal, 0.85 * bare);
    surface.smoothness = mix(surface.smoothness, 0.35, bare);
    surface.occlusion *= 1.0 - 0.35 * deepest * deepest;
}

#endif

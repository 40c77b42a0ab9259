// Drops on the camera's lens: so near that they are out of focus, and show the picture upside down. Each lies in a cell
// of its own, large ones first.

uniform sampler2D _MainTex; // the picture without them, at half the size
uniform float _SW_LensRain; // 0..1
uniform float _SW_LensRainTime;
uniform float _SW_LensAspect;
uniform float _SW_LensStrength;
uniform vec4 _SW_LensDrops; // sizes of large and small cells as shares of the picture's height, how many large ones

#ifdef VERTEX
out vec2 uv;
out vec2 away;      // from the drop's middle, in cells
flat out vec2 drop; // its radius in cells, and a chance for its shape

vec3 GetChances(vec2 cell) {
    vec3 sum = vec3(dot(cell, vec2(127.1, 311.7)), dot(cell, vec2(269.5, 183.3)), dot(cell, vec2(419.2, 371.9)));
    return fract(sin(sum) * 43758.5453);
}

// It lands, slides a little, and dries.
void main() {
    int number = gl_VertexID / 6, large = int(_SW_LensDrops.z);
    bool isLarge = number < large;
    float size = isLarge ? _SW_LensDrops.x : _SW_LensDrops.y;
    int columns = int(ceil(_SW_LensAspect / size)), place = isLarge ? number : number - large;
    vec2 cell = vec2(place % columns, place / columns);
    vec2 seed = cell + (isLarge ? 0.0 : 31.0);
    vec3 chance = GetChances(seed);
    float time = _SW_LensRainTime * (0.06 + 0.05 * chance.x) + chance.y;
    float life = fract(time);
    vec3 now = GetChances(seed + floor(time) * 17.0);
    float radius = (0.10 + 0.22 * now.z * now.z) * smoothstep(0.0, 0.03, life) * smoothstep(1.0, 0.55, life);
    radius *= step(now.y, 0.55 * _SW_LensRain);
    int corner = int[6](0, 1, 2, 0, 2, 3)[gl_VertexID % 6];
    away = radius * vec2(corner == 1 || corner == 2 ? 1.34 : -1.34, corner >= 2 ? 1.0 : -1.0); // some are wide
    drop = vec2(radius, now.x);
    vec2 middle = vec2(0.5 + 0.3 * (now.x - 0.5), 0.62 - 0.24 * life * now.z);
    uv = (cell + middle + away) * size / vec2(_SW_LensAspect, 1.0);
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 uv;
in vec2 away;
flat in vec2 drop;

layout(location = 0) out vec4 pixel;

void main() {
    vec2 lean = vec2(away.x * (1.0 + 0.25 * sin(6.0 * away.y + 9.0 * drop.y)), away.y) / drop.x; // of its surface
    float cover = smoothstep(1.0, 0.62, length(lean));
    vec2 bend = lean * (0.25 + 0.75 * dot(lean, lean)) * vec2(0.045 / _SW_LensAspect, 0.07) * _SW_LensStrength;
    vec3 seen = textureLod(_MainTex, clamp(uv - bend, 0.002, 0.998), 0.0).rgb;
    vec3 behind = textureLod(_MainTex, uv, 0.0).rgb; // at night half of all is black: without this one would see dark spots
    seen = max(seen, 0.85 * behind);
    seen *= 1.0 + _SW_LensStrength * (0.16 * smoothstep(0.7, 0.0, length(lean - vec2(-0.2, 0.4))) - 0.10 * dot(lean, lean));
    pixel = vec4(seen * cover, cover);
}
#endif

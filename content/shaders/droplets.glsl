// Drops on a pane, seen straight on: xy say how their surface leans, z how much they cover. One texel of _DropData has
// place, radius and cell of a drop.

uniform sampler2D _DropData;
uniform vec4 _Plane; // size of the pane in metres
uniform float _ShapeRandomness;

#ifdef VERTEX
out vec2 away; // from the middle, in radii
flat out float shape;

void main() {
    int number = gl_VertexID / 6;
    vec4 drop = texelFetch(_DropData, ivec2(number % 256, number / 256), 0);
    int corner = int[6](0, 1, 2, 0, 2, 3)[gl_VertexID % 6];
    away = vec2(corner == 1 || corner == 2 ? 1.0 : -1.0, corner >= 2 ? 1.0 : -1.0);
    shape = fract(sin(drop.w * 12.9898 + drop.z * 7919.0) * 43758.5);
    gl_Position = vec4((drop.xy + away * drop.z) / _Plane.xy * 2.0 - 1.0, 0.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec2 away;
flat in float shape;

layout(location = 0) out vec4 pixel;

void main() {
    // No two are alike, and heavy ones hang down.
    float angle = atan(away.y, away.x);
    float wobble = sin(angle * 2.0 + shape * 6.3) * 0.5 + sin(angle * 3.0 + shape * 19.0) * 0.3;
    float rim = 0.6 * (1.0 + _ShapeRandomness * 0.3 * wobble) * (away.y > 0.0 ? 1.0 - 0.25 * _ShapeRandomness * away.y : 1.0);
    float reach = length(away) / rim;
    if (reach > 1.0) {
        discard;
    }
    pixel = vec4(away / rim, smoothstep(1.0, 0.7, reach), 0.0);
}
#endif

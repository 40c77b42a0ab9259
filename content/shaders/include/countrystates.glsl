// Which state of the map a place belongs to, and how much of it is painted: all where the company may work.

uniform sampler2D _Ways;    // distances from roads, rivers and borders of states
uniform sampler2D _States;  // of a place, and beyond the nearest border
uniform sampler2D _Permits; // how much of each state is painted
uniform vec4 _Area;         // from a place to the pictures
uniform float _Unit;        // all that is drawn grows with it

const float borderReach = 6.0;

vec2 ToMap(vec2 place) { return place * _Area.xy + _Area.zw; }

vec2 GetStates(vec2 uv) { return floor(textureLod(_States, uv, 0.0).rg * 255.0 + 0.5); }

// 0..1, with a soft edge along the borders.
float GetPainted(vec2 place) {
    vec2 uv = ToMap(place);
    vec2 states = GetStates(uv);
    float here = texelFetch(_Permits, ivec2(states.x, 0), 0).r;
    float there = texelFetch(_Permits, ivec2(states.y, 0), 0).r;
    float border = textureLod(_Ways, uv, 0.0).b * borderReach;
    return mix(there, here, 0.5 + 0.5 * min(1.0, border / 3.5));
}

// Heaps of fair weather, for whoever draws them or passes behind them. Needs frame.glsl.

uniform sampler2D _HeapTex; // rings of clouds: how they look lit from the right, the left and above, and what they hide
uniform float _HasClouds;   // 0 until they are painted
#ifdef VOLUMETRIC
uniform sampler2D _SW_VolCloudTex; // see cloudsraymarch.glsl
uniform float _SW_CloudsExternal;  // 0 for cameras without them
#endif

const float ringHeight = 0.6; // where the rings end; CloudBands.cpp has the same

// Where a direction lies on the horizon, in half turns, clockwise.
float GetTurn(vec3 view) { return atan(-view.z, view.x) * 0.31830989; }

// Those in this direction, which is seen at that place in the picture.
vec4 GetHeaps(float turn, float height, vec2 place) {
#ifdef VOLUMETRIC
    if (_SW_CloudsExternal > 0.5) {
        return textureLod(_SW_VolCloudTex, place, 0.0);
    }
#endif
    vec2 ring = vec2(0.5 * turn - cloudWind.x - cloudWind.y, clamp(height, 0.0, ringHeight - 0.002) / ringHeight);
    return textureLod(_HeapTex, ring, 0.0) * _HasClouds;
}

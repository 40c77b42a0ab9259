// Lines that aircraft leave high in the sky, as wide strips that go with the eye. Clouds stand before them.

#include "frame.glsl"
#include "heaps.glsl"

uniform vec4 _SW_ContrailA[4]; // km around the eye: the aircraft, and where it flies
uniform vec4 _SW_ContrailB[4]; // km of trail, how it widens, how much of it shows, how much of the aircraft

const float flightHeight = 10.0; // km

#ifdef VERTEX
layout(location = 0) in vec3 vertexPosition; // how far behind the aircraft, side, which trail

out vec3 view;
out vec2 place;
out float shown;

void main() {
    vec4 flight = _SW_ContrailA[int(vertexPosition.z)];
    vec4 look = _SW_ContrailB[int(vertexPosition.z)];
    float behind = vertexPosition.x * look.x;
    vec2 ground = flight.xy - flight.zw * behind;
    float thinnest = 0.0025 * length(vec3(ground, flightHeight)); // else it would fall apart into dots
    float width = thinnest + 2.0 * look.y * behind;
    ground += vec2(-flight.w, flight.z) * (width * vertexPosition.y);
    view = normalize(vec3(ground.x, flightHeight, ground.y));
    place = vec2(behind, vertexPosition.y);
    shown = look.z * smoothstep(1.0, 0.75, vertexPosition.x); // its old end runs out
    gl_Position = look.z > 0.0 ? offsetToClip * vec4(view * (0.97 * cameraPosition.w), 1.0) : vec4(0.0, 0.0, -2.0, 1.0);
}
#endif

#ifdef FRAGMENT
in vec3 view;
in vec2 place;
in float shown;
layout(location = 0) out vec4 pixel;

void main() {
    vec3 ahead = normalize(view);
    float before = GetHeaps(GetTurn(ahead), ahead.y, gl_FragCoord.xy * pictureSize.zw).a;
    float soft = 1.0 - place.y * place.y;
    float puffs = 0.6 + 0.8 * texture(_NoiseTex, vec2(place.x * 0.11, place.y * 0.06)).r;
    float old = exp(-0.018 * place.x) * smoothstep(0.0, 0.4, place.x);
    float alpha = shown * soft * puffs * old * (1.0 - before) * (1.0 - weather.y) * smoothstep(0.06, 0.16, ahead.y);
    vec3 light = cloudLight.rgb * 0.85 + ambientSky.rgb * 0.3;
    alpha = clamp(alpha * 0.9, 0.0, 1.0);
    pixel = vec4(light * alpha, alpha);
}
#endif

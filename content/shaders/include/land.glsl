// What the colours of the ground are multiplied with. They differ from one part of the country to the next and change
// smoothly between two.

uniform sampler2DArray _LandColors; // for soil, turf, crops and harvest
uniform vec4 _LandArea;             // from a place in the world to one in the picture; 0 without a picture

const float soilColor = 0.0; // its alpha: how much the sun has bleached the roads
const float turfColor = 1.0; // its alpha: how much of the ground it covers
const float cropColor = 2.0;
const float harvestColor = 3.0; // its alpha: on how many fields it stands

vec4 GetLandColor(vec2 place, float kind) {
    if (_LandArea.x == 0.0) {
        return vec4(1.0, 1.0, 1.0, kind == harvestColor ? 0.0 : 0.5);
    }
    return textureLod(_LandColors, vec3(place * _LandArea.xy + _LandArea.zw, kind), 0.0);
}

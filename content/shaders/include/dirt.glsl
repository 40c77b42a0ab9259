// Road dirt on a bus. The object's value says how much: six bits each for mud from the wheels, dust on the paint, dust on
// the glass, and how clear the wipers keep their part of it.

const vec3 mudColor = vec3(0.32, 0.25, 0.17);
const vec3 dustColor = vec3(0.70, 0.60, 0.46);

// Rain has washed some of it off since the last wash, and left streaks.
bool HasRainStreaks(uint value) { return (value >> 31u) != 0u; }

float GetDirtLevel(uint value, uint place) { return float((value >> (6u * place)) & 63u) / 63.0; }

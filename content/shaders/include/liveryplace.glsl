// How the pictures of liverypattern.glsl lie on a bus.

const float drawnLength = 12.0;           // metres
const vec2 drawnSize = vec2(15.0, 3.7);   // that the picture covers, with half the front and half the back
const float drawnLintel = 2.95;           // the upper edge of the windows
const float roofPlace = 50.0;             // higher places are the roof's, which is always white

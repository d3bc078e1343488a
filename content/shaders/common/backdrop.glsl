// What all far things share. Places are in the view of the background camera: 17 units high, 0, 0 in the middle.
uniform vec3 skyTop, skyHigh, skyLow, skyFoot, backdropTint;
uniform vec2 _PlanetPos;
uniform float planetGlow;

// How much of the hour's soft colours lies over the painted ones.
const float GLAZE = 0.14;

// 1 at the sun or the moon, 0 far from it; a high power keeps it close.
float nearPlanet(vec2 place, float power) {
    vec2 away = (place - _PlanetPos) * power / 28.0;
    float near = 1.0 / (1.0 + dot(away, away));
    return near * near * planetGlow;
}

vec3 screen(vec3 below, vec3 light) { return below + light * (1.0 - below); }

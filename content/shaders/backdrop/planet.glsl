#include common/backdrop
in vec2 uv, corner;
flat in vec4 tint;
uniform sampler2D picture;
uniform vec3 _Color;
uniform float _Intensity, _Offset, _Type, _Edge1, _Edge2;
out vec4 color;

const float FACE = 0.44;            // the moon's share of its picture; the rest is halo
const float ASHEN = 0.12;           // what is still seen of its dark side
const float CRISP = 0.25;           // of the phase's soft edge: the drawings have no blur

// The dark side has the sky's colour, but hides the stars.
vec4 inPhase(vec4 moon) {
    vec2 onFace = (corner - 0.5) / FACE;
    float outside = smoothstep(_Edge1, mix(_Edge1, _Edge2, CRISP), length(onFace - vec2(_Offset - 0.5, 0.0)));
    vec3 face = mix(mix(skyTop, skyHigh, 0.7) * moon.a, moon.rgb, mix(ASHEN, 1.0, abs(_Type - outside)));
    return mix(vec4(face, moon.a), moon * 0.5, smoothstep(0.5, 0.52, length(onFace)));
}

void main() {
    // The sun is painted warm already: the whole colour of the evening would make it darker than its sky.
    vec4 planet = texture(picture, uv) * vec4(sqrt(_Color), 1.0);
    color = (_Edge2 > 0.0 ? inPhase(planet) : planet) * tint * min(_Intensity * 1.4, 1.0);
}

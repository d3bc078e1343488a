#include common/liquid
uniform sampler2D _LavaTexture, _DotTex1, _DotTex2;
uniform float _Opacity;
out vec4 color;

const vec3 NEAR_THE_TOP = vec3(1.12, 1.1, 1.0), FAR_DOWN = vec3(0.85, 0.7, 0.75), CREST = vec3(1.0, 0.953, 0.69);

vec3 under(vec3 below, vec4 crust) { return below * (1.0 - crust.a) + crust.rgb; }

void main() {
    vec2 place = world * vec2(0.25, -0.25);
    vec3 lava = texture(_LavaTexture, place + vec2(time * 0.012, 0)).rgb * mix(NEAR_THE_TOP, FAR_DOWN, min(depth / 2.0, 1.0));
    lava = under(lava, texture(_DotTex1, place + vec2(time * 0.02, sin(time * 0.5) * 0.01)));
    lava = under(lava, texture(_DotTex2, place * 1.3 - vec2(time * 0.016, 0)));

    vec2 top = crest();
    color = vec4(mix(lava, CREST, top.y), 1) * top.x * _Opacity;
}

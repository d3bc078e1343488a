// The pieces of effects. look.x is the dye, look.y what is drawn: see PlayingEffect.Shape.
#include common/dye
in vec2 corner;
in vec2 uv;
flat in vec4 tint;
flat in uvec4 look;
uniform sampler2D picture;
out vec4 color;

const uint BODY = 1u, INSIDE = 2u, GLOW = 3u, TAIL = 4u, BEAM = 5u, LIGHT = 6u;

void main() {
    vec4 grey = texture(picture, uv);
    float tone = grey.a > 0.0 ? grey.r / grey.a : 0.0;
    vec2 off = abs(corner * 2.0 - 1.0);
    float away = min(length(off), 1.0);

    if (look.y == BODY) color = dyed(vec4(vec3(max(tone, 1.0 / 3.0)), 1), look.x) * grey.a * smoothstep(.15, .3, tone);
    else if (look.y == INSIDE) color = dyed(grey, look.x) * smoothstep(.4, .6, tone);
    else if (look.y == GLOW) color = vec4(.5 * pow(1.0 - away, 1.3));
    else if (look.y == TAIL) color = vec4(.6 * smoothstep(0.0, .25, corner.x - off.y));
    else if (look.y == BEAM) color = dyed(vec4(vec3(1.0 - smoothstep(.1, .5, off.y)), 1), look.x)
        * mix(1.0 - smoothstep(.45, .55, off.y), 1.0 - off.y, .25);
    else if (look.y == LIGHT) color = vec4(1.0 - smoothstep(0.0, 1.0, away));
    else color = dyed(grey, look.x);
    color *= tint;
}

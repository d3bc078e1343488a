// A layer that mirrors the sky, with a path of glitter below the sun or the moon.
#include common/land
uniform sampler2D picture;
uniform vec4 _GlowColor_Planet;
uniform float seconds;
out vec4 color;

const float WATERLINE = 0.1;        // in the picture; sails stand above it

void main() {
    vec4 water = texture(picture, uv);
    float wet = smoothstep(WATERLINE - 0.005, WATERLINE + 0.005, uv.y), near = clamp((uv.y - WATERLINE) * 1.6, 0.0, 1.0);
    float twilight = clamp((backdropTint.r - backdropTint.b) * 2.6, 0.0, 0.75);
    vec3 mirrored = mix(mix(skyLow, skyHigh, min(near * 2.5, 1.0)), skyTop, near) * (0.75 + 0.6 * water.r);

    float ripple = sin(uv.y * 210.0 + 2.0 * sin(world.x * 2.1 + seconds * 0.9 + uv.y * 61.0));
    float path = max(1.0 - abs(world.x - _PlanetPos.x) / (0.9 + 2.2 * near), 0.0);
    float brilliance = min(0.16 + _GlowColor_Planet.a, 0.7) * smoothstep(-1.0, 1.0, _PlanetPos.y) * planetGlow;
    float glitter = smoothstep(1.0 - path, 1.25 - path, ripple) * brilliance;

    color = fromAfar(water);
    color.rgb = mix(color.rgb, screen(mix(color.rgb, mirrored, twilight), _GlowColor_Planet.rgb * glitter), wet * water.a);
}

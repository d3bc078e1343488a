#include common/grain
in vec2 uv, world;
uniform sampler2D picture, skyMap, lampMap, unitMap;
uniform vec4 skyArea;       // the sky map's upper left corner and its size
uniform vec3 daylight;
out vec4 color;

const vec3 DARK = vec3(0.18, 0.155, 0.29);      // violet, never grey

// No unit has less light than this, so that it is told from the wall at a glance.
const vec3 OWN = vec3(0.54, 0.51, 0.60);

// Blue light on sand and earth would give grey: under the moon things lose this much of their own colour first.
const float MOON_PALLOR = 0.28;

void main() {
    vec4 scene = texelFetch(picture, ivec2(uv * vec2(textureSize(picture, 0))), 0);
    float open = texture(skyMap, (world - skyArea.xy) / skyArea.zw).r;
    vec3 sky = mix(DARK, daylight, open);
    vec3 lamps = min(texture(lampMap, uv).rgb * (1.0 - 0.55 * sky), 1.15 - sky);    // by day a torch hardly shows

    float pallor = MOON_PALLOR * open * clamp((daylight.b - daylight.r) * 3.0, 0.0, 1.0);
    vec3 pale = mix(scene.rgb, vec3(dot(scene.rgb, vec3(0.4, 0.5, 0.2))), pallor);
    vec3 own = max(OWN - sky - lamps, 0.0) * texture(unitMap, uv).a;
    color = vec4(pale * sky + scene.rgb * lamps + mix(scene.rgb, vec3(0.5 * scene.a), 0.1) * own + grain() * scene.a, scene.a);
}

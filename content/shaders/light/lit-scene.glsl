#include common/grain
in vec2 uv, world;
uniform sampler2D picture, skyMap, lampMap;
uniform vec4 skyArea;       // the sky map's upper left corner and its size
uniform vec3 daylight;
out vec4 color;

const vec3 DARK = vec3(0.18, 0.155, 0.29);      // violet, never grey

void main() {
    vec4 scene = texelFetch(picture, ivec2(uv * vec2(textureSize(picture, 0))), 0);
    vec3 light = mix(DARK, daylight, texture(skyMap, (world - skyArea.xy) / skyArea.zw).r);
    light += texture(lampMap, uv).rgb * (1.0 - 0.55 * light);   // by day a torch hardly shows, in a cave it is everything
    color = vec4(scene.rgb * min(light, 1.15) + grain() * scene.a, scene.a);
}

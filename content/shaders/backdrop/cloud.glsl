#include common/backdrop
in vec2 uv, corner, world;
flat in vec4 tint;
uniform sampler2D picture;
uniform vec4 _Color_Cloud_1, _Color_Cloud_2, _Color_Cloud_3, _GlowColor_Cloud;
uniform float _ColorPower_Cloud, _GlowPower_Cloud;
out vec4 color;

void main() {
    vec4 cloud = texture(picture, uv);
    vec4 wash = mix(_Color_Cloud_1, _Color_Cloud_2, smoothstep(0.2, 0.6, corner.y));
    wash = mix(wash, _Color_Cloud_3, smoothstep(0.6, 1.0, corner.y));
    vec3 light = mix(backdropTint, wash.rgb, wash.a * _ColorPower_Cloud);
    light = screen(light, _GlowColor_Cloud.rgb * _GlowColor_Cloud.a * nearPlanet(world, _GlowPower_Cloud + 1.0));
    color = vec4(cloud.rgb * light, cloud.a) * tint;
}

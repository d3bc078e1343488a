// Hot air: where the mask is white, the picture behind it wavers upwards.
in vec2 uv, world;
uniform sampler2D picture, mask;
uniform float time;
out vec4 color;

const float SWAY = 0.035;   // tiles

void main() {
    float heat = texture(mask, uv).r;
    vec2 waver = vec2(sin(world.y * 9.0 - time * 5.0 + sin(world.x * 3.0)), 0.5 * sin(world.x * 7.0 + time * 3.0));
    color = vec4(texture(picture, uv + waver * heat * SWAY * fwidth(uv) / fwidth(world)).rgb, 1) * smoothstep(0.02, 0.2, heat);
}

in vec2 world;
uniform sampler2D picture;
uniform float _Intensity, horizon, seconds;
out vec4 color;

const float BRIGHTEST = 3.0, PATTERN_SIZE = 19.0;

void main() {
    float night = _Intensity / BRIGHTEST;
    float aboveHaze = smoothstep(1.0, 6.0, world.y - horizon);
    float twinkle = 1.1 + 0.4 * sin(seconds * 1.7 + world.x * 2.3 + world.y * 3.1);
    color = vec4(texture(picture, world * vec2(1, -1) / PATTERN_SIZE).rgb * night * night * aboveHaze * twinkle, 0.0);
}

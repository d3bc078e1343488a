in vec2 world;
uniform sampler2D picture;
uniform float _Intensity, horizon, seconds;
out vec4 color;

const float BRIGHTEST = 3.0, PATTERN_SIZE = 21.0;

// Tilted, so that the pattern does not repeat at the same height.
const mat2 TILT = mat2(0.94, 0.34, 0.34, -0.94);

void main() {
    vec4 stars = texture(picture, TILT * world / PATTERN_SIZE + vec2(0.0, 0.6));
    float night = _Intensity / BRIGHTEST;
    float aboveHaze = smoothstep(1.0, 7.0, world.y - horizon);
    float twinkle = 1.0 + 0.5 * stars.a * sin(seconds * 1.7 + world.x * 2.3 + world.y * 3.1);
    color = vec4(stars.rgb * night * night * night * aboveHaze * twinkle, 0.0);
}

// The band behind a moving point: bright along its outer side, with a dark edge all round.
#vertex
layout(location = 0) in vec2 at;
layout(location = 1) in float side;
layout(location = 2) in uvec4 vertexLook;
uniform vec4 view;
out float across;
flat out uvec4 look;

void main() {
    across = side;
    look = vertexLook;
    gl_Position = vec4(at * view.xy + view.zw, 0, 1);
}

#fragment
#include common/dye
in float across;
flat in uvec4 look;
out vec4 color;

void main() {
    float pixel = fwidth(across), inside = min(across, 1.0 - across) / pixel;
    float tone = mix(1.0, 1.0 / 3.0, smoothstep(-pixel, pixel, across - .45)) * smoothstep(.8, 1.8, inside);
    color = dyed(vec4(vec3(tone), 1), look.x) * .9 * min(inside, 1.0);
}

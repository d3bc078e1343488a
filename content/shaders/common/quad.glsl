// The vertex half of every shader that draws quads.
#vertex
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 across;
layout(location = 2) in vec2 up;
layout(location = 3) in vec4 part;
layout(location = 4) in vec4 quadTint;
layout(location = 5) in uvec4 quadLook;
uniform vec4 view;

out vec2 corner;        // 0, 0 at the upper left of the quad to 1, 1
out vec2 uv;            // the same over its part of the texture
out vec2 world;
flat out vec4 tint;     // alpha multiplied in
flat out uvec4 look;

void main() {
    corner = vec2(gl_VertexID & 1, 1 - (gl_VertexID >> 1));
    uv = part.xy + part.zw * corner;
    world = at + across * corner.x + up * (1.0 - corner.y);
    tint = quadTint;
    look = quadLook;
    gl_Position = vec4(world * view.xy + view.zw, 0, 1);
}

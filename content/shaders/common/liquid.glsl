#vertex
layout(location = 0) in vec2 position;
layout(location = 1) in float vertexDepth;
layout(location = 2) in float vertexBelowCrest;
uniform vec4 view;
out vec2 world;
out float depth, belowCrest;

void main() {
    world = position;
    depth = max(vertexDepth, 0.0);
    belowCrest = vertexBelowCrest;
    gl_Position = vec4(world * view.xy + view.zw, 0, 1);
}

#fragment
in vec2 world;
in float depth, belowCrest;
uniform float time;

// Still liquid has soft waves cut out of its top. x: 1 inside the liquid; y: 1 on the line of its crest.
vec2 crest() {
    const float LINE = 0.05;
    float scallop = 0.075 + 0.045 * sin(world.x * 6.2832 + time * 1.6) + 0.02 * sin(world.x * 11.0 - time * 2.3);
    float below = belowCrest - scallop, blur = fwidth(world.y) + 0.004;
    return vec2(smoothstep(-blur, blur, below), 1.0 - smoothstep(LINE - blur, LINE + blur, below));
}

// One quad for each light, as large as its longest ray. A pixel blends the two rays beside it: round light without spokes.
#vertex
layout(location = 0) in vec2 center;
layout(location = 1) in float scale;
layout(location = 2) in float sourceSize;
layout(location = 3) in vec4 firstRays;
layout(location = 4) in vec4 lastRays;
layout(location = 5) in vec3 lightColor;
uniform vec4 view;
out vec2 away;
flat out vec4 straight, slanted;    // up, right, down, left; and the ray that follows each, clockwise
flat out vec3 shine;
flat out float core;

const float STEP_ACROSS_A_CORNER = 1.35;

void main() {
    straight = vec4(firstRays.xz, lastRays.xz) * scale;
    slanted = vec4(firstRays.yw, lastRays.yw) * scale * STEP_ACROSS_A_CORNER;
    vec4 longer = max(straight, slanted);
    away = (vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0) * max(max(longer.x, longer.y), max(longer.z, longer.w));
    shine = lightColor;
    core = sourceSize;
    gl_Position = vec4((center + away) * view.xy + view.zw, 0, 1);
}

#fragment
in vec2 away;
flat in vec4 straight, slanted;
flat in vec3 shine;
flat in float core;

float distanceFromSource() { return length(max(abs(away) - core, 0.0)); }

// Blends the two rays between which this pixel lies. The shorter one weighs more, or light that runs along a shaft would
// swell into the ground around it.
float lengthHere(vec4 axes, vec4 diagonals) {
    vec2 size = abs(away);
    float onAxis = size.y > size.x ? (away.y > 0.0 ? axes.x : axes.z) : (away.x > 0.0 ? axes.y : axes.w);
    float onDiagonal = away.x > 0.0 ? (away.y > 0.0 ? diagonals.x : diagonals.y) : (away.y > 0.0 ? diagonals.w : diagonals.z);
    float towardsDiagonal = smoothstep(0.0, 1.0, min(size.x, size.y) / max(max(size.x, size.y), 0.001));
    return onAxis * onDiagonal / max(mix(onDiagonal, onAxis, towardsDiagonal), 0.001);
}

// 1 near the source; over the last tiles of the ray it goes out.
float remaining() {
    float reach = lengthHere(straight, slanted);
    return smoothstep(0.0, 1.0, (reach - core - distanceFromSource()) / clamp(reach * 0.7, 0.001, 3.0));
}

// What is the same all over a layer is worked out at its corners: without a graphics card every pixel counts.
#vertex
#include common/backdrop
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 across;
layout(location = 2) in vec2 up;
layout(location = 3) in vec4 part;
uniform vec4 view, _FogParams, _FogColor, _AmbientFogColor;
uniform vec3 _LightColor_Dir;
uniform float _LightIntensity_Dir, _FogPower, _AmbientFogDis, distance;
out vec2 uv, world;
flat out vec3 light, veil, shine;
flat out float night;

// The pictures have the haze of noon painted in; this is what the hour adds.
const float HAZE = 0.24, SHINE = 0.3, NIGHT_NEAR = 0.44, NIGHT_FAR = 0.2;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, 1 - (gl_VertexID >> 1));
    uv = part.xy + part.zw * corner;
    world = at + across * corner.x + up * (1.0 - corner.y);
    gl_Position = vec4(world * view.xy + view.zw, 0, 1);

    float far = clamp((distance - _FogParams.x) / max(_FogParams.y - _FogParams.x, 1.0), 0.001, 1.0);
    float haze = HAZE * pow(far, _FogPower * 0.5) * (0.5 + 0.5 * _FogColor.a);
    light = mix(backdropTint, _LightColor_Dir * _LightIntensity_Dir, GLAZE) * (1.0 - haze);
    veil = mix(mix(skyHigh, skyLow, 0.35), _FogColor.rgb, GLAZE * _FogColor.a) * haze;
    shine = _AmbientFogColor.rgb * _AmbientFogColor.a * SHINE * min(distance / max(_AmbientFogDis, 1.0), 1.0);
    night = clamp((backdropTint.b - backdropTint.r) * 2.9, 0.0, 1.0);

    // By night the near layers are darker than the far ones, and than the moonlit ground in front of them.
    light *= 1.0 - night * mix(NIGHT_NEAR, NIGHT_FAR, far);
}

#fragment
#include common/backdrop
in vec2 uv, world;
flat in vec3 light, veil, shine;
flat in float night;
uniform float _AmbientFogPower;

// Below the player's feet the land lies in shade: seen through a gap in the ground, it must not pass for ground.
const float FEET = -3.6, BOTTOM = -8.5;
const vec3 SHADE = vec3(0.62, 0.62, 0.77);

// A pixel of the layer in the light and the air of the hour.
vec4 fromAfar(vec4 land) {
    // Blue light on yellow grass would give grey: by night things lose their own colour first.
    vec3 own = mix(land.rgb, vec3(dot(land.rgb, vec3(0.3, 0.5, 0.2))), night);
    vec3 seen = (own * light + veil * land.a) * mix(vec3(1), SHADE, clamp((world.y - FEET) / (BOTTOM - FEET), 0.0, 1.0));
    return vec4(seen + shine * nearPlanet(world, _AmbientFogPower + 2.0) * (land.a - seen), land.a);
}

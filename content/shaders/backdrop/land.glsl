#include common/backdrop
in vec2 uv, world;
uniform sampler2D picture;
uniform vec3 _LightColor_Dir;
uniform vec4 _FogParams, _FogColor, _AmbientFogColor;
uniform float _LightIntensity_Dir, _FogPower, _AmbientFogPower, _AmbientFogDis, distance;
out vec4 color;

// The pictures have the haze of noon painted in; this is what the hour adds.
const float LEAST_HAZE = 0.0, HAZE = 0.24, SHINE = 0.3;

void main() {
    vec3 light = mix(backdropTint, _LightColor_Dir * _LightIntensity_Dir, GLAZE);
    float far = clamp((distance - _FogParams.x) / max(_FogParams.y - _FogParams.x, 1.0), 0.001, 1.0);
    float haze = LEAST_HAZE + HAZE * pow(far, _FogPower * 0.5) * (0.5 + 0.5 * _FogColor.a);
    vec3 air = mix(mix(skyHigh, skyLow, 0.5), _FogColor.rgb, GLAZE * _FogColor.a);
    float shine = SHINE * _AmbientFogColor.a * min(distance / max(_AmbientFogDis, 1.0), 1.0) * nearPlanet(world, _AmbientFogPower + 2.0);

    vec4 land = texture(picture, uv);
    vec3 seen = mix(land.rgb * light, air * land.a, haze);
    color = vec4(seen + _AmbientFogColor.rgb * shine * (land.a - seen), land.a);
}

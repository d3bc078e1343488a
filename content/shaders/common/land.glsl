#include common/backdrop
uniform vec3 _LightColor_Dir;
uniform vec4 _FogParams, _FogColor, _AmbientFogColor;
uniform float _LightIntensity_Dir, _FogPower, _AmbientFogPower, _AmbientFogDis, distance;

// The pictures have the haze of noon painted in; this is what the hour adds.
const float HAZE = 0.24, SHINE = 0.3;

// A pixel of a layer in the light and the air of the hour.
vec4 fromAfar(vec4 land, vec2 place) {
    // Blue light on yellow grass would give grey: by night things lose their own colour first.
    float night = clamp((backdropTint.b - backdropTint.r) * 2.9, 0.0, 1.0);
    vec3 own = mix(land.rgb, vec3(dot(land.rgb, vec3(0.3, 0.5, 0.2))), night);
    vec3 light = mix(backdropTint, _LightColor_Dir * _LightIntensity_Dir, GLAZE);

    float far = clamp((distance - _FogParams.x) / max(_FogParams.y - _FogParams.x, 1.0), 0.001, 1.0);
    float haze = HAZE * pow(far, _FogPower * 0.5) * (0.5 + 0.5 * _FogColor.a);
    vec3 air = mix(mix(skyHigh, skyLow, 0.35), _FogColor.rgb, GLAZE * _FogColor.a);
    vec3 seen = mix(own * light, air * land.a, haze);

    float shine = SHINE * _AmbientFogColor.a * min(distance / max(_AmbientFogDis, 1.0), 1.0)
        * nearPlanet(place, _AmbientFogPower + 2.0);
    return vec4(seen + _AmbientFogColor.rgb * shine * (land.a - seen), land.a);
}

#include common/grain
#include common/backdrop
in vec2 world;
uniform vec3 _Color_Sky, _Color_Horizon;
uniform vec4 _GlowColor_Planet;
uniform float _Intensity_Sky, _Intensity_Horizon, _GlowPower_Planet, horizon;
out vec4 color;

void main() {
    float down = clamp((8.5 - world.y) / (8.5 - horizon), 0.0, 1.0);
    vec3 air = mix(skyTop, skyHigh, min(down / 0.42, 1.0));
    air = mix(air, skyLow, smoothstep(0.3, 0.82, down));
    air = mix(air, skyFoot, smoothstep(0.66, 1.05, down));
    air = mix(air, min(mix(_Color_Sky * _Intensity_Sky, _Color_Horizon * _Intensity_Horizon, down * down), 1.0), GLAZE);
    air = screen(air, _GlowColor_Planet.rgb * _GlowColor_Planet.a * nearPlanet(world, _GlowPower_Planet + 2.0));
    color = vec4(air + grain(), 1.0);
}

// Where cards may be played: a tinted floor with a bright rim, and a grid around the card that is held over it.
#pragma blend alpha
#pragma onGround

uniform sampler2D _CellTypeTex;  // a pixel a tile; red: in the first region, green: in the second, blue: in the third
uniform float _LerpToPrev;       // 1: as large as the region before, which the mesh names in uv2.y; its own is uv2.x
uniform float _Pulse;
uniform vec4 _PulseColor = vec4(1);
uniform sampler2D _MaskTex;  // the light around the card,
uniform vec4 _MaskOfsScale;  // whose x and z these are; then one over that light's size

vec4 Paint() {
    vec4 cell = textureLod(_CellTypeTex, uv, 0);
    float own = cell[int(uv2.x + 0.5)], before = cell[int(uv2.y + 0.5)];
    float inside = smoothstep(0.45, 0.52, own) * mix(1, smoothstep(0.45, 0.52, before), _LerpToPrev);
    float rim = 1 - smoothstep(0.72, 0.8, mix(own, before, step(0.5, _LerpToPrev)));

    vec2 fromCard = (worldPosition.xz - _MaskOfsScale.xy) * _MaskOfsScale.zw;
    float light = textureLod(_MaskTex, clamp(fromCard + 0.5, 0.01, 0.99), 0).r;
    vec2 inTile = abs(fract(worldPosition.xz / 2) - 0.5);
    float grid = smoothstep(0.45, 0.49, max(inTile.x, inTile.y));

    float pulse = _Pulse * (1 - 0.6 * step(0.5, before));
    float strength = max(0.13 + grid * (0.06 + light * 0.5) + light * 0.1 + pulse * 0.45, rim * 0.9);
    return vec4(mix(_Color.rgb, _PulseColor.rgb, max(pulse, rim * 0.5)), _Color.a * inside * strength);
}

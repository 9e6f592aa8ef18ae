// The frame of a mini card, with a ring that rises from its foot. GenerateCardRingUVs says where the ring lies, and
// uses up the vertices' colour for that.
#pragma blend alpha

vec4 Paint() {
    vec4 frame = texture(_MainTex, uv) * _Color;
    float radius = length(uv2);
    float ring = (1 - smoothstep(0.96, 1, radius)) * (0.75 + 0.25 * smoothstep(0.8, 0.84, radius));
    vec3 ringColor = _Color.rgb * mix(0.3, 1.15, smoothstep(0.8, 0.84, radius));
    float cover = ring * (1 - frame.a);
    float alpha = frame.a + cover;
    return vec4((frame.rgb * frame.a + ringColor * cover) / max(alpha, 0.001), alpha * vertexColor.a);
}

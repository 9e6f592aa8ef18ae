// A model on a canvas: in the light of the scene, but out of its fog, which would swallow what lies as far as a canvas.
#pragma light sun

vec4 Paint() {
    vec4 color = Lit(BaseColor());
    color.rgb *= 1.7;  // the ground of a dialog is dark
    return color;
}

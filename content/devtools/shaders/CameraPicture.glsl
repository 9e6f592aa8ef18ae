// What the device's camera sees. Flashes of the battle light it up, and what darkens the arena darkens the room.
uniform vec4 _VideoFeedTint = vec4(1);

vec4 Paint() {
    vec4 color = BaseColor();
    return vec4(color.rgb * _VideoFeedTint.rgb, color.a);
}

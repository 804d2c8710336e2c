// Where on the picture of the ground the sun's ray through a point ends. What the picture holds: how much of the land
// is in the shadow there; the highest thing on the ray; how much of the water is in the shadow; how near the shore is.
const float groundLow = -1.5, groundHeight = 6.5, waterHeight = -1.22, shoreReach = 2.6;

vec2 OnGround(vec3 at) { return (at.xz - light.xz / light.y * at.y - groundArea.xy) * groundArea.zw; }

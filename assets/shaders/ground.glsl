// The sun's rays are known by where they meet height 0. The picture of the ground holds for each ray: how much of the land
// lies in the shadow there; the highest thing on it; how much of the water lies in the shadow; how near the shore is.
const float groundLow = -1.5, groundHeight = 6.5, waterHeight = -1.22, shoreReach = 2.6;

vec2 RayThrough(vec3 at) { return at.xz - light.xz / light.y * at.y; }
vec2 OnGround(vec2 ray) { return (ray - groundArea.xy) * groundArea.zw; }

// Each ray of the sun is identified by its point at height 0. The ground's picture stores for each ray: the share of
// land in shadow; the height of the highest object; the share of water in shadow; the nearness of the shore.
const float groundLow = -1.5, groundHeight = 6.5, waterHeight = -1.22, shoreReach = 2.6;

vec2 RayThrough(vec3 at) { return at.xz - light.xz / light.y * at.y; }
vec2 OnGround(vec2 ray) { return (ray - groundArea.xy) * groundArea.zw; }

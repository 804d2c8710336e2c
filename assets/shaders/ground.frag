#include "frame.glsl"
#include "ground.glsl"
in float rise, near;
out vec4 result;

void main() {
  result = vec4(smoothstep(0.03, 0.10, rise), (rise - groundLow) / groundHeight,
                smoothstep(waterHeight + 0.05, waterHeight + 0.3, rise), near);
}

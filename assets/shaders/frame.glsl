// The values that are the same for everything in a frame. Painter.cpp fills them. Gl.cpp parses this list: put each
// member on its own line, and an array's size at its type.
layout(std140) uniform Frame {
  mat4 toClip;
  vec3 eye;
  float seconds;  // restarts at 40 pi, after full turns of every movement whose speed is a multiple of 0.05
  vec3 light;  // from a surface to the sun
  float fever;
  vec3 sun;
  float fog;
  vec3 skyTop;
  float height;  // of the top ring; fog begins below it
  vec3 skyBottom;
  float ringCount;
  vec3 right;  // of the camera
  float clouds;  // 1: everything deep sinks into clouds
  vec3 up;  // of the camera
  float burning;  // seconds since the fire began
  vec3 ringColor;
  float unused2;
  vec4 ball;  // its centre and radius
  vec4[4] ringHeights;
  vec3 hit;  // where the ball has pressed down a ring
  float pressed;  // depth of the dent
  vec3 pressReach;
  float fatal;  // brightness of flashing studs where the ball has died
  vec2 screen;  // in pixels
  vec2 ballShadow;  // its centre, at height 0
  vec4 groundArea;  // lowest corner of the ground's picture, and 1 / size
};

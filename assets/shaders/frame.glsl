// What is the same for everything in a frame. Painter.cpp fills it. Each member has a line of its own, and an array its
// size at the type: Gl.cpp takes them apart.
layout(std140) uniform Frame {
  mat4 toClip;
  vec3 eye;
  float seconds;  // begins anew after 40 pi: what sways in steps of 0.05 a second has made whole turns then
  vec3 light;  // from a surface to the sun
  float fever;
  vec3 sun;
  float fog;  // how much of it there is
  vec3 skyTop;
  float height;  // of the ring on top: fog begins below it
  vec3 skyBottom;
  float ringCount;
  vec3 right;  // of the camera
  float clouds;  // 1: what lies deep sinks into them
  vec3 up;  // of the camera
  float burning;  // seconds since there is fire
  vec3 ringColor;
  float unused2;
  vec4 ball;  // its centre and radius
  vec4[4] ringHeights;
  vec3 hit;  // where the ball has pressed a ring down
  float pressed;  // by how much
  vec3 pressReach;
  float fatal;  // how brightly studs flash there, where the ball has died
  vec2 screen;  // in pixels
  vec2 ballShadow;  // its middle, at height 0
  vec4 groundArea;  // the low corner of its picture, and 1 / size
};

#pragma once

// The graphics card of a phone, between the engine and this machine's driver: the linker takes some functions of OpenGL
// from PhoneCard.cpp, which pass everything on to the driver.
struct PhoneCard {
  static inline bool smoothsInTiles = false;  // offers GL_EXT_multisampled_render_to_texture
  static inline bool refusesSamples = false;  // has no memory for several samples of each pixel

  // Phones draw a screen tile by tile in their own fast memory. Slow is what moves a whole screen between that and the
  // common memory: loads what was there before, stores a result, or reads a picture of this frame to copy it. Counts
  // these from `Begin` to the present call, which also ends the frame. Small pictures do not count.
  static void Begin(int screenWidth, int screenHeight);
  static int CountMoves();
};

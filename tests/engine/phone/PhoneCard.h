#pragma once

// Simulates a phone's graphics card. The linker replaces some OpenGL functions by those of PhoneCard.cpp, which count
// the calls and pass them on to this machine's driver.
struct PhoneCard {
  static inline bool smoothsInTiles = false;  // offers GL_EXT_multisampled_render_to_texture
  static inline bool refusesSamples = false;  // fails to allocate several samples per pixel

  // Phones draw a screen tile by tile in fast memory of their own. Transfers of a whole screen between that memory and
  // the common one are slow: loading old content, storing a result, or reading a picture of this frame to copy it.
  // CountMoves returns the number of such transfers since Begin, and ends the frame. Small pictures do not count.
  static void Begin(int screenWidth, int screenHeight);
  static int CountMoves();
};

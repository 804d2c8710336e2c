#pragma once
#include <string>

#include "engine/render/RunLight.h"

namespace engine {

// The picture of a frame: the world through the main camera, and the canvases over it. The frame loop draws, the
// program opens, driven runs look.
class Graphics {
 public:
  static void Open();  // needs an open window
  static bool IsOpen();
  static void SetDrawing(bool draws);  // off: a frame does everything up to the first GL call
  static void DrawFrame();
  static void SavePicture(const std::string& path);  // draws the present state and writes it as a PNG

  static void LightRun(const RunLight& light);  // holds for the next frame only

  struct Counts {  // of the latest frame
    int drawCalls = 0;
    int triangles = 0;
  };
  static Counts FrameCounts();
};

}  // namespace engine

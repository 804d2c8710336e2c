#pragma once
#include <array>
#include <string>
#include <string_view>

#include "base/Maths.h"
#include "engine/render/RunLight.h"

namespace engine {
class Template;

// The picture of a frame: the world through the main camera, and the canvases over it. The frame loop draws, the
// program opens, driven runs look.
class Graphics {
 public:
  // Needs an open window. `loadsAll`: all shaders and pictures at once, so that no frame waits for the first use of
  // one. When the window gets a new OpenGL context, the next frame loads everything again.
  static void Open(bool loadsAll = false);
  static void Close();  // before the window
  static bool IsOpen();
  static void SetDrawing(bool draws);  // off: a frame does everything up to the first GL call
  // While something covers it on the whole screen, the world is not drawn. Frames may then come as fast as they can:
  // most keep the picture before.
  static void HideWorld(bool hide);
  static bool IsWorldHidden();
  static bool HasNewPicture();  // since the frame before
  static void DrawFrame();
  static double CalmFor();  // real seconds since anything came, went or scrolled; what only sways on its place is calm
  // Draws the present state and writes it as a PNG. False when that was impossible.
  static bool SavePicture(const std::string& path);

  static void LightRun(const RunLight& light);  // holds for the next frame only

  // Rings throw shadows on what is below them, as far from the camera as this.
  static void SetShadows(bool areThrown);
  static void SetShadowDistance(float distance);

  // The same for a ball on open land: it throws its shadow there, and shines in the colour of what is below.
  static void LightBall(base::Vec3 center, float radius, base::Color below);

  // No cut: the screen dissolves from its latest picture into what is drawn from now on, in real time.
  static void Dissolve(float seconds);
  static bool IsDissolving();
  static void HoldPicture();  // it stays, whatever happens behind it, until the next Dissolve; at most for two seconds

  // From then on the sprite of this name is a picture of what the template builds, seen a little from above, `reach` to
  // each side of its middle and `pixels` wide, and turned by so many degrees. It is taken once; another thing under the
  // same name replaces it.
  static void Portray(const std::string& sprite, const Template& thing, float reach, int pixels, float turned = 0);

  // Values that belong to no material. Rings give way under the ball by "_PlatformHitPosition", "_PlatformHitTime" in
  // game time, "_PlatformBounceParameters" (how much, and how far to each side) and "_BounceSpeed". By
  // "_PlatformFlash", from 0 to 1, deadly pieces flash there. Others are ignored.
  static void SetGlobal(std::string_view property, const std::array<float, 4>& values);
  static void SetGlobal(std::string_view property, float number) { SetGlobal(property, {number, 0, 0, 0}); }

  // For the interface, while it draws: a texture of everything so far, blurred, a quarter of its size. It stays as it
  // is until the next call, so once is enough for a popup.
  static unsigned BlurFrame();

  struct Counts {  // of the latest frame
    int drawCalls = 0;
    int triangles = 0;
  };
  static Counts FrameCounts();
  static double TimePicture();  // draws the present state: seconds that all cores together work for it
};

}  // namespace engine

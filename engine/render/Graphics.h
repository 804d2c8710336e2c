#pragma once
#include <array>
#include <string>
#include <string_view>

#include "base/Maths.h"
#include "engine/render/RunLight.h"

namespace engine {
class Template;

// Draws each frame: the world through the main camera, then the canvases over it.
class Graphics {
 public:
  // Needs an open window. `loadsAll`: shaders and pictures load ahead or on other threads, so that frames hardly wait
  // for them. When the window gets a new OpenGL context, the next frames load them again.
  static void Open(bool loadsAll = false);
  static void Close();  // call it before closing the window
  static bool IsOpen();
  static void SetDrawing(bool draws);  // false: frames do everything up to the first GL call
  // True: the world is not drawn, since the interface covers the whole screen. The program may then run frames as fast
  // as possible, to load quickly: only about 60 of them per second draw a picture.
  static void HideWorld(bool hide);
  static bool IsWorldHidden();
  static bool HasNewPicture();  // true if the current frame has drawn a picture
  static void DrawFrame();
  // Real seconds since anything appeared, vanished or scrolled, or a run was visible. Swaying in place is calm.
  static double CalmFor();
  // Draws the present state and writes it as a PNG. Returns false if that fails.
  static bool SavePicture(const std::string& path);

  static void LightRun(const RunLight& light);  // applies to the next frame only

  // Switch the shadows that rings cast on everything below them, and set the distance from the camera up to which these
  // shadows are drawn.
  static void SetShadows(bool areThrown);
  static void SetShadowDistance(float distance);

  // Lights a ball outside the tower, such as that of the home screen, in the next frame only. The ball casts a shadow
  // on the ground at height 0, and reflects the colour `below`.
  static void LightBall(base::Vec3 center, float radius, base::Color below);

  // Dissolves the screen from its latest picture into the new ones, in real time.
  static void Dissolve(float seconds);
  static bool IsDissolving();
  static void HoldPicture();  // shows the latest picture until the next Dissolve, for at most two seconds

  // Registers a picture of the template's object as a sprite. Replaces an earlier sprite of the same name. The picture
  // is taken when the sprite becomes visible, slightly from above. It is `pixels` wide and shows `reach` units on each
  // side of the object's origin. The object appears turned about its vertical axis by `turned` degrees.
  static void Portray(const std::string& sprite, const Template& thing, float reach, int pixels, float turned = 0);

  // Values that belong to no material. "_PlatformHitPosition", "_PlatformHitTime" in game time,
  // "_PlatformBounceParameters" (the amount, then the reach along X, Y and Z) and "_BounceSpeed" bend rings under the
  // ball. "_PlatformFlash", from 0 to 1, lets deadly pieces flash at the hit position. Other names are ignored.
  static void SetGlobal(std::string_view property, const std::array<float, 4>& values);
  static void SetGlobal(std::string_view property, float number) { SetGlobal(property, {number, 0, 0, 0}); }

  // For the interface while it draws. Returns an OpenGL texture with a blurred copy of everything drawn so far, a
  // quarter as wide and as high. The texture is valid until the next call.
  static unsigned BlurFrame();

  struct Counts {  // of the latest frame
    int drawCalls = 0;
    int triangles = 0;
  };
  static Counts FrameCounts();
  static double TimePicture();  // draws the present state; returns the CPU time of all threads meanwhile, in seconds
};

}  // namespace engine

#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// The sky. Painted when its look changes, otherwise only copied. Only this folder uses it.
class Sky {
 public:
  struct Look {
    base::Color top, bottom;
    float fever = 0;  // 0 to 1: turns the white discs in the sky yellow
    float range = 1;  // the share of the height over which the colours blend
    bool clouds = true;
    // 0: the colours blend from `bottom` at the foot of the picture to `top` at its head. Above 0: they blend from
    // `bottom` on the left to `top` on the right; 1.5 uses the whole width, and higher values shift the colours to the
    // right.
    float turned = 0;
    bool operator==(const Look&) const = default;
  };

  Sky();
  void Paint(const Look& look, int width, int height);  // does nothing if nothing has changed
  void Show() const;                  // draws the sky behind everything, using the depth of the picture
  void ShowClouds(const Target& on);  // draws the clouds at the foot of the tower, over the picture
  // Continues the sky in the framebuffer `window`, on both sides of a picture whose left edge is at the pixel `left`.
  void ShowBeside(int left, GLuint window);
  // The sky's colour at each pixel. Its alpha is the share of the three rows of clouds that cover the pixel.
  GLuint Texture() const { return behind_.Texture(); }

 private:
  void PaintInto(const Target& target, int height, float front) const;
  void Copy(const Target& picture) const;

  gl::Program paint_, show_, copy_;
  Look painted_;
  Target behind_, clouds_;
  bool hasClouds_ = false;  // whether `clouds_` is painted for the present look
  Target whole_;            // sky and clouds
};

}  // namespace engine

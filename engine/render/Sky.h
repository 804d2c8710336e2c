#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Target.h"

namespace engine {

// The sky: painted once for each pair of colours, then only shown. Only this folder uses it.
class Sky {
 public:
  struct Look {
    base::Color top, bottom;
    float fever = 0;  // has discs of its own
    float range = 1;  // how much of the height its colours take from one to the other
    bool clouds = true;
    float turned = 0;  // above 0: the colours lie side by side, and have moved on by this less 1
    bool operator==(const Look&) const = default;
  };

  Sky();
  void Paint(const Look& look, int width, int height);  // does nothing when nothing has changed
  void Show() const;                                    // behind all that is there, as its depth says
  void ShowClouds(const Target& on);                    // over it, at the foot of the tower
  void ShowBeside(int left, GLuint window);             // in the window, on both sides of a picture that begins there
  GLuint Texture() const { return behind_.Texture(); }  // what is seen at each pixel; alpha: how many rows of clouds

 private:
  void PaintInto(const Target& target, int height, float front) const;
  void Copy(const Target& picture) const;

  gl::Program paint_, show_, copy_;
  Look painted_;
  Target behind_, clouds_;
  bool hasClouds_ = false;  // of the present look
  Target whole_;            // both
};

}  // namespace engine

#pragma once
#include <vector>

#include "base/Maths.h"
#include "engine/render/CameraView.h"

namespace engine {
class Particles;
class Trail;

// The trails and particles of a frame. Makes no OpenGL calls. Only this folder uses the class.
struct Effects {
  struct Sprite {  // a small picture that faces the camera
    base::Vec3 center;
    float picture = 0;  // index in SpriteNames
    base::Color color;
    base::Vec2 across;  // from its centre to the middle of its right edge; X is right and Y up on the screen
    float height = 0;   // half its height
    float adds = 0;     // 1: adds light, 0: covers like paint
    float streak = 0;   // 1: the left and right ends keep their shape, and only the middle is stretched
  };
  struct Corner {  // of a ribbon's triangles
    base::Vec3 position;
    base::Vec2 at;
    base::Color color;
  };
  std::vector<Sprite> sprites;
  std::vector<Corner> ribbons;

  void Gather(const CameraView& view);

  // Call Join when the component wakes up, and Leave when it falls asleep.
  static void Join(Trail& trail);
  static void Leave(Trail& trail);
  static void Join(Particles& particles);
  static void Leave(Particles& particles);

  static const std::vector<const char*>& SpriteNames();  // files in assets/sprites, and "drop" at the end

 private:
  void Add(const Trail& trail, const CameraView& view);
  void MeasureWidths(const Trail& trail);
  void Add(const Particles& particles, const CameraView& view);

  std::vector<float> halfWidths_;  // of the trail being added, at each of its points
};

}  // namespace engine

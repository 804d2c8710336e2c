#pragma once
#include <vector>

#include "base/Maths.h"
#include "engine/render/View.h"

namespace engine {
class Particles;
class Trail;

// What trails and particles add to a frame. Knows nothing of OpenGL. Only this folder uses it.
struct Effects {
  struct Sprite {  // a small picture that faces the camera
    base::Vec3 center;
    float picture = 0;  // in the order of SpriteNames
    base::Color color;
    base::Vec2 across;  // half its width: an arrow to the right and up on the screen
    float height = 0;   // half of it
    float adds = 0;     // 1: light, 0: paint
    float streak = 0;   // 1: only its middle is stretched
  };
  struct Corner {  // of a ribbon's triangles
    base::Vec3 position;
    base::Vec2 at;
    base::Color color;
  };
  std::vector<Sprite> sprites;
  std::vector<Corner> ribbons;

  void Gather(const View& view);

  // While they are awake.
  static void Join(Trail& trail);
  static void Leave(Trail& trail);
  static void Join(Particles& particles);
  static void Leave(Particles& particles);

  static const std::vector<const char*>& SpriteNames();  // files in assets/sprites, and at last "drop"

 private:
  void Add(const Trail& trail, const View& view);
  void MeasureWidths(const Trail& trail);
  void Add(const Particles& particles, const View& view);

  std::vector<float> halfWidths_;  // of the trail that is being added, at each of its points
};

}  // namespace engine

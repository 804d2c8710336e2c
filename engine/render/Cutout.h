#pragma once
#include <string>

#include "base/Maths.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;

// A large picture that stands in the world and faces a camera that looks forward, such as a house. One pixel is one
// unit of its object. Of two, the nearer one is painted over the other.
class Cutout : public Component {
 public:
  ~Cutout() override;
  // A file in assets without its ending, and the pixel, from the upper left, that lies on the object's place. Without a
  // name nothing is seen.
  void SetSprite(const std::string& name, base::Vec2 size, base::Vec2 pivot);
  const std::string& Sprite() const { return sprite_; }
  bool Covers(base::Vec2 point) const;  // of its object; reads the picture each time, which is quick enough for a tap

 private:
  std::string sprite_;
  base::Vec2 size_, pivot_;
  base::Ref<Mesh> mesh_;
};

}  // namespace engine

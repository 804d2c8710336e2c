#pragma once
#include <string>

#include "base/Maths.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;

// A large picture in the world, such as a house, for a camera that looks along +Z. One pixel is one unit of its object.
// Nearer pictures are drawn over more distant ones.
class Cutout : public Component {
 public:
  ~Cutout() override;
  // `name`: a file in assets without its extension; empty hides the picture. `pivot`: the pixel, from the upper left,
  // that lies at the object's position.
  void SetSprite(const std::string& name, base::Vec2 size, base::Vec2 pivot);
  const std::string& Sprite() const { return sprite_; }
  bool Covers(base::Vec2 point) const;  // false where it is transparent; reads the file each time

 private:
  std::string sprite_;
  base::Vec2 size_, pivot_;
  base::Ref<Mesh> mesh_;
};

}  // namespace engine

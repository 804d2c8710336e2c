#pragma once
#include <string>

#include "base/Maths.h"
#include "engine/scene/Component.h"

namespace engine {
class Mesh;

// A large picture in the world, such as a house, for a camera that looks along +Z. Nearer pictures are drawn over more
// distant ones.
class Cutout : public Component {
 public:
  ~Cutout() override;
  // `name`: a file in assets without its extension; empty hides the picture. `size`: in units of the object. `pivot`:
  // the point of the picture that lies at the object's position, in the same units from the upper left.
  void SetSprite(const std::string& name, base::Vec2 size, base::Vec2 pivot);
  const std::string& Sprite() const { return sprite_; }
  // Returns whether the picture is opaque at this point, given in the object's own space. Reads the file each time.
  bool Covers(base::Vec2 point) const;

 private:
  std::string sprite_;
  base::Vec2 size_, pivot_;
  base::Ref<Mesh> mesh_;
};

}  // namespace engine

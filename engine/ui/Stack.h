#pragma once
#include "engine/ui/Rect.h"

namespace engine {

// Sets its active children one after another, from the top down or from the left, each with the size that it has.
class Stack : public Element {
 public:
  enum class Direction { Down, Right };
  Direction direction = Direction::Down;
  float gap = 24;
  float margin = 0;
  bool centered = false;  // in the length that is there

  float Length() const;  // of all these children with gaps and margins

 private:
  void Arranges(base::Vec2 size) override;
};

}  // namespace engine

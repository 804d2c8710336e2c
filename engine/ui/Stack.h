#pragma once
#include "engine/ui/Rect.h"

namespace engine {

// Arranges its active children in a column or row. They keep their sizes.
class Stack : public Element {
 public:
  enum class Direction { Down, Right };
  Direction direction = Direction::Down;
  float gap = 24;
  float margin = 0;
  bool centered = false;  // centres the children in the available length

  float Length() const;  // of all active children with gaps and margins

 private:
  void Arranges(base::Vec2 size) override;
};

}  // namespace engine

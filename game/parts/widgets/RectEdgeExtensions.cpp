#include "game/parts/widgets/RectEdgeExtensions.h"

#include "engine/ui/Rect.h"

namespace game {

// Moves one end of an axis and keeps the other.
static void MoveEnd(float& position, float& size, float pivot, bool upper, float to) {
  const float lowerEnd = position - pivot * size, upperEnd = lowerEnd + size;
  const float from = upper ? lowerEnd : to, end = upper ? to : upperEnd;
  size = end - from;
  position = from + pivot * size;
}

void SetLeft(Rect& area, float distance) {
  Layout layout = area.GetLayout();
  MoveEnd(layout.position.x, layout.size.x, layout.pivot.x, false, distance);
  area.SetLayout(layout);
}
void SetRight(Rect& area, float distance) {
  Layout layout = area.GetLayout();
  MoveEnd(layout.position.x, layout.size.x, layout.pivot.x, true, -distance);
  area.SetLayout(layout);
}
void SetTop(Rect& area, float distance) {
  Layout layout = area.GetLayout();
  MoveEnd(layout.position.y, layout.size.y, layout.pivot.y, true, -distance);
  area.SetLayout(layout);
}
void SetBottom(Rect& area, float distance) {
  Layout layout = area.GetLayout();
  MoveEnd(layout.position.y, layout.size.y, layout.pivot.y, false, distance);
  area.SetLayout(layout);
}

}  // namespace game

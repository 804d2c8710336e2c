/*
 * Turns the pages of a scroll area and brings it to rest on one of them. Animated or not, a turn
 * runs through Head, which raises SnapStart, then the move, then Settle, which raises SnapEnd. A
 * released finger ends in the same path.
 */
#include "game/ui/kits/TuftSnapScrollRect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

int TuftSnapScrollRect::ItemCount() const { return static_cast<int>(Content().Place().Children().size()); }
// Spreads the pages evenly: with 4 pages and a farthest offset of 3000, page 2 lies at 2000. A
// single page divides by 1, not by 0.
float TuftSnapScrollRect::OffsetOf(int page) const {
  return Farthest() * static_cast<float>(page) / static_cast<float>(std::max(ItemCount() - 1, 1));
}
int TuftSnapScrollRect::Nearest() const {
  const float step = OffsetOf(1);
  const int page = step > 0 ? static_cast<int>(std::lrint(Offset() / step)) : 0;  // from the middle to the even one
  return std::clamp(page, 0, std::max(ItemCount() - 1, 0));
}

void TuftSnapScrollRect::OnStart() {
  if (itemIndex < 0) SetInitialItemIndex(0);
}

// ---- turning pages ----

void TuftSnapScrollRect::Head(int page) {
  const int before = std::exchange(heading, page);
  if (before == page) return;
  isOnItsWay = true;
  SnapStart.Raise(before, page);
}

void TuftSnapScrollRect::Settle(int page) {
  const bool wasOnItsWay = std::exchange(isOnItsWay, false);
  // The exchange stands first so that itemIndex is stored in either case. Settling again on the
  // same page without a turn raises nothing.
  if (std::exchange(itemIndex, page) != page || wasOnItsWay) SnapEnd.Raise(page);
}

void TuftSnapScrollRect::SetInitialItemIndex(int page) {
  settling.Stop();
  Head(page);
  SetOffset(OffsetOf(page));
  Settle(page);
}

void TuftSnapScrollRect::SetItemIndex(int page) {
  if (!animate) return SetInitialItemIndex(page);
  settling.Stop();
  Head(page);
  Halt();
  Sequence settle;
  settle.Then(TweenTo(*this, &ScrollArea::Offset, &TuftSnapScrollRect::Move, OffsetOf(page), snapAnimationTime)
                  .Ease(snapAnimationEaseType));
  // Goes by the offset really reached, not by the page asked for.
  settle.Call([this] { Settle(Nearest()); });
  settling = settle.Play(this);
}

// ---- under the finger ----

void TuftSnapScrollRect::OnPress(Vec2 point) {
  settling.Stop();
  ScrollArea::OnPress(point);
  dragStart = Offset();
}

void TuftSnapScrollRect::OnRelease(Vec2 point, bool inside) {
  ScrollArea::OnRelease(point, inside);
  const float moved = Offset() - dragStart;
  // With pages 1000 apart and a threshold of 0.2, a drag of 150 settles on the nearest page, and
  // one of 250 turns a single page.
  if (snapThreshold <= 0 || std::abs(moved) <= OffsetOf(1) * snapThreshold) return SetItemIndex(Nearest());
  SetItemIndex(std::clamp(itemIndex + (moved > 0 ? 1 : -1), 0, std::max(ItemCount() - 1, 0)));
}

void TuftSnapScrollRect::OnTouchCancelled() {
  ScrollArea::OnTouchCancelled();
  SetItemIndex(Nearest());
}

}  // namespace game

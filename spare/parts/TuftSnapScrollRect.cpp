#include "spare/parts/TuftSnapScrollRect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"

namespace game {

int TuftSnapScrollRect::ItemCount() const { return static_cast<int>(Content().Place().Children().size()); }
float TuftSnapScrollRect::OffsetOf(int page) const {
  return Farthest() * static_cast<float>(page) / static_cast<float>(std::max(ItemCount() - 1, 1));
}
int TuftSnapScrollRect::Existing(int page) const { return std::clamp(page, 0, std::max(ItemCount() - 1, 0)); }
int TuftSnapScrollRect::PageAt(float offset) const {
  const float step = OffsetOf(1);
  if (step <= 0) return Existing(heading_);                      // all pages are visible at once
  return Existing(static_cast<int>(std::lrint(offset / step)));  // a tie goes to the even page
}

void TuftSnapScrollRect::OnStart() {
  if (heading_ < 0) SetInitialItemIndex(0);
}

// ---- turning pages ----

bool TuftSnapScrollRect::Head(int page) {
  const int before = std::exchange(heading_, page);
  if (before == page) return true;
  isTurning_ = true;
  SnapStart.Raise(before, page);
  return heading_ == page;
}

void TuftSnapScrollRect::Settle(int page) {
  const bool wasTurning = std::exchange(isTurning_, false);
  heading_ = page;  // another page than before if pages were added or removed since
  if (std::exchange(itemIndex_, page) != page || wasTurning) SnapEnd.Raise(page);
}

void TuftSnapScrollRect::SetInitialItemIndex(int page) {
  page = Existing(page);
  if (!Head(page)) return;
  settling_.Stop();
  Halt();
  SetOffset(OffsetOf(page));
  Settle(page);
}

void TuftSnapScrollRect::SetItemIndex(int page) {
  if (!animate) return SetInitialItemIndex(page);
  page = Existing(page);
  if (!Head(page)) return;
  settling_.Stop();
  Halt();
  Sequence settle;
  settle.Then(TweenTo(*this, &ScrollArea::Offset, &TuftSnapScrollRect::Move, OffsetOf(page), snapAnimationTime)
                  .Ease(snapAnimationEaseType));
  settle.Call([this] { Settle(PageAt(Offset())); });
  settling_ = settle.InRealTime().Play(this);  // pages turn in real time, as under the finger
}

// ---- touches ----

void TuftSnapScrollRect::OnPress(Vec2 point) {
  settling_.Stop();
  ScrollArea::OnPress(point);
  dragStart_ = Offset();
}

// Returns true for a tap while pages are turning. The pages then continue to turn. Allows for small movements of the
// finger.
bool TuftSnapScrollRect::WasTapOnTheWay() const {
  constexpr float longestTap = 24;
  return isTurning_ && std::abs(Offset() - dragStart_) < longestTap;
}

void TuftSnapScrollRect::OnRelease(Vec2 point, bool inside) {
  ScrollArea::OnRelease(point, inside);
  if (WasTapOnTheWay()) return SetItemIndex(heading_);
  const float moved = Offset() - dragStart_;
  if (snapThreshold <= 0 || std::abs(moved) <= OffsetOf(1) * snapThreshold) return SetItemIndex(PageAt(Offset()));
  // Turns to the neighbour of the page at which the press began, perhaps while pages were turning.
  SetItemIndex(PageAt(dragStart_) + (moved > 0 ? 1 : -1));
}

void TuftSnapScrollRect::OnTouchCancelled() {
  ScrollArea::OnTouchCancelled();
  SetItemIndex(WasTapOnTheWay() ? heading_ : PageAt(Offset()));
}

}  // namespace game

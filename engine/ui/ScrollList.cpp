#include "engine/ui/ScrollList.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Mask.h"

namespace engine {
constexpr float slowing = 4;  // per second, after the finger has gone

void ScrollList::SetRow(Template row, float height, float gap) {
  template_ = row;
  height_ = height;
  gap_ = gap;
  if (!Get<Mask>()) Object().Add<Mask>();
}

void ScrollList::Show(int count, std::function<void(int, GameObject&)> fill) {
  count_ = std::max(count, 0);
  fill_ = std::move(fill);
  for (Row& row : rows_) row.index = -1;
  SetOffset(offset_);
}

float ScrollList::Farthest() const {
  const float all = static_cast<float>(count_) * (height_ + gap_) - gap_;
  return std::max(all - Area().Size().y, 0.0f);
}
void ScrollList::SetOffset(float offset) {
  offset_ = std::clamp(offset, 0.0f, Farthest());
  PlaceRows();
}

void ScrollList::ScrollTo(int index, float seconds) {
  const float middle = (static_cast<float>(index) + 0.5f) * (height_ + gap_) - Area().Size().y / 2;
  speed_ = 0;
  StopTweens(this);
  TweenTo(*this, &ScrollList::Offset, &ScrollList::SetOffset, std::clamp(middle, 0.0f, Farthest()), seconds)
      .InRealTime()
      .Play(this);
}

void ScrollList::PlaceRows() {
  if (!template_ || !fill_) return;
  const float pitch = height_ + gap_;
  const int first = std::max(static_cast<int>(std::floor(offset_ / pitch)), 0);
  const int last = std::min(static_cast<int>(std::ceil((offset_ + Area().Size().y) / pitch)), count_) - 1;
  for (int index = first; index <= last; ++index) {
    Row& row = RowFor(index, first, last);
    if (std::exchange(row.index, index) != index) {
      row.object->SetActive(true);
      fill_(index, *row.object);
    }
    const float top = static_cast<float>(index) * pitch - offset_;
    row.object->Get<Rect>()->SetLayout({{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {0, height_}});
  }
  for (const Row& row : rows_) {
    if (row.object && (row.index < first || row.index > last)) row.object->SetActive(false);
  }
}

ScrollList::Row& ScrollList::RowFor(int index, int first, int last) {
  for (Row& row : rows_) {
    if (row.index == index && row.object) return row;
  }
  for (Row& row : rows_) {
    if ((row.index < first || row.index > last) && row.object) return row;
  }
  GameObject& object = template_.Copy(Place());
  if (!object.Get<Rect>()) object.Add<Rect>();
  return rows_.emplace_back(Row{object, -1});
}

void ScrollList::OnPress(base::Vec2) {
  held_ = true;
  speed_ = 0;
  StopTweens(this);
}
void ScrollList::OnDrag(base::Vec2, base::Vec2 moved) {
  held_ = true;
  const float seconds = std::max(Clock::RealFrameTime(), 0.001f);
  speed_ += (moved.y / seconds - speed_) * 0.5f;
  SetOffset(offset_ + moved.y);
}
void ScrollList::OnRelease(base::Vec2, bool) { held_ = false; }

void ScrollList::OnFrame() {
  if (held_ || speed_ == 0) return;
  speed_ *= std::exp(-slowing * Clock::RealFrameTime());
  if (std::abs(speed_) < 10) speed_ = 0;
  SetOffset(offset_ + speed_ * Clock::RealFrameTime());
}

}  // namespace engine

#include "engine/ui/ScrollList.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace engine {

void ScrollList::SetRow(Template row, float height, float gap) {
  template_ = row;
  height_ = height;
  gap_ = gap;
}

void ScrollList::Show(int count, std::function<void(int, GameObject&)> fill) {
  count_ = std::max(count, 0);
  fill_ = std::move(fill);
  for (Row& row : rows_) row.index = -1;
  SetLength(std::max(static_cast<float>(count_) * (height_ + gap_) - gap_, 0.0f));
}

void ScrollList::ScrollTo(int index, float seconds) {
  const float middle = static_cast<float>(index) * (height_ + gap_) + height_ / 2;
  StopTweens(this);
  OffsetTo(middle - Window() / 2, seconds).Ease(Ease::OutCubic).InRealTime().Play(this);
}

base::Ref<GameObject> ScrollList::RowAt(int index) const {
  const auto found = std::ranges::find(rows_, index, &Row::index);
  return found == rows_.end() || index < 0 ? nullptr : found->object;
}

void ScrollList::ShowMoved() {
  if (!template_ || !fill_) return;
  const float pitch = height_ + gap_;
  const int first = std::max(static_cast<int>(std::floor(Offset() / pitch)), 0);
  const int last = std::min(static_cast<int>(std::ceil((Offset() + Window()) / pitch)), count_) - 1;
  for (Row& row : rows_) {
    if (row.index < first || row.index > last) row.index = -1;
  }
  for (int index = first; index <= last; ++index) {
    Row& row = RowFor(index);
    if (std::exchange(row.index, index) == index) continue;
    const base::Ref<GameObject> object = row.object;
    Place(*object->Get<Rect>(), index);
    object->SetActive(true);
    fill_(index, *object);
  }
  for (const Row& row : rows_) {
    if (row.index < 0 && row.object) row.object->SetActive(false);
  }
}

ScrollList::Row& ScrollList::RowFor(int index) {
  for (const int wanted : {index, -1}) {
    for (Row& row : rows_) {
      if (row.index == wanted && row.object) return row;
    }
  }
  GameObject& object = template_.Copy(Content().Place());
  if (!object.Get<Rect>()) object.Add<Rect>();
  return rows_.emplace_back(Row{object, -1});
}

void ScrollList::Place(Rect& row, int index) const {
  const float start = static_cast<float>(index) * (height_ + gap_);
  if (IsSideways()) {
    row.SetLayout({{0, 0}, {0, 1}, {0.5f, 0.5f}, {start + height_ / 2, 0}, {height_, 0}});
  } else {
    row.SetLayout({{0, 1}, {1, 1}, {0.5f, 0.5f}, {0, -start - height_ / 2}, {0, height_}});
  }
}

}  // namespace engine

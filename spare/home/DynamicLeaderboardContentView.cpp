/*
 * Shows a long list with a few rows that are reused while the content scrolls. OnFrame measures
 * the movement and moves rows from one end to the other, asking the callback for their new
 * content. items_ stays ordered from top to bottom, which the recycling and
 * MakeRoomForPlayerPosition rely on. The two routines shift the content or the rows over several
 * frames.
 */
#include "spare/home/DynamicLeaderboardContentView.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Rect.h"
#include "game/home/leaderboard/LeaderboardListItemView.h"
#include "game/home/leagues/League.h"

namespace game {

void DynamicLeaderboardContentView::Initialize() {
  // The flag is set before ResetToDefault is called, which would otherwise call back here without
  // end.
  if (std::exchange(initialized_, true)) return;
  area_ = Get<Rect>();
  const Ref<Rect> row = listItemTemplate ? listItemTemplate.Prototype().Get<Rect>() : nullptr;
  listItemHeight_ = row ? row->GetLayout().size.y : 0;
  startAnchoredPos_ = area_->Position();
  ResetToDefault();
}

void DynamicLeaderboardContentView::ResetToDefault() {
  if (!initialized_) return Initialize();
  area_->SetPosition(startAnchoredPos_);
  lastFrameY_ = startAnchoredPos_.y;
  deltaY_ = 0;
  position_ = 0;
  for (const Row& row : std::exchange(items_, {})) row.view->Object().Destroy();
  if (!listItemTemplate) return;
  for (int i = 0; i < itemCount; ++i) {
    Row& row = items_.emplace_back(listItemTemplate.Copy(Place()).Get<LeaderboardListItemView>());
    // Starts above the origin: with a height of 100 and a pitch of 110, the rows lie at 150, 40,
    // -70 and so on.
    ShowAt(row, 1.5f * listItemHeight_ - static_cast<float>(i) * Pitch(), position_++);
  }
}

LeaderboardListItemModel DynamicLeaderboardContentView::GetListItemModelFor(int index) const {
  return ListItemModelCallback ? ListItemModelCallback(index) : LeaderboardListItemModel{};
}

float DynamicLeaderboardContentView::HeightOf(const Row& row) { return row.view->Get<Rect>()->Position().y; }
void DynamicLeaderboardContentView::ShowAt(Row& row, float y, int index) {
  row.index = index;
  row.view->Get<Rect>()->SetPosition({0, y});
  row.view->UpdateView(GetListItemModelFor(index));
}

void DynamicLeaderboardContentView::OnFrame() {
  if (items_.empty() || Pitch() <= 0) return;
  const float y = area_->Position().y;
  deltaY_ += y - std::exchange(lastFrameY_, y);
  // What is left over is kept for later frames: with a pitch of 110, a move of 250 shifts two rows
  // and leaves 30.
  for (; deltaY_ >= Pitch(); deltaY_ -= Pitch()) AddToBottom();
  for (; deltaY_ <= -Pitch(); deltaY_ += Pitch()) AddToTop();
}

void DynamicLeaderboardContentView::AddToBottom() {
  if (items_.empty()) return;
  // A copy, since rotating moves the entries. The former top row then becomes the last one, a
  // pitch below this one and with the next index.
  const Row lowest = items_.back();
  std::ranges::rotate(items_, items_.begin() + 1);
  ShowAt(items_.back(), HeightOf(lowest) - Pitch(), lowest.index + 1);
  ++position_;
}

void DynamicLeaderboardContentView::AddToTop() {
  if (items_.empty()) return;
  const Row highest = items_.front();
  std::ranges::rotate(items_, items_.end() - 1);
  // No lower limit is applied, so the callback can be asked for an index below 0.
  ShowAt(items_.front(), HeightOf(highest) + Pitch(), highest.index - 1);
  --position_;
}

Routine DynamicLeaderboardContentView::MoveUpPlaces(int places, float duration, std::function<void(int)> passed) {
  Initialize();
  const DynamicLeaderboardSettingsModel usual;
  const base::Curve way = (settings ? *settings : usual).scrollCurve;
  const Vec2 from = area_->Position();
  const float length = static_cast<float>(places) * Pitch();
  int told = 0;
  for (float time = 0;; time += Clock::FrameTime()) {
    // Tested before dividing, so a duration of 0 jumps straight to the end.
    const bool hasArrived = time >= duration;
    const float share = hasArrived ? 1 : way.At(time / duration);
    // Lowers the content, which makes OnFrame bring in rows with smaller indices at the top.
    area_->SetPosition({from.x, from.y - share * length});
    const int now = static_cast<int>(share * static_cast<float>(places));
    // Reports only places newly passed: of 10 places, shares of 0.35 and 0.5 report 3, then 2. The
    // maximum below keeps a curve that swings back from reporting places twice.
    if (now > told && passed) passed(now - told);
    told = std::max(told, now);
    if (hasArrived) co_return;
    co_await NextFrame();
  }
}

Routine DynamicLeaderboardContentView::MakeRoomForPlayerPosition(Vec2 position) {
  Initialize();
  const float duration = settings ? settings->placePlayerDuration : 0;
  const auto distance = [&position](const Row& row) {
    return std::abs(row.view->Get<Rect>()->Center().y - position.y);
  };
  // With no rows this is the end of the list, and the loop does nothing.
  const auto nearest = std::ranges::min_element(items_, {}, distance);
  for (auto row = nearest; row != items_.end(); ++row) {
    Rect& area = *row->view->Get<Rect>();
    // Opens a gap of one row with spacing on both sides: 120 for a height of 100 and a spacing of
    // 10.
    const Vec2 place = area.Position() - Vec2{0, listItemHeight_ + 2 * spacing};
    area.MoveTo(place, duration).Ease(Ease::OutQuad).Play(&area);
    // The stored index rises too: the row at 7 becomes 8, which frees 7 for the player, and rows
    // recycled later count on from there.
    row->view->UpdateView(GetListItemModelFor(++row->index));
  }
  co_await Seconds(duration);
}

}  // namespace game

/*
 * Shows a climb of any length with a small pool of rows that are used again and again, like a drum
 * around the player's row. ShowPlace stores how many rows he has climbed, fractions included, and
 * Arranges derives all positions from that number.
 */
#include "game/meta/rewards/leagues/DynamicLeaderboardContentView.h"

#include <algorithm>
#include <climits>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"

namespace game {
static constexpr int nobody = INT_MIN;

// Only the address is kept, so the climb must outlive its display. Resetting the rows makes each
// item load its new rival, even where the row number is the same.
void DynamicLeaderboardContentView::SetClimb(const LeaderboardClimb& shown) {
  climb = &shown;
  rows.assign(items.size(), nobody);
  ShowPlace(0);
}

void DynamicLeaderboardContentView::ShowPlace(float row) {
  place = row;
  Repaint();
}

void DynamicLeaderboardContentView::Arranges(Vec2 size) {
  if (!climb || items.empty()) return;
  // Near the top there are fewer rivals above the player: he rises in their place.
  constexpr float rivalsAbove = 3, halfRow = 136;
  // Rivals on ranks 2 up to the one above him. At rank 5 that is 3 and he stays in the middle; at
  // rank 2 it is 0 and he is at the top.
  const float above = static_cast<float>(climb->startPosition) - place - 2;
  const float rise = 1 - std::clamp(above / rivalsAbove, 0.0f, 1.0f);
  const float middle = rise * (size.y / 2 - halfRow);
  playerItem->SetPosition({0, middle});
  for (std::size_t i = 0; i < items.size(); ++i) Arrange(i, middle, size.y / 2);
}

void DynamicLeaderboardContentView::Arrange(std::size_t item, float middle, float reach) {
  const auto count = static_cast<int>(items.size()), own = static_cast<int>(item);
  // The row nearest to place that this item can stand for. With 10 items and place 11, item 3
  // shows row 13, not row 3.
  const int row = own + count * RoundToInt((place - static_cast<float>(own)) / static_cast<float>(count));
  LeaderboardListItemView& view = *items[item];
  if (std::exchange(rows[item], row) != row) view.UpdateView(climb->GetListItem(row), *climb->league);

  constexpr float toPlayer = 170, toNext = 134, closer = 2, smaller = 0.05f;
  const float distance = std::abs(static_cast<float>(row) - place), beyond = std::max(distance - 1, 0.0f);
  // The first gap is 170, the next ones 132, 128 and so on: a row at distance 3 lies 430 away.
  const float away = toPlayer * std::min(distance, 1.0f) + beyond * (toNext - closer * beyond);
  const float height = middle + (static_cast<float>(row) > place ? away : -away);
  constexpr float halfRow = 58, fading = 50;
  const bool exists = climb->startPosition - row > 1;  // nobody but the player is ever at the top
  // With a reach of 600, a row is opaque up to 542 from the centre and gone at 592.
  const float alpha = exists ? std::clamp((reach - halfRow - std::abs(height)) / fading + 1, 0.0f, 1.0f) : 0;
  view.Get<Group>()->SetAlpha(alpha);
  view.Get<Rect>()->SetPosition({0, height});
  view.Place().SetScale(std::max(1 - smaller * beyond, 0.1f));
}

}  // namespace game

#include "game/home/leaderboard/LeaderboardDrum.h"

#include <algorithm>
#include <climits>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"

namespace game {
static constexpr int nobody = INT_MIN;

void LeaderboardDrum::SetClimb(const LeaderboardClimb& shown) {
  climb_ = &shown;
  rows_.assign(items.size(), nobody);
  ShowPlace(0);
}

void LeaderboardDrum::ShowPlace(float row) {
  place_ = row;
  Repaint();
}

void LeaderboardDrum::Arranges(Vec2 size) {
  if (!climb_ || items.empty()) return;
  // Near the top, fewer rivals are above the player, so the player's row moves up.
  constexpr float rivalsAbove = 3, halfRow = 136;
  const float above = static_cast<float>(climb_->startPosition) - place_ - 2;
  const float rise = 1 - std::clamp(above / rivalsAbove, 0.0f, 1.0f);
  const float middle = rise * (size.y / 2 - halfRow);
  playerItem->SetPosition({0, middle});
  for (std::size_t i = 0; i < items.size(); ++i) Arrange(i, middle, size.y / 2);
}

LeaderboardListItemModel LeaderboardDrum::RivalIn(int row) const {
  LeaderboardListItemModel rival = climb_->GetListItem(row);
  if (row == 0) rival.Score = climb_->totalScore - climb_->score;  // this rival takes the player's old place
  return rival;
}

void LeaderboardDrum::Arrange(std::size_t item, float middle, float reach) {
  const auto count = static_cast<int>(items.size()), own = static_cast<int>(item);
  const int row = own + count * RoundToInt((place_ - static_cast<float>(own)) / static_cast<float>(count));
  LeaderboardListItemView& view = *items[item];
  if (std::exchange(rows_[item], row) != row) view.UpdateView(RivalIn(row));

  constexpr float toPlayer = 170, toNext = 134, closer = 2, smaller = 0.05f;
  const float distance = std::abs(static_cast<float>(row) - place_), beyond = std::max(distance - 1, 0.0f);
  const float away = toPlayer * std::min(distance, 1.0f) + beyond * (toNext - closer * beyond);
  const float height = middle + (static_cast<float>(row) > place_ ? away : -away);
  constexpr float halfRow = 58, fading = 50;
  const bool exists = climb_->startPosition - row > 1;  // only the player can be first
  const float alpha = exists ? std::clamp((reach - halfRow - std::abs(height)) / fading + 1, 0.0f, 1.0f) : 0;
  view.Get<Group>()->SetAlpha(alpha);
  view.Get<Rect>()->SetPosition({0, height});
  view.Place().SetScale(std::max(1 - smaller * beyond, 0.1f));
}

}  // namespace game

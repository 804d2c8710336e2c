#pragma once
#include <cstdint>
#include <optional>

#include "game/Game.h"

namespace game {

// The score on the screen. Points that still fly there are not in it yet.
class GameplayScoreWidget : public Component {
 public:
  Ref<Label> _currentScoreLabel;

  void SetCurrentScore(std::int64_t score);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Refresh();
  void OnScoreChanged(std::int64_t) { Refresh(); }

  std::optional<std::int64_t> displayedScore;
  bool displayedAbbreviation = false;
};

}  // namespace game

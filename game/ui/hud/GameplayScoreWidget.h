#pragma once
#include <cstdint>
#include <optional>

#include "game/Game.h"

namespace game {
enum class GamePhase;

// The score on the screen. Points that still fly there are not in it yet. Before a run the best score can stand in its
// place.
class GameplayScoreWidget : public Component {
 public:
  Ref<Label> currentScoreLabel;
  Ref<Label> topScoreLabel, endlessLevelScoreLabel;  // may be none

  void SetCurrentScore(std::int64_t score);
  void SetTopScore(std::int64_t score);
  void HideTopScore();
  void Refresh();  // shows the score as it is now
  void ResetForNewLevel();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void OnScoreChanged(std::int64_t) { Refresh(); }
  void OnPhaseChanged(GamePhase, GamePhase phase) { ShowForPhase(phase); }
  void ShowForPhase(GamePhase phase);
  void RefreshBest();

  std::optional<std::int64_t> displayedScore_;
  bool displayedAbbreviation_ = false;
};

}  // namespace game

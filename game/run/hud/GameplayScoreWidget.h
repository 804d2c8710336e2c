#pragma once
#include <cstdint>
#include <optional>

#include "game/common/Game.h"

namespace game {
enum class GamePhase;

// Shows the score, without points that still fly to it. If `ShowHighScore` is on in the tuning, the best score is shown
// instead until the run begins.
class GameplayScoreWidget : public Component {
 public:
  Ref<Label> currentScoreLabel;
  Ref<Label> topScoreLabel, endlessLevelScoreLabel;  // may be null

  void SetCurrentScore(std::int64_t score);
  void SetTopScore(std::int64_t score);
  void HideTopScore();
  void Refresh();  // shows the present score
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

#pragma once
#include <optional>

#include "base/Routine.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
enum class GamePhase;

// Shows the quest's task in its level: progress, remaining time, and a check mark when it is done. Becomes narrow
// afterwards.
class WorldMapQuestGameUI : public Component {
 public:
  // ---- set in the scene ----
  Ref<GameObject> GOCointainer, GOTickIfCompleted;
  Ref<Rect> ContentArea;
  Ref<Picture> flag;  // of the country; may be null
  Ref<Slider> IMGProgress;
  Ref<Label> TXTDescription, TXTProgress, TXTCountdown;
  float ShownSize = 200, MinimizedSize = 135, SizeChangeDuration = 0.5f;  // widths, and seconds
  float FillupAnimationDur = 0.5f;
  float KeepVisibleTillSecs = 3;   // seconds at full width after completion
  bool minimizesInRun = false;     // true: becomes narrow when the run starts
  float minimizedDrop = 0;         // lowers the narrow view
  std::optional<Color> doneColor;  // of "DONE"; unset: the countdown's colour

 private:
  void OnCreated() override;
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override { CloseState(); }
  void OnPhaseChanged(GamePhase phase);
  void TryShowState();
  void CloseState();
  void SetWide(bool isWide);
  Routine UpdateTimer();
  Vec2 place_;  // position at full width
  Color timeColor_;
  bool isWide_ = true;
  RoutineHandle timer_;
  Playback resizing_, minimizing_;
};

}  // namespace game

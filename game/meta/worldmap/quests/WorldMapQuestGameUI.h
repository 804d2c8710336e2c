#pragma once
#include <optional>

#include "base/Routine.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
enum class GamePhase;

// In a level for a country quest: what is to be done and how much of it is, the time that is left, and a tick when it
// is done. Then it becomes narrow, with the rest of it.
class WorldMapQuestGameUI : public Component {
 public:
  // ---- placed by the author ----
  Ref<GameObject> GOCointainer, GOTickIfCompleted;
  Ref<Rect> ContentArea;
  Ref<Picture> flag;  // of the country; may be missing
  Ref<Slider> IMGProgress;
  Ref<Label> TXTDescription, TXTProgress, TXTCountdown;
  float ShownSize = 200, MinimizedSize = 135, SizeChangeDuration = 0.5f;  // widths, and seconds
  float FillupAnimationDur = 0.5f;
  float KeepVisibleTillSecs = 3;   // wide, when it is done
  bool minimizesInRun = false;     // it leaves the tower free as soon as the ball runs
  float minimizedDrop = 0;         // so much lower it then is
  std::optional<Color> doneColor;  // of "DONE"; none: that of the countdown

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
  Vec2 place_;  // of the wide one
  Color timeColor_;
  bool isWide_ = true;
  RoutineHandle timer_;
  Playback resizing_, minimizing_;
};

}  // namespace game

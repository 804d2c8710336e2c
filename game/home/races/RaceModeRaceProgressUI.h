#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/home/races/Race.h"

namespace game {
class Confetti;
class RaceHost;
class PlayerProfileView;

// A running race on a vertical track. Rivals climb from level to level, and sometimes fall back. They reach the next
// level when their time for it is over.
class RaceModeRaceProgressUI : public Component {
 public:
  // ---- set in the scene ----
  struct Mark {
    Ref<Rect> place;
    Ref<Picture> background;
    Ref<Label> number;  // may be null for the finish
  };
  std::vector<Mark> levels;                        // from the start up to the finish
  std::vector<Ref<PlayerProfileView>> racersView;  // in the order of Race::racers; all climb at the X of the first one
  std::vector<Ref<Rect>> pointers;                 // point from a rival's position to the rival's picture
  Ref<PlayerProfileView> player;
  Ref<Picture> playerSlider;  // filled up to the player's position
  Ref<Confetti> raceFirstOverFX;
  Color completeColor, notCompleteColor;  // colours of marks; the start keeps its own colour
  Color completeNumberColor, notCompleteNumberColor;
  // Least distance of rivals. 0: they may overlap, and the next three values have no effect.
  float leastDistance = 0;
  float fullDistance = 0;           // closer rivals are drawn smaller
  float lowest = 0, uppermost = 0;  // range of positions for rivals
  float secondsToSetUp = 0.5f;      // seconds from enabling the track until it shows the race

  void SetupProgressUI(RaceHost& host);  // shows the race of `host` from now on
  void ForceHideRaceModeUI();
  void HideWithScreen();         // call when the screen begins to close: hides the track as soon as the screen is gone
  void UpdateUI(int fromRacer);  // index of the rival that has won a level; -1: none

  // Returns the height for the rival's progress in its current level.
  float HeightOf(const Race::Racer& racer) const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void CatchUp();
  void PlaceRivals(float share);  // moves them by this fraction of the way to their targets
  void MakeRoom(std::span<float> heights) const;
  float SizeOf(std::span<const float> heights, std::size_t rival) const;
  void Point(std::size_t racer);
  void ShowRace();
  void ShowPlayer();
  void Send(std::size_t racer);
  float MarkHeight(int level) const;
  void ShowFinish(int level);

  struct Climb {
    float height = 0, shown = 0;  // position of the rival, and of its picture
    Ease ease = Ease::Linear;
    Playback tween;
  };
  std::array<Climb, Race::RacerCount> climbs_;
  Ref<RaceHost> host_;
  Playback setUp_;
  bool leaves_ = false;       // closes together with its screen
  bool firstFinish_ = false;  // a racer has already reached the finish
  double rested_ = 0;         // total seconds for which the screen has rested
};

}  // namespace game

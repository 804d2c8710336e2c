#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/meta/saga/race/Race.h"

namespace game {
class Confetti;
class RaceHost;
class PlayerProfileView;

// A running race as an upright track: the player and the rivals climb from level to level. Rivals move all the time,
// and are at their next level when its time is over.
class RaceModeRaceProgressUI : public Component {
 public:
  // ---- placed by the author: from the start to the finish, upwards ----
  struct Mark {
    Ref<Rect> place;
    Ref<Picture> background;
    Ref<Label> number;  // the finish may have none
  };
  std::vector<Mark> levels;
  std::vector<Ref<PlayerProfileView>> racersView;  // climb in one line, that of the first
  std::vector<Ref<Rect>> pointers;                 // from where a rival is on the track to his face
  Ref<PlayerProfileView> player;
  Ref<Picture> playerSlider;  // fills up to the player
  Ref<Confetti> raceFirstOverFX;
  Color completeColor, notCompleteColor;  // of marks; the start keeps its own
  Color completeNumberColor, notCompleteNumberColor;
  float leastDistance = 0;          // between rivals, who make room for each other; 0: they may cover each other
  float fullDistance = 0;           // closer to each other they are smaller
  float lowest = 0, uppermost = 0;  // where they have room
  float secondsToSetUp = 0.5f;      // from when it is there to when it shows the race

  void SetupProgressUI(RaceHost& host);  // shows how its race stands, from now on
  void ForceHideRaceModeUI();
  void HideWithScreen();         // it is seen as long as its screen is, which is just leaving
  void UpdateUI(int fromRacer);  // who has won a level; -1: nobody

  // Where a rival stands who has spent a part of the level's time.
  float HeightOf(const Race::Racer& racer) const;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void CatchUp();
  void PlaceRivals(float share);  // of the way to where they belong
  void MakeRoom(std::span<float> heights) const;
  float SizeOf(std::span<const float> heights, std::size_t rival) const;
  void Point(std::size_t racer);
  void ShowRace();
  void ShowPlayer();
  void Send(std::size_t racer);
  float MarkHeight(int level) const;
  void ShowFinish(int level);

  struct Climb {
    float height = 0, shown = 0;  // where the rival is, and where there is room for his face
    Ease ease = Ease::Linear;
    Playback tween;
  };
  std::array<Climb, Race::RacerCount> climbs_;
  Ref<RaceHost> host_;
  Playback setUp_;
  bool leaves_ = false;       // with its screen
  bool firstFinish_ = false;  // somebody has arrived
  double rested_ = 0;         // seconds for which the screen has stood still, and no tween moved
};

}  // namespace game

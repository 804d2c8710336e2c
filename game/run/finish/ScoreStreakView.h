#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Rect;
}

namespace game {
class GameplayProgressBar;

// Shows the streak beside the score: "+12" grows and changes its colour with the number of rings. When the ball
// bounces, the label flies to the score; when it dies, the label drops.
class ScoreStreakView : public Component {
 public:
  static constexpr const char* RainbowColor = "rainbow";  // VTL_ScoreStreak may contain this word in place of a colour

  Ref<Rect> streakRoot;
  Ref<Label> streakLabel;
  Ref<Group> streakGroup;
  Ref<GameplayProgressBar> progressBar;  // gets the same colours
  std::string labelFormat = "+{0}";
  std::vector<float> tierScales = {1, 1.12f, 1.25f, 1.4f, 1.55f};
  float appearDuration = 0.15f;
  float growPunch = 0.3f, tierUpPunch = 0.6f, growPunchDuration = 0.25f;
  float rainbowSpeed = 0.8f;    // turns of the colour wheel per second
  float rainbowSpread = 0.12f;  // turns of the colour wheel from letter to letter
  float rainbowSaturation = 1, rainbowBrightness = 1;
  int bankBurstMinCount = 1;
  float dropDuration = 0.3f, dropDistance = 40;

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

 private:
  struct Tier {
    int minCount = 0;
    Color color;
    float scale = 1;
    bool rainbow = false;
  };

  void BuildTiers();
  int TierFor(int count) const;
  void OnGrew(int count, std::int64_t pending);
  void OnBanked(int count, std::int64_t amount);
  void OnDropped();
  void Reset();
  void Hide();
  void Appear(float scale);
  void Punch(float scale, float punch);
  void Write(std::int64_t points);
  void RevealAll();
  static Routine Reveal(std::int64_t amount);

  Vec2 streakHome_;
  Color labelDefaultColor_;
  std::vector<Tier> tiers_;
  int shownTier_ = -1;
  bool rainbowLabel_ = false, rainbowBar_ = false;
  Playback streak_, flight_;
};

}  // namespace game

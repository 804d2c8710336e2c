#pragma once
#include <string>

#include "engine/tween/Animator.h"
#include "game/common/Game.h"
#include "game/common/helpers/TweenAnimation.h"

namespace game {
struct PlayerProfile;

// A player in a list of rivals. Shuffles through generated players during the search for an opponent.
class PlayerCard : public Component {
 public:
  static constexpr const char* BOUNCE_ANIM = "Bouncing";  // a parameter of `anim`

  // ---- set in the scene; each may be null ----
  Ref<Label> username;
  Ref<Picture> picture;
  Ref<Label> score;
  Ref<TweenAnimation> scorePop, doAnimPop;
  TweenAnimations anims;  // played for each player that is shuffled past
  Ref<Animator> anim;     // stopped during the search
  Ref<GameObject> dead, highlight;

  std::string GetName() const;
  std::string GetSkin() const;  // name of the picture's sprite
  void SetUser(const PlayerCard& other);
  void SetUser(const PlayerProfile& profile, const std::string& skinSprite);
  void SetRandomUser();
  void SetSearching(bool state);  // false: the last shown player stays
  bool isSearching() const { return isSearching_; }
  void SetBounce(bool state);
  void DoPop();
  void SetScore(int currentScore);
  void SetDead(bool state);
  void Sethighlight(bool state);

 private:
  Routine Shuffle();
  void OnEnabled() override;

  bool isSearching_ = false;
  RoutineHandle shuffle_;
};

}  // namespace game

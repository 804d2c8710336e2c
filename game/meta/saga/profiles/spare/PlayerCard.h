#pragma once
#include <string>

#include "engine/tween/Animator.h"
#include "game/Game.h"
#include "game/kits/TweenAnimation.h"

namespace game {
struct PlayerProfile;

// A player in a list of rivals. While an opponent is looked for, it shuffles through made-up players.
class PlayerCard : public Component {
 public:
  static constexpr const char* BOUNCE_ANIM = "Bouncing";  // a state of `anim`

  // ---- placed by the author; each may be missing ----
  Ref<Label> username;
  Ref<Picture> picture;
  Ref<Label> score;
  Ref<TweenAnimation> scorePop, doAnimPop;
  TweenAnimations anims;  // with each player that is shuffled past
  Ref<Animator> anim;     // rests meanwhile
  Ref<GameObject> dead, highlight;

  std::string GetName() const;
  std::string GetSkin() const;  // the sprite of its picture
  void SetUser(const PlayerCard& other);
  void SetUser(const PlayerProfile& profile, const std::string& skinSprite);
  void SetRandomUser();
  void SetSearching(bool state);  // off: the last one stays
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

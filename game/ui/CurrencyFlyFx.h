#pragma once
#include <functional>
#include <map>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/HapticPreset.h"

namespace engine {
class Rect;
}

namespace game {

// How coins fly. Lengths in canvas units, times in seconds.
struct CurrencyFlyAnimationConfig {
  std::string sprite = "icons/coin";
  int maxParticles = 20;
  int amountPerParticle = 1;
  float emitDuration = 0.4f;
  float circleRadius = 90;  // they come out of the edge of this circle
  float shortestLife = 0.8f, longestLife = 1;
  float startSize = 90;
  float punch = 0.15f, punchDuration = 0.15f;  // of the target, with each arrival
  std::string hitSound = "CoinCollect";
  float hitSoundMinInterval = 0.05f, hapticMinInterval = 0.05f;
  HapticPreset hapticPreset = HapticPreset::Light;

  int GetParticleCount(std::int64_t amount) const;
};

// Lets an amount fly as coins from where it was won to where it is counted. Lies over both, on an area of its own. The
// wallet is up to the caller.
class CurrencyFlyFx : public Component {
 public:
  CurrencyFlyAnimationConfig config;
  Ref<Sound> audioSource;

  struct Calls {
    std::function<void()> onFirstHit;
    std::function<void(int landed, int count)> onParticleHit;
    std::function<void()> onComplete;  // always comes, unless the flight is stopped
  };
  int Play(Rect& from, Rect& target, std::int64_t amount, Calls calls);  // how many coins fly
  void StopAll();                                                        // without further calls
  bool IsPlaying() const { return !flights.empty(); }

 private:
  struct Coin {
    Ref<Picture> picture;
    Vec2 start;
    double born = 0;
    float life = 1;
  };
  struct Flight {
    Ref<Rect> target;
    Calls calls;
    std::vector<Coin> coins;
    int count = 0, hits = 0;
  };
  void OnLateFrame() override;
  void OnDisabled() override { StopAll(); }

  Ref<Picture> TakePicture();
  void Release(Coin& coin);
  bool Move(Coin& coin, Vec2 target);  // false when it has arrived
  void Arrive(Flight& flight);
  void PlayArrivalFeedback(Rect& target);

  std::vector<std::shared_ptr<Flight>> flights;
  std::vector<Ref<Picture>> idle;
  std::map<Rect*, Playback> punches;
  double lastSound = -1, lastHaptic = -1;  // real time
};

}  // namespace game

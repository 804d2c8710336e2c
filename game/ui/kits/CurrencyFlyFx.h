#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "game/Game.h"
#include "game/kits/HapticPreset.h"

namespace game {

using CurrencyFlyVisual = EmitterVisual;

// How coins or gems fly, and what happens where they land.
struct CurrencyFlyAnimationConfig : EmitterMotion {
  CurrencyFlyVisual visual;
  int maxParticles = 20;
  int amountPerParticle = 1;
  Vec2 originOffset, targetOffset;  // away from the source and the target

  bool punchTarget = true;
  Vec3 punch = {0.15f, 0.15f, 0};
  float punchDuration = 0.15f;
  int punchVibrato = 1;
  float punchElasticity = 0.5f;
  std::string hitSound;
  float hitVolume = 1;
  Vec2 hitPitch = {1, 1};  // from, to
  float hitSoundMinInterval = 0.05f;
  bool hapticOnHit = true;
  HapticPreset hapticPreset = HapticPreset::Light;
  float hapticMinInterval = 0.05f;

  int GetParticleCount(std::int64_t amount) const;
};

// What a caller wants to be different, and to hear.
struct CurrencyFlyOptions {
  const CurrencyFlyAnimationConfig* config = nullptr;  // in place of the default one
  const CurrencyFlyVisual* visual = nullptr;           // in place of the one in the config
  std::function<void()> onFirstHit = {};
  std::function<void(int landed, int count)> onParticleHit = {};  // the last call has landed = count
  std::function<void()> onComplete = {};
};

// For onParticleHit: a purse that counts up to the wallet, which has the coins already, as they land. What has landed
// need not be a whole number of them.
std::function<void(int landed, int count)> CountInto(Ref<Label> purse, int coins, int (*round)(double) = RoundToInt);

// Lets an amount fly from where it was won to the counter that will hold it:
//
//   coinFly->Play(*chest, *walletIcon, 150, {
//       .onParticleHit = [this](int landed, int count) { ShowCoins(before + 150 * landed / count); },
//       .onComplete = [this] { Close(); }});
//
// It fills an area that lies over both; scenes::AddCurrencyFly makes one. The wallet is up to the caller.
class CurrencyFlyFx : public Component {
 public:
  // Gives the number of coins that fly. When none can, onFirstHit and onComplete are called at once. Source and target
  // are anything on a canvas or, seen by the main camera, in the world.
  int Play(Ref<Component> from, Ref<Component> target, std::int64_t amount, const CurrencyFlyOptions& options = {});
  int PlayFromScreen(Vec2 canvasPoint, Ref<Component> target, std::int64_t amount,
                     const CurrencyFlyOptions& options = {});
  void StopAll();  // at once, without further calls
  bool IsPlaying() const { return !active_.empty(); }

  CurrencyFlyAnimationConfig defaultConfig;
  Ref<Sound> audioSource;

 private:
  struct ActiveFly;
  struct Punch {
    Ref<Transform> target;
    Playback playback;
  };
  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override { StopAll(); }

  Ref<Emitter> TakeEmitter();
  void Aim(const ActiveFly& fly);
  void OnParticleArrived(const Emitter& emitter);
  void PlayArrivalFeedback(const ActiveFly& fly);
  void PunchTarget(const ActiveFly& fly);
  void Complete(ActiveFly& fly);

  std::vector<std::shared_ptr<ActiveFly>> active_;
  std::vector<Ref<Emitter>> particlePool_;
  inline static std::vector<Punch> _punches;                       // of all: several fly to one purse
  double lastHapticTime_ = -INFINITY, lastSoundTime_ = -INFINITY;  // real time
};

}  // namespace game

#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "engine/ui/Emitter.h"
#include "game/common/Game.h"
#include "game/parts/vibration/HapticPreset.h"

namespace game {

using CurrencyFlyVisual = EmitterVisual;

// How coins or gems fly, and the effects at their target.
struct CurrencyFlyAnimationConfig : EmitterMotion {
  CurrencyFlyVisual visual;
  int maxParticles = 20;
  int amountPerParticle = 1;
  Vec2 originOffset, targetOffset;  // added to the positions of source and target

  bool punchTarget = true;
  Vec3 punch = {0.15f, 0.15f, 0};
  float punchDuration = 0.15f;
  int punchVibrato = 1;
  float punchElasticity = 0.5f;
  std::string hitSound;
  float hitVolume = 1;
  Vec2 hitPitch = {1, 1};  // lowest and highest
  float hitSoundMinInterval = 0.05f;
  bool hapticOnHit = true;
  HapticPreset hapticPreset = HapticPreset::Light;
  float hapticMinInterval = 0.05f;

  int GetParticleCount(std::int64_t amount) const;
};

// The options of one call of CurrencyFlyFx::Play.
struct CurrencyFlyOptions {
  const CurrencyFlyAnimationConfig* config = nullptr;  // null: the default config
  const CurrencyFlyVisual* visual = nullptr;           // null: the visual of the config
  std::function<void()> onFirstHit = {};
  std::function<void(int landed, int count)> onParticleHit = {};  // at the last call, landed == count
  std::function<void()> onComplete = {};
};

// For onParticleHit: counts `purse` up to the wallet's balance as coins land. Call it when the wallet already has the
// coins: `purse` immediately shows the balance without them. `round` makes the landed share a whole number of coins.
std::function<void(int landed, int count)> CountInto(Ref<Label> purse, int coins, int (*round)(double) = RoundToInt);

// Flies an amount from where it was won to the counter that shows it:
//
//   coinFly->Play(*chest, *walletIcon, 150, {
//       .onParticleHit = [this](int landed, int count) { ShowCoins(before + 150 * landed / count); },
//       .onComplete = [this] { Close(); }});
//
// Its area must cover source and target; scenes::AddCurrencyFly creates it. Does not change the wallet.
class CurrencyFlyFx : public Component {
 public:
  // Returns the number of coins that fly. If none can fly, calls onFirstHit and onComplete immediately. Source and
  // target may be on a canvas, or in the world in view of the main camera.
  int Play(Ref<Component> from, Ref<Component> target, std::int64_t amount, const CurrencyFlyOptions& options = {});
  int PlayFromScreen(Vec2 canvasPoint, Ref<Component> target, std::int64_t amount,
                     const CurrencyFlyOptions& options = {});
  void StopAll();  // immediately, without further callbacks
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
  inline static std::vector<Punch> _punches;  // shared: coins of several effects may fly to the same purse
  double lastHapticTime_ = -INFINITY, lastSoundTime_ = -INFINITY;  // real time
};

}  // namespace game

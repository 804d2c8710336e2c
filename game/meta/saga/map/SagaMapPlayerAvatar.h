#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace engine {
class Animator;
}

namespace game {
class SagaMapLevelObject;
class SkinData;

// The player's ball on the map. It bounces on the chosen level for ever and hops over to the next one. Serves on the
// world map, too, where it jumps higher and spins.
class SagaMapPlayerAvatar : public Component {
 public:
  // ---- placed by the author ----
  Ref<Transform> ballVisual;              // bounces; the object itself only moves from level to level
  Ref<Transform> ballParent;              // of the skin
  Ref<Material> ballMat;                  // that skins wear
  Ref<GameObject> fallbackBallSkin;       // for skins without a mesh
  std::vector<const SkinData*> allSkins;  // without any: all that there are
  bool useBallSkins = false;
  Vec3 movementOffset = {0, 1, 0.15f};  // from a level's place to the ball's
  bool isWorldHome = false, isWorldMap = false;
  Color worldColor;

  // What happens when it lands.
  Ref<Particles> impactParticleSystem, splashParticleSystem;
  Ref<Renderer> decalSprite;
  Ref<engine::Animator> ballAnimator;  // has the state "Base Layer.Splash"
  bool particlesOnBounce = false, splashOnBounce = false, screenShakeOnBounce = false, plateformOnBounce = false;
  bool decalOnBounce = false, hapticOnBounce = false, soundEffectOnBounce = false, useIngameBounceAnimation = false;
  Event<> bounceAction;

  // ---- for the maps ----
  Ref<SagaMapLevelObject> targetedLevelObject;
  bool IsOn(const Ref<SagaMapLevelObject>& level) const;  // or on its way there; not when that is another level by now
  void MoveToNewSelected(Ref<SagaMapLevelObject> newTarget);
  void MoveAlong(const std::vector<Ref<SagaMapLevelObject>>& way);  // from one to the next; stays on the last one
  void EnableAnimation(bool visible);                               // on the world map
  void UpdateSkin();                                                // the player may have chosen another one
  int CurrentSkinID() const { return lastSkinId_; }                 // 0 also for a ball without skins

  // ---- its parts ----
  void LoadSkinsDatas();
  const SkinData* GetSkinData(int skinId) const;
  void AdjustWorldColor();
  void UpdateDecalSpriteColor();
  void DecalBounceEffect();
  void BallAnimation();  // for ever
  void WorldMapBallAnimation();
  void BounceAction();  // all that a landing sets off
  void WorldMapBounceAction();

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;

  void ShowSkin(const SkinData* skin);
  void SetDecalAlpha(float alpha);

  void LeaveFor(Ref<SagaMapLevelObject> target);
  void HopTo(Vec3 there);
  bool IsOnWorld() const { return isWorldHome || isWorldMap; }
  void RiseAndFall(float height, std::function<void()> landed);
  void ShowImpact();
  void ShowLanding();

  Ref<GameObject> currentSkinObject_;
  int lastSkinId_ = 0;                 // as it is shown; -1: none yet
  std::optional<Vec3> startPosition_;  // of ballVisual; none before it was ever awake
  int targetedLevel_ = -1;
  Playback motion_;     // its bounce, or the way to a level
  bool rests_ = false;  // its last bounce ended while the map was away
  Vec3 rotDirection_;   // of its spin
};

}  // namespace game

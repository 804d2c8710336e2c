#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace engine {
class Animator;
}

namespace game {
class SagaMapLevelObject;
class SkinData;

// The player's ball on the map. It bounces on the chosen level and hops to the next one. On the world map, it jumps
// higher and spins.
class SagaMapPlayerAvatar : public Component {
 public:
  // ---- set in the scene ----
  Ref<Transform> ballVisual;              // bounces; the object itself only moves from level to level
  Ref<Transform> ballParent;              // parent of the skin's object
  Ref<Material> ballMat;                  // the material that skins use
  Ref<GameObject> fallbackBallSkin;       // for skins without a mesh
  std::vector<const SkinData*> allSkins;  // empty: all skins of the game
  bool useBallSkins = false;
  Vec3 movementOffset = {0, 1, 0.15f};  // from a level's position to the ball's
  bool isWorldHome = false, isWorldMap = false;
  Color worldColor;

  // Effects of a landing.
  Ref<Particles> impactParticleSystem, splashParticleSystem;
  Ref<Renderer> decalSprite;
  Ref<engine::Animator> ballAnimator;  // has the state "Base Layer.Splash"
  bool particlesOnBounce = false, splashOnBounce = false, screenShakeOnBounce = false, plateformOnBounce = false;
  bool decalOnBounce = false, hapticOnBounce = false, soundEffectOnBounce = false, useIngameBounceAnimation = false;
  Event<> bounceAction;

  // ---- for the maps ----
  Ref<SagaMapLevelObject> targetedLevelObject;
  // True if the ball is on this level or moving to it. False if the map has reused `level` for another level since.
  bool IsOn(const Ref<SagaMapLevelObject>& level) const;
  void MoveToNewSelected(Ref<SagaMapLevelObject> newTarget);
  // Hops from level to level, and stays on the last one.
  void MoveAlong(const std::vector<Ref<SagaMapLevelObject>>& way);
  void EnableAnimation(bool visible);                // only for the world map: shows the bouncing ball, or hides it
  void UpdateSkin();                                 // call after another skin was chosen
  int CurrentSkinID() const { return lastSkinId_; }  // 0 also for a ball without skins

  // ---- internal steps ----
  void LoadSkinsDatas();
  const SkinData* GetSkinData(int skinId) const;
  void AdjustWorldColor();
  void UpdateDecalSpriteColor();
  void DecalBounceEffect();
  void BallAnimation();  // bounces without end
  void WorldMapBallAnimation();
  void BounceAction();  // all effects of a landing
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
  int lastSkinId_ = 0;                 // the visible skin; -1: none yet
  std::optional<Vec3> startPosition_;  // of `ballVisual`; unset before it was first active
  int targetedLevel_ = -1;
  Playback motion_;     // the bounce, or the way to a level
  bool rests_ = false;  // the last bounce ended while the map was hidden
  Vec3 rotDirection_;   // axis of the spin
};

}  // namespace game

/*
 * Switches a map chest between its closed and opened looks. Each switch first chooses the ball or
 * coin objects through ChestRoadManager, then drives the animator, and finally stores the shown
 * state for OnEnabled to restore.
 */
#include "game/home/mapchests/SagaMapLevelObjectChestAnimation.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/common/helpers/Objects.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/home/mapchests/SagaMapChestTween.h"

namespace game {

std::string SagaMapLevelObjectChestAnimation::ValidateReferences() const {
  const std::string fault = BaseSagaMapLevelObjectChest::ValidateReferences();
  return fault.empty() && !animator ? "missing chest Animator reference '_animator'" : fault;
}

void SagaMapLevelObjectChestAnimation::OnEnabled() {
  if (isChestOpened_) animator->Trigger(OPENED_CHEST_TRIGGER);
}

void SagaMapLevelObjectChestAnimation::ActivateClosedChest() {
  ShowChestVariant(false);
  // A declined chest has its animator at speed 0, so an awake one is put straight into its state
  // instead of relying on a triggered transition.
  animator->SetSpeed(Declined ? 0 : 1);
  if (Declined && animator->IsAwake()) {
    animator->Play("Closed");
  } else {
    animator->Trigger(CLOSE_CHEST_TRIGGER);
  }
  SetCoinChestIdle(!Declined);
  isChestOpened_ = false;
}

void SagaMapLevelObjectChestAnimation::ActivateOpenedChest() {
  ShowChestVariant(true);
  // Needed after a declined state, which left the speed at 0.
  animator->SetSpeed(1);
  if (animator->IsAwake()) {
    animator->Play("Opened");
  } else {
    animator->Trigger(OPENED_CHEST_TRIGGER);
  }
  isChestOpened_ = true;
}

void SagaMapLevelObjectChestAnimation::ActiveOpeningChest() { animator->Trigger(OPENING_CHEST_TRIGGER); }

void SagaMapLevelObjectChestAnimation::ShowChestVariant(bool opened) {
  // The coin look needs both coin objects; if one is missing, the ball visuals are shown even for
  // a coin chest. `opened` is passed as `claimed`, so an opened ball chest keeps its look when no
  // balls are left.
  const bool hasCoins = coinChestClosed && coinChestOpened && ChestRoadManager::IsCoinChest(LevelIndex, opened);
  SetActiveAll(skinChestVisuals, !hasCoins);
  if (coinChestClosed) coinChestClosed->SetActive(hasCoins && !opened);
  if (coinChestOpened) coinChestOpened->SetActive(hasCoins && opened);
  Show(videoSign, !opened && !Declined && !ChestRoadManager::IsFree(LevelIndex));
  if (hasCoins && coinChestRoot) coinChestRoot->SetRotation(Rotation::Yaw(coinChestWorldYaw));
}

void SagaMapLevelObjectChestAnimation::SetCoinChestIdle(bool playing) {
  if (!coinChestClosed) return;
  if (const auto idle = coinChestClosed->Get<SagaMapChestTween>()) idle->SetIdlePlaying(playing);
}

}  // namespace game

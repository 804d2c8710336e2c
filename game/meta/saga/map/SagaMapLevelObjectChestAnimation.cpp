#include "game/meta/saga/map/SagaMapLevelObjectChestAnimation.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/kits/collections/Objects.h"
#include "game/meta/rewards/chests/ChestRoadManager.h"
#include "game/meta/saga/map/SagaMapChestTween.h"

namespace game {

std::string SagaMapLevelObjectChestAnimation::ValidateReferences() const {
  const std::string fault = BaseSagaMapLevelObjectChest::ValidateReferences();
  return fault.empty() && !_animator ? "missing chest Animator reference '_animator'" : fault;
}

void SagaMapLevelObjectChestAnimation::OnEnabled() {
  if (_isChestOpened) _animator->Trigger("OpenedChest");
}

void SagaMapLevelObjectChestAnimation::ActivateClosedChest() {
  ShowChestVariant(false);
  _animator->SetSpeed(Declined ? 0 : 1);
  if (Declined && _animator->IsAwake()) {
    _animator->Play("Closed");
  } else {
    _animator->Trigger("CloseChest");
  }
  SetCoinChestIdle(!Declined);
  _isChestOpened = false;
}

void SagaMapLevelObjectChestAnimation::ActivateOpenedChest() {
  ShowChestVariant(true);
  _animator->SetSpeed(1);
  if (_animator->IsAwake()) {
    _animator->Play("Opened");
  } else {
    _animator->Trigger("OpenedChest");
  }
  _isChestOpened = true;
}

void SagaMapLevelObjectChestAnimation::ShowChestVariant(bool opened) {
  const bool hasCoins = _coinChestClosed && _coinChestOpened && ChestRoadManager::IsCoinChest(LevelIndex, opened);
  SetActiveAll(_skinChestVisuals, !hasCoins);
  if (_coinChestClosed) _coinChestClosed->SetActive(hasCoins && !opened);
  if (_coinChestOpened) _coinChestOpened->SetActive(hasCoins && opened);
  if (hasCoins && _coinChestRoot) _coinChestRoot->SetRotation(Rotation::Yaw(_coinChestWorldYaw));
}

void SagaMapLevelObjectChestAnimation::SetCoinChestIdle(bool playing) {
  if (!_coinChestClosed) return;
  if (const auto idle = _coinChestClosed->Get<SagaMapChestTween>()) idle->SetIdlePlaying(playing);
}

}  // namespace game

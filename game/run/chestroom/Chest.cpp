#include "game/run/chestroom/Chest.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"
#include "game/run/chestroom/ChestRoomView.h"

namespace game {

namespace {
// Shakes three times to each side.
Tween Shake(Transform& chest) { return chest.TurnTo(Rotation::Euler(0, 0, 4), 0.4f).Punch(8, 1).InRealTime(); }
}  // namespace

void Chest::OnCreated() {
  button->Clicked.Add(this, [this] {
    if (room_) room_->OpenChest(*this);
  });
}

void Chest::Clean() {
  idle_.Stop();
  wiggle_.Finish();
  steps_.Stop();
}

void Chest::SetUp(ChestRoomView& view, float delay) {
  Clean();
  room_ = view;
  isOpen = false;
  button->SetInteractable(true);
  closedTile->SetActive(true);
  openTile->SetActive(false);
  amount->Object().SetActive(false);
  if (thing) thing->Object().SetActive(false);
  closedChest->Place().SetLocalRotation({});
  Place().SetScale(0);
  steps_ = Place().ScaleTo(1, 0.28f).Ease(Ease::OutBack, 1.4f).Delay(delay).InRealTime().Play(this);
  idle_ = StartRoutine(Giggle(delay));
}

Routine Chest::Giggle(float delay) {
  co_await RealSeconds(delay);
  while (true) {
    co_await RealSeconds(timeBetweenLoop);
    wiggle_ = Shake(closedChest->Place()).Play(this);
  }
}

void Chest::Open(const RewardInfo& reward) {
  isOpen = true;
  button->SetInteractable(false);
  idle_.Stop();
  wiggle_.Finish();  // restores the position
  steps_.Finish();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce, 0.7f);
  Sequence opening;
  opening.Then(Shake(closedChest->Place()));
  opening.Call([this, reward] { ShowContent(reward); });
  steps_ = opening.InRealTime().Play(this);
}

void Chest::ShowContent(const RewardInfo& reward) {
  closedTile->SetActive(false);
  openTile->SetActive(true);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::ChestOpenning);
  SpringUp(openChest->Place(), 0.25f, 0.6f).InRealTime().Play(this);
  if (thing && !reward.sprite.empty()) {
    thing->Object().SetActive(true);
    thing->SetSprite(reward.sprite);
  }
  amount->Object().SetActive(reward.IsCounted());
  amount->SetText(Format(amountFormat, reward.amount));
  amount->Place().SetScale(0);
  amount->Place().ScaleTo(1, 0.25f).Delay(0.12f).Ease(Ease::OutBack).InRealTime().Play(this);
  HapticController::Play(HapticPreset::Medium);
  if (const Ref<ChestRoomCoinRewardEffect> coins = room_->adapter->coins) coins->Show(reward.amount, openChest);
  room_->adapter->OnChestOpened();
}

}  // namespace game

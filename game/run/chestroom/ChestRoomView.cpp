#include "game/run/chestroom/ChestRoomView.h"

#include <algorithm>
#include <span>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/run/chestroom/Chest.h"
#include "game/run/chestroom/ChestRoomAdapter.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"

namespace game {

void ChestRoomView::OnOpen(const RewardInfo& best) {
  bestReward->SetText(best.IsCounted() ? std::to_string(best.amount) : "");
  if (bestRewardImage && !best.sprite.empty()) bestRewardImage->SetSprite(best.sprite);
  if (bestRewardTaken) bestRewardTaken->SetActive(false);
  float delay = 0;
  for (const Ref<Chest>& chest : chests) {
    chest->SetUp(*this, delay);
    delay += 0.1f;
  }
  FillUpKeys();
}

void ChestRoomView::FillUpKeys() { FillUpKeys(keys.size()); }
void ChestRoomView::FillUpKeys(std::size_t count) {
  for (KeyVisual& slot : std::span(keys).first(std::min(count, keys.size()))) {
    slot.isKeyEnable = true;
    StopTweens(slot.key->Place());
    slot.key->Place().SetScale(1);
    slot.key->Object().SetActive(true);
  }
}

void ChestRoomView::ShowKeys(bool shown) { keyArea->SetActive(shown); }
bool ChestRoomView::IsChestAvailable() const {
  return std::any_of(chests.begin(), chests.end(), [](const Ref<Chest>& chest) { return !chest->isOpen; });
}
bool ChestRoomView::IsAKeyAvailable() const {
  return std::any_of(keys.begin(), keys.end(), [](const KeyVisual& slot) { return slot.isKeyEnable; });
}

static void Use(KeyVisual& slot) {
  slot.isKeyEnable = false;
  slot.key->Place().ScaleTo(0, 0.25f).Ease(Ease::InBack).InRealTime().Play(slot.key);
  if (const Ref<ChestRoomKeysManager> saved = Expected<ChestRoomKeysManager>()) saved->UseKey();
}

void ChestRoomView::OpenChest(Chest& chest) {
  const auto slot = std::find_if(keys.begin(), keys.end(), [](const KeyVisual& key) { return key.isKeyEnable; });
  if (slot == keys.end() || chest.isOpen) return;
  Use(*slot);
  const RewardInfo reward = adapter->CollectReward(), &best = adapter->defaultBestReward;
  chest.Open(reward);
  if (!bestRewardTaken || reward.amount != best.amount || reward.sprite != best.sprite) return;
  bestRewardTaken->SetActive(true);  // otherwise the player might watch a video for it
  constexpr float untilItsChestOpens = 0.4f;
  SpringUp(bestRewardTaken->Place(), 0.4f).Delay(untilItsChestOpens).InRealTime().Play(bestRewardTaken);
}

}  // namespace game

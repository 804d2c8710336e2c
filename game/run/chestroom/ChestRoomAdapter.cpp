#include "game/run/chestroom/ChestRoomAdapter.h"

#include <utility>

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/helpers/Collections.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/popups/ScenePopupBindings.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/chestroom/ChestRoomCoinRewardEffect.h"
#include "game/run/chestroom/ChestRoomKeysManager.h"
#include "game/run/chestroom/ChestRoomView.h"
#include "game/run/flow/LevelBreak.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

RECORD_FIELDS(RewardInfo, amount, sprite)

static constexpr const char* placement = "ChestRoom";

bool ChestRoomAdapter::IsForPlayer() {
  const KWZRemoteConfig& config = Config<KWZRemoteConfig>();
  return config.ChestRoom &&
         Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL) >= config.ChestRoomAppearLevel - 1;
}
bool ChestRoomAdapter::IsInAB() { return IsForPlayer() && LevelManager::CurrentType() == LevelType::NORMAL; }

void ChestRoomAdapter::OnCreated() {
  rvButton->Clicked.Add(this, &ChestRoomAdapter::OnRVClicked);
  noThanksButton->Clicked.Add(this, &ChestRoomAdapter::Hide);
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    if (isLoaded && offersKeys_ && !isWatching_) rvButton->SetInteractable(true);
  });
}

void ChestRoomAdapter::OnStart() {
  if (callback_) return;
  const Ref<ChestRoomKeysManager> keys = ChestRoomKeysManager::Instance();
  if (keys && !keys->room) keys->room = *this;  // a hidden room cannot be found
  Object().SetActive(false);
}

void ChestRoomAdapter::OnDisabled() {
  presentation_.Next();
  waiting_.Stop();
  callback_ = nullptr;
  rewardsLeft_.clear();
}

void ChestRoomAdapter::Show(std::function<void()> callback) {
  LevelBreak::Note(LevelBreak::Screen::ChestRoom);
  Object().SetActive(true);  // a room that is part of the scene is hidden before
  presentation_.Next();
  callback_ = callback ? std::move(callback) : [] {};
  rewardsLeft_ = defaultRewards;
  rewardsLeft_.push_back(defaultBestReward);
  Shuffle(rewardsLeft_);
  isWatching_ = false;
  HideButtons();
  chestRoomView->OnOpen(defaultBestReward);
  if (const Ref<VortelAdsManager> ads = Expected<VortelAdsManager>()) ads->HideBanner();  // it would cover the exit
  if (const Ref<UI> ui = Expected<UI>(); ui && ui->Hud()) ui->Hud()->HideFailure();       // after a lost run
}

std::optional<RewardInfo> ChestRoomAdapter::NextReward() const {
  return rewardsLeft_.empty() ? std::nullopt : std::optional(rewardsLeft_.front());
}

RewardInfo ChestRoomAdapter::CollectReward() {
  if (rewardsLeft_.empty()) return {};
  const RewardInfo reward = rewardsLeft_.front();
  rewardsLeft_.erase(rewardsLeft_.begin());
  coins ? coins->Credit(reward.amount) : CurrencyManager::AddCurrency(reward.amount);
  using Names = Constants::Tracking::ChestRoom;
  VortelAnalyticsManager::Track(Names::c_CHESTOPEN_ID, {{Names::c_CRCHEST_COINS_ID, reward.amount}});
  return reward;
}

void ChestRoomAdapter::OnChestOpened() {
  if (!chestRoomView->IsChestAvailable()) {
    waiting_.Stop();
    waiting_ = CallAfter(this, RealSeconds(1), [this] { Hide(); });
  } else if (!chestRoomView->IsAKeyAvailable() && !offersKeys_) {
    UseOtherKeys();
  }
}

// Uses left-over keys of an earlier visit before it offers a video.
void ChestRoomAdapter::UseOtherKeys() {
  if (const int others = ChestRoomKeysManager::KeysCount(); others > 0) {
    chestRoomView->FillUpKeys(static_cast<std::size_t>(others));
  } else {
    ShowButtons();
  }
}

// ---- all keys are used ----

void ChestRoomAdapter::ShowButtons() {
  if (!callback_) return;  // the player is leaving
  offersKeys_ = true;
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  const bool canWatch = ads && ads->IsVideoReady();
  chestRoomView->ShowKeys(false);
  SetInteractable(true);
  rvButton->SetInteractable(canWatch);  // without a video now, the next loaded video enables the button
  OfferVideo();
  noThanksButton->Object().SetActive(false);
  waiting_.Stop();
  waiting_ = CallAfter(this, RealSeconds(canWatch ? secondsToNoThanks : secondsWithoutVideo),
                       [this] { noThanksButton->Object().SetActive(true); });
}

void ChestRoomAdapter::OfferVideo() {
  rvButton->Object().SetActive(true);
  sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
}

void ChestRoomAdapter::HideButtons() {
  offersKeys_ = false;
  waiting_.Stop();
  rvButton->Object().SetActive(false);
  noThanksButton->Object().SetActive(false);
  chestRoomView->ShowKeys(true);
}

void ChestRoomAdapter::SetInteractable(bool interactable) {
  for (const Ref<Button>& button : {rvButton, noThanksButton}) button->SetInteractable(interactable);
}

void ChestRoomAdapter::OnRVClicked() {
  const Ref<VortelAdsManager> ads = Expected<VortelAdsManager>();
  if (!ads) return;
  isWatching_ = true;
  SetInteractable(false);  // until the video has ended
  const auto answered = [this](bool watched) {
    isWatching_ = false;
    SetInteractable(true);
    rvButton->SetInteractable(sdk::MorvikTevla::IsRewardedVideoAvailable());
    if (!watched) return;
    const int more = static_cast<int>(chestRoomView->keys.size());
    if (const Ref<ChestRoomKeysManager> keys = Expected<ChestRoomKeysManager>()) keys->AddKeys(more);
    HideButtons();
    chestRoomView->FillUpKeys();
  };
  ads->ShowVideo(presentation_.Only(answered), placement);
}

void ChestRoomAdapter::Hide() {
  const auto leave = std::exchange(callback_, nullptr);
  if (!leave) return;
  if (!ScenePopupBindings::IsShowing(*this, ChestRoomKeysManager::popup)) Object().SetActive(false);
  leave();
}

}  // namespace game

#include "game/run/hud/GameplayHudController.h"

#include "base/Random.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PoolManager.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/texts/PercentText.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/finish/BonusEndUI.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/hud/FeedbackUI.h"
#include "game/run/hud/FeedbackUIManager.h"
#include "game/run/hud/GameMainMenuManager.h"
#include "game/run/hud/GameplayProgressBar.h"
#include "game/run/hud/GameplayScoreWidget.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/LifeReviveCountdown.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/lives/LifeSystemView.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"

namespace game {
constexpr const char* plusPool = "Plus";
constexpr const char* praisePool = "PlusAwesome";
constexpr Vec2 praisePosition = {0, -90};

// Keys of texts.
static const char* const awardMessages[] = {
    "PRAISE_NICE",        "PRAISE_PERFECT",    "PRAISE_AMAZING",    "PRAISE_WOW",         "PRAISE_INCREDIBLE",
    "PRAISE_FANTASTIC",   "PRAISE_BRILLIANT",  "PRAISE_EXCELLENT",  "PRAISE_OUTSTANDING", "PRAISE_SPLENDID",
    "PRAISE_SENSATIONAL", "PRAISE_PHENOMENAL", "PRAISE_ASTOUNDING", "PRAISE_IMPRESSIVE",  "PRAISE_SUPERB",
    "PRAISE_GLORIOUS",    "PRAISE_STUNNING",   "PRAISE_GREAT",      "PRAISE_COOL",        "PRAISE_EPIC",
    "PRAISE_DOPE",        "PRAISE_OMG"};

// ---- from level to level ----

void GameplayHudController::OnEnabled() {
  FSMManager::onGamePhaseChanged.Add(this, &GameplayHudController::OnPhaseChanged);
  LifeSystemManager::OnLifeUsed.Add(this, &GameplayHudController::OnLifeUsed);
  if (started_) BindPlayer();
}

void GameplayHudController::OnStart() {
  started_ = true;
  const Ref<UI> ui = Get<UI>();
  if (!feedbackRoot && ui) feedbackRoot = ui->safeArea;
  BindPlayer();
  HideFailure();
  ShowLevel();
}

void GameplayHudController::OnDisabled() {
  FSMManager::onGamePhaseChanged.Remove(this, &GameplayHudController::OnPhaseChanged);
  LifeSystemManager::OnLifeUsed.Remove(this, &GameplayHudController::OnLifeUsed);
  if (player_) {
    player_->ScoreAwarded.Remove(this, &GameplayHudController::DoScoreUI);
    player_->ComboAwarded.Remove(this, &GameplayHudController::DoFeedbackUI);
    player_->RunFailed.Remove(this, &GameplayHudController::ShowFailure);
    player_->OnFeverStart.Remove(this, &GameplayHudController::AnnounceFever);
  }
  player_ = nullptr;
  ReleaseFeedback();
}

void GameplayHudController::BindPlayer() {
  if (player_) return;
  player_ = mc::Instance();
  if (!player_) return;
  player_->ScoreAwarded.Add(this, &GameplayHudController::DoScoreUI);
  player_->ComboAwarded.Add(this, &GameplayHudController::DoFeedbackUI);
  player_->RunFailed.Add(this, &GameplayHudController::ShowFailure);
  player_->OnFeverStart.Add(this, &GameplayHudController::AnnounceFever);
}

void GameplayHudController::ShowLevel() {
  lastPlatformId_ = lastPlatformCount_ = -1;
  if (everything) everything->SetAlpha(1);
  if (scoreWidget) scoreWidget->Object().SetActive(true);
  if (!progressBar) return;
  progressBar->Object().SetActive(true);
  progressBar->SetFromLevel(Base::levelNumber());
  progressBar->SetToLevel(Base::currentLevel() + 2);
}

void GameplayHudController::SuspendForLevelTransition() {
  SetSkinShopOpen(false);
  ReleaseFeedback();
  if (const Ref<BonusEndUI> offer = Expected<BonusEndUI>()) offer->SuspendForLevelTransition();
  if (const Ref<UI> ui = Get<UI>()) ui->SuspendForLevelTransition();
  for (const auto& lives : Object().FindAllBelow<LifeSystemView>()) lives->SuspendForLevelTransition();
  for (const auto& countdown : Object().FindAllBelow<LifeReviveCountdown>()) countdown->SuspendForLevelTransition();
}

void GameplayHudController::ResetForNewLevel() {
  SetSkinShopOpen(false);
  ReleaseFeedback();
  if (const Ref<BonusEndUI> offer = Expected<BonusEndUI>()) offer->ResetForNewLevel();
  if (const auto mission = SingularMissionProgressView::Instance()) mission->ShowDiskReward(false);
  remainingComboIndices_.clear();
  BindPlayer();
  HideFailure();
  ShowLevel();
  if (progressBar) progressBar->ResetProgress();
  for (const Ref<GameplayProgressBar>& bar : ribbonBars) {
    bar->Object().SetActive(true);  // the previous bonus end may have hidden it
    bar->ResetProgress();
  }
  if (scoreWidget) scoreWidget->ResetForNewLevel();
  if (progression) progression->SetFill(0);
  if (const Ref<UI> ui = Get<UI>()) ui->ResetForNewLevel();
  if (const Ref<GameMainMenuManager> menu = Expected<GameMainMenuManager>()) menu->ResetForNewLevel();
  for (const auto& countdown : Object().FindAllBelow<LifeReviveCountdown>()) countdown->ResetForNewLevel();
}

// ---- score and progress ----

void GameplayHudController::SetTopScore(std::int64_t value) {
  if (scoreWidget) scoreWidget->SetTopScore(value);
}
void GameplayHudController::HideScore() {
  if (scoreWidget) scoreWidget->Object().SetActive(false);
}
void GameplayHudController::HideEverything() {
  HideScore();
  if (everything) everything->SetAlpha(0);
}
void GameplayHudController::HideProgress() {
  if (progressBar) progressBar->Object().SetActive(false);
}
void GameplayHudController::HideTopScore() {
  if (scoreWidget) scoreWidget->HideTopScore();
  if (const Ref<UI> ui = Get<UI>()) SetText(ui->bestText, "");  // the UI shows the best score, too
}

void GameplayHudController::OnFrame() {
  if (!player_ || !Base::Instance()) return;
  const int count = Base::PlatformCount();
  if (count == lastPlatformCount_ && player_->currentPlatformId == lastPlatformId_) return;
  lastPlatformId_ = player_->currentPlatformId;
  lastPlatformCount_ = count;
  RefreshProgress(lastPlatformId_, count - 1);
}

static float ShareOf(int platformId, int last) {
  return last < 1 ? 0 : static_cast<float>(platformId) / static_cast<float>(last);
}

float GameplayHudController::ProgressionLerp(int platformId, int lastPlatformId) const {
  const float fill = progression ? progression->Fill() : 0;
  return fill + (ShareOf(platformId, lastPlatformId) - fill) * 0.1f;
}

void GameplayHudController::RefreshProgress(int platformId, int last) {
  const float share = ShareOf(platformId, last);
  if (progressBar) progressBar->SetProgressTarget(share);
  for (const Ref<GameplayProgressBar>& bar : ribbonBars) bar->SetProgressTarget(share);
}

void GameplayHudController::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (phase == GamePhase::GAME) HideFailure();  // the player continues
}
void GameplayHudController::HideFailure() {
  if (newRecord) newRecord->Object().SetActive(false);
  SetText(restartPercentage, "");
  SetText(scoreAtStake, "");
  if (wayDone) wayDone->Place().Parent()->Object().SetActive(false);
}

void GameplayHudController::ShowFailure(int platformId, int last, std::int64_t value, bool isNewRecord) {
  const float share = ShareOf(platformId, last);
  const int percentage =
      last < 1 ? 0 : static_cast<int>(static_cast<float>(platformId) * 100 / static_cast<float>(last));
  const bool hasEnd = !EndlessGenerator::IsActive();
  // A lost mission costs no points, and the popup of an endless run shows the score itself.
  const bool losesScore = hasEnd && LevelManager::CurrentType() != LevelType::MISSION && mc::Score() > 0;
  if (losesScore) SetText(scoreAtStake, AbbrevationUtility::AbbreviateScore(static_cast<double>(mc::Score())));
  if (wayDone && hasEnd) {
    Transform& way = *wayDone->Place().Parent();
    way.Object().SetActive(true);
    SpringUp(way, 0.22f, 0.3f).Play(&way);
    const auto fill = [this](double shown) { wayDone->SetFill(static_cast<float>(shown)); };
    Change(0, share, 0.5f, fill).Ease(Ease::OutCubic).Play(wayDone);
  }
  if (restartPercentage && hasEnd) {
    restartPercentage->SetText(PercentText(percentage) + " " + LocalizationManager::GetString("COMPLETED"));
    SpringUp(restartPercentage->Place(), 0.22f, 0.3f).Play(&restartPercentage->Place());
  }
  if (!isNewRecord || !newRecord) return;
  newRecord->Object().SetActive(true);
  const std::string title = LocalizationManager::GetString("NEW_RECORD");
  newRecord->SetText(hasEnd || tellsEndlessRecord ? Format("{}\n{}", title, value) : title);
}

// ---- points and praise ----

void GameplayHudController::DoScoreUI(int plusScore) {
  const Ref<PoolManager> pool = PoolManager::Instance();
  const Ref<GameObject> popup = pool && feedbackRoot ? pool->GetInstance(plusPool) : nullptr;
  if (!popup) return;
  activeScorePopups_.push_back(popup);
  const auto finished = [this, popup] {
    std::erase(activeScorePopups_, popup);
    if (const Ref<PoolManager> owner = Expected<PoolManager>()) owner->FreeInstance(plusPool, *popup);
  };
  popup->Get<FeedbackUI>()->Show({}, Format("+{}", plusScore), *feedbackRoot, ComboFeedbackTier::None, nullptr,
                                 finished);
}

// True while "Level up!" is shown, which takes the place of praise.
static bool IsLevelUpCalled() {
  const Ref<FeedbackUIManager> levels = FeedbackUIManager::Instance();
  return levels && levels->IsCalling();
}

Ref<FeedbackUI> GameplayHudController::ShownPraise() const {
  const Ref<FeedbackUI> praise = lastSpawnedPlusAwesome_ ? lastSpawnedPlusAwesome_->Get<FeedbackUI>() : nullptr;
  return praise && praise->IsShown() ? praise : nullptr;
}

void GameplayHudController::OnLifeUsed(int) { lifeLostAt_ = Clock::GameTime(); }

void GameplayHudController::DoFeedbackUI(int plusScore, bool ignoreStatement) {
  if (lifeLostAt_ == Clock::GameTime()) return;  // the ring broke because the ball has hit spikes
  if (Config<ComboTextRaritiesConfig>().Enabled) return DoTieredFeedbackUI(plusScore);
  const bool isDue = plusScore >= 5 * Base::currentLevel() + 5 || EndlessGenerator::IsSelected();
  const bool isTaken = IsLevelUpCalled() || (ShownPraise() && !isFeverCalled_);
  if (!ignoreStatement && (!isDue || isTaken)) return;
  const char* key = awardMessages[Random::OfDecoration().Below(std::ssize(awardMessages))];
  ShowPraise(LocalizationManager::GetString(key), ComboFeedbackTier::None, nullptr);
}

ComboFeedbackTier GameplayHudController::GetComboTier(int comboStrength) {
  if (comboStrength < 3) return ComboFeedbackTier::None;
  if (comboStrength > 9) return ComboFeedbackTier::Legendary;
  return static_cast<ComboFeedbackTier>(comboStrength / 2);  // 3 is good, 4 and 5 strong, and so on
}

void GameplayHudController::DoTieredFeedbackUI(int plusScore) {
  const ComboFeedbackTier tier = GetComboTier(plusScore / std::max(Base::levelNumber(), 1));
  const auto* data = comboFeedbackData ? comboFeedbackData->GetTier(tier) : nullptr;
  if (tier == ComboFeedbackTier::None || !data || data->messages.empty() || IsLevelUpCalled()) return;
  const Ref<FeedbackUI> shown = ShownPraise();
  if (shown && shown->CurrentTier >= tier) return;  // the stronger praise stays
  ShowPraise(PickComboMessage(tier, data->messages), tier, &data->style);
}

void GameplayHudController::AnnounceFever() {
  static const ComboFeedbackData::TierStyle fire{Color::Hex("9A2A00"), Color::Hex("5A1400"), Color::Hex("FFC21F")};
  const Ref<FSMManager> phases = FSMManager::Instance();
  if (!phases || phases->CurrentPhase != GamePhase::GAME || ShownPraise() || IsLevelUpCalled()) return;
  ShowPraise("<size=135%>" + LocalizationManager::GetString("FEVER"), ComboFeedbackTier::None, &fire);
  isFeverCalled_ = true;
}

void GameplayHudController::HidePraise() {
  const Ref<GameObject> praise = std::exchange(lastSpawnedPlusAwesome_, nullptr);
  const Ref<PoolManager> pool = PoolManager::Instance();
  if (pool && praise) pool->FreeInstance(praisePool, *praise);
}

// Shows at most one praise at a time.
void GameplayHudController::ShowPraise(const std::string& text, ComboFeedbackTier tier,
                                       const ComboFeedbackData::TierStyle* style) {
  const Ref<PoolManager> pool = PoolManager::Instance();
  if (!pool || !feedbackRoot) return;
  HidePraise();
  isFeverCalled_ = false;
  lastSpawnedPlusAwesome_ = pool->GetInstance(praisePool);
  if (!lastSpawnedPlusAwesome_) return;
  const auto finished = [this, praise = lastSpawnedPlusAwesome_] {
    if (lastSpawnedPlusAwesome_ == praise) lastSpawnedPlusAwesome_ = nullptr;
    if (const Ref<PoolManager> owner = Expected<PoolManager>()) owner->FreeInstance(praisePool, *praise);
  };
  lastSpawnedPlusAwesome_->Get<FeedbackUI>()->Show(praisePosition, text, *feedbackRoot, tier, style, finished);
}

// Shows every message once before repeating any.
const std::string& GameplayHudController::PickComboMessage(ComboFeedbackTier tier,
                                                           const std::vector<std::string>& messages) {
  std::vector<int>& remaining = remainingComboIndices_[tier];
  std::erase_if(remaining, [&](int index) { return index >= std::ssize(messages); });  // comboFeedbackData has changed
  if (remaining.empty()) {
    for (int i = 0; i < std::ssize(messages); ++i) remaining.push_back(i);
  }
  const auto chosen = remaining.begin() + Random::OfDecoration().Below(static_cast<int>(remaining.size()));
  const int index = *chosen;
  remaining.erase(chosen);
  return messages[static_cast<std::size_t>(index)];
}

void GameplayHudController::ReleaseFeedback() {
  const Ref<PoolManager> pool = PoolManager::Instance();
  for (const Ref<GameObject>& popup : std::exchange(activeScorePopups_, {})) {
    if (pool && popup) pool->FreeInstance(plusPool, *popup);
  }
  HidePraise();
}

// ---- while the skin shop is open ----

void GameplayHudController::SetSkinShopOpen(bool open) {
  skinShopOpen_ = open;
  if (open) return HideForSkinShop();
  for (const Ref<GameObject>& object : std::exchange(skinShopHidden_, {})) {
    if (object) object->SetActive(true);
  }
}

void GameplayHudController::HideForSkinShop() {
  for (const Ref<GameObject>& object : hideDuringSkinShop) {
    if (!object || !object->IsActive()) continue;
    if (std::ranges::find(skinShopHidden_, object) == skinShopHidden_.end()) skinShopHidden_.push_back(object);
    object->SetActive(false);
  }
  if (feedbackRoot && !feedbackRoot->IsAwake()) ReleaseFeedback();  // otherwise texts would stay on the screen, frozen
}

// Hides what other code has activated while the shop is open, and notices a shop that closed without calling
// SetSkinShopOpen.
void GameplayHudController::OnLateFrame() {
  if (!skinShopOpen_) return;
  const Ref<IBallShop> shop = IBallShop::Instance();
  if (shop && shop->IsOpen()) {
    HideForSkinShop();
  } else {
    SetSkinShopOpen(false);
  }
}

}  // namespace game

#include "game/run/hud/UI.h"

#include <algorithm>

#include "base/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Particles.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Group.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/sound/SoundController.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/ChallengeManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/PlatformLeaderboard.h"
#include "game/run/hud/PreStartScreen.h"
#include "game/save/CurrencyManager.h"
#include "game/save/PrefsDates.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr float blockingSeconds = 0.3f;

void UI::OnCreated() {
  CallAfter(this, Seconds(blockingSeconds), [this] { TryCloseBlockingOverlay(); });
  WhenClicked(soundButton, *this, &UI::SoundsClicked);
  WhenClicked(gdprButton, *this, &UI::ShowGDPR);
  WhenClicked(moreButton, *this, [this] { SetDrawerOpen(false); });
  WhenClicked(gcButton, *this, &UI::ShowGC);
  SetDrawerOpen(false);
  FSMManager::onGamePhaseChanged.Add(this, &UI::OnPhaseChanged);
  Show(preStartScreen, PreStartScreen::IsOffered());
}

bool UI::IsPreStartScreenAvailable() const { return preStartScreen && preStartScreen->Object().IsActive(); }

void UI::OnStart() {
  SoundController::ApplyVolume();
  ShowBest();
  ReportDaysPlayed();
  ClaimRewards();
}

// ChallengeManager has no completed tasks any more, so the stored count is 0.
void UI::ClaimRewards() {
  const auto done = std::ranges::count_if(ChallengeManager::challengeRewarded, ChallengeManager::isChallengeDone);
  Preferences::Set(PlayerPrefsKeys::VORTEL_SKIN_UNLOCK_COUNT, static_cast<int>(done));
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  fillAmount = skins ? skins->GetUnlockedSkinAmount() : 0;
  if (filledShop) filledShop->SetFill(fillAmount);
}

// Reports the number of days played in a row. ChallengeManager ignores the report, so only the stored date has an
// effect.
void UI::ReportDaysPlayed() {
  const Date now = Date::Now();
  const auto before = PrefsDates::ReadTimer(PlayerPrefsKeys::VORTEL_DATE_INITIALIZED);
  PrefsDates::WriteTimer(PlayerPrefsKeys::VORTEL_DATE_INITIALIZED, now.FromLocal().UnixSeconds());
  const Date last = before ? Date::FromUnixSeconds(*before).ToLocal() : now;
  int days = now.DayOfYear() - last.DayOfYear();
  if (days < -300) days = 1;  // the year has changed
  if (days != 0) ChallengeManager::ChallengePointsEarned(ChallengeType::CT_Days, days == 1, days != 1, true);
}

void UI::ShowBest() {
  const std::int64_t best = PlayerPrefsLong::Get(PlayerPrefsKeys::VORTEL_BEST_SCORE, 0);
  const std::string text = AbbrevationUtility::AbbreviateScore(static_cast<double>(best));
  // With this setting, GameplayScoreWidget shows the best score.
  const bool isAbove = Config<VTL_SimplerUIConfig_Extensions>().ShowHighScore;
  SetText(bestText, best > 0 && !isAbove ? LocalizationManager::GetString("BEST", text) : "");
}

Ref<GameplayHudController> UI::Hud() {
  if (!hud_) hud_ = Get<GameplayHudController>();
  return hud_;
}

Ref<GameObject> UI::Best() const { return bestText ? Ref<GameObject>(bestText->Object()) : nullptr; }

void UI::HideTopBar() { Show(topBar, false); }
void UI::TryCloseBlockingOverlay() { Show(blockingOverlay, false); }

// ---- continuing after a failure ----

static bool CanRevive() {
  const Ref<mc> ball = mc::Instance();
  return ball && ball->PlayerRunFlowSystem().CanRevive();
}

void UI::Revive() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  const Ref<GameManager> game = GameManager::Instance();
  if (!ads || !ads->IsVideoReady() || !CanRevive()) return;
  ads->ShowVideo(
      [game, attempt = game ? game->AttemptGeneration() : 0](bool watched) {
        if (!watched || !CanRevive() || (game && !game->IsAttemptCurrent(attempt))) return;
        sdk::MorvikTevla::TrackCustomEventWithContext("RVRevive", {});
        mc::Instance()->Revive();
      },
      "ReviveRV");
}

void UI::ReviveCoins() {
  if (!CanRevive()) return;  // so that a second tap costs nothing
  CurrencyManager::AddCurrency(-1);
  mc::Instance()->Revive();
}

// ---- the drawer ----

void UI::ShowGDPR() { sdk::MorvikTevla::ShowGDPRSettings(); }
void UI::ShowGC() { PlatformLeaderboard::Show(); }

void UI::SettingsClicked() { SetDrawerOpen(!isDrawerOpen_); }

void UI::OnPhaseChanged(GamePhase, GamePhase phase) {
  if (phase == GamePhase::GAME) SetDrawerOpen(false);
}

void UI::OnFrame() {
  if (!isDrawerOpen_) return;
  // Closes the drawer when the player continues to play, but not while another finger rests on the interface.
  const bool playsOn = Pointer::WasPressed() && !Pointer::IsOverUi() && !Input::OnUi();
  if (playsOn || (PopupManager::LeavesBackKey() && Input::TakeBackPress())) SetDrawerOpen(false);
}

constexpr float puttingAway = 0.12f;

static void BringIn(const Ref<Button>& button, float delay = 0) {
  if (!button) return;
  StopTweens(button);
  button->Object().SetActive(true);
  SpringUp(button->Place(), 0.22f).Delay(delay).InRealTime().Play(button);
}
static void PutAway(const Ref<Button>& button) {
  if (!button || !button->Object().IsActive()) return;
  StopTweens(button);
  Sequence steps;
  steps.Then(button->Place().ScaleTo(0, puttingAway).Ease(Ease::InQuad)).Call([button] { Show(button, false); });
  steps.InRealTime().Play(button);
}

void UI::SetDrawerOpen(bool open) {
  const bool wasOpen = std::exchange(isDrawerOpen_, open);
  for (const Ref<Button>& button : {soundButton, moreButton, gdprButton, gcButton}) {
    wasOpen ? PutAway(button) : Show(button, false);
  }
  if (belowSettings && open != wasOpen) {
    StopTweens(belowSettings);
    belowSettings->FadeTo(open ? 0 : 1, puttingAway).InRealTime().Play(belowSettings);
  }
  if (!open) return;
  if (Config<SoundConfig>().IsEnabled) BringIn(soundButton);
  BringIn(moreButton, 0.05f);
  BringIn(gcButton, 0.15f);
  ShowSound();
  const Ref<UI> self = this;
  sdk::MorvikTevla::RequestGdprApplicability([self](bool applies) {
    if (self && applies && self->isDrawerOpen_) BringIn(self->gdprButton, 0.1f);
  });
}

void UI::SoundsClicked() {
  SoundController::SetSoundEnabled(!SoundController::IsSoundEnabled());
  SoundController::ApplyVolume();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Select);
  ShowSound();
}
void UI::ShowSound() {
  const Ref<Picture> icon = soundButton ? soundButton->FindBelow<Picture>() : nullptr;
  const bool on = SoundController::IsSoundEnabled();
  SetSprite(icon, on ? "glyphs/speaker-high" : "glyphs/speaker-slash");
}

// ---- between levels ----

void UI::SuspendForLevelTransition() {
  if (preStartScreen) preStartScreen->SuspendForLevelTransition();
  if (sparksVfx) sparksVfx->Clear();
  StopRoutines();
  StopTweens(this);
}

void UI::ResetForNewLevel() {
  SuspendForLevelTransition();
  SetDrawerOpen(false);
  SetText(coinsIncrementText, "");
  TryCloseBlockingOverlay();
  Show(topBar, true);
  ShowBest();
  ClaimRewards();
  if (preStartScreen) preStartScreen->ResetForNewLevel();
}

void UI::ResumeAfterLevelTransition() {
  if (preStartScreen) preStartScreen->ResumeAfterLevelTransition();
}

}  // namespace game

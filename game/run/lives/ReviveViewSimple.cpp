#include "game/run/lives/ReviveViewSimple.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/LevelTitle.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerRunTracking.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/flow/IWorldMap.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/hud/GameplayHudController.h"
#include "game/run/hud/UI.h"
#include "game/run/lives/ReviveManager.h"
#include "game/run/missions/Mission.h"
#include "game/run/missions/MissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"
#include "game/run/tower/LevelManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char *placement = "ReviveRV", *wasOffered = "ReviveWasOffered";
constexpr float FILL_TIME = 3, FILL_DELAY = 0.25f;
constexpr float ANIM_REVIVE_APPEAR_TIME = 0.5f, ANIM_NEXT_APPEAR_TIME = 0.5f, ANIM_OVERSHOOT = 2;

void ReviveViewSimple::OnCreated() {
  Window::OnCreated();
  if (heart) heartScale_ = heart->Scale();
  if (timerText) timerStyle_ = timerText->Style();
  if (reviveText) reviveStyle_ = reviveText->Style();
  WhenClicked(reviveButton, *this, &ReviveViewSimple::OnReviveButton);
  WhenClicked(noThanksButton, *this, &ReviveViewSimple::OnNoThanksOrTryAgain);
  WhenClicked(againButton, *this, &ReviveViewSimple::OnNoThanksOrTryAgain);
  WhenClicked(nextButton, *this, &ReviveViewSimple::RestartGame);
  const Ref<ReviveManager> revives = ReviveManager::Instance();
  if (!revives || FindAbove<PopupView>()) return;  // a popup shows and hides its view itself
  revives->OnShow.Add(this, &ReviveViewSimple::Show);
  revives->OnHide.Add(this, &ReviveViewSimple::Hide);
}

void ReviveViewSimple::Hide() {
  StopTweens(this);
  showing_.Next();
  Window::Hide();
}

// Closes the popup that contains this view, since the next popup would wait for it.
void ReviveViewSimple::Leave() {
  if (const Ref<PopupView> popup = FindAbove<PopupView>()) return popup->RequestClose();
  Hide();
}

// ---- the offer ----

static bool IsVideoReady() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  return ads && ads->IsVideoReady();
}

static bool MayRevive(int remaining) {
  const int unlimitedFrom = Config<GeneralConfig>().InfiniteReviveAppearLevel;
  const bool isUnlimited = unlimitedFrom > 0 && Base::levelNumber() >= unlimitedFrom;
  return Config<KWZCasualUIConfig>().ReviveScreen && (remaining > 0 || isUnlimited);
}

void ReviveViewSimple::Show() {
  StopTweens(this);  // stops the tweens of an earlier offer without an answer
  showing_.Next();
  isAnswered_ = false;
  const Ref<ReviveManager> revives = ReviveManager::Instance();
  const bool offers = reviveButton && revives && MayRevive(revives->RemainingRevives) && IsVideoReady();
  const bool isEndless = EndlessGenerator::IsActive();
  game::Show(normalScorePanel, isEndless);
  if (isEndless) SetText(normalScoreText, Format("{}", mc::Score()));
  SetActiveAll({nextPanel, highScorePanel}, false);
  game::Show(heartPanel, true);
  if (offers) {
    --revives->RemainingRevives;
    if (const Ref<mc> ball = Expected<mc>()) ball->PlayerRunTrackingSystem().NoteOpenLoss();
    ShowRevive();
  } else {
    if (const Ref<mc> ball = Expected<mc>()) ball->LevelFinishTracking(false);
    OnReviveFinishedTimer();
  }
  Window::Show();
  ShowPanel(offers);
}

static std::string Title() {
  if (EndlessGenerator::IsActive()) return LocalizationManager::GetString("ENDLESS");
  const Ref<MissionsManager> missions = MissionsManager::Instance();
  const bool isMission = LevelManager::CurrentType() == LevelType::MISSION;
  const Mission* const mission = isMission && missions ? missions->GetActiveMissionDatas() : nullptr;
  return mission ? mission->Title() : LevelTitle(LevelManager::CurrentType(), Base::levelNumber());
}

void ReviveViewSimple::ShowPanel(bool offers) {
  if (!offers) FSMManager::EndRun();
  const std::optional<float> progress = ProgressForCountry();
  // Now, since the player may close the game here.
  if (const auto world = IWorldMap::Instance(); world && progress) world->StoreLoss(*progress);
  const bool isLost = !offers && lostPanel && againButton;
  game::Show(offerPanel, !isLost);
  game::Show(continuePanel, !isLost && !EndlessGenerator::IsActive());
  game::Show(lostPanel, isLost);
  if (!offers && !isLost && noThanksButton) {  // without `lostPanel`, this button leads on
    noThanksButton->Place().SetScale(1);
    noThanksButton->SetInteractable(true);
  }
  SetText(lostTitle, LocalizationManager::Capitals(Title()));
  SetText(againText, LocalizationManager::GetString(progress ? "GO_ON" : "TRY_AGAIN"));
  SetInteractable(againButton, true);
  if (const auto popup = FindAbove<BoundPopupView>()) popup->backButton = isLost ? againButton : noThanksButton;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  const Ref<GameObject> panel = isLost ? lostPanel : offerPanel;
  if (!panel) return;
  panel->Place().SetScale(0.85f);
  panel->Place().ScaleTo(1, 0.28f).Ease(Ease::OutBack, 1.4f).Play(this);
}

void ReviveViewSimple::ShowRevive() {
  sdk::MorvikTevla::OnRewardedVideoButtonShown(placement);
  countdown_ = Preferences::Has(wasOffered) ? FILL_TIME : firstCountdown;
  Preferences::Set(wasOffered, 1);
  ShowHeart(countdown_);
  ShowWhetherOver(false);
  if (noThanksButton) noThanksButton->Place().SetScale(0);
  SetInteractable(noThanksButton, false);
  BringIn(*reviveButton, 0, ANIM_REVIVE_APPEAR_TIME, [this] {
    if (isAnswered_) return;
    if (heart) {
      const Tween beat = heart->ScaleTo(0.12f, 0.4f).Relative().Ease(Ease::InOutSine);
      beat.BackAndForth(Tween::Forever).Play(this);
    }
    if (isTimerLimited) StartCountdown();
    const VTL_ReviveUI& pace = Config<VTL_ReviveUI>();
    if (noThanksButton) BringIn(*noThanksButton, pace.ANIM_NO_THANKS_DELAY_TIME, pace.ANIM_NO_THANKS_APPEAR_TIME);
  });
}

void ReviveViewSimple::BringIn(Button& button, float delay, float seconds, std::function<void()> then) {
  button.Place().SetScale(0);
  button.SetInteractable(false);  // also disables the back key
  const auto answer = [this, grown = Ref<Button>(button)] { SetInteractable(grown, !isAnswered_); };
  Sequence steps;
  steps.Pause(delay);
  if (answersAtOnce) steps.Call(answer);
  steps.Then(button.Place().ScaleTo(1, seconds).Ease(Ease::OutBack, ANIM_OVERSHOOT));
  if (!answersAtOnce) steps.Call(answer);
  if (then) steps.Call(std::move(then));
  steps.Play(this);
}

void ReviveViewSimple::StartCountdown() {
  const Tween count = Change(countdown_, 0, countdown_, [this](double left) { ShowSeconds(static_cast<float>(left)); });
  timerTween_ = Sequence().Pause(FILL_DELAY).Then(count.Ease(Ease::Linear)).Call([this] { EndOffer(); }).Play(this);
}

static std::string InSeconds(float left) { return Format("{}", static_cast<int>(std::ceil(left))); }

void ReviveViewSimple::ShowHeart(float left) {
  if (heart) heart->SetScale(heartScale_);
  SetFill(heartFill, left / countdown_);
  SetText(timerText, isTimerLimited ? InSeconds(left) : "");
}

void ReviveViewSimple::ShowWhetherOver(bool isOver) {
  game::Show(rvEnabled, !isOver);
  game::Show(rvDisabled, isOver);
  if (timerText) timerText->SetStyle(isOver ? heartGreyStyle.value_or(timerStyle_) : timerStyle_);
  if (reviveText) reviveText->SetStyle(isOver ? reviveGreyStyle.value_or(reviveStyle_) : reviveStyle_);
}

void ReviveViewSimple::ShowSeconds(float left) {
  SetFill(heartFill, left / countdown_);
  if (!timerText) return;
  const std::string seconds = InSeconds(left);
  if (seconds != timerText->Text() && left > 0) SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce, 0.8f);
  timerText->SetText(seconds);
}

void ReviveViewSimple::EndOffer() {
  StopTweens(this);  // also stops a countdown that has not begun
  OnReviveFinishedTimer();
  ShowPanel(false);
}

// Shows that there is no offer, or that it has ended: the player can only start again.
void ReviveViewSimple::OnReviveFinishedTimer() {
  ShowHeart(0);
  ShowWhetherOver(true);
  if (reviveButton) reviveButton->Place().SetScale(1);
  SetInteractable(reviveButton, false);
}

// ---- the answer ----

static std::shared_ptr<PopupHandle> RequestOf(const ReviveViewSimple& view) {
  const Ref<PopupView> popup = view.FindAbove<PopupView>();
  return popup ? popup->Handle() : nullptr;
}

void ReviveViewSimple::OnReviveButton() {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game || !IsVideoReady()) return;  // the player may try again until the countdown ends
  const auto end = [this, game, attempt = game->AttemptGeneration(), request = RequestOf(*this)](bool watched) {
    if (!game || !game->IsAttemptCurrent(attempt) || RequestOf(*this) != request) return;
    timerTween_.Stop();
    if (!watched) PrepareRestart();  // the same as when the player declines
    Leave();
    if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) revives->TriggerRevive(watched);
  };
  isAnswered_ = true;
  // Disables both buttons until the video has ended.
  for (const Ref<Button>& button : {reviveButton, noThanksButton}) SetInteractable(button, false);
  timerTween_.Stop();
  VortelAdsManager::Instance()->ShowVideo(showing_.Only(end), placement);
}

void ReviveViewSimple::OnNoThanksOrTryAgain() {
  timerTween_.Stop();
  SetInteractable(noThanksButton, false);
  SetInteractable(againButton, false);
  const Ref<mc> ball = mc::Instance();
  const bool isBest = EndlessGenerator::IsActive() && ball && mc::Score() > ball->BestScore();
  if (!isBest || !nextButton) return RestartGame();
  SetActiveAll({offerPanel, heartPanel, continuePanel, lostPanel, normalScorePanel}, false);
  // Hides the HUD's texts about the failure, which show the same new record.
  if (const Ref<UI> ui = Expected<UI>(); ui && ui->Hud()) ui->Hud()->HideFailure();
  SetActiveAll({nextPanel, highScorePanel}, true);
  if (const auto popup = FindAbove<BoundPopupView>()) popup->backButton = nextButton;
  SetText(highScoreText, Format("{}", mc::Score()));
  for (const Ref<Confetti>& confetti : {confettiExplosion, confettiRain}) {
    if (confetti) confetti->Play();
  }
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  BringIn(*nextButton, 0, ANIM_NEXT_APPEAR_TIME);
}

// Returns the percentage of the lost level by which the player's country grows. Returns empty if there is no country,
// and for missions and the endless tower: in these cases the player starts again.
std::optional<float> ReviveViewSimple::ProgressForCountry() {
  const Ref<SceneLoader> scenes = SceneLoader::Instance();
  const Ref<mc> ball = mc::Instance();
  const bool isForCountry = LevelManager::CurrentType() != LevelType::MISSION && !EndlessGenerator::IsActive();
  if (!scenes || scenes->IsSagaMap() || !ball || !isForCountry) return {};
  const int last = std::max(Base::PlatformCount() - 1, 1);
  return ball->currentPlatformId == 0 ? 1
                                      : 100 * static_cast<float>(ball->currentPlatformId) / static_cast<float>(last);
}

void ReviveViewSimple::PrepareRestart() {
  FSMManager::EndRun();
  if (const Ref<GameManager> game = Expected<GameManager>()) game->lostProgress = ProgressForCountry();
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) revives->RefreshMissionTestData();
}

// Returns true if the lost bonus or boss level was offered before this run, and not chosen on the map.
static bool WasOffered() {
  const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
  return Preferences::GetInt(PlayerPrefsKeys::EXOTIC_PUT_OFF_LEVEL, level) == level - 1;
}

void ReviveViewSimple::RestartGame() {
  SetInteractable(nextButton, false);
  if (const Ref<mc> ball = Expected<mc>()) ball->LevelFinishTracking(false);
  const Ref<ReviveManager> revives = Expected<ReviveManager>();
  if (!revives) return;
  PrepareRestart();
  // A player with a country comes home, where PLAY starts the same bonus or boss level again. TRY AGAIN begins an
  // offered level without a second offer. After two lost tries, the next restart offers it again: see GiveUpIfHard.
  const bool beginsAgain = lostPanel && lostPanel->IsActive() && WasOffered();
  if (!ProgressForCountry() && !beginsAgain) revives->RefreshExoticLevelTestData();
  Leave();
  revives->Restart();
}

}  // namespace game

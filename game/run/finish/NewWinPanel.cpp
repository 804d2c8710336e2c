#include "game/run/finish/NewWinPanel.h"

#include <array>
#include <utility>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Rect.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/TweenAnimation.h"
#include "game/levels/LevelTitle.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/ballskins/IBallShop.h"
#include "game/run/flow/GameManager.h"
#include "game/run/missions/SingularMissionProgressView.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/LevelManager.h"
#include "game/save/CurrencyManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
constexpr const char* RV_TAG = "WinCoin_DoubleRV";
constexpr float ANIM_OVERSHOOT = 2;
constexpr float TITLE_APPEAR_TIME = 0.6f, TITLE_HOLD_TIME = 1, TITLE_EXIT_TIME = 0.4f, SKIP_HINT_FADE_TIME = 0.3f;
constexpr float PERFECT_APPEAR_TIME = 0.5f, SCORE_APPEAR_TIME = 0.4f, HIGH_SCORE_APPEAR_TIME = 0.4f;
constexpr float MISSION_APPEAR_TIME = 0.5f, COIN_APPEAR_TIME = 0.4f, COIN_COUNT_TIME = 0.8f, BUTTON_APPEAR_TIME = 0.4f;
constexpr double secondsWithoutFlight = 0.4, secondsAfterFlight = 0.3;
constexpr double secondsToNotice = 0.5;
constexpr double longestFlight = 4;  // seconds; after that the game continues even if coins still fly

static float TitleSpeed() { return std::max(Config<VTL_NewWinScreenConfig>().TitlePhase, 0.1f); }
static float RewardSpeed() { return std::max(Config<VTL_NewWinScreenConfig>().RewardPhase, 0.1f); }

// ---- parts that may be null ----

static Tween PopIn(Transform& panel, float seconds, float scale = 1) {
  return panel.ScaleTo(scale, seconds).Ease(Ease::OutBack, ANIM_OVERSHOOT);
}
template <class Part>
static void AppendPopIn(Sequence& steps, const Ref<Part>& part, float seconds) {
  if (part) steps.Then(PopIn(part->Place(), seconds));
}
template <class Part>
static void SetScale(const Ref<Part>& part, float scale) {
  if (part) part->Place().SetScale(scale);
}
static void Rewind(const Ref<TweenAnimation>& animation) {
  if (animation) animation->DORewind();
}
static void BringToFront(Transform& place) {
  if (const Ref<Transform> parent = place.Parent())
    place.SetChildIndex(static_cast<int>(parent->Children().size()) - 1);
}

void NewWinPanel::OnCreated() {
  View::OnCreated();
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, [this](bool isLoaded) {
    if (isLoaded && std::exchange(awaitsVideo_, false)) SetInteractable(rvButton, true);
  });
  if (!highScoreText && highScoreLabel) highScoreText = highScoreLabel->FindBelow<Label>();
  if (highScoreText) highScoreDefaultColor_ = highScoreText->Color();
  if (coinGroup) coinGroupBasePosition_ = coinGroup->Position();
  if (coinPileImage) {
    defaultPileSprite_ = coinPileImage->SpriteName();
    pileBaseScale_ = coinPileImage->Place().Scale();
  }
  WhenClicked(skipButton, *this, &NewWinPanel::OnClickedSkipTitle);
  WhenClicked(rewardSkipButton, *this, &NewWinPanel::OnClickedSkipReward);
  WhenClicked(nextButton, *this, &NewWinPanel::OnClickedButtonNext);
  WhenClicked(rvButton, *this, &NewWinPanel::OnClickedButtonRv);
}

void NewWinPanel::OnDisabled() {
  Rewind(coinClose);
  Rewind(coinAppear);
  StopTweens(this);
  if (coinFly) coinFly->StopAll();
  for (const Ref<Confetti>& burst : confetti) {
    if (burst) burst->Clear();
  }
  bonusPlaying_ = false;
}

// ---- the title ----

void NewWinPanel::Show() {
  View::Show();
  OnDisabled();  // ends an earlier showing
  ++showing_;
  const Ref<SingularMissionsManager> missions = SingularMissionsManager::Instance();
  const bool completed = missions && missions->FinalizeWin();
  missionBonus_ = completed ? missions->WinReward() : 0;
  const Ref<mc> ball = mc::Instance();
  earnedCoins_ = missionBonus_ + (ball ? ball->PlayerRunFlowSystem().Progress().coinsPaid : 0);
  rvClaimed_ = collecting_ = hasHurried_ = collectDone_ = false;
  game::Show(wallet, false);
  game::Show(rewardPhase, false);
  game::Show(titlePhase, true);
  inTitlePhase_ = true;
  if (title) title->SetScale(0);
  game::Show(skipHint, Config<VTL_NewWinScreenConfig>().ShowSkipHint);
  if (skipHint) skipHint->SetColor(skipHint->Color().WithAlpha(0));
  for (const Ref<Confetti>& burst : confetti) {
    if (burst) burst->Play();
  }
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  if (!title || !Config<VTL_NewWinScreenConfig>().ShowTitlePhase) return ShowRewardPhase();
  PlayTitle();
}

void NewWinPanel::PlayTitle() {
  const Tween pulse = title->ScaleTo(titleScale * 1.06f, TITLE_HOLD_TIME / 2).Ease(Ease::InOutSine).BackAndForth(2);
  Sequence steps;
  steps.Then(PopIn(*title, TITLE_APPEAR_TIME, titleScale)).Then(pulse);
  steps.Then(title->ScaleTo(0, TITLE_EXIT_TIME).Ease(Ease::InBack, ANIM_OVERSHOOT));
  steps.Call([this] { ShowRewardPhase(); });
  if (skipHint && skipHint->Object().IsActive()) {
    steps.At(0, skipHint->ColorTo(skipHint->Color().WithAlpha(1), SKIP_HINT_FADE_TIME));
  }
  Play(steps, TitleSpeed());
}

void NewWinPanel::OnClickedSkipTitle() {
  if (inTitlePhase_) ShowRewardPhase();
}

void NewWinPanel::Play(const Sequence& steps, float speed) {
  sequence_.Stop();
  sequence_ = steps.Play(this);
  sequence_.SetSpeed(speed);
}

// ---- the reward ----

// Adds a sound to the steps; it is silent if the player skips them.
void NewWinPanel::Sound(Sequence& steps, SagaMapSoundEffectType sound) {
  steps.Call([this, sound] {
    if (rewardIntroPlaying_) SagaMapSoundManager::Play(sound);
  });
}

bool NewWinPanel::IsRecord() const {
  const Ref<mc> ball = mc::Instance();
  if (!ball || ball->BestScore() >= mc::Score()) return false;
  return !beatsOlderRecordsOnly || ball->BestScore() > ball->PlayerRunFlowSystem().Progress().scoreBefore;
}

void NewWinPanel::ShowRewardPhase() {
  PrepareReward();
  Sequence steps;
  AppendPopIn(steps, perfectPanel, PERFECT_APPEAR_TIME);
  Sound(steps, SagaMapSoundEffectType::SmallStar);
  AppendPopIn(steps, scorePanel, SCORE_APPEAR_TIME);
  if (IsRecord()) {
    steps.Call([this] {
      if (!highScoreText) return;
      const Tween toWhite = highScoreText->ColorTo(Color::White, highScoreColorTweenDuration).Ease(Ease::InOutSine);
      highScoreColorTween_ = toWhite.BackAndForth(Tween::Forever).Play(this);
    });
    AppendPopIn(steps, highScoreLabel, HIGH_SCORE_APPEAR_TIME);
  }
  if (missionBonus_ > 0) AppendMission(steps);
  AppendCoins(steps);
  Play(steps, RewardSpeed());
}

static const char* Praise() {
  if (LevelManager::CurrentType() == LevelType::BOSS) return "BOSS_BEATEN";
  const Ref<mc> ball = mc::Instance();
  if (ball && ball->PlayerRunFlowSystem().Progress().isPerfect) return "PERFECT";
  constexpr std::array words = {"WELL_DONE",      "PRAISE_SUPERB",    "PRAISE_EXCELLENT",
                                "PRAISE_AMAZING", "PRAISE_BRILLIANT", "PRAISE_FANTASTIC"};
  return words[static_cast<std::size_t>(LevelChoice::Index()) % words.size()];
}

void NewWinPanel::PrepareReward() {
  inTitlePhase_ = false;
  rewardIntroPlaying_ = true;
  bonusPlaying_ = false;
  game::Show(titlePhase, false);
  game::Show(rewardPhase, true);
  game::Show(rewardSkipButton, true);

  SetText(levelText, LevelTitle(LevelManager::CurrentType(), Base::levelNumber()));
  ShowScoreTitle();
  const auto score = static_cast<double>(mc::Score());
  scoreCountTween_.Stop();
  ShowScore(scoreCountTime > 0 ? 0 : score);
  if (scoreCountTime > 0) {  // starts together with its panel
    const Tween count = Change(0, score, scoreCountTime, [this](double shown) { ShowScore(shown); });
    scoreCountTween_ = count.Delay(PERFECT_APPEAR_TIME).Play(this);
    scoreCountTween_.SetSpeed(RewardSpeed());
  }
  SetText(praiseText, LocalizationManager::GetString(Praise()));
  game::Show(highScoreLabel, true);
  highScoreColorTween_.Stop();
  if (highScoreText) highScoreText->SetColor(highScoreDefaultColor_);

  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  const bool isEarly = waitsForShop && !IBallShop::IsShopIntroduced();
  rvAvailable_ = offersVideo && !isEarly && ads && ads->IsVideoReady();
  SetText(rvCoinText, Format("{}", earnedCoins_ * 2));
  game::Show(nextButton, true);
  game::Show(rvButton, rvAvailable_);
  awaitsVideo_ = false;
  SetButtonsInteractable(true);  // the skip area covers them until the end
  for (const Ref<GameObject>& panel : {perfectPanel, scorePanel, highScoreLabel}) SetScale(panel, 0);
  for (const Ref<Button>& button : {nextButton, rvButton}) SetScale(button, 0);
  if (!coinAppear) SetScale(coinGroup, 0);
  game::Show(missionView, missionBonus_ > 0);
  SetScale(trophy, missionBonus_ > 0 ? 0.62f : 1);
  if (coinGroup)
    coinGroup->SetPosition(coinGroupBasePosition_ - Vec2{0, missionBonus_ > 0 ? missionCoinGroupShift : 0});
  pileTween_.Stop();
  if (coinPileImage) {
    if (!defaultPileSprite_.empty()) coinPileImage->SetSprite(defaultPileSprite_);
    coinPileImage->Place().SetScale(pileBaseScale_);
  }
  ShowCoins(earnedCoins_ - missionBonus_);
}

void NewWinPanel::ShowScoreTitle() {
  const Ref<mc> ball = mc::Instance();
  const std::int64_t before = ball ? ball->PlayerRunFlowSystem().Progress().scoreBefore : 0,
                     gain = mc::Score() - before;
  const std::string word = LocalizationManager::GetString("SCORE");
  const std::string points = AbbrevationUtility::AbbreviateScore(static_cast<double>(gain));
  SetText(scoreTitle, before > 0 && gain > 0 ? Format("{}  <color=#16843A>+{}</color>", word, points) : word);
}

void NewWinPanel::ShowScore(double score) {
  SetText(scoreText, AbbrevationUtility::AbbreviateScore(std::floor(score)));
}

void NewWinPanel::AppendMission(Sequence& steps) {
  if (!missionView) return;
  const auto& mission = SingularMissionsManager::Instance()->FinalizeWin();
  missionView->ShowCompleted(mission->Title, mission->Objective, mission->Reward);
  if (!missionView->Container) return;
  Rect& container = *missionView->Container;
  container.SetPosition(missionView->ActiveAnchor - Vec2{missionSlideOffset, 0});
  steps.Then(container.MoveTo(missionView->ActiveAnchor, MISSION_APPEAR_TIME).Ease(Ease::OutSine));
}

void NewWinPanel::AppendCoins(Sequence& steps) {
  steps.Call([] {
    if (const Ref<mc> ball = Expected<mc>()) ball->OnCoinViewShow.Raise();
  });
  Sound(steps, SagaMapSoundEffectType::CoinCollect);
  if (coinAppear) {
    coinAppear->speed = RewardSpeed();
    steps.Call([this] { coinAppear->DORestart(); });
    steps.Pause(coinAppear->duration * static_cast<float>(std::max(coinAppear->loops, 1)));
    steps.Call([this] { coinAppear->DOComplete(); });
  } else {
    AppendPopIn(steps, coinGroup, COIN_APPEAR_TIME);
  }
  if (missionBonus_ > 0) {
    steps.Call([this] { StartMissionBonus(); });
  } else {
    AppendButtons(steps);
  }
}

void NewWinPanel::AppendButtons(Sequence& steps) {
  if (rvAvailable_) Sound(steps, SagaMapSoundEffectType::BigStar);
  AppendPopIn(steps, nextButton, BUTTON_APPEAR_TIME);
  if (rvAvailable_ && rvButton) steps.With(PopIn(rvButton->Place(), BUTTON_APPEAR_TIME));
  steps.Call([this] {
    rewardIntroPlaying_ = false;
    game::Show(rewardSkipButton, false);
  });
}

// Flies the coins of the mission to the other coins.
void NewWinPanel::StartMissionBonus() {
  bonusPlaying_ = true;
  const int before = earnedCoins_ - missionBonus_;
  if (!coinFly) return TweenCoinText(before, earnedCoins_, [this] { FinishMissionBonus(); });
  const auto count = [this, before](int landed, int all) {
    if (bonusPlaying_) ShowCoins(before + RoundToInt(static_cast<double>(missionBonus_) * landed / all));
  };
  const auto finish = [this] { FinishMissionBonus(); };
  const auto landed = [this, finish] {
    if (!bonusPlaying_) return;
    ShowCoins(earnedCoins_);
    SwapToMissionPile(true);
    CallAfter(this, RealSeconds(secondsAfterFlight), finish);
  };
  CallAfter(this, RealSeconds(longestFlight), finish);
  BringToFront(coinFly->Place());
  const Ref<GameObject> checkMark = missionView ? missionView->CompletedState : nullptr;
  coinFly->Play(checkMark ? checkMark->Get<Rect>() : nullptr, coinGroup, missionBonus_,
                {.config = bonusFlyConfig, .onParticleHit = count, .onComplete = landed});
}

// Shows a richer pile once the mission's coins are added.
void NewWinPanel::SwapToMissionPile(bool animated) {
  if (!coinPileImage || missionPileSprite.empty() || coinPileImage->SpriteName() == missionPileSprite) return;
  pileTween_.Stop();
  const auto swap = [this] { coinPileImage->SetSprite(missionPileSprite); };
  Transform& pile = coinPileImage->Place();
  if (!animated) {
    swap();
    return pile.SetScale(pileBaseScale_);
  }
  Sequence steps;
  steps.Then(StretchTo(pile, pileBaseScale_ * 0.7f, 0.12f).Ease(Ease::InQuad)).Call(swap);
  steps.Then(StretchTo(pile, pileBaseScale_, 0.25f).Ease(Ease::OutBack));
  pileTween_ = steps.Play(this);
}

void NewWinPanel::FinishMissionBonus() {
  if (!std::exchange(bonusPlaying_, false)) return;
  if (coinFly) coinFly->StopAll();
  coinCountTween_.Stop();
  ShowCoins(earnedCoins_);
  if (!pileTween_.IsPlaying()) SwapToMissionPile(false);
  Sequence steps;
  AppendButtons(steps);
  Play(steps, RewardSpeed());
}

// Skips the animations. Finishing the sequence runs its remaining calls. One of them may start the bonus, which must be
// finished as well.
void NewWinPanel::OnClickedSkipReward() {
  if (collecting_) return HurryCollect();
  if (rvClaimed_) return CollectCoins();
  const bool wasHidden = rewardIntroPlaying_ && !bonusPlaying_ && !sequence_.IsPlaying();
  if (wasHidden) ShowRewardPhase();                        // its steps have ended
  if (!std::exchange(rewardIntroPlaying_, false)) return;  // also prevents further sounds
  scoreCountTween_.Finish();
  if (!bonusPlaying_) sequence_.Finish();
  if (bonusPlaying_) {
    FinishMissionBonus();
    sequence_.Finish();
  }
  // The buttons have appeared under a finger that taps to skip. The skip area covers them for a moment.
  game::Show(rewardSkipButton, true);
  buttonsGuard_.Begin(secondsToNotice);
}

void NewWinPanel::OnFrame() {
  View::OnFrame();
  if (!buttonsGuard_.IsHolding()) return;
  buttonsGuard_.Update();
  if (!buttonsGuard_.IsHolding() && !collecting_) game::Show(rewardSkipButton, false);
}

void NewWinPanel::TweenCoinText(int from, int to, std::function<void()> then) {
  coinCountTween_.Stop();
  const Tween count = Change(from, to, COIN_COUNT_TIME / RewardSpeed(), [this](double c) { ShowCoins(RoundToInt(c)); });
  coinCountTween_ = Sequence().Then(count).Call(std::move(then)).Play(this);
}

void NewWinPanel::ShowCoins(int coins) { SetText(coinText, Format(coinFormat, coins)); }

// ---- continuing ----

void NewWinPanel::SetButtonsInteractable(bool interactable) {
  for (const Ref<Button>& button : {nextButton, rvButton}) SetInteractable(button, interactable);
}
// Hides the buttons after the pressed button's animation. From now on, a tap anywhere speeds up the rest.
void NewWinPanel::HideButtons() {
  game::Show(rewardSkipButton, true);
  for (const Ref<Button>& button : {nextButton, rvButton}) {
    if (button) button->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Delay(0.12f).Play(this);
  }
}

void NewWinPanel::OnClickedButtonRv() {
  if (rewardIntroPlaying_ || rvClaimed_ || collecting_) return;  // too early, or too late for a video
  const Ref<VortelAdsManager> ads = Expected<VortelAdsManager>();
  if (!ads) return;
  SetButtonsInteractable(false);
  const Ref<NewWinPanel> self = this;
  const int showing = showing_;
  ads->ShowVideo(
      [self, showing](bool watched) {
        if (self && self->IsAwake() && self->showing_ == showing) self->OnVideo(watched);
      },
      RV_TAG);
}

void NewWinPanel::OnVideo(bool watched) {
  SetButtonsInteractable(true);  // so that the buttons do not disappear in grey
  if (!watched) {
    // The player may try again as soon as there is another video.
    const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
    awaitsVideo_ = !ads || !ads->IsVideoReady();
    return SetInteractable(rvButton, !awaitsVideo_);
  }
  rvClaimed_ = true;
  GameManager::CurrencyTransactionEvent(earnedCoins_, TransactionPlacementID::DOUBLE_RV);
  CurrencyManager::AddCurrency(earnedCoins_);
  HideButtons();
  TweenCoinText(earnedCoins_, earnedCoins_ * 2, [this] { CollectCoins(); });
}

void NewWinPanel::OnClickedButtonNext() {
  if (rewardIntroPlaying_) return OnClickedSkipReward();  // the back key can call this while the buttons are covered
  if (collecting_) return;
  HideButtons();
  CollectCoins();
}

// Flies the coins into the wallet's display. The wallet already has them.
void NewWinPanel::CollectCoins() {
  if (std::exchange(collecting_, true)) return;
  coinCountTween_.Finish();  // the player may have skipped the count
  const int coins = rvClaimed_ ? earnedCoins_ * 2 : earnedCoins_;
  if (coinClose) {
    coinClose->DORestart();
  } else if (coinGroup) {
    coinGroup->Place().ScaleTo(0.9f, 0.15f).BackAndForth(2).Play(this);
  }
  const auto finishAfter = [this](double seconds) {
    CallAfter(this, RealSeconds(seconds), [this] { FinishCollect(); });
  };
  if (!wallet || !coinFly) return finishAfter(secondsWithoutFlight);
  wallet->SetActive(true);
  const auto count = [this, show = CountInto(walletText, coins)](int landed, int all) {
    if (!hasHurried_) show(landed, all);
  };
  const auto landed = [this, finishAfter] {
    FillWallet();
    finishAfter(secondsAfterFlight);
  };
  finishAfter(longestFlight);
  BringToFront(coinFly->Place());
  coinFly->Play(coinGroup, walletIcon, coins, {.config = coinFlyConfig, .onParticleHit = count, .onComplete = landed});
}

void NewWinPanel::FillWallet() {
  SetText(walletText, AbbrevationUtility::AbbreviateCoins(CurrencyManager::GetCurrency()));
}

// Ends the flight at once. The panel's last picture fades slowly, since it shows the whole reward.
void NewWinPanel::HurryCollect() {
  if (std::exchange(hasHurried_, true)) return;
  FillWallet();
  constexpr double untilDrawn = 0.001;  // seconds, so that it runs in the next frame
  CallAfter(this, RealSeconds(untilDrawn), [this] { FinishCollect(); });
}

void NewWinPanel::FinishCollect() {
  if (std::exchange(collectDone_, true)) return;
  Next.Raise();
}

}  // namespace game

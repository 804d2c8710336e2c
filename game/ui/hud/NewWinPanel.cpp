#include "game/ui/hud/NewWinPanel.h"

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rect.h"
#include "game/config/ServiceConfigs.h"
#include "game/flow/GameManager.h"
#include "game/flow/VortelAdsManager.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelTitle.h"
#include "game/master/data/Analytics.h"
#include "game/meta/saga/missions/SingularMissionProgressView.h"
#include "game/meta/saga/missions/SingularMissionsManager.h"
#include "game/save/CurrencyManager.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/texts/AbbrevationUtility.h"
#include "game/texts/LocalizationManager.h"
#include "game/tower/Base.h"
#include "game/tower/ball/PlayerRunFlow.h"
#include "game/tower/ball/mc.h"
#include "game/ui/hud/Confetti.h"
#include "game/ui/hud/CurrencyFlyFx.h"

namespace game {
constexpr const char* RV_TAG = "WinCoin_DoubleRV";
constexpr float ANIM_OVERSHOOT = 2;
constexpr float TITLE_APPEAR_TIME = 0.6f, TITLE_HOLD_TIME = 1, TITLE_EXIT_TIME = 0.4f, SKIP_HINT_FADE_TIME = 0.3f;
constexpr float PERFECT_APPEAR_TIME = 0.5f, SCORE_APPEAR_TIME = 0.4f, HIGH_SCORE_APPEAR_TIME = 0.4f;
constexpr float MISSION_APPEAR_TIME = 0.5f, COIN_APPEAR_TIME = 0.4f, COIN_COUNT_TIME = 0.8f, BUTTON_APPEAR_TIME = 0.4f;
constexpr float HIGH_SCORE_COLOR_TIME = 0.6f, SCORE_COUNT_TIME = 1.2f;
constexpr int baseCoins = 50;
constexpr double longestFlight = 4;  // whatever happens to the coins, the player goes on

static float TitleSpeed() { return std::max(Config<VTL_NewWinScreenConfig>().TitlePhase, 0.1f); }
static float RewardSpeed() { return std::max(Config<VTL_NewWinScreenConfig>().RewardPhase, 0.1f); }

static Tween PopIn(Transform& panel, float seconds) {
  return panel.ScaleTo(1, seconds).Ease(Ease::OutBack, ANIM_OVERSHOOT);
}

void NewWinPanel::OnCreated() {
  View::OnCreated();
  m_highScoreDefaultColor = m_highScoreText->Color();
  m_coinGroupBasePosition = m_coinGroup->Position();
  m_skipButton->Clicked.Add(this, &NewWinPanel::OnClickedSkipTitle);
  m_rewardSkipButton->Clicked.Add(this, &NewWinPanel::OnClickedSkipReward);
  m_nextButton->Clicked.Add(this, &NewWinPanel::OnClickedButtonNext);
  m_rvButton->Clicked.Add(this, &NewWinPanel::OnClickedButtonRv);
}

void NewWinPanel::OnDisabled() {
  StopTweens(this);
  for (const Ref<Confetti>& confetti : m_confetti) {
    if (confetti) confetti->Clear();
  }
  m_bonusPlaying = false;
}

// ---- the title ----

void NewWinPanel::Show() {
  View::Show();
  ++m_showing;
  const Ref<SingularMissionsManager> missions = SingularMissionsManager::Instance();
  const bool completed = missions && missions->FinalizeWin();
  m_missionBonus = completed ? missions->FinalizeWin()->Reward : 0;
  const Ref<mc> ball = mc::Instance();
  m_earnedCoins = baseCoins + m_missionBonus + (ball ? ball->FeverCoinsCollected + ball->RewardCoinsCollected : 0);
  m_collecting = m_collectDone = false;
  m_wallet->SetActive(false);
  m_rewardPhase->SetActive(false);
  m_titlePhase->SetActive(true);
  m_inTitlePhase = true;
  for (const Ref<Confetti>& confetti : m_confetti) confetti->Play();
  SagaMapSoundManager::Play(SagaMapSoundEffectType::GoldPlatform);
  if (!Config<VTL_NewWinScreenConfig>().ShowTitlePhase) return ShowRewardPhase();
  PlayTitle();
}

void NewWinPanel::PlayTitle() {
  m_title->SetScale(0);
  const Tween pulse = m_title->ScaleTo(1.06f, TITLE_HOLD_TIME / 2).Ease(Ease::InOutSine).BackAndForth(2);
  Sequence steps;
  steps.Then(PopIn(*m_title, TITLE_APPEAR_TIME)).Then(pulse);
  steps.Then(m_title->ScaleTo(0, TITLE_EXIT_TIME).Ease(Ease::InBack, ANIM_OVERSHOOT));
  steps.Call([this] { ShowRewardPhase(); });
  if (m_skipHint) {
    const bool showsHint = Config<VTL_NewWinScreenConfig>().ShowSkipHint;
    m_skipHint->Object().SetActive(showsHint);
    m_skipHint->SetColor(Color::White.WithAlpha(0));
    if (showsHint) steps.At(0, m_skipHint->ColorTo(Color::White, SKIP_HINT_FADE_TIME));
  }
  Play(steps, TitleSpeed());
}

void NewWinPanel::OnClickedSkipTitle() {
  if (m_inTitlePhase) ShowRewardPhase();
}

void NewWinPanel::Play(const Sequence& steps, float speed) {
  m_sequence.Stop();
  m_sequence = steps.Play(this);
  m_sequence.SetSpeed(speed);
}

// ---- the reward ----

// What comes follows closely, without waiting for the one before to stand still.
void NewWinPanel::Follow(Sequence& steps, const Tween& next, std::optional<SagaMapSoundEffectType> sound) {
  constexpr float delay = 0.08f;
  steps.At(m_nextStep, next);
  if (sound) {
    steps.CallAt(m_nextStep, [this, sound] {
      if (m_rewardIntroPlaying) SagaMapSoundManager::Play(*sound);
    });
  }
  m_nextStep += delay;
}

void NewWinPanel::ShowRewardPhase() {
  PrepareReward();
  Sequence steps;
  m_nextStep = 0;
  Follow(steps, PopIn(m_perfectPanel->Place(), PERFECT_APPEAR_TIME));
  Follow(steps, PopIn(m_scorePanel->Place(), SCORE_APPEAR_TIME), SagaMapSoundEffectType::SmallStar);
  const auto score = static_cast<double>(mc::Score());
  steps.With(Change(0, score, SCORE_COUNT_TIME, [this](double shown) { ShowScore(shown); }));
  const Ref<mc> ball = mc::Instance();
  if (ball && ball->BestScore() < mc::Score()) {
    const Tween toWhite = m_highScoreText->ColorTo(Color::White, HIGH_SCORE_COLOR_TIME).Ease(Ease::InOutSine);
    m_highScoreColorTween = toWhite.BackAndForth(Tween::Forever).Play(this);
    Follow(steps, PopIn(m_highScoreLabel->Place(), HIGH_SCORE_APPEAR_TIME));
  }
  AppendCoins(steps);
  Play(steps, RewardSpeed());
}

static const char* Praise() {
  if (LevelManager::CurrentType() == LevelType::BOSS) return "BOSS_BEATEN";
  const Ref<mc> ball = mc::Instance();
  return ball && ball->PlayerRunFlowSystem().isPerfect ? "PERFECT" : "WELL_DONE";
}

void NewWinPanel::PrepareReward() {
  m_inTitlePhase = false;
  m_rewardIntroPlaying = true;
  m_bonusPlaying = false;
  m_titlePhase->SetActive(false);
  m_rewardPhase->SetActive(true);
  m_rewardSkipButton->Object().SetActive(true);

  m_levelText->SetText(LevelTitle(LevelManager::CurrentType(), Base::currentLevel()));
  ShowScore(0);
  m_praiseText->SetText(LocalizationManager::GetString(Praise()));
  m_highScoreColorTween.Stop();
  m_highScoreText->SetColor(m_highScoreDefaultColor);

  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  m_rvAvailable = ads && ads->IsVideoReady();
  m_rvCoinText->SetText(Format("{}", m_earnedCoins * 2));
  m_nextButton->Object().SetActive(true);
  m_rvButton->Object().SetActive(m_rvAvailable);
  SetButtonsInteractable(true);  // the area that skips lies over them until the end
  for (Transform* hidden : {&m_perfectPanel->Place(), &m_scorePanel->Place(), &m_highScoreLabel->Place(),
                            &m_coinGroup->Place(), &m_nextButton->Place(), &m_rvButton->Place()}) {
    hidden->SetScale(0);
  }
  m_missionView->Object().SetActive(m_missionBonus > 0);
  if (m_trophy) m_trophy->SetScale(m_missionBonus > 0 ? 0.62f : 1);
  m_coinGroup->SetPosition(m_coinGroupBasePosition - Vec2{0, m_missionBonus > 0 ? m_missionCoinGroupShift : 0});
  ShowCoins(m_earnedCoins - m_missionBonus);
}

void NewWinPanel::ShowScore(double score) {
  m_scoreText->SetText(AbbrevationUtility::AbbreviateScore(std::floor(score)));
}

void NewWinPanel::AppendCoins(Sequence& steps) {
  if (m_missionBonus > 0) {
    const auto& mission = SingularMissionsManager::Instance()->FinalizeWin();
    m_missionView->ShowCompleted(mission->Title, mission->Objective, mission->Reward);
    Rect& container = *m_missionView->Container;
    container.SetPosition(m_missionView->ActiveAnchor - Vec2{m_missionSlideOffset, 0});
    Follow(steps, container.MoveTo(m_missionView->ActiveAnchor, MISSION_APPEAR_TIME).Ease(Ease::OutSine));
  }
  Follow(steps, PopIn(m_coinGroup->Place(), COIN_APPEAR_TIME), SagaMapSoundEffectType::CoinCollect);
  if (m_missionBonus > 0) {
    steps.CallAt(m_nextStep + COIN_APPEAR_TIME, [this] { StartMissionBonus(); });
  } else {
    AppendButtons(steps);
  }
}

void NewWinPanel::AppendButtons(Sequence& steps) {
  if (m_rvAvailable) {
    Follow(steps, PopIn(m_rvButton->Place(), BUTTON_APPEAR_TIME), SagaMapSoundEffectType::BigStar);
  }
  Follow(steps, PopIn(m_nextButton->Place(), BUTTON_APPEAR_TIME));
  steps.CallAt(m_nextStep + BUTTON_APPEAR_TIME, [this] {
    m_rewardIntroPlaying = false;
    m_rewardSkipButton->Object().SetActive(false);
  });
}

// The coins of the mission fly to the others.
void NewWinPanel::StartMissionBonus() {
  m_bonusPlaying = true;
  const int before = m_earnedCoins - m_missionBonus;
  const auto count = [this, before](int landed, int all) {
    if (m_bonusPlaying) ShowCoins(before + RoundToInt(static_cast<double>(m_missionBonus) * landed / all));
  };
  const auto finish = [this] { FinishMissionBonus(); };
  CallAfter(this, RealSeconds(longestFlight), finish);
  m_coinFly->Play(*m_missionView->CompletedState->Get<Rect>(), *m_coinGroup, m_missionBonus,
                  {.onFirstHit = {}, .onParticleHit = count, .onComplete = finish});
}

void NewWinPanel::FinishMissionBonus() {
  if (!std::exchange(m_bonusPlaying, false)) return;
  m_coinFly->StopAll();
  ShowCoins(m_earnedCoins);
  Sequence steps;
  m_nextStep = 0;
  AppendButtons(steps);
  Play(steps, RewardSpeed());
}

// Finishing the sequence runs its remaining calls; one of them may start the bonus, which is then finished as well.
void NewWinPanel::OnClickedSkipReward() {
  if (m_collecting) return FinishCollect();
  if (!std::exchange(m_rewardIntroPlaying, false)) return;  // and no further sounds
  if (!m_bonusPlaying) m_sequence.Finish();
  if (m_bonusPlaying) {
    FinishMissionBonus();
    m_sequence.Finish();
  }
}

void NewWinPanel::TweenCoinText(int from, int to, std::function<void()> then) {
  m_coinCountTween.Stop();
  const Tween count = Change(from, to, COIN_COUNT_TIME / RewardSpeed(), [this](double c) { ShowCoins(RoundToInt(c)); });
  m_coinCountTween = Sequence().Then(count).Call(std::move(then)).Play(this);
}

void NewWinPanel::ShowCoins(int coins) { m_coinText->SetText(Format("+{}", coins)); }

// ---- the way on ----

void NewWinPanel::SetButtonsInteractable(bool interactable) {
  m_nextButton->SetInteractable(interactable);
  m_rvButton->SetInteractable(interactable);
}
// The pressed one is seen to move first. From now on a tap anywhere hurries.
void NewWinPanel::HideButtons() {
  m_rewardSkipButton->Object().SetActive(true);
  for (const Ref<Button>& button : {m_nextButton, m_rvButton}) {
    button->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Delay(0.12f).Play(this);
  }
}

void NewWinPanel::OnClickedButtonRv() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  if (!ads) return;
  SetButtonsInteractable(false);
  const Ref<NewWinPanel> self = this;
  const int showing = m_showing;
  ads->ShowVideo(
      [self, showing](bool watched) {
        if (self && self->IsAwake() && self->m_showing == showing) self->OnVideo(watched);
      },
      RV_TAG);
}

void NewWinPanel::OnVideo(bool watched) {
  if (!watched) return SetButtonsInteractable(true);
  if (m_collecting) return;
  GameManager::CurrencyTransactionEvent(m_earnedCoins, TransactionPlacementID::DOUBLE_RV);
  CurrencyManager::AddCurrency(m_earnedCoins);
  HideButtons();
  TweenCoinText(m_earnedCoins, m_earnedCoins * 2, [this] { CollectCoins(m_earnedCoins * 2); });
}

void NewWinPanel::OnClickedButtonNext() {
  if (m_rewardIntroPlaying) return OnClickedSkipReward();  // the back key comes through
  if (m_collecting) return;
  HideButtons();
  CollectCoins(m_earnedCoins);
}

// They are in the wallet already; now the player sees them get there.
void NewWinPanel::CollectCoins(int coins) {
  if (std::exchange(m_collecting, true)) return;
  m_coinGroup->Place().ScaleTo(0.9f, 0.15f).BackAndForth(2).Play(this);
  m_wallet->SetActive(true);
  const auto count = CountInto(m_walletText, coins);
  const auto finish = [this] { CallAfter(this, RealSeconds(0.3), [this] { FinishCollect(); }); };
  CallAfter(this, RealSeconds(longestFlight), [this] { FinishCollect(); });
  m_coinFly->Play(*m_coinGroup, *m_walletIcon, coins, {.onFirstHit = {}, .onParticleHit = count, .onComplete = finish});
}

void NewWinPanel::FinishCollect() {
  if (std::exchange(m_collectDone, true)) return;
  Next.Raise();
}

}  // namespace game

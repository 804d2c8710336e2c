#include "game/run/lives/LifeSystemView.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Rect.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/helpers/Objects.h"
#include "game/run/lives/LifeSystemManager.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/EndlessGenerator.h"

namespace game {
constexpr float punch = 0.75f;

void LifeSystemView::OnCreated() {
  if (scoreGroup) scorePlace_ = scoreGroup->Position().y;
  if (extraLife) extraLifePlace_ = extraLife->Position().x;
  if (groupUI) groupScale_ = groupUI->Place().Scale();
  if (heartBreakFX) heartBreakScale_ = heartBreakFX->Scale();
  LifeSystemManager::OnLifeUsed.Add(this, &LifeSystemView::ShowLifeUsed);
  LifeSystemManager::OnLifeGivenBack.Add(this, &LifeSystemView::Initialize);
  Base::OnBaseInitialized.Add(this, &LifeSystemView::Initialize);
  EndlessGenerator::OnStateChanged.Add(this, &LifeSystemView::Initialize);
  Initialize();
}

void LifeSystemView::Initialize() {
  SuspendForLevelTransition();
  const Ref<LifeSystemManager> manager = LifeSystemManager::Instance();
  enabled = manager && manager->IsEnabled();
  Show(groupUI, enabled);
  if (groupUI) groupUI->Place().SetScale(groupScale_);
  if (scoreGroup) {
    const bool makesRoom = enabled && scoreGroup->Object().IsActiveInScene();
    scoreGroup->SetPosition({scoreGroup->Position().x, scorePlace_ - (makesRoom ? scoreGroupPositionOffset : 0)});
  }
  if (bestScore) bestScore->Place().SetLocalPosition({0, enabled ? -scoreGroupPositionOffset : 0, 0});
  if (extraLife) {
    extraLife->SetPosition({extraLifePlace_ + (enabled ? extraLifePositionOffset : 0), extraLife->Position().y});
  }
  for (std::size_t i = 0; i < hearts.size(); ++i) {
    if (i == heartScales_.size()) heartScales_.push_back(hearts[i] ? hearts[i]->Scale() : Vec3());
    if (!hearts[i]) continue;
    hearts[i]->SetScale(heartScales_[i]);
    hearts[i]->Object().SetActive(manager && static_cast<int>(i) < manager->GetLives());
  }
}

void LifeSystemView::ShowLifeUsed(int left) {
  if (!IsAwake() || !enabled || left < 0 || left >= std::ssize(hearts)) return;
  if (left > 0) {
    BreakHeart();
    StartSlowMotion();
  }
  if (groupUI) {
    const float growth = groupPunch * groupUI->Place().Scale().x;
    groupUI->Place().ScaleTo(growth, 2 * HeartAnimationDuration).Relative().Punch(2, 0.1f).Play(this);
  }
  const Ref<Transform> heart = hearts[static_cast<std::size_t>(left)];
  if (!heart) return;
  Sequence lost;
  lost.Pause(HeartAnimationDelay).Then(heart->ScaleTo(0, HeartAnimationDuration).Ease(easeHeartsUI));
  lost.Call([heart] { heart->Object().SetActive(false); });
  lost.Play(this);
}

void LifeSystemView::BreakHeart() {
  if (hitVignette && Config<KWZLifeSystemConfig>().HitVignette) {
    StopTweens(hitVignette);  // an earlier hit may still flash
    hitVignette->SetAlpha(1);
    hitVignette->FadeTo(0, 0.6f).Play(this);
  }
  if (!heartBreakFX) return;
  heartBreak_.Stop();  // an earlier heart may still break
  heartBreakFX->SetScale(heartBreakScale_);
  heartBreakFX->Object().SetActive(true);
  Sequence steps;
  steps.Then(heartBreakFX->ScaleTo(punch * heartBreakScale_.x, 0.5f).Relative().Punch(2, 0.1f));
  steps.Then(heartBreakFX->ScaleTo(0, 0.25f));
  steps.Call([this] { heartBreakFX->Object().SetActive(false); });
  heartBreak_ = steps.Play(this);
}

void LifeSystemView::StartSlowMotion() {
  slowMotion_.Stop();
  const auto set = [](double scale) { Clock::SetTimeScale(static_cast<float>(scale)); };
  const Tween slower = Change(Clock::TimeScale(), 0.5, 0.5f, set).Ease(easeSlowMotion);
  slowMotion_ = Sequence().Then(slower).Call([set] { set(1); }).Play(this);
}

void LifeSystemView::SuspendForLevelTransition() {
  if (slowMotion_.IsPlaying()) Clock::SetTimeScale(1);
  StopTweens(this);
  if (heartBreakFX) heartBreakFX->Object().SetActive(false);
  if (hitVignette) hitVignette->SetAlpha(0);
}

}  // namespace game

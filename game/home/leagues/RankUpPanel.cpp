#include "game/home/leagues/RankUpPanel.h"

#include <algorithm>

#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/home/leagues/LeagueLeaderboardView.h"
#include "game/home/leagues/LeaguesManager.h"
#include "game/home/leagues/ParallaxUIController.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"

namespace game {

void RankUpPanel::OnCreated() { NextButton->Clicked.Add(this, &RankUpPanel::OnNextClicked); }

void RankUpPanel::OnEnabled() {
  const Ref<LeaguesManager> leagues = LeaguesManager::Instance();
  if (!leagues || !leagues->leagues) return;
  Show(leagues->GetLeagueData(std::max(leagues->GetCurrentLeagueIndex() - 1, 0)), leagues->GetLeagueData());
}
void RankUpPanel::OnDisabled() {
  StopTweens(this);  // also cancels Leave: the code that has closed the panel continues the game
  if (ParticlesFx) ParticlesFx->Clear();
  const bool liesElsewhere = parallaxUIController && parallaxUIController->Object().IsActiveInScene();
  if (liesElsewhere) parallaxUIController->Hide();
}

void RankUpPanel::OnNextClicked() {
  if (secondsToLeave <= 0) return Leave();
  NextButton->SetInteractable(false);
  if (parallaxUIController) parallaxUIController->Hide();
  CallAfter(this, Seconds(secondsToLeave), &RankUpPanel::Leave);
}

void RankUpPanel::Leave() {
  if (const Ref<LeaguesManager> leagues = Expected<LeaguesManager>()) leagues->ToggleRankUpPanel(false);
}

void RankUpPanel::Show(const League& from, const League& to) {
  Object().SetActive(true);
  StopRoutines();
  StopTweens(this);
  StartRoutine(Change(from, to));
}

void RankUpPanel::ShowRankUpPanel(const League& shown) {
  Object().SetActive(true);
  league->SetUpView(shown);
  if (RankUpText) {
    RankUpText->Object().SetActive(false);
    if (league->colorsName) RankUpText->SetColor(league->darkColor);
  }
  if (const std::string& sky = shown.parallaxData.screenBgColor; !sky.empty()) {
    LeaderboardBackgroundData plain = LeagueLeaderboardView::GetLeagueBackgroundData(shown);
    plain.topColor = plain.bottomColor = Color::Hex(sky);
    league->ApplyLeagueBackground(plain);
  }
  ShowParallax(shown.Artwork());
}
void RankUpPanel::ShowParallax(const ParallaxUIData& artwork) {
  if (parallaxUIController) parallaxUIController->SetUp(artwork);
}

Routine RankUpPanel::Change(League from, League to) {
  const Ref<Picture> medal = league->trophy;  // null if the artwork shows the medal
  const Ref<Label> name = league->leagueName;
  const auto springUp = [this](const Ref<Component>& part, float seconds) {
    if (!part) return;
    part->Object().SetActive(true);
    SpringUp(part->Place(), seconds).Play(this);
  };
  NextButton->Object().SetActive(false);
  ShowRankUpPanel(from);
  if (name) name->Place().SetScale(1);
  if (medal) {
    medal->Place().SetScale(1);
    medal->Place().SetLocalRotation(Rotation::Euler(0, 0, -3));
  }
  constexpr float leaving = 0.34f;  // seconds in which the old medal shrinks, before the new league dissolves in
  co_await Seconds(secondsToNewLeague - leaving);
  if (medal) medal->Place().ScaleTo(0, 0.3f).Ease(Ease::InBack).Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  co_await Seconds(leaving);

  Graphics::Dissolve(0.4f);
  ShowRankUpPanel(to);
  springUp(medal, 0.5f);
  if (medal) {
    const Tween swing = medal->Place().TurnTo(Rotation::Euler(0, 0, 3), 1.4f).Ease(Ease::InOutSine);
    swing.BackAndForth(Tween::Forever).Play(this);
  }
  springUp(name, 0.4f);
  if (ParticlesFx) ParticlesFx->Play();
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  springUp(RankUpText, 0.5f);
  co_await Seconds(secondsToNext);
  NextButton->SetInteractable(true);
  springUp(NextButton, 0.28f);
}

}  // namespace game

#include "game/meta/rewards/RankUpPanel.h"

#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/kits/HapticController.h"
#include "game/meta/rewards/LeagueLeaderboardView.h"
#include "game/meta/rewards/LeaguesManager.h"
#include "game/meta/saga/SagaMapSoundManager.h"
#include "game/ui/Confetti.h"

namespace game {

void RankUpPanel::OnCreated() {
  NextButton->Clicked.Add(this, [] { LeaguesManager::Instance()->ToggleRankUpPanel(false); });
}

void RankUpPanel::Show(const League& from, const League& to) { StartRoutine(Change(&from, &to)); }

Routine RankUpPanel::Change(const League* from, const League* to) {
  Transform &medal = league->trophy->Place(), &name = league->leagueName->Place();
  const auto spring = [this](Transform& what, float seconds) {
    what.SetScale(0);
    what.ScaleTo(1, seconds).Ease(Ease::OutBack).Play(this);
  };
  RankUpText->Object().SetActive(false);
  NextButton->Object().SetActive(false);
  league->SetUpView(*from);
  medal.SetScale(1);
  medal.SetLocalRotation(Rotation::Euler(0, 0, -3));
  co_await Seconds(0.6);
  medal.ScaleTo(0, 0.3f).Ease(Ease::InBack).Play(this);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Swoosh);
  co_await Seconds(0.34);  // the dissolving picture no longer has it

  Graphics::Dissolve(0.4f);
  league->SetUpView(*to);
  spring(medal, 0.5f);
  medal.TurnTo(Rotation::Euler(0, 0, 3), 1.4f).Ease(Ease::InOutSine).BackAndForth(Tween::Forever).Play(this);
  spring(name, 0.4f);
  ParticlesFx->Play();
  HapticController::Play(HapticPreset::Medium, HapticPreset::Selection);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::BigStar);
  RankUpText->Object().SetActive(true);
  spring(RankUpText->Place(), 0.5f);
  co_await Seconds(0.6);
  NextButton->Object().SetActive(true);
  spring(NextButton->Place(), 0.28f);
}

}  // namespace game

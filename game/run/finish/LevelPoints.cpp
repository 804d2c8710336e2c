#include "game/run/finish/LevelPoints.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/run/ball/PlayerScoreSystem.h"
#include "game/run/finish/HudBurst.h"
#include "game/run/finish/ScoreStreak.h"

namespace game {

void LevelPoints::OnCreated() {
  home_ = root->Position();
  Hide();
}

void LevelPoints::Write(std::int64_t points) {
  label->SetText(AbbrevationUtility::AbbreviateScore(static_cast<double>(points)));
}

void LevelPoints::Show(std::int64_t points) {
  Hide();
  ScoreStreak::Hold(points);
  Write(points);
  root->Object().SetActive(true);
  root->SetPosition(PositionAt(*root, total->Area().Center()));
  hidesTotal_ = PlayerScoreSystem::Total() == points && total->Object().IsActive();
  if (hidesTotal_) total->Object().SetActive(false);
  root->Place().SetScale(0.7f);
  group->SetAlpha(1);
  Sequence steps;
  steps.Then(root->MoveTo(home_, appearDuration).Ease(Ease::OutBack));
  steps.With(root->Place().ScaleTo(1, appearDuration).Ease(Ease::OutBack));
  tween_ = steps.InRealTime().Play(this);
}

void LevelPoints::Multiply(std::int64_t product) {
  tween_.Stop();
  group->SetAlpha(1);
  Write(product);
  if (burst) burst->Play();
  Sequence steps;
  steps.Then(root->Place().ScaleTo(1 + hitPunch, hitDuration * 0.3f).Ease(Ease::OutQuad));
  steps.Then(root->Place().ScaleTo(1, hitDuration * 0.7f).Ease(Ease::OutBack));
  tween_ = steps.InRealTime().Play(this);
}

void LevelPoints::Hide() {
  tween_.Stop();
  if (burst) burst->Clear();
  group->SetAlpha(0);
  root->SetPosition(home_);
  root->Object().SetActive(false);
  if (std::exchange(hidesTotal_, false)) total->Object().SetActive(true);
}

}  // namespace game

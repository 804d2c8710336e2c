#include "game/island/fights/SlingShot.h"

#include "engine/scene/Transform.h"

namespace game {

void SlingShot::Idle() {
  bend_.Stop();
  Bend(0);
}

void SlingShot::Attack() {
  const auto bend = [this](double way) { Bend(static_cast<float>(way)); };
  Sequence steps;
  steps.Then(Change(0, 1, 0.33f, bend).Ease(Ease::InQuad));
  steps.Then(Change(1, -0.5, 0.08f, bend).Ease(Ease::OutQuad));
  steps.Then(Change(-0.5, 0, 0.7f, bend).Ease(Ease::OutElastic));
  bend_.Stop();
  bend_ = steps.Play(this);
}

void SlingShot::Bend(float way) {
  fork->SetLocalPosition({0, -1.5f * way, 0});
  fork->SetScale({1 + 0.04f * way, 1 - 0.07f * way, 1});
  pouch->SetLocalPosition({0, -4.4f * way, 0});
}

}  // namespace game

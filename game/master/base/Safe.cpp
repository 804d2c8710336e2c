#include "game/master/base/Safe.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/master/ui/Formatter.h"

namespace game {

void Safe::OnCreated() {
  button->Clicked.Add(this, [this] { OnClick(index); });
}

void Safe::OnClick(int safeIndex) {
  if (!IsSafeOpen) OnTrySafeOpen.Raise(safeIndex);
}
GameObject& Safe::GetCash() const { return amount->Object(); }
GameObject& Safe::GetBombInit() const { return bombInit->Object(); }

void Safe::Init(float delay) {
  IsSafeOpen = false;
  button->SetInteractable(true);
  image->SetSprite("sprites/moulded/safe");
  HideBomb();
  glow->Object().SetActive(false);
  amount->Object().SetActive(false);
  StopTweens(Place());
  animator->Play("Base Layer.idle");
  SpringUp(Place(), 0.35f).Delay(delay).Play(this);
}

void Safe::OpenSafe(RewardType content, float wait, int cash) {
  IsSafeOpen = true;
  button->SetInteractable(false);
  StopTweens(Place());
  Place().SetScale(1);
  animator->Play("Base Layer.SafeOpen");
  if (wait <= 0) return SetImage(content, cash);
  CallAfter(this, RealSeconds(wait), [this, content, cash] { SetImage(content, cash); });
}

void Safe::SetImage(RewardType content, int cash) {
  const char* const pictures[] = {"safe-open1", "safe-open1", "safe-open2", "safe-open3", "safe-open3"};
  image->SetSprite(std::string("sprites/moulded/") + pictures[static_cast<std::size_t>(content)]);
  bombInit->Object().SetActive(content == RewardType::Bomb);
  glow->Object().SetActive(true);
  amount->Object().SetActive(content != RewardType::Bomb);
  amount->SetText(cash > 0 ? "+" + Formatter::FormatNumberDetail(cash) : "");
  SpringUp(amount->Place(), 0.3f).Delay(0.1f).Play(this);
}

void Safe::HideBomb() { bombInit->Object().SetActive(false); }

}  // namespace game

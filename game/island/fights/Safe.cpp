#include "game/island/fights/Safe.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/widgets/Parts.h"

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
  SetSprite(image, "sprites/moulded/safe");
  HideBomb();
  Show(glow, false);
  Show(amount, false);
  StopTweens(this);  // also stops pending steps
  StopTweens(Place());
  if (animator) animator->Play("Base Layer.idle");
  SpringUp(Place(), 0.35f).Delay(delay).Play(this);
}

void Safe::OpenSafe(RewardType content, float wait, int cash) {
  IsSafeOpen = true;
  button->SetInteractable(false);
  StopTweens(Place());
  Place().SetScale(1);
  if (animator) animator->Play("Base Layer.SafeOpen");
  if (wait <= 0) return SetImage(content, cash);
  CallAfter(this, RealSeconds(wait), [this, content, cash] { SetImage(content, cash); });
}

void Safe::SetImage(RewardType content, int cash) {
  const std::string* const pictures[] = {&spriteCashLow, &spriteCashLow, &spriteCashMid, &spriteCashHigh,
                                         &spriteTreasure};
  SetSprite(image, *pictures[static_cast<std::size_t>(content)]);
  Show(bombInit, content == RewardType::Bomb);
  Show(glow, true);
  if (!amount) return;
  amount->Object().SetActive(content != RewardType::Bomb);
  amount->SetText(cash > 0 ? "+" + Formatter::FormatNumberDetail(cash) : "");
  SpringUp(amount->Place(), 0.3f).Delay(0.1f).Play(this);
}

void Safe::HideBomb() { Show(bombInit, false); }

}  // namespace game

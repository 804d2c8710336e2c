#include "game/island/fights/PanelAttackController.h"

#include <algorithm>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/panels/GSUIWorldFollow.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islandcommands/GSUIWorldTag.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace game {

void PanelAttackController::Init(const std::vector<std::string>& arguments) {
  PanelOpponentController::Init(arguments);
  isDamaged_ = {};
  isButtonClicked_ = true;
  for (const Ref<GSUIWorldFollow>& target : targetPrefab) target->Object().SetActive(false);
  IsRevenge = !arguments.empty();
  revengeTarget_ = IsRevenge ? arguments[0] : "";
  const BotProfiles::Profile* const raider = BotProfiles::Instance().GetProfile(revengeTarget_);
  if (raider) enemyProfile->SetRival(*raider);
  CallAfter(this, RealSeconds(1), [this] { SetTargets(); });
}

void PanelAttackController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.at(0) != "DAMAGED") return PanelOpponentController::SetData(arguments);
  const auto segment = static_cast<std::size_t>(GSEvents::WholeNumber(arguments.at(1)));
  isDamaged_.at(segment) = true;
  targetPrefab.at(segment)->Object().SetActive(false);
}

void PanelAttackController::SetTargets() {
  isButtonClicked_ = false;
  const std::vector<Ref<GSUIWorldTag>> tags = All<GSUIWorldTag>();
  for (std::size_t i = 0; i < targetPrefab.size(); ++i) {
    const Ref<GSUIWorldFollow>& target = targetPrefab[i];
    const auto building =
        std::ranges::find_if(tags, [&](const Ref<GSUIWorldTag>& tag) { return tag->tag == target->tag; });
    if (building == tags.end() || isDamaged_[i]) continue;
    target->SetFollowObject((*building)->Object());
    Transform& place = target->Place();
    StopTweens(place);
    place.SetScale(0);
    place.ScaleTo(1, 0.8f).Ease(Ease::OutBack).Delay(Random::OfDecoration().Between(0.3f, 0.6f)).Play(this);
  }
}

void PanelAttackController::OnButton(int segmentIndex) {
  if (isButtonClicked_) return;
  isButtonClicked_ = true;
  for (const Ref<GSUIWorldFollow>& target : targetPrefab) {
    StopTweens(target->Place());
    target->Place().ScaleTo(0, 0.2f).Ease(Ease::OutCubic).Play(this);
  }
  HideTargets();
  if (IsRevenge) PlayerInfo::Instance().SetRevengeComplete(revengeTarget_);
  GSEvents::Tower().TriggerEvent("BASE", "ATTACK", Format("{}", segmentIndex));
}

}  // namespace game

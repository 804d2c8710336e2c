#include "game/island/fights/TimelineEntry.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void TimelineEntry::OnCreated() {
  revengeButton->Clicked.Add(this, [this] {
    revengeButton->SetInteractable(false);  // disabled until the timeline enables it again
    OnRevengeClick.Raise(title->Text());
  });
}

void TimelineEntry::SetData(const Shown& raid) {
  playerIcon->SetSprite(raid.picture);
  title->SetText(raid.title);
  description->SetText(raid.description);
  timeElapsed->SetText(raid.timeElapsed + " <sprite name=\"icons/stopwatch\">");
  SetColor(raid.type);
  newIcon->SetActive(raid.isNew);
  SetRevengeButton(raid.canRevenge);
  SetRevengeStatus(raid.isAvenged);
}

void TimelineEntry::SetColor(TimelineRaidData::RaidType type) {
  using enum TimelineRaidData::RaidType;
  if (type == RECEIVED || type == STEAL_RECEIVED) frame->SetTint(receivedAttackColor);
  if (type == RECEIVED_BLOCKED) frame->SetTint(receivedBlockedAttackColor);
}

void TimelineEntry::SetRevengeButton(bool show) {
  revengeButton->Object().SetActive(show);
  revengeButton->SetInteractable(sdk::MorvikTevla::IsRewardedVideoAvailable());
}

void TimelineEntry::SetRevengeStatus(bool avenged) {
  revenged->SetActive(avenged);
  if (avenged) SetRevengeButton(false);
}

}  // namespace game

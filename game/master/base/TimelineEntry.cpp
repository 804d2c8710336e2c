#include "game/master/base/TimelineEntry.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void TimelineEntry::OnCreated() {
  revengeButton->Clicked.Add(this, [this] {
    revengeButton->SetInteractable(false);  // until the list is filled again
    OnRevengeClick.Raise(title->Text());
  });
}

void TimelineEntry::SetData(const Shown& raid) {
  playerIcon->SetSprite(raid.picture);
  title->SetText(raid.title);
  description->SetText(raid.description);
  timeElapsed->SetText(raid.timeElapsed);
  const bool isBlocked = raid.type == TimelineRaidData::RaidType::RECEIVED_BLOCKED;
  frame->SetColor(isBlocked ? receivedBlockedAttackColor : receivedAttackColor);
  newIcon->SetActive(raid.isNew);
  revengeButton->Object().SetActive(raid.canRevenge && !raid.isAvenged);
  revenged->SetActive(raid.isAvenged);
}

}  // namespace game

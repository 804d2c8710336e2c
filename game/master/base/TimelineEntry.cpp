#include "game/master/base/TimelineEntry.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void TimelineEntry::OnCreated() {
  _revengeButton->Clicked.Add(this, [this] {
    _revengeButton->SetInteractable(false);  // until the list is filled again
    OnRevengeClick.Raise(_title->Text());
  });
}

void TimelineEntry::SetData(const Shown& raid) {
  _playerIcon->SetSprite(raid.picture);
  _title->SetText(raid.title);
  _description->SetText(raid.description);
  _timeElapsed->SetText(raid.timeElapsed);
  const bool isBlocked = raid.type == TimelineRaidData::RaidType::RECEIVED_BLOCKED;
  _frame->SetColor(isBlocked ? _receivedBlockedAttackColor : _receivedAttackColor);
  _newIcon->SetActive(raid.isNew);
  _revengeButton->Object().SetActive(raid.canRevenge && !raid.isAvenged);
  _revenged->SetActive(raid.isAvenged);
}

}  // namespace game

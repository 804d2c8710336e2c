#include "game/master/panels/RaidNotificationPopup.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void RaidNotificationPopup::OnCreated() {
  if (_frameButton) _frameButton->Clicked.Add(this, [this] { OnFrameClick.Raise(); });
}

void RaidNotificationPopup::SetData(const std::string& picture, const std::string& title,
                                    const std::string& description, float autoCloseSeconds) {
  _playerIcon->Object().SetActive(!picture.empty());
  if (!picture.empty()) _playerIcon->SetSprite(picture);
  _title->SetText(title);
  _description->SetText(description);
  _description->Object().SetActive(!description.empty());
  _flag->Object().SetActive(false);
  if (autoCloseSeconds != Stays) AutoClose(autoCloseSeconds);
}

void RaidNotificationPopup::SetRival(const BotProfiles::Profile& rival) {
  SetData(rival.Picture, rival.Username, "");
  const std::string flag = rival.Flag();
  _flag->Object().SetActive(!flag.empty());
  if (!flag.empty()) _flag->SetSprite(flag + "!");
}

void RaidNotificationPopup::AutoClose(float seconds) {
  StopTweens(this);  // the end of the raid before
  SpringUp(Place(), 0.3f, 0.6f).Play(this);
  CallAfter(this, RealSeconds(seconds), [this] {
    Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(this);
    CallAfter(this, RealSeconds(0.2), [this] { Object().SetActive(false); });
  });
}

}  // namespace game

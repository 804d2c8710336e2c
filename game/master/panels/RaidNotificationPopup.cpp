#include "game/master/panels/RaidNotificationPopup.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void RaidNotificationPopup::OnEnabled() {
  if (frameButton) frameButton->Clicked.Add(this, &RaidNotificationPopup::FrameClick);
}
void RaidNotificationPopup::OnDisabled() {
  if (frameButton) frameButton->Clicked.Remove(this, &RaidNotificationPopup::FrameClick);
}

void RaidNotificationPopup::SetData(const std::string& picture, const std::string& heading, const std::string& text,
                                    float autoCloseSeconds) {
  playerIcon->Object().SetActive(!picture.empty());
  if (!picture.empty()) playerIcon->SetSprite(picture);
  title->SetText(heading);
  description->SetText(text);
  description->Object().SetActive(!text.empty());
  flag->Object().SetActive(false);
  if (autoCloseSeconds != Stays) return AutoClose(autoCloseSeconds);
  if (!closing_.IsPlaying()) return;
  StopTweens(this);  // the end of the notice before
  Place().SetScale(1);
}

void RaidNotificationPopup::SetRival(const BotProfiles::Profile& rival) {
  SetData(rival.Picture, rival.Username, "");
  const std::string country = rival.Flag();
  flag->Object().SetActive(!country.empty());
  if (!country.empty()) flag->SetSprite(country + "!");
}

void RaidNotificationPopup::AutoClose(float seconds) {
  StopTweens(this);  // the end of the raid before
  SpringUp(Place(), 0.3f, 0.6f).Play(this);
  constexpr float shrinking = 0.2f;
  Sequence steps;
  steps.Pause(std::max(seconds - shrinking, 0.0f)).Then(Place().ScaleTo(0, shrinking).Ease(Ease::InBack));
  steps.Call([this] {
    Object().SetActive(false);
    Place().SetScale(1);
  });
  closing_ = steps.InRealTime().Play(this);
}

}  // namespace game

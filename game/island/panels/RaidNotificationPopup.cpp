/*
 * Fills a notice card and controls how long it stays. With a time, SetData lets the card spring
 * up, wait and shrink; without one, the card stays until Close or a later notice. `closing_` first
 * holds the wait and then the shrinking, so it tells at any moment whether an earlier notice is
 * about to vanish.
 */
#include "game/island/panels/RaidNotificationPopup.h"

#include <algorithm>

#include "engine/platform/ForegroundSeconds.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/tween/Tween.h"
#include "game/parts/widgets/Parts.h"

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
  Show(flag, false);
  if (autoCloseSeconds != Stays) return AutoClose(autoCloseSeconds);
  if (!closing_.IsPlaying()) return;
  StopTweens(this);  // stops the previous notice
  // The earlier notice may have been stopped halfway through its shrinking, which would leave the
  // new one too small.
  Place().SetScale(1);
}

void RaidNotificationPopup::SetRival(const BotProfiles::Profile& rival) {
  // Must come first, because SetData hides the flag.
  SetData(rival.Picture, rival.Username, "");
  const std::string country = rival.Flag();
  Show(flag, !country.empty());
  if (!country.empty()) SetSprite(flag, country + "!");
}

void RaidNotificationPopup::AutoClose(float seconds) {
  StopTweens(this);  // stops the previous notice
  SpringUp(Place(), 0.3f, 0.6f).Play(this);
  // The shrinking is part of the given time: 5 seconds are 4.8 of waiting and 0.2 of shrinking,
  // while 0.1 seconds are no waiting and 0.1 of shrinking.
  const float shrinking = std::clamp(seconds, 0.0f, 0.2f);
  closing_ = CallAfter(this, ForegroundSeconds(seconds - shrinking), [this, shrinking] { Shrink(shrinking); });
}

void RaidNotificationPopup::Close() {
  StopTweens(this);
  Shrink(0.2f);
}

void RaidNotificationPopup::Shrink(float seconds) {
  Sequence steps;
  steps.Then(Place().ScaleTo(0, seconds).Ease(Ease::InBack));
  steps.Call([this] {
    Object().SetActive(false);
    // The card is hidden by now; without this it would have size 0 when next shown.
    Place().SetScale(1);
  });
  closing_ = steps.InRealTime().Play(this);
}

}  // namespace game

/*
 * Fills the picture, flag and name from a profile and repeats this whenever the profile raises
 * Updated. Initialize may be called again for another profile, and Leave ends the subscription to
 * the previous one. The rotation towards the camera is done in each late frame while the view is
 * active.
 */
#include "game/parts/namesandphotos/PlayerProfileView.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Letters.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/namesandphotos/PlayerProfile.h"

namespace game {

void PlayerProfileView::Show(const PlayerProfile& profile) {
  if (picture) picture->SetSprite(profile.Picture);
  if (flag) flag->SetEnabled(profile.Country != nullptr);  // the object may have other content, or be hidden
  if (flag && profile.Country) flag->SetSprite(profile.Flag());
  if (name) ShowName(*name, profile.Name);
}

void PlayerProfileView::ShowName(Label& label, const std::string& written) {
  const std::string name = engine::TextBlock::Plain(written);
  engine::TextStyle smallest = label.Style();
  // Measures at the smallest size that the label may use. A smallestSize of 0 keeps the normal
  // size.
  if (smallest.smallestSize > 0) smallest.size = std::min(smallest.size, smallest.smallestSize);
  const float room = label.Area().Size().x;
  const auto fits = [&](const std::string& text) { return engine::TextBlock::Measure(text, smallest).x <= room; };
  if (smallest.wraps || room <= 0 || fits(name)) return label.SetText(name);

  std::string start, shown;
  // If "Alex…" fits and "Alexa…" does not, the result is "Alex…". The first letter is kept even if
  // it does not fit.
  for (const std::string& letter : base::SplitLetters(name)) {
    start += letter;
    if (!shown.empty() && !fits(start + "…")) break;
    shown = start + "…";
  }
  label.SetText(shown);
}

void PlayerProfileView::Initialize(std::shared_ptr<PlayerProfile> profile, Ref<engine::Camera> camera) {
  base::Given(profile, "profile");
  // Must run before profile_ is replaced, because updates_ belongs to the old profile.
  Leave();
  profile_ = std::move(profile);
  camera_ = camera;
  updates_ = profile_->Updated.Add(this, &PlayerProfileView::Show);
  Show(*profile_);
}

void PlayerProfileView::Leave() {
  if (profile_) profile_->Updated.Remove(updates_);
}

void PlayerProfileView::OnLateFrame() {
  if (!isActive_ || !camera_) return;
  Place().SetRotation(Rotation::Looking(camera_->Place().Position() - Place().Position()));
}

}  // namespace game

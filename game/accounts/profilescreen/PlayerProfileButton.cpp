/*
 * Opens the profile popup on a click, and hides the button through its Group as long as
 * PlayerProfileStats::Enabled() is false. The visibility is worked out at each enabling and again
 * whenever RemoteConfigsLoader reports that it has initialized.
 */
#include "game/accounts/profilescreen/PlayerProfileButton.h"

#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "game/accounts/profilescreen/PlayerProfileStats.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/parts/popups/GamePopupRequests.h"

namespace game {

void PlayerProfileButton::OnCreated() {
  group_ = Get<Group>();
  button->Clicked.Add(this, [] { GamePopupRequests::Show(GamePopupRequests::PlayerProfile); });
}

void PlayerProfileButton::OnEnabled() {
  RemoteConfigsLoader::OnInitialized.Add(this, &PlayerProfileButton::RefreshVisibility);
  // The event may have been raised while this was disabled and not listening, so the present value
  // is read once here.
  RefreshVisibility();
}
void PlayerProfileButton::OnDisabled() {
  RemoteConfigsLoader::OnInitialized.Remove(this, &PlayerProfileButton::RefreshVisibility);
}

void PlayerProfileButton::RefreshVisibility() {
  const bool enabled = PlayerProfileStats::Enabled();
  group_->SetAlpha(enabled ? 1 : 0);
  group_->SetInteractable(enabled);
  group_->SetBlocksTouches(enabled);
}

}  // namespace game

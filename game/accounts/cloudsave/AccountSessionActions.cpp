#include "game/accounts/cloudsave/AccountSessionActions.h"

#include "base/Errors.h"
#include "base/Log.h"
#include "game/accounts/cloudsave/CloudSaveSync.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/NakamaGate.h"
#include "game/accounts/linkanddelete/AccountMergePrompt.h"
#include "game/accounts/linkanddelete/AccountSignOut.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/common/Game.h"
#include "game/parts/popups/PopupHandle.h"
#include "game/parts/popups/PopupManager.h"
#include "game/save/players/DevicePlayers.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "server/core/INakamaApiService.h"

namespace game {

bool AccountSessionActions::CanSignOut() { return AccountSignOut::CanSignOut(); }

// Restarts the game for the next player as soon as no popup blocks the screen, even in the middle of a run: the run
// belongs to the player who has left. The profile must be closed first: it says that the player is signed out, and
// another player may sign in there at once.
static base::SharedTask<> BeginAnew() {
  const auto isWanted = [] { return DevicePlayers::IsChangeRequested() && !NakamaGate::HasLinkedAccount(); };
  const auto isBusy = [] {
    const Ref<PopupManager> popups = PopupManager::Instance();
    return popups && popups->IsBlocking();
  };
  while (isWanted() && isBusy()) co_await base::Delay(100);
  if (isWanted()) GameReboot::Run(RestartReason::ProgressRestored);
}

base::SharedTask<SignOutOutcome> AccountSessionActions::SignOutAsync() {
  if (!CanSignOut()) co_return SignOutOutcome::NotAvailable;
  if (!co_await CloudSaveSync::PushAllAsync()) co_return SignOutOutcome::PushFailed;
  switch (co_await AccountSignOut::SignOutAsync()) {
    case AccountSignOutOutcome::SignedOut:
      CloudSaveSync::OnSignedOut();
      if (DevicePlayers::RequestResident()) sdk::Forget(BeginAnew());
      co_return SignOutOutcome::SignedOut;
    case AccountSignOutOutcome::NotAvailable:
      co_return SignOutOutcome::NotAvailable;
    case AccountSignOutOutcome::Failed:
      break;
  }
  co_return SignOutOutcome::SignOutFailed;
}

base::SharedTask<> AccountSessionActions::ReturnToResidentAsync() {
  if (!DevicePlayers::RequestResident()) co_return;
  while (GameReboot::WouldInterrupt()) co_await base::Delay(100);
  co_await BeginAnew();
}

base::SharedTask<> AccountSessionActions::TellOfEndedAccountAsync() {
  const bool isResidentNext = DevicePlayers::IsResidentAway() && DevicePlayers::RequestResident();
  co_await AccountMergePrompt::AwaitHome();
  if (NakamaGate::HasLinkedAccount()) co_return;  // the player has signed in again meanwhile
  const std::shared_ptr<PopupHandle> profile = PlayerProfileAccountSection::TellOfSignOut();
  while (profile && !profile->IsCompleted()) co_await base::Delay(100);
  if (isResidentNext) co_await BeginAnew();
}

base::SharedTask<bool> AccountSessionActions::LeaveStrangersAccountAsync() {
  if (co_await AccountSignOut::SignOutAsync() != AccountSignOutOutcome::SignedOut) co_return false;
  CloudSaveSync::OnSignedOut();
  DevicePlayers::StayResident();
  co_return true;
}

base::SharedTask<> AccountSessionActions::LeaveBorrowersAccountAsync() {
  if (co_await AccountSignOut::SignOutAsync() != AccountSignOutOutcome::SignedOut) co_return;
  CloudSaveSync::OnSignedOut();
  sdk::Forget(TellOfEndedAccountAsync());
  co_await StartGuestSession();
}

base::SharedTask<> AccountSessionActions::StartGuestSession() {
  constexpr std::int64_t patienceMs = 10000;
  const auto api = sdk::MorvikTevlaServices::TryGet<server::INakamaApiService>();
  if (!api || api->IsUserAuthenticated()) co_return;
  const base::SharedTask<> signingIn = sdk::InvokeAsync([api] { return api->StartAuthentificationForDevice(); });
  signingIn.WhenEnded([signingIn] {
    if (signingIn.HasFailed())
      base::LogError("Accounts: the sign-in as a guest failed: {}", base::Describe(signingIn.Failure()));
  });
  co_await base::EndsWithin(signingIn, patienceMs);  // after that, the sign-in goes on while the player plays
}

}  // namespace game

#pragma once
#include <optional>
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"
#include "server/core/ExtensionSlot.h"
#include "server/core/session/NakamaLoginType.h"

// Types for a change of the account on the device's platform: another person may sign in to the phone, while the
// player's account in the game stays the same.
namespace server {

enum class PlatformAccountStatus { Unknown = 0, NotLinked = 1, NoStoredId = 2, Unchanged = 3, Changed = 4 };
const base::EnumNames& NamesOf(PlatformAccountStatus);

struct PlatformAccountCheck {
  NakamaLoginType LoginType = NakamaLoginType::GoogleSignIn;
  PlatformAccountStatus Status = PlatformAccountStatus::Unknown;
  std::string NakamaUserId = {}, StoredPlatformUserId = {}, CurrentPlatformUserId = {};
  bool IsChanged() const { return Status == PlatformAccountStatus::Changed; }
};

enum class PlatformAccountChangeDecision { KeepCurrentAccount = 0, SwitchToPlatformAccount = 1, Defer = 2 };
const base::EnumNames& NamesOf(PlatformAccountChangeDecision);

// Implemented by the game: decides whether the player switches to the account of a new platform account. Main thread.
class IPlatformAccountChangeResolver {
 public:
  virtual ~IPlatformAccountChangeResolver() = default;
  virtual base::SharedTask<PlatformAccountChangeDecision> ResolveAsync(PlatformAccountCheck change,
                                                                       base::CancellationToken token) = 0;
};
using PlatformAccountChangeResolverRegistry = ExtensionSlot<IPlatformAccountChangeResolver>;

enum class PlatformAccountSwitchStatus {
  Switched = 0,
  NotChanged = 1,
  PlatformAccountChangedAgain = 2,
  AuthenticationFailed = 3,
  SessionChanged = 4,
  RecordCorrected = 5,
  DeviceUnlinkFailed = 6,
  AccountCallInProgress = 7,
};
const base::EnumNames& NamesOf(PlatformAccountSwitchStatus);

struct PlatformAccountSwitchResult {
  PlatformAccountSwitchStatus Status = PlatformAccountSwitchStatus::NotChanged;
  NakamaLoginType LoginType = NakamaLoginType::GoogleSignIn;
  std::string PreviousUserId = {}, NewUserId = {};
  bool UnsyncedDataDiscarded = false;
  bool DeviceRelinked = false;  // this device is linked to the new account
  std::string Error = {};
  // After a failed switch: this device may no longer be linked to the previous account.
  bool DeviceLinkLost = false;
  bool IsSwitched() const { return Status == PlatformAccountSwitchStatus::Switched; }
};

// The result of moving an account from one of Google's two logins to the other.
enum class GoogleMigrationStatus {
  NotNeeded = 0,
  Migrated = 1,
  Failed = 2,
  Deferred = 3,
  RefusedPlatformAccountSwitch = 4
};
const base::EnumNames& NamesOf(GoogleMigrationStatus);
enum class GoogleMigrationTrigger { Automatic = 0, Manual = 1 };

struct GoogleMigrationResult {
  GoogleMigrationStatus Status = GoogleMigrationStatus::NotNeeded;
  std::optional<NakamaLoginType> From = {};
  NakamaLoginType To = NakamaLoginType::GoogleSignIn;
  bool AccountChanged = false;
  bool GoogleLinkRemoved = false;  // the old link was removed before the move failed
  using Provider = std::optional<NakamaLoginType>;
  static GoogleMigrationResult NotNeeded(Provider from, NakamaLoginType to) {
    return {GoogleMigrationStatus::NotNeeded, from, to};
  }
  static GoogleMigrationResult Migrated(NakamaLoginType from, NakamaLoginType to, bool accountChanged) {
    return {GoogleMigrationStatus::Migrated, from, to, accountChanged};
  }
  static GoogleMigrationResult Failed(Provider from, NakamaLoginType to) {
    return {GoogleMigrationStatus::Failed, from, to};
  }
  static GoogleMigrationResult FailedAfterUnlink(NakamaLoginType from, NakamaLoginType to) {
    return {GoogleMigrationStatus::Failed, from, to, false, true};
  }
  static GoogleMigrationResult Deferred(NakamaLoginType from, NakamaLoginType to) {
    return {GoogleMigrationStatus::Deferred, from, to};
  }
  static GoogleMigrationResult RefusedPlatformAccountSwitch(Provider from, NakamaLoginType to) {
    return {GoogleMigrationStatus::RefusedPlatformAccountSwitch, from, to};
  }

  bool DidMigrate() const { return Status == GoogleMigrationStatus::Migrated; }
  bool LeavesAutoMigrationToRetry() const {
    return Status == GoogleMigrationStatus::Failed || Status == GoogleMigrationStatus::RefusedPlatformAccountSwitch;
  }
};

}  // namespace server

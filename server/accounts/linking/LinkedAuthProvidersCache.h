#pragma once
#include <string>
#include <vector>

#include "server/core/session/Account.h"
#include "server/core/session/NakamaLoginType.h"
#include "server/storage/StorageObject.h"

namespace server {

// By which logins the player's account can be reached, as far as this device knows. The server only tells groups: that
// there is a Google link, not through which of Google's two logins it was made. LinkedProvidersService looks after it.
class LinkedAuthProvidersCache : public StorageObject<LinkedAuthProvidersCache> {
 public:
  std::vector<std::string> KnownProviders;  // names of login types
  std::vector<std::string> LinkedGroups;    // names of groups; other releases may know more of both
  std::string LastGoogleId;                 // of the account, when it was seen last
  bool GoogleReconcileCompleted = false;    // there is no Google link, here or on the server
  static const base::Record& Fields();

  static constexpr AuthIdentityGroup AllIdentityGroups[] = {AuthIdentityGroup::Google, AuthIdentityGroup::Apple,
                                                            AuthIdentityGroup::GameCenter, AuthIdentityGroup::Email};
  static std::vector<NakamaLoginType> ProvidersInGroup(AuthIdentityGroup group);

  // Each answers whether it changed anything.
  bool Add(NakamaLoginType loginType);
  bool RemoveGroup(AuthIdentityGroup group);
  bool UpdateGoogleIdTracking(const Account& account, bool& hasOther);  // another one than last time
  // Takes over what the server tells, and adds the groups that have gone.
  bool Reconcile(const Account& account, std::vector<AuthIdentityGroup>& removed);

  LinkedProvidersSnapshot BuildSnapshot() const;
  void OnLoaded() override { NormalizeProviderNames(); }

  // ---- for callers outside this game ----
  bool NormalizeProviderNames();  // earlier releases had others
};

}  // namespace server

#pragma once
#include <string>
#include <vector>

#include "server/core/session/Account.h"
#include "server/core/session/NakamaLoginType.h"
#include "server/storage/StorageObject.h"

namespace server {

// The logins that lead to the player's account, as far as this device knows. The server only tells groups: that there
// is a Google link, but not whether it was made through Play Games or Google Sign-In. LinkedProvidersService keeps it
// up to date.
class LinkedAuthProvidersCache : public StorageObject<LinkedAuthProvidersCache> {
 public:
  std::vector<std::string> KnownProviders;  // names of login types, some maybe of other releases
  std::vector<std::string> LinkedGroups;    // names of groups, some maybe of other releases
  std::string LastGoogleId;                 // the account's Google id when it was last read
  bool GoogleReconcileCompleted = false;    // true: the server has confirmed that the account has no Google link
  static const base::Record& Fields();

  static constexpr AuthIdentityGroup AllIdentityGroups[] = {AuthIdentityGroup::Google, AuthIdentityGroup::Apple,
                                                            AuthIdentityGroup::GameCenter, AuthIdentityGroup::Email};
  static std::vector<NakamaLoginType> ProvidersInGroup(AuthIdentityGroup group);

  // These return true if they have changed anything.
  bool Add(NakamaLoginType loginType);
  bool RemoveGroup(AuthIdentityGroup group);
  bool UpdateGoogleIdTracking(const Account& account, bool& hasOther);  // `hasOther`: another Google id than last time
  // Takes over what the server tells. Adds to `removed` the groups that are not linked, if this was not known before.
  bool Reconcile(const Account& account, std::vector<AuthIdentityGroup>& removed);

  LinkedProvidersSnapshot BuildSnapshot() const;
  void OnLoaded() override { NormalizeProviderNames(); }
  bool NormalizeProviderNames();  // earlier releases used other names
};

}  // namespace server

#include "server/accounts/linking/LinkedAuthProvidersCache.h"

#include <algorithm>

#include "server/auth/NakamaAuthProviderManager.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
using Group = AuthIdentityGroup;
using Mapping = NakamaAuthProviderMapping;
RECORD_FIELDS(LinkedAuthProvidersCache, KnownProviders, LinkedGroups, LastGoogleId, GoogleReconcileCompleted)

template <class T>
static bool AddOnce(std::vector<T>& list, const T& value) {
  if (std::ranges::find(list, value) != list.end()) return false;
  list.push_back(value);
  return true;
}

std::vector<NakamaLoginType> LinkedAuthProvidersCache::ProvidersInGroup(Group group) {
  std::vector<NakamaLoginType> providers;
  std::ranges::copy_if(AllLoginTypes, std::back_inserter(providers),
                       [&](NakamaLoginType loginType) { return Mapping::ToIdentityGroup(loginType) == group; });
  return providers;
}

bool LinkedAuthProvidersCache::Add(NakamaLoginType loginType) {
  const auto group = Mapping::ToIdentityGroup(loginType);
  if (!group) return false;
  const bool isNewProvider = AddOnce(KnownProviders, NakamaLoginTypeNames::ToName(loginType));
  const bool isNewGroup = AddOnce(LinkedGroups, base::NameOf(*group));
  const bool isFlagCleared = *group == Group::Google && std::exchange(GoogleReconcileCompleted, false);
  return isNewProvider || isNewGroup || isFlagCleared;
}

bool LinkedAuthProvidersCache::RemoveGroup(Group group) {
  const std::size_t removed =
      std::erase(LinkedGroups, base::NameOf(group)) + std::erase_if(KnownProviders, [&](const auto& name) {
        const auto loginType = NakamaLoginTypeNames::TryParse(name);
        return loginType && Mapping::ToIdentityGroup(*loginType) == group;
      });
  const bool isFlagSet = group == Group::Google && !std::exchange(GoogleReconcileCompleted, true);
  return removed > 0 || isFlagSet;
}

bool LinkedAuthProvidersCache::UpdateGoogleIdTracking(const Account& account, bool& hasOther) {
  const std::string googleId = account.User ? account.User->GoogleId : "";
  hasOther = googleId != LastGoogleId && !googleId.empty() && !LastGoogleId.empty();
  if (googleId == LastGoogleId) return false;
  if (hasOther) {
    NakamaLogger::Linking().WarnTag(
        "LinkedProvidersService",
        "Google account changed (google_id differs from last known); the player may have switched Google account "
        "between providers (e.g. Google Play Games vs Google Sign-In).");
  }
  LastGoogleId = googleId;
  return true;
}

bool LinkedAuthProvidersCache::Reconcile(const Account& account, std::vector<Group>& removed) {
  bool hasChanged = false;
  for (const Group group : AllIdentityGroups) {
    if (Mapping::IsGroupLinkedOnServer(group, account)) {
      hasChanged |= AddOnce(LinkedGroups, base::NameOf(group));
      if (group == Group::Google) hasChanged |= std::exchange(GoogleReconcileCompleted, false);
    } else if (RemoveGroup(group)) {
      hasChanged = true;
      removed.push_back(group);
    }
  }
  return hasChanged;
}

LinkedProvidersSnapshot LinkedAuthProvidersCache::BuildSnapshot() const {
  std::vector<NakamaLoginType> providers;
  std::vector<Group> groups;
  for (const Group group : AllIdentityGroups) {
    if (std::ranges::find(LinkedGroups, base::NameOf(group)) != LinkedGroups.end()) {
      groups.push_back(group);
    }
  }
  for (const std::string& name : KnownProviders) {
    if (const auto loginType = NakamaLoginTypeNames::TryParse(name)) providers.push_back(*loginType);
  }
  return LinkedProvidersSnapshot(providers, groups);
}

bool LinkedAuthProvidersCache::NormalizeProviderNames() {
  if (std::ranges::none_of(KnownProviders, NakamaLoginTypeNames::IsLegacyName)) return false;
  std::vector<std::string> names;
  for (const std::string& name : KnownProviders) {
    const auto loginType = NakamaLoginTypeNames::TryParse(name);
    AddOnce(names, loginType ? NakamaLoginTypeNames::ToName(*loginType) : name);
  }
  return std::exchange(KnownProviders, names) != names;
}

}  // namespace server

/*
 * Turns cached entries into the versions sent with a fetch, folds the answer back into them, and
 * compares two snapshots by key. The functions leave their inputs unchanged and keep no state
 * between calls.
 */
#include "server/offers/remoteconfig/RemoteConfigMerge.h"

#include "server/offers/remoteconfig/RemoteConfigLogger.h"

namespace server {

std::map<std::string, std::string> RemoteConfigMerge::KnownVersions(const RemoteConfigCacheEntries& cached) {
  std::map<std::string, std::string> versions;
  for (const auto& [key, entry] : cached) versions[key] = entry.Version;
  return versions;
}

RemoteConfigCacheEntries RemoteConfigMerge::Apply(const RemoteConfigCacheEntries& cached,
                                                  const std::map<std::string, RemoteConfigServerEntry>& served) {
  RemoteConfigCacheEntries entries;
  // Goes through the served keys, so a cached key that the server no longer lists disappears:
  // cached a, b and served b, c can give b and c, but not a.
  for (const auto& [key, entry] : served) {
    const auto known = cached.find(key);
    if (entry.Value) {
      entries[key] = {entry.Version, *entry.Value};
    } else if (known != cached.end()) {
      // Keeps the cached version with the cached document, not the served version, so that the two
      // still belong together.
      entries.insert(*known);
    } else {
      RemoteConfigLog().Warn(
          "Remote config '{}' came back without a value but is not cached; skipping it until the next refresh.", key);
    }
  }
  return entries;
}

RemoteConfigSnapshot RemoteConfigMerge::ToSnapshot(const RemoteConfigCacheEntries& entries) {
  std::map<std::string, RemoteConfigValue> configs;
  for (const auto& [key, entry] : entries) configs[key] = {key, entry.Version, entry.Json};
  return std::make_shared<const std::map<std::string, RemoteConfigValue>>(std::move(configs));
}

RemoteConfigUpdate RemoteConfigMerge::Diff(RemoteConfigUpdateSource source, const RemoteConfigSnapshot& before,
                                           const RemoteConfigSnapshot& now) {
  // Both snapshots must be non-null. Before a:1, b:1 and now b:2, c:1 give the changed keys b, c
  // and the removed key a.
  RemoteConfigUpdate update{source, {}, {}, now};
  for (const auto& [key, value] : *now) {
    const auto old = before->find(key);
    if (old == before->end() || old->second.Version != value.Version) update.ChangedKeys.push_back(key);
  }
  for (const auto& [key, value] : *before) {
    if (!now->contains(key)) update.RemovedKeys.push_back(key);
  }
  return update;
}

}  // namespace server

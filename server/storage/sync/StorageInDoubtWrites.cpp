#include "server/storage/sync/StorageInDoubtWrites.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Time.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageAncestorHash.h"

namespace server {
RECORD_FIELDS(StorageInDoubtWrites::Attempt, Sequence, Hashes)
using Lock = std::lock_guard<std::recursive_mutex>;
constexpr double latePatienceSeconds = 600;

std::map<std::string, StorageInDoubtWrites::Attempt>& StorageInDoubtWrites::Attempts() {
  if (attempts_) return *attempts_;
  attempts_.emplace();
  std::string text;
  try {
    text = files_.ReadInDoubtWrites();
  } catch (...) {
    CloudStorageLogger::Service().Exception(std::current_exception(), "Failed to read in-doubt storage writes");
  }
  if (!text.empty() && text != "null" && !base::FromJsonValue(text, *attempts_)) {
    const auto error = std::make_exception_ptr(base::InvalidData("The journal does not have the expected format."));
    CloudStorageLogger::Service().Exception(error, "Failed to parse in-doubt storage writes");
    attempts_->clear();
  }
  if (std::erase_if(*attempts_, [&](const auto& one) { return !types_.IsSynced(one.first); }) > 0) Persist();
  return *attempts_;
}

void StorageInDoubtWrites::Persist() {
  try {
    files_.WriteInDoubtWrites(attempts_->empty() ? "" : base::JsonOf(*attempts_));
  } catch (...) {
    CloudStorageLogger::Service().Exception(std::current_exception(), "Failed to persist in-doubt storage writes");
  }
}

void StorageInDoubtWrites::Load() {
  const Lock lock(mutex_);
  Attempts();
}

int StorageInDoubtWrites::Generation() const {
  const Lock lock(mutex_);
  return generation_;
}

StorageInDoubtWrites::Rows StorageInDoubtWrites::Record(int generation, const Rows& rows) {
  constexpr std::size_t mostHashes = 8;
  const Lock lock(mutex_);
  Rows added;
  bool isChanged = false;
  if (generation != generation_) return added;
  for (const SyncedStorageObject& row : rows) {
    if (!types_.IsSynced(row.Key) || row.Data.empty()) continue;
    Attempt& attempt = Attempts()[row.Key];
    const std::int64_t lowest = attempt.Hashes.empty() ? row.Sequence : std::min(attempt.Sequence, row.Sequence);
    isChanged |= std::exchange(attempt.Sequence, lowest) != lowest;
    const std::string hash = StorageAncestorHash::Compute(row.Data);
    if (std::ranges::find(attempt.Hashes, hash) != attempt.Hashes.end()) continue;
    // Drops the middle entries: the server has a version from before the connection was lost, or from after it came
    // back.
    if (attempt.Hashes.size() >= mostHashes) attempt.Hashes.erase(attempt.Hashes.begin() + mostHashes / 2);
    attempt.Hashes.push_back(hash);
    added.push_back(row);
  }
  if (isChanged || !added.empty()) Persist();
  return added;
}

void StorageInDoubtWrites::Withdraw(const Rows& rows) {
  if (rows.empty()) return;
  const Lock lock(mutex_);
  for (const SyncedStorageObject& row : rows) {
    const auto attempt = Attempts().find(row.Key);
    if (attempt == Attempts().end()) continue;
    std::erase(attempt->second.Hashes, StorageAncestorHash::Compute(row.Data));
    if (attempt->second.Hashes.empty()) Attempts().erase(attempt);
  }
  Persist();
}

std::string StorageInDoubtWrites::MatchOwnWrite(const std::string& key, IStorageObject& remote,
                                                std::string* remoteHash) {
  std::vector<std::string> hashes;
  {
    const Lock lock(mutex_);
    const auto found = Attempts().find(key);
    // Another device may have taken over this version, and uploaded it with a higher number.
    if (found != Attempts().end() && found->second.Sequence <= remote.Sequence()) hashes = found->second.Hashes;
    const auto late = late_.find(key);
    if (late != late_.end() && base::Uptime() < late->second.until) {
      hashes.insert(hashes.end(), late->second.hashes.begin(), late->second.hashes.end());
    }
  }
  if (hashes.empty()) return "";
  const std::string hash = StorageAncestorHash::Compute(remote);
  if (remoteHash) *remoteHash = hash;
  return std::ranges::find(hashes, hash) == hashes.end() ? "" : hash;
}

bool StorageInDoubtWrites::Contains(const std::string& key) {
  const Lock lock(mutex_);
  return Attempts().contains(key);
}
bool StorageInDoubtWrites::MayArrive(const std::string& key) {
  const Lock lock(mutex_);
  if (Attempts().contains(key)) return true;
  const auto late = late_.find(key);
  return late != late_.end() && !late->second.isPassed && base::Uptime() < late->second.until;
}
void StorageInDoubtWrites::Suspect(const std::string& key) {
  const Lock lock(mutex_);
  Late& late = late_[key];
  late.until = base::Uptime() + latePatienceSeconds;
  late.isPassed = false;
}
void StorageInDoubtWrites::Clear(const std::string& key) {
  const Lock lock(mutex_);
  const auto found = Attempts().find(key);
  if (found == Attempts().end()) return;
  late_[key] = {found->second.Hashes, base::Uptime() + latePatienceSeconds};
  Attempts().erase(found);
  Persist();
}
void StorageInDoubtWrites::Confirm(const SyncedStorageObject& row, bool isUpload) {
  Clear(row.Key);
  if (isUpload) ForgetLate(row.Key);
  const Lock lock(mutex_);
  const auto late = late_.find(row.Key);
  if (late == late_.end()) return;
  std::erase(late->second.hashes, StorageAncestorHash::Compute(row.Data));
  late->second.isPassed = true;
}
void StorageInDoubtWrites::ForgetLate(const std::string& key) {
  const Lock lock(mutex_);
  const auto late = late_.find(key);
  if (late != late_.end()) late->second.hashes.clear();
}

void StorageInDoubtWrites::ForgetAll() {
  const Lock lock(mutex_);
  ++generation_;
  attempts_.emplace();
  late_.clear();
  Persist();
}

}  // namespace server

#include "server/storage/StorageAncestorHash.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/Letters.h"
#include "sdk/core/TextExtensions.h"
#include "server/storage/StorageObjectNotes.h"

namespace server {
ENUM_NAMES(StorageConflictClassification, Unknown, ContentIdentical, AncestorFastForward, RemoteUnchangedSinceAncestor,
           RealConflict)
using Json = nlohmann::ordered_json;

static void WriteCanonical(const Json& json, std::string& text) {
  if (json.is_object()) {
    std::vector<Json::const_iterator> members;
    for (auto member = json.begin(); member != json.end(); ++member) members.push_back(member);
    std::ranges::sort(members, base::IsBeforeInUtf16,
                      [](const auto& member) -> const std::string& { return member.key(); });
    text += '{';
    for (const auto& member : members) {
      if (text.back() != '{') text += ',';
      text += Json(member.key()).dump() + ':';
      WriteCanonical(*member, text);
    }
    text += '}';
  } else if (json.is_array()) {
    text += '[';
    for (std::size_t i = 0; i < json.size(); ++i) {
      if (i > 0) text += ',';
      WriteCanonical(json[i], text);
    }
    text += ']';
  } else if (json.is_number_float() && json == 0.0) {
    text += "0.0";  // the server returns -0.0 without its sign
  } else {
    text += json.dump();
  }
}

std::string StorageAncestorHash::CanonicalText(const std::string& remote) {
  std::string canonical;
  if (!remote.empty()) WriteCanonical(Json::parse(remote), canonical);
  return canonical;
}

std::string StorageAncestorHash::ComputeJsonHash(const std::string& text) {
  return text.empty() ? "" : sdk::ToSha1(text);
}

std::string StorageAncestorHash::Compute(const std::string& remote) { return ComputeJsonHash(CanonicalText(remote)); }

std::string StorageAncestorHash::Compute(IStorageObject& object) {
  return Compute(SyncedStorageSerializer::Serialize(object).Remote);
}

bool StorageAncestorHash::HasAgreed(IStorageObject& object) {
  const std::lock_guard lock(object.Content());
  return !object.AncestorHash.empty();
}

void StorageAncestorHash::Agree(IStorageObject& object, const std::string& hash) {
  object.AncestorHash = hash;
  object.AncestorSequence = 0;
  object.Notes().AncestorOverrideHash.clear();
}

bool StorageAncestorHash::KnowsServer(IStorageObject& object) { return object.Sequence() > 1 || HasAgreed(object); }

bool StorageAncestorHash::LocalUnchanged(IStorageObject& object) {
  const std::lock_guard lock(object.Content());
  return !object.AncestorHash.empty() && object.AncestorHash == Compute(object);
}

std::int64_t StorageAncestorHash::AgreedSequence(const IStorageObject& object) {
  const std::lock_guard lock(object.Content());
  return object.AncestorSequence > 0 ? object.AncestorSequence : object.Sequence() - 1;
}

StorageConflictClassification StorageConflictClassifier::Classify(IStorageObject& local, IStorageObject& remote,
                                                                  const std::string& ownWriteHash,
                                                                  const std::string& remoteHash) {
  using enum StorageConflictClassification;
  const std::lock_guard lock(local.Content());
  const std::string mine = StorageAncestorHash::Compute(local);
  const std::string theirs = remoteHash.empty() ? StorageAncestorHash::Compute(remote) : remoteHash;
  const std::string& agreed = ownWriteHash.empty() ? local.AncestorHash : ownWriteHash;
  const std::string& overridden = local.Notes().AncestorOverrideHash;
  if (mine == theirs) return ContentIdentical;
  if (agreed.empty()) return RealConflict;
  if (overridden == theirs) return RemoteUnchangedSinceAncestor;
  if (agreed == mine) return AncestorFastForward;
  if (agreed == theirs) return RemoteUnchangedSinceAncestor;
  // A change that the server has requested is not a change by this device.
  return overridden == mine ? AncestorFastForward : RealConflict;
}

bool StorageConflictClassifier::IsFastForwardable(StorageConflictClassification classification) {
  using enum StorageConflictClassification;
  return classification == ContentIdentical || classification == AncestorFastForward;
}

std::optional<std::string> StorageConflictClassifier::TryGetTrackingReason(
    StorageConflictClassification classification) {
  using enum StorageConflictClassification;
  if (classification == Unknown || classification == RealConflict) return {};
  return base::NameOf(classification);
}

bool StorageConflictClassifier::IsOwnLateCommit(const std::string& ownWriteHash,
                                                StorageConflictClassification classification) {
  return !ownWriteHash.empty() && classification == StorageConflictClassification::RemoteUnchangedSinceAncestor;
}

}  // namespace server

#include "server/storage/sync/ConflictResolver.h"

#include "base/Text.h"

namespace server {
ENUM_NAMES(ConflictResolution, UseLocal, UseRemote, UseMerged)

std::string ConflictDecision::ToString() const {
  if (!isSet_) return "Unset";
  std::string text = base::NameOf(Resolution);
  if (Resolution == ConflictResolution::UseMerged) {
    const IStorageObject* merged = MergedObject.get();
    text += "(" + (merged ? base::TypeName(typeid(*merged)) : "null") + ")";
  }
  return text + (AbortsDelete ? "+AbortDelete" : "");
}

IConflictResolver::Decisions DefaultConflictResolvers::AnswerRealConflicts(
    const IConflictResolver::Conflicts& conflicts, ConflictResolution resolution) {
  IConflictResolver::Decisions decisions;
  for (const ConflictInfo& conflict : conflicts) {
    if (!conflict.IsAutoResolved()) decisions.insert_or_assign(conflict.Key, resolution);
  }
  return decisions;
}

}  // namespace server

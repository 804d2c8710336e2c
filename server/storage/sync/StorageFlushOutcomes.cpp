#include "server/storage/sync/StorageFlushOutcomes.h"

#include "server/storage/StorageObjectNotes.h"

namespace server {
using enum FlushKeyOutcome;

bool StorageFlushOutcomes::IsSuccessful(FlushStatus status) {
  return status <= FlushStatus::SuccessAfterSync || status == FlushStatus::Skipped;
}

StorageFlushOutcomes::Outcomes StorageFlushOutcomes::Combine(Outcomes first, const Outcomes& second) {
  for (const auto& [key, outcome] : second) first[key] = outcome;
  return first;
}

void StorageFlushOutcomes::BeginAttempt() {
  if (++attempts_ == 2) first_ = last_;
  last_ = {};
}
void StorageFlushOutcomes::Record(const std::string& key, FlushKeyOutcome outcome) { last_.outcomes[key] = outcome; }
void StorageFlushOutcomes::SetPushed(const std::vector<std::string>& keys) {
  last_.pushed = {keys.begin(), keys.end()};
}

static FlushKeyOutcome OutcomeOf(FlushStatus upload) {
  switch (upload) {
    case FlushStatus::Success:
    case FlushStatus::SuccessAfterSync:
      return SavedToServer;
    case FlushStatus::LocalSavedRemoteFailed:
      return SavedLocallyUploadPending;
    case FlushStatus::SequenceOutOfOrder:
      return RejectedSequenceOutOfOrder;
    default:
      return Unspecified;
  }
}

StorageFlushOutcomes::Outcomes StorageFlushOutcomes::Finish(FlushStatus status, int adoptionsAtStart) {
  for (const std::string& key : last_.pushed) last_.outcomes[key] = OutcomeOf(status);
  const Attempt& first = attempts_ > 1 ? first_ : last_;
  Outcomes all;
  for (const auto& [key, object] : requested_) {
    const auto before = first.outcomes.find(key);
    const bool hadNoNews = before != first.outcomes.end() && before->second == Unchanged && !first.pushed.contains(key);
    const auto outcome = last_.outcomes.find(key);
    if (object->Notes().Adoption > adoptionsAtStart && !hadNoNews) {
      all[key] = ServerCopyAdopted;
    } else if (outcome != last_.outcomes.end()) {
      all[key] = outcome->second;
    } else {
      // An object that has received the server's content is not part of later attempts.
      all[key] = hadNoNews ? Unchanged : Unspecified;
    }
  }
  return all;
}

}  // namespace server

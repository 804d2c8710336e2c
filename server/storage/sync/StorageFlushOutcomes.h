#pragma once
#include <set>
#include <vector>

#include "server/storage/FlushResult.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// What came of each key of one flush, which may need several tries: the last one counts.
class StorageFlushOutcomes {
 public:
  using Outcomes = std::map<std::string, FlushKeyOutcome>;  // by storage key
  struct Requested {
    std::string key;
    StorageObjectRef object;
  };
  explicit StorageFlushOutcomes(std::vector<Requested> requested) : requested_(std::move(requested)) {}

  static bool IsSuccessful(FlushStatus status);
  static Outcomes Combine(Outcomes first, const Outcomes& second);  // the second one wins

  void BeginAttempt();
  void Record(const std::string& key, FlushKeyOutcome outcome);
  void SetPushed(const std::vector<std::string>& keys);  // these are sent: their outcome is that of the upload
  Outcomes Finish(FlushStatus status, int adoptionsAtStart);

 private:
  struct Attempt {
    Outcomes outcomes;
    std::set<std::string> pushed;
  };
  std::vector<Requested> requested_;
  Attempt first_, last_;
  int attempts_ = 0;
};

}  // namespace server

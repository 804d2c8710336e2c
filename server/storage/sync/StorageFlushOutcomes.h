#pragma once
#include <set>
#include <vector>

#include "server/storage/FlushResult.h"
#include "server/storage/SyncedStorageSerializer.h"

namespace server {

// The outcome for each key of a flush. If a flush needs several attempts, the last one counts.
class StorageFlushOutcomes {
 public:
  using Outcomes = std::map<std::string, FlushKeyOutcome>;  // by storage key
  struct Requested {
    std::string key;
    StorageObjectRef object;
  };
  explicit StorageFlushOutcomes(std::vector<Requested> requested) : requested_(std::move(requested)) {}

  static bool IsSuccessful(FlushStatus status);
  static Outcomes Combine(Outcomes first, const Outcomes& second);  // entries of `second` override those of `first`

  void BeginAttempt();
  void Record(const std::string& key, FlushKeyOutcome outcome);
  // Call for keys that get uploaded: their outcome is that of the upload.
  void SetPushed(const std::vector<std::string>& keys);
  // Returns the outcomes of the flush. `adoptionsAtStart` is the value of StorageCore::adoptions when the flush began:
  // it shows which objects have received the server's content since.
  Outcomes Finish(FlushStatus status, int adoptionsAtStart);

 private:
  struct Attempt {
    Outcomes outcomes;
    std::set<std::string> pushed;
  };
  std::vector<Requested> requested_;
  Attempt first_, last_;  // the first one shows which objects had nothing to save
  int attempts_ = 0;
};

}  // namespace server

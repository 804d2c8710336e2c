#pragma once
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace server {

// The server's answer for several feature instances. Each instance is in one of the maps, or in neither if the server
// has omitted it.
template <class T>
struct OfferBatch {
  std::map<std::string, T> Values;
  std::map<std::string, std::string> FailureReasons;  // why an entry cannot be used

  std::string ReasonOf(const std::string& instanceId) const {
    const auto found = FailureReasons.find(instanceId);
    return found != FailureReasons.end() ? found->second : "The server's answer does not contain this instance.";
  }
};

// Parses such an answer entry by entry, so that a bad entry does not affect others. The same fault is logged once.
// Thread-safe.
class OfferBatchReader {
 public:
  struct Entry {
    std::string InstanceId, Message;  // the unparsed message
  };
  using Entries = std::vector<Entry>;
  static Entries EntriesOf(const std::string& answer);  // splits an answer; throws if it is malformed
  // `failureText` begins the log line for a bad entry: "Failed to map the single offer config for instance".
  explicit OfferBatchReader(std::string failureText) : failureText_(std::move(failureText)) {}

  // `map` throws a base::Error if the entry cannot be used.
  template <class T>
  OfferBatch<T> Read(const Entries& entries, T (*map)(const Entry& entry)) {
    OfferBatch<T> batch;
    for (const Entry& entry : entries) {
      const std::string& id = entry.InstanceId;
      try {
        batch.Values.insert_or_assign(id, map(entry));
        batch.FailureReasons.erase(id);
      } catch (const base::Error& error) {
        if (!batch.Values.contains(id)) batch.FailureReasons[id] = error.what();
        LogOnce(id, std::current_exception());
      }
    }
    return batch;
  }

 private:
  void LogOnce(const std::string& instanceId, const std::exception_ptr& error);

  const std::string failureText_;
  std::mutex mutex_;
  std::set<std::string> logged_;
};

}  // namespace server

#pragma once
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "base/Errors.h"

namespace server {

// What the server has answered for some feature instances. Each is in one of the maps, or in none when the server has
// left it out.
template <class T>
struct OfferBatch {
  std::map<std::string, T> Values;
  std::map<std::string, std::string> FailureReasons;  // why an entry is of no use

  std::string ReasonOf(const std::string& instanceId) const {
    const auto found = FailureReasons.find(instanceId);
    return found != FailureReasons.end() ? found->second : "The server has sent nothing for it.";
  }
};

// Takes such an answer apart, each entry by itself, so that a bad one costs no other. The same fault is logged once.
// From any thread.
class OfferBatchReader {
 public:
  struct Entry {
    std::string InstanceId, Message;  // as it came
  };
  using Entries = std::vector<Entry>;
  static Entries EntriesOf(const std::string& answer);  // as it came; throws when nothing can be read at all
  // What the log says of a bad one: "Failed to map the single offer config for instance".
  explicit OfferBatchReader(std::string failureText) : failureText_(std::move(failureText)) {}

  // `map` throws a base::Error when an entry is no use.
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

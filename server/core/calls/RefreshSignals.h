#pragma once
#include <deque>
#include <map>
#include <mutex>
#include <string>

#include "base/SharedEvent.h"
#include "server/core/calls/Calls.h"

namespace server {

// Any response may carry the header "x-refresh", such as "1=spring,3=abc". It tells which data of the server have
// changed: numbered scopes, with a new value for each change.
class RefreshHeader {
 public:
  static std::string Find(const Metadata& headers);  // empty if there is none
  // Keeps the order. Omits unreadable entries, and all but the first entry of a scope.
  static std::vector<std::pair<int, std::string>> Parse(const std::string& text);
  static std::vector<std::pair<int, std::string>> Read(const Metadata& headers) { return Parse(Find(headers)); }
  static bool TryGet(const Metadata& headers, int scope, std::string& value);  // `value` is empty if there is none
};

// Raises an event once for each new value of a scope. Handlers run on any thread, but never two at a time.
class IRefreshSignalService {
 public:
  virtual ~IRefreshSignalService() = default;
  base::SharedEvent<void(int scope, const std::string& value)> OnRefreshSignal{"OnRefreshSignal"};
};

class RefreshSignalService : public IRefreshSignalService {
 public:
  void ObserveHeader(const std::string& text);

 private:
  void Drain();
  std::mutex mutex_;
  std::string lastText_;
  std::map<int, std::string> lastSeen_;
  std::deque<std::pair<int, std::string>> pending_;
  bool isDraining_ = false;
};

// Reads the header of each successful call.
class RefreshSignalInterceptor : public ICallInterceptor {
 public:
  explicit RefreshSignalInterceptor(std::shared_ptr<RefreshSignalService> service);
  std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                   const std::shared_ptr<ICallInvoker>& next) override;

 private:
  const std::shared_ptr<RefreshSignalService> service_;
};

}  // namespace server

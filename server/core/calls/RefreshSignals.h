#pragma once
#include <deque>
#include <map>
#include <mutex>
#include <string>

#include "base/SharedEvent.h"
#include "server/core/calls/Calls.h"

namespace server {

// The answer to any call may carry the header "x-refresh": "1=spring,3=abc" says which of the server's data has
// changed, by numbered scopes with a value for each state.
class RefreshHeader {
 public:
  static std::string Find(const Metadata& headers);  // empty when there is none
  // In their order; what cannot be read is left out, and of two entries for one scope the second.
  static std::vector<std::pair<int, std::string>> Parse(const std::string& text);
  static std::vector<std::pair<int, std::string>> Read(const Metadata& headers) { return Parse(Find(headers)); }
  static bool TryGet(const Metadata& headers, int scope, std::string& value);  // empty when it is not there
};

// Tells once for each new value of a scope. Handlers run on any thread, but never two at a time.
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

// Watches the successful calls for it.
class RefreshSignalInterceptor : public ICallInterceptor {
 public:
  explicit RefreshSignalInterceptor(std::shared_ptr<RefreshSignalService> service);
  std::shared_ptr<ICall> Intercept(CallContext context, Message request,
                                   const std::shared_ptr<ICallInvoker>& next) override;

 private:
  const std::shared_ptr<RefreshSignalService> service_;
};

}  // namespace server

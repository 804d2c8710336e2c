#include "server/core/Cookies.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "base/Letters.h"

namespace server {
namespace {

class Jar {
 public:
  std::string Text() {
    const std::lock_guard lock(mutex_);
    std::string text;
    for (const auto& [name, value] : cookies_) text += (text.empty() ? "" : "; ") + name + "=" + value;
    return text;
  }

  // "id=7; Path=/; Max-Age=0" ends the cookie.
  void Store(const std::string& cookie) {
    const std::size_t end = std::min(cookie.find(';'), cookie.size()), equals = cookie.find('=');
    if (equals == std::string::npos || equals == 0 || equals > end) return;
    const std::lock_guard lock(mutex_);
    if (!base::HasInAnyCase(cookie.substr(end), "max-age=0")) {
      cookies_[cookie.substr(0, equals)] = cookie.substr(equals + 1, end - equals - 1);
    } else {
      cookies_.erase(cookie.substr(0, equals));
    }
  }

 private:
  std::mutex mutex_;
  std::map<std::string, std::string> cookies_;
};

class Link : public ICallInvoker {
 public:
  explicit Link(std::shared_ptr<ICallInvoker> next) : next_(std::move(next)) {}

  std::shared_ptr<ICall> Start(CallContext context, Message request) override {
    AddCookies(context.metadata);
    const std::shared_ptr<ICall> call = next_->Start(std::move(context), std::move(request));
    call->ResponseHeadersAsync().WhenEnded([weak = std::weak_ptr(call), jar = jar_] {
      const auto ended = weak.lock();
      const auto headers = ended ? ended->ResponseHeadersAsync() : base::SharedTask<Metadata>();
      if (!headers || !headers.HasSucceeded()) return;
      for (const Metadata received = headers.Result(); const Metadata::Entry& entry : received.Entries()) {
        if (base::IsSameInAnyCase(entry.key, "set-cookie")) jar->Store(entry.value);
      }
    });
    return call;
  }
  std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) override {
    AddCookies(context.metadata);
    return next_->StartDuplex(std::move(context));
  }

 private:
  void AddCookies(Metadata& metadata) const {
    if (const std::string text = jar_->Text(); !text.empty()) metadata.Add("cookie", text);
  }
  const std::shared_ptr<ICallInvoker> next_;
  const std::shared_ptr<Jar> jar_ = std::make_shared<Jar>();
};
}  // namespace

std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next) {
  return std::make_shared<Link>(std::move(next));
}

}  // namespace server

/*
 * Turns the refresh header of successful calls into events. The interceptor passes the header's
 * text to ObserveHeader, which compares it with the values seen before and queues the changed
 * scopes. Drain then raises the events one by one. The mutex guards the texts, the queue and
 * isDraining_, but is not held while subscribers run.
 */
#include "server/core/calls/RefreshSignals.h"

#include <algorithm>
#include <charconv>

#include "base/Errors.h"
#include "base/Letters.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {

std::string RefreshHeader::Find(const Metadata& headers) {
  const std::string* text = headers.Find("x-refresh");
  return text ? *text : "";
}

std::vector<std::pair<int, std::string>> RefreshHeader::Parse(const std::string& text) {
  std::vector<std::pair<int, std::string>> scopes;
  // After the last entry, start is one past the size, which ends the loop. For "1=a," the second
  // entry is empty and is skipped for lack of "=".
  for (std::size_t start = 0; start <= text.size();) {
    const std::size_t end = std::min(text.find(',', start), text.size());
    const std::string entry = text.substr(start, end - start);
    start = end + 1;
    const std::size_t equals = entry.find('=');
    if (equals == std::string::npos) continue;
    std::string number(base::Trim(entry.substr(0, equals)));
    // std::from_chars takes a minus but no plus. "+3" is read as 3, while "+-3" keeps its plus and
    // is refused.
    if (number.starts_with('+') && !number.starts_with("+-")) number.erase(0, 1);
    const std::string value(base::Trim(entry.substr(equals + 1)));
    int scope = 0;
    const auto read = std::from_chars(number.data(), number.data() + number.size(), scope);
    // The whole number must be used up, so "3x" is omitted, as is a number too large for an int.
    if (read.ec != std::errc() || read.ptr != number.data() + number.size() || value.empty()) continue;
    const auto isSame = [scope](const auto& known) { return known.first == scope; };
    if (std::ranges::none_of(scopes, isSame)) scopes.emplace_back(scope, value);
  }
  return scopes;
}

bool RefreshHeader::TryGet(const Metadata& headers, int scope, std::string& value) {
  const auto scopes = Read(headers);
  const auto found = std::ranges::find(scopes, scope, &std::pair<int, std::string>::first);
  value = found == scopes.end() ? "" : found->second;
  return found != scopes.end();
}

void RefreshSignalService::ObserveHeader(const std::string& text) {
  if (text.empty()) return;
  {
    const std::lock_guard lock(mutex_);
    // A shortcut for the usual repetition of the same header; the comparison by scope follows
    // below.
    if (text == lastText_) return;
    lastText_ = text;
    for (const auto& [scope, value] : RefreshHeader::Parse(text)) {
      // A new scope starts with an empty text, and Parse omits empty values, so its first value
      // always counts as a change.
      if (std::exchange(lastSeen_[scope], value) != value) pending_.emplace_back(scope, value);
    }
  }
  Drain();
}

void RefreshSignalService::Drain() {
  std::unique_lock lock(mutex_);
  // The running drain, on another thread or further up this stack, also takes the new entries: it
  // clears the flag only when it finds the queue empty under the same lock.
  if (isDraining_) return;
  isDraining_ = true;
  while (!pending_.empty()) {
    const auto [scope, value] = pending_.front();
    pending_.pop_front();
    // A subscriber may cause another ObserveHeader, which needs this mutex.
    lock.unlock();
    const auto report = [&](const std::exception_ptr& error) {
      NakamaLogger::Server().Warn("Refresh signal subscriber failed for scope {}: {}", scope, base::Describe(error));
    };
    OnRefreshSignal.RaiseReporting(report, scope, value);
    lock.lock();
  }
  isDraining_ = false;
}

RefreshSignalInterceptor::RefreshSignalInterceptor(std::shared_ptr<RefreshSignalService> service)
    : service_(std::move(service)) {
  if (!service_) throw base::ArgumentNullError("service");
}

std::shared_ptr<ICall> RefreshSignalInterceptor::Intercept(CallContext context, Message request,
                                                           const std::shared_ptr<ICallInvoker>& next) {
  const std::shared_ptr<ICall> call = next->Start(std::move(context), std::move(request));
  const auto response = call->ResponseAsync();
  const auto headers = call->ResponseHeadersAsync();
  // The callbacks hold the service themselves, since they can run after the interceptor is gone.
  response.WhenEnded([service = service_, response, headers] {
    if (!response.HasSucceeded()) return;
    headers.WhenEnded([service, headers] {
      if (headers.HasSucceeded()) service->ObserveHeader(RefreshHeader::Find(headers.Result()));
    });
  });
  return call;
}

}  // namespace server

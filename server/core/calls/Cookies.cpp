/*
 * Keeps the server's cookies in memory for one chain of invokers. Before a call starts, Link adds
 * the matching cookies of its Jar to the metadata. Later it stores those from the response
 * headers, and for calls with a single response also those from the trailers. The callbacks that
 * store them share ownership of the Jar, so they may run after the Link is gone, and a mutex
 * guards the map.
 */
#include "server/core/calls/Cookies.h"

#include <curl/curl.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <mutex>
#include <optional>
#include <ranges>
#include <vector>

#include "base/Letters.h"
#include "base/Time.h"
#include "sdk/core/UptimeWithSleep.h"

namespace server {
namespace {

struct Cookie {
  std::string name, value, path;
  // Without a value, the cookie stays as long as the jar.
  std::optional<double> end = {};  // a time of sdk::UptimeWithSleep
};

// Splits "node=7; Path=/; Max-Age=60" into names and values.
std::vector<std::pair<std::string, std::string>> PartsOf(const std::string& text) {
  std::vector<std::pair<std::string, std::string>> parts;
  for (std::size_t start = 0; start < text.size();) {
    // After the last semicolon, find returns npos, which min turns into the end of the text.
    const std::size_t next = std::min(text.find(';', start), text.size());
    const std::string_view part = std::string_view(text).substr(start, next - start);
    // A part without "=", such as "Secure", becomes a name with an empty value. The second min
    // below keeps substr from starting beyond the end, where it would throw.
    const std::size_t sign = std::min(part.find('='), part.size());
    parts.emplace_back(base::Trim(part.substr(0, sign)), base::Trim(part.substr(std::min(sign + 1, part.size()))));
    start = next + 1;
  }
  return parts;
}

// Max-Age goes before Expires. If it is empty, unreadable or too large for 64 bits, the date
// decides, and without a readable date the cookie has no end. Zero or a negative number means that
// it has ended already.
std::optional<double> SecondsLeft(const std::string& maxAge, const std::string& expires) {
  std::int64_t seconds = 0;
  const auto read = std::from_chars(maxAge.data(), maxAge.data() + maxAge.size(), seconds);
  if (read.ec == std::errc()) return static_cast<double>(seconds);
  const std::time_t date = expires.empty() ? -1 : curl_getdate(expires.c_str(), nullptr);
  if (date == -1) return std::nullopt;
  // Returned as a remaining time, since the jar does not keep ends as dates.
  return base::Date::FromUnixSeconds(date).SecondsSince(base::Date::UtcNow());
}

std::optional<Cookie> ParseCookie(const std::string& text, const std::string& method) {
  const auto parts = PartsOf(text);
  // The first "=" must come before the first ";", so "node; Path=/" is refused although it
  // contains one.
  if (parts.empty() || parts[0].first.empty() || text.find('=') >= std::min(text.find(';'), text.size()))
    return std::nullopt;
  const auto attribute = [&](std::string_view name) {
    // Begins after the first part, so that a cookie which is itself named "path" is not taken for
    // the attribute.
    const auto found = std::find_if(parts.begin() + 1, parts.end(),
                                    [&](const auto& part) { return base::IsSameInAnyCase(part.first, name); });
    return found == parts.end() ? "" : found->second;
  };
  Cookie cookie{parts[0].first, parts[0].second, attribute("path")};
  // Without a path, the cookie is valid for the service that has set it.
  if (!cookie.path.starts_with('/')) cookie.path = method.substr(0, method.rfind('/'));
  const auto left = SecondsLeft(attribute("max-age"), attribute("expires"));
  if (left) cookie.end = sdk::UptimeWithSleep() + *left;
  return cookie;
}

bool IsUnder(const std::string& path, const std::string& folder) {
  if (!path.starts_with(folder)) return false;
  // The folder must end where a segment of the path ends: "/api" covers "/api/Get" and "/api", but
  // not "/apiary".
  return folder.ends_with('/') || path.size() == folder.size() || path[folder.size()] == '/';
}

class Jar {
 public:
  std::string TextFor(const std::string& path) {
    const std::lock_guard lock(mutex_);
    // Ended cookies are removed when the jar is read, so no timer is needed.
    std::erase_if(cookies_, [](const auto& one) { return HasEnded(one.second); });
    std::string text;
    // In reverse order: of several cookies with one name the server uses the first, which must have the longest path.
    for (const auto& [key, cookie] : std::views::reverse(cookies_)) {
      if (IsUnder(path, cookie.path)) text += (text.empty() ? "" : "; ") + cookie.name + "=" + cookie.value;
    }
    return text;
  }

  void Store(const Metadata& received, const std::string& method) {
    for (const Metadata::Entry& entry : received.Entries()) {
      if (!base::IsSameInAnyCase(entry.key, "set-cookie")) continue;
      const auto cookie = ParseCookie(entry.value, method);
      if (!cookie) continue;  // an invalid cookie does not fail the call
      const std::lock_guard lock(mutex_);
      cookies_[{cookie->name, cookie->path}] = *cookie;  // an expired cookie replaces, and so ends, the existing one
    }
  }

 private:
  static bool HasEnded(const Cookie& cookie) { return cookie.end && *cookie.end <= sdk::UptimeWithSleep(); }
  std::mutex mutex_;
  // Sorted by name, then by path. If two paths cover the same call, the shorter is the beginning
  // of the longer and sorts before it; the reversed loop in TextFor relies on this.
  std::map<std::pair<std::string, std::string>, Cookie> cookies_;
};

class Link : public ICallInvoker {
 public:
  explicit Link(std::shared_ptr<ICallInvoker> next) : next_(std::move(next)) {}

  std::shared_ptr<ICall> Start(CallContext context, Message request) override {
    AddCookies(context);
    // Copied now, because `context` is moved away in the next line.
    const std::string method = context.FullName();
    const std::shared_ptr<ICall> call = next_->Start(std::move(context), std::move(request));
    StoreFrom(call->ResponseHeadersAsync(), method);
    // A refusal without headers may have cookies in its trailers.
    call->ResponseAsync().WhenEnded([weak = std::weak_ptr(call), method, jar = jar_] {
      // The callback holds the call only weakly, so it does not keep the call alive. If the call
      // has been released by then, its trailers are skipped. GetTrailers does not throw here,
      // since the response has ended.
      if (const auto ended = weak.lock()) jar->Store(ended->GetTrailers(), method);
    });
    return call;
  }
  std::shared_ptr<IDuplexCall> StartDuplex(CallContext context) override {
    AddCookies(context);
    const std::string method = context.FullName();
    const std::shared_ptr<IDuplexCall> call = next_->StartDuplex(std::move(context));
    StoreFrom(call->ResponseHeadersAsync(), method);
    return call;
  }

 private:
  void StoreFrom(const base::SharedTask<Metadata>& headers, const std::string& method) const {
    headers.WhenEnded([headers, method, jar = jar_] {
      // Headers that failed or were cancelled have no result to read.
      if (headers.HasSucceeded()) jar->Store(headers.Result(), method);
    });
  }
  void AddCookies(CallContext& context) const {
    // All cookies go into one entry, such as "a=1; b=2". Without a matching cookie no entry is
    // added.
    if (const std::string text = jar_->TextFor(context.FullName()); !text.empty()) context.metadata.Add("cookie", text);
  }
  const std::shared_ptr<ICallInvoker> next_;
  const std::shared_ptr<Jar> jar_ = std::make_shared<Jar>();
};
}  // namespace

// Each Link makes its own Jar, so two chains share no cookies.
std::shared_ptr<ICallInvoker> WithCookies(std::shared_ptr<ICallInvoker> next) {
  return std::make_shared<Link>(std::move(next));
}

}  // namespace server

/*
 * Passes analytics events and a gaming id on to registered callbacks, and keeps both until the
 * callbacks exist. Send queues while there is no sender; SetSender takes the queue and the pending
 * id and hands them on, the id first. The shared state is one Tracker behind one mutex, which is
 * released before a callback runs or a log line is written. KelEventContext works apart from this:
 * it builds property sets with cleaned, unique keys and shortens long texts.
 */
#include "server/core/NakamaAnalyticsTracker.h"

#include <algorithm>
#include <cctype>
#include <deque>
#include <memory>
#include <mutex>

#include "base/Errors.h"
#include "base/MainThread.h"
#include "server/core/NakamaLogger.h"

namespace server {
namespace {
constexpr std::size_t longestQueue = 128, longestName = 64;

struct Event {
  std::string name;
  sdk::Properties context;
  std::string type;
};
struct Tracker {
  std::mutex gate;
  std::deque<Event> queue;
  NakamaAnalyticsTracker::Sender sender;
  NakamaAnalyticsTracker::GamingIdSetter gamingIdSetter;
  std::string pendingGamingId;
  bool hasReportedOverflow = false, hasReportedLongName = false;
};
Tracker& State() {
  // Never deleted, so a call made while the process shuts down and statics are destroyed still
  // finds a live mutex and queue.
  static Tracker& tracker = *new Tracker;
  return tracker;
}

// Runs the action at once on the main thread and posts it there from any other. The catch sits
// inside the posted function, so a throwing callback is logged wherever it runs, and the events
// after it still go out.
void Dispatch(std::function<void()> action) {
  const auto run = [action = std::move(action)] {
    try {
      action();
    } catch (...) {
      NakamaLogger::Analytics().Exception(std::current_exception(), "KEL Analytics Tracker raised exception");
    }
  };
  base::MainThread::IsCurrent() ? run() : base::MainThread::Post(run);
}

void Deliver(const NakamaAnalyticsTracker::Sender& sender, const Event& event) {
  // The sender comes first: if it throws, the line saying the event was sent is not written.
  sender(event.name, event.context, event.type);
  std::string text;
  for (const auto& [key, value] : event.context) text += (text.empty() ? " " : ", ") + key + "=" + value.ToJson();
  NakamaLogger::Analytics().Info("Sent KEL event eventName={}, type={}, context:{}", event.name,
                                 event.type.empty() ? "null (KEL infers)" : event.type, text);
}
}  // namespace

void NakamaAnalyticsTracker::ResetForDomain() {
  Tracker& tracker = State();
  const std::lock_guard lock(tracker.gate);
  tracker.queue.clear();
  tracker.sender = nullptr;
  tracker.gamingIdSetter = nullptr;
  tracker.pendingGamingId.clear();
  tracker.hasReportedOverflow = tracker.hasReportedLongName = false;
}

void NakamaAnalyticsTracker::SetSender(Sender eventSender, GamingIdSetter gamingIdSetter) {
  // Checked before the state is touched, so a refused registration leaves the former callbacks and
  // the queue as they were.
  if (!eventSender) throw base::ArgumentNullError("eventSender");
  if (!gamingIdSetter) throw base::ArgumentNullError("gamingIdSetter");
  std::string gamingId;
  std::deque<Event> waiting;
  {
    Tracker& tracker = State();
    const std::lock_guard lock(tracker.gate);
    tracker.sender = eventSender;
    tracker.gamingIdSetter = gamingIdSetter;
    // Taking both out under the lock empties the tracker, so a second SetSender does not deliver
    // the same events again.
    gamingId = std::exchange(tracker.pendingGamingId, "");
    waiting = std::exchange(tracker.queue, {});
  }
  if (!gamingId.empty()) Dispatch([gamingIdSetter, gamingId] { gamingIdSetter(gamingId); });
  for (const Event& event : waiting) Dispatch([eventSender, event] { Deliver(eventSender, event); });
}

void NakamaAnalyticsTracker::SetGamingId(const std::string& gamingId) {
  if (gamingId.empty()) return;
  GamingIdSetter setter;
  {
    Tracker& tracker = State();
    const std::lock_guard lock(tracker.gate);
    setter = tracker.gamingIdSetter;
    // Only the latest id is kept: a second one before registration replaces the first.
    if (!setter) tracker.pendingGamingId = gamingId;
  }
  if (setter) Dispatch([setter, gamingId] { setter(gamingId); });
}

void NakamaAnalyticsTracker::Send(const std::string& eventName, const sdk::Properties& context,
                                  const std::string& type) {
  if (eventName.empty()) return;
  Tracker& tracker = State();
  std::unique_lock lock(tracker.gate);
  // Counts bytes, not letters: a name of 64 bytes passes, one of 65 is dropped.
  if (eventName.size() > longestName) {
    // The flag is set under the lock, so one caller alone logs. Later long names are dropped
    // silently until ResetForDomain.
    const bool isFirst = !std::exchange(tracker.hasReportedLongName, true);
    lock.unlock();
    const std::string text = base::Format("KEL event name '{}' is {} chars; KEL limit is {}. Event dropped.", eventName,
                                          eventName.size(), longestName);
    if (isFirst) {
      NakamaLogger::Analytics().Exception(std::make_exception_ptr(base::ArgumentError(text, "eventName")));
    }
    return;
  }
  Event event{eventName, context, type};
  if (const Sender sender = tracker.sender) {
    // The mutex is not recursive: a sender that calls Send again from inside its callback would
    // deadlock if it were still held.
    lock.unlock();
    return Dispatch([sender, event = std::move(event)] { Deliver(sender, event); });
  }
  const bool isFull = tracker.queue.size() >= longestQueue;
  // Makes room before adding, so the queue stays at 128: the 129th waiting event pushes out the
  // first.
  if (isFull) tracker.queue.pop_front();
  tracker.queue.push_back(std::move(event));
  const bool reports = isFull && !std::exchange(tracker.hasReportedOverflow, true);
  lock.unlock();
  if (!reports) return;
  NakamaLogger::Analytics().Error(
      "Event queue overflowed ({}); dropping oldest events. No KEL sender registered — import the Tracking & KEL Setup "
      "sample (NakamaKelBootstrap registers once MorvikTevla init finishes).",
      longestQueue);
}

// ---- what events carry ----

std::string KelEventContext::SanitizeKey(const std::string& key) {
  std::string name = key;
  // Bytes from 0x80 up are kept, so UTF-8 letters outside ASCII stay whole. The key "2nd try"
  // becomes "2nd_try" and then "p_2nd_try", as a name must not begin with a digit here.
  const auto isKept = [](unsigned char byte) { return byte >= 0x80 || std::isalnum(byte); };
  std::ranges::replace_if(name, [&](char byte) { return !isKept(static_cast<unsigned char>(byte)); }, '_');
  return !name.empty() && std::isdigit(static_cast<unsigned char>(name[0])) ? "p_" + name : name;
}

void KelEventContext::Add(sdk::Properties& properties, const std::string& key, const sdk::Value& value) {
  const std::string name = SanitizeKey(key);
  if (name.empty()) return;
  std::string free = name;
  // Different keys can clean up to the same name: "a b" and "a-b" both give "a_b", and the second
  // is stored as "a_b_2".
  for (int n = 2; properties.Has(free); ++n) free = base::Format("{}_{}", name, n);
  properties[free] = value.HoldsValues() ? sdk::Value(value.ToJson()) : value;  // the server takes no lists
}

sdk::Properties KelEventContext::Build(const sdk::Properties& liveOpsParameters, const sdk::Properties& attributes) {
  sdk::Properties properties;
  for (const auto& [key, value] : liveOpsParameters) Add(properties, key, value);
  // A copy from before the attributes are added. An attribute that meets a live-ops parameter is
  // left out, while attributes that clash only with each other are numbered by Add.
  const sdk::Properties parameters = properties;
  for (const auto& [key, value] : attributes) {
    if (!parameters.Has(SanitizeKey(key))) Add(properties, key, value);
  }
  return properties;
}

std::string KelEventContext::Truncate(const std::string& value) {
  // The suffix has 12 letters, so 188 + 12 gives exactly 200. A text of 200 letters stays whole;
  // one of 201 is cut after its 188th.
  constexpr std::size_t most = 200, kept = 188;
  std::size_t letters = 0, cut = value.size();
  for (std::size_t i = 0; i < value.size(); ++i) {
    // Skips UTF-8 continuation bytes, so letters are counted and the cut falls on the first byte
    // of one, never inside it.
    if ((static_cast<unsigned char>(value[i]) & 0xC0) == 0x80) continue;
    if (letters++ == kept) cut = i;
  }
  return letters <= most ? value : value.substr(0, cut) + "…[truncated]";
}

}  // namespace server

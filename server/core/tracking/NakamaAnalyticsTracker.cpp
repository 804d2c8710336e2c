/*
 * Passes analytics events and the gaming ID to functions that the game registers, and prepares the
 * content of events. Send and SetGamingId hold back what arrives before SetSender, which then
 * hands over the ID first and the events after it in their order. The shared state is guarded by
 * one mutex, which is released before anything is dispatched or logged. Calls to the game go
 * through Dispatch, which brings them to the main thread and catches their exceptions.
 * KelEventContext keeps no state.
 */
#include "server/core/tracking/NakamaAnalyticsTracker.h"

#include <atomic>
#include <cctype>
#include <deque>
#include <memory>
#include <mutex>

#include "base/Errors.h"
#include "base/Letters.h"
#include "base/MainThread.h"
#include "server/core/tracking/NakamaLogger.h"

namespace server {
namespace {
constexpr std::size_t longestQueue = 128, longestName = 64;

struct Event {
  std::string name;
  sdk::Properties context;
  std::string type;
};
// `gate` guards all fields but hasReportedLongName, which is atomic because IsTooLong runs before
// Send takes the lock.
struct Tracker {
  std::mutex gate;
  std::deque<Event> queue;
  NakamaAnalyticsTracker::Sender sender;
  NakamaAnalyticsTracker::GamingIdSetter gamingIdSetter;
  std::string pendingGamingId;
  bool hasReportedOverflow = false;
  std::atomic<bool> hasReportedLongName = false;
};
Tracker& State() {
  // Never deleted, so events sent while the program ends still find it.
  static Tracker& tracker = *new Tracker;
  return tracker;
}

void Dispatch(std::function<void()> action) {
  // The try block is inside the posted function, so it also covers actions that run later on the
  // main thread.
  const auto run = [action = std::move(action)] {
    try {
      action();
    } catch (...) {
      NakamaLogger::Analytics().Exception(std::current_exception(), "KEL Analytics Tracker raised exception");
    }
  };
  // As long as the main thread is not known, the action runs at once on the calling thread.
  const bool isElsewhere = base::MainThread::IsKnown() && !base::MainThread::IsCurrent();
  isElsewhere ? base::MainThread::Post(run) : run();
}

void Deliver(const NakamaAnalyticsTracker::Sender& sender, const Event& event) {
  // Comes before the log line, which is therefore not written if the sender throws.
  sender(event.name, event.context, event.type);
  std::string text;
  for (const auto& [key, value] : event.context) text += (text.empty() ? " " : ", ") + key + "=" + value.ToText();
  NakamaLogger::Analytics().Info("Sent KEL event eventName={}, type={}, context:{}", event.name,
                                 event.type.empty() ? "null (KEL infers)" : event.type, text);
}

bool IsTooLong(const std::string& eventName) {
  // Counts UTF-16 units, so an emoji outside the basic plane counts as two. A name of 64 units
  // passes, one of 65 does not.
  const std::size_t length = base::Utf16Length(eventName);
  if (length <= longestName) return false;
  // The exchange lets one thread report, even if several send long names at once.
  if (!State().hasReportedLongName.exchange(true)) {
    NakamaLogger::Analytics().ThrowOrLog<base::ArgumentError>(
        base::Format("KEL event name '{}' is {} chars; KEL limit is {}. Event dropped.", eventName, length,
                     longestName),
        "eventName");
  }
  return true;
}
}  // namespace

void NakamaAnalyticsTracker::ResetForDomain() {
  Tracker& tracker = State();
  const std::lock_guard lock(tracker.gate);
  tracker.queue.clear();
  // Actions already posted hold their own copies of the sender and still run.
  tracker.sender = nullptr;
  tracker.gamingIdSetter = nullptr;
  tracker.pendingGamingId.clear();
  tracker.hasReportedOverflow = false;
  tracker.hasReportedLongName = false;
}

void NakamaAnalyticsTracker::SetSender(Sender eventSender, GamingIdSetter gamingIdSetter) {
  if (!eventSender) throw base::ArgumentNullError("eventSender");
  if (!gamingIdSetter) throw base::ArgumentNullError("gamingIdSetter");
  std::string gamingId;
  std::deque<Event> waiting;
  {
    Tracker& tracker = State();
    const std::lock_guard lock(tracker.gate);
    // Setting the sender and taking the queue under one lock ensures that an event is either in
    // `waiting` or sees the new sender.
    tracker.sender = eventSender;
    tracker.gamingIdSetter = gamingIdSetter;
    gamingId = std::exchange(tracker.pendingGamingId, "");
    waiting = std::exchange(tracker.queue, {});
  }
  // Runs without the lock: a sender that calls Send in turn would otherwise block on the mutex,
  // which is not recursive.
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
    // Only the latest ID waits; it replaces an earlier one.
    if (!setter) tracker.pendingGamingId = gamingId;
  }
  if (setter) Dispatch([setter, gamingId] { setter(gamingId); });
}

void NakamaAnalyticsTracker::Send(const std::string& eventName, const sdk::Properties& context,
                                  const std::string& type) {
  if (eventName.empty() || IsTooLong(eventName)) return;
  Event event{eventName, context, type};
  Tracker& tracker = State();
  std::unique_lock lock(tracker.gate);
  // The copy keeps the sender usable after the lock is released.
  if (const Sender sender = tracker.sender) {
    lock.unlock();
    return Dispatch([sender, event = std::move(event)] { Deliver(sender, event); });
  }
  // With 128 events waiting, the oldest makes room for the new one, so the queue stays at 128.
  const bool isFull = tracker.queue.size() >= longestQueue;
  if (isFull) tracker.queue.pop_front();
  tracker.queue.push_back(std::move(event));
  // The flag is touched only when the queue is full, so the first overflow is reported and later
  // ones are not until ResetForDomain.
  const bool reports = isFull && !std::exchange(tracker.hasReportedOverflow, true);
  lock.unlock();
  if (!reports) return;
  NakamaLogger::Analytics().Error(
      "Event queue overflowed ({}); dropping oldest events. No KEL sender registered — import the Tracking & KEL Setup "
      "sample (NakamaKelBootstrap registers once MorvikTevla init finishes).",
      longestQueue);
}

// ---- the content of events ----

std::string KelEventContext::SanitizeKey(const std::string& key) {
  std::string name;
  // Replaces each other character by "_", so "level-up!" becomes "level_up_". Different keys can
  // thus get the same name, which Add resolves.
  for (const std::string& letter : base::SplitLetters(key)) name += base::IsLetterOrDigit(letter) ? letter : "_";
  return !name.empty() && std::isdigit(static_cast<unsigned char>(name[0])) ? "p_" + name : name;
}

sdk::Value KelEventContext::NormalizeValue(const sdk::Value& value) {
  return value.HoldsValues() ? sdk::Value(value.ToJson()) : value;
}

void KelEventContext::Add(sdk::Properties& properties, const std::string& key, const sdk::Value& value) {
  const std::string name = SanitizeKey(key);
  if (name.empty()) return;
  std::string free = name;
  // Numbers start at 2: if "level" and "level_2" are taken, the next one becomes "level_3".
  for (int n = 2; properties.Has(free); ++n) free = base::Format("{}_{}", name, n);
  properties[free] = NormalizeValue(value);
}

sdk::Properties KelEventContext::Build(const sdk::Properties& liveOpsParameters, const sdk::Properties& attributes) {
  sdk::Properties properties;
  for (const auto& [key, value] : liveOpsParameters) Add(properties, key, value);
  // Attributes are compared with this copy, which holds the parameters alone. Thus the attributes
  // "a b" and "a-b" both stay, as "a_b" and "a_b_2"; compared with the growing `properties`, the
  // second would be dropped.
  const sdk::Properties parameters = properties;
  for (const auto& [key, value] : attributes) {
    if (!parameters.Has(SanitizeKey(key))) Add(properties, key, value);
  }
  return properties;
}

std::string KelEventContext::Truncate(const std::string& value) {
  // The ending has 12 UTF-16 units, and 188 + 12 = 200, so a shortened text stays within the
  // limit. Change `kept` together with the ending.
  constexpr std::size_t most = 200, kept = 188;
  if (base::Utf16Length(value) <= most) return value;
  return std::string(base::CutToUtf16(value, kept)) + "…[truncated]";
}

}  // namespace server

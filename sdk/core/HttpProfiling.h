#pragma once
#include <array>
#include <chrono>
#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Records of HTTP requests for a profiler. Nothing fills them in this build: the server client has its own profiler, on
// the debug screen.
namespace sdk {

// A short text without heap memory: 128 bytes of UTF-8, cut after the last whole character that fits.
class BlittableString128 {
 public:
  BlittableString128() = default;
  BlittableString128(std::string_view text);
  BlittableString128(const std::string& text) : BlittableString128(std::string_view(text)) {}
  // `text` may be null.
  BlittableString128(const char* text) : BlittableString128(std::string_view(text ? text : "")) {}
  std::string ToString() const;
  bool operator==(const BlittableString128&) const = default;

  // ---- for callers outside this game ----
  std::size_t GetHashCode() const;

 private:
  std::array<char, 128> bytes_{};
};

enum class HttpCallState { Pending, Completed };
enum class HttpCallStatus { Unknown, Success, Failure, Broken };

// One request as the profiler shows it in one frame.
struct HttpRequestFrameData {
  std::int64_t Id = 0;
  BlittableString128 Url, Error;
  HttpCallState State = HttpCallState::Pending;
  HttpCallStatus Status = HttpCallStatus::Unknown;
  std::int32_t ElapsedTime = 0;  // milliseconds
  std::int64_t RequestBytes = 0, ResponseBytes = 0;
};

// One request from its start on. Lock `Lock` to read or change it.
struct HttpCallRecord {
  std::int64_t Id = 0;
  std::string Url;
  HttpCallState State = HttpCallState::Pending;
  HttpCallStatus Status = HttpCallStatus::Unknown;
  std::mutex Lock;
  std::optional<std::chrono::milliseconds> ElapsedTime;
  std::int64_t RequestBytes = 0, ResponseBytes = 0;
  std::string ErrorMessage;
  std::chrono::steady_clock::time_point StartTime;
};

struct HttpProfilerMeta {
  // ---- for callers outside this game ----
  static std::int64_t NextRequestId();  // starts at 1; thread-safe
};

// Measures one request. Never active in this build.
class HttpProfilingScope {
 public:
  static HttpProfilingScope Begin(std::string_view /*url*/, std::int64_t /*requestBytes*/) { return {}; }
  void End(std::int64_t /*responseBytes*/, HttpCallStatus, std::string_view /*errorMessage*/) {}
  bool IsActive() const { return false; }
};

// A map whose list of values is rebuilt only after a change.
template <class Key, class Value>
class ProfilerFrameData {
 public:
  bool Add(const Key& key, Value value) {  // false if the key exists
    return Changed(data_.try_emplace(key, std::move(value)).second);
  }
  bool Remove(const Key& key) { return Changed(data_.erase(key) != 0); }
  void Set(const Key& key, Value value) {
    data_.insert_or_assign(key, std::move(value));
    Changed(true);
  }
  bool TryGetValue(const Key& key, Value& value) const {
    const auto found = data_.find(key);
    if (found == data_.end()) return false;
    value = found->second;
    return true;
  }
  const Value& operator[](const Key& key) const { return data_.at(key); }  // throws if the key is missing
  bool ContainsKey(const Key& key) const { return data_.contains(key); }
  const std::map<Key, Value>& Data() const { return data_; }
  const std::vector<Value>& Values() {
    if (std::exchange(arrayVersion_, version_) != version_) {
      array_.clear();
      for (const auto& [key, value] : data_) array_.push_back(value);
    }
    return array_;
  }

 private:
  bool Changed(bool changed) {
    version_ += changed;
    return changed;
  }
  std::map<Key, Value> data_;
  std::vector<Value> array_;
  std::uint32_t version_ = 0, arrayVersion_ = 0;
};

}  // namespace sdk

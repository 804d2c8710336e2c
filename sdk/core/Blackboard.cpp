#include "sdk/core/Blackboard.h"

#include <filesystem>
#include <optional>

#include "base/detail/Workers.h"
#include "engine/platform/Files.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
namespace {
using Texts = std::map<std::string, std::string>;  // each value as JSON

LogCategory& Log() {
  static LogCategory& log = *new LogCategory("BlackboardLogger.Main");
  return log;
}

// What is kept between the starts. Changes are written in the background, several at once when they come quickly.
class PersistentData {
 public:
  std::string Get(const std::string& key) {
    const std::lock_guard lock(mutex_);
    const auto found = Data().find(key);
    return found == Data().end() ? "" : found->second;
  }

  void Set(const std::string& key, std::string json) {
    const std::lock_guard lock(mutex_);
    if (json.empty()) {
      if (Data().erase(key) == 0) return;
    } else {
      Data()[key] = std::move(json);
      Log().InfoTag("Blackboard/PersistentData", "Set key {}", key);
    }
    dirty_ = true;
    if (std::exchange(saveComes_, true)) return;
    base::detail::RunOnWorker([this] { Save(); });
  }

  void Save() {
    const std::lock_guard saving(saving_);  // one at a time, so that the latest comes last
    Texts copy;
    std::string path;
    {
      const std::lock_guard lock(mutex_);
      saveComes_ = false;
      if (!std::exchange(dirty_, false)) return;
      copy = Data();
      path = path_;
    }
    std::string json = "{";
    for (const auto& [key, value] : copy) {
      json += (json.size() > 1 ? "," : "") + base::JsonOf(key) + ":" + base::JsonOf(value);
    }
    try {
      engine::Files::Replace(path, json + "}");
    } catch (const std::exception& error) {
      Log().ErrorTag("Blackboard/PersistentData", "{}", error.what());
      const std::lock_guard lock(mutex_);
      dirty_ = true;  // the next one tries it again
    }
  }

  void Clear() {
    const std::lock_guard saving(saving_);
    const std::lock_guard lock(mutex_);
    Data().clear();
    dirty_ = false;
    std::error_code ignored;
    for (const char* suffix : {"", ".bak"}) std::filesystem::remove(path_ + suffix, ignored);
  }

  void Forget() {  // what is in memory, unless it is nowhere else
    Save();
    const std::lock_guard lock(mutex_);
    if (dirty_ && path_ == PathNow()) return;
    data_.reset();
    dirty_ = false;
  }
  void Open() {
    Forget();
    const std::lock_guard lock(mutex_);
    Data();
  }

 private:
  static std::string PathNow() { return engine::Files::PlayerFolder() + "/blackboardData.json"; }

  Texts& Data() {  // read when it is first needed
    if (data_) return *data_;
    data_.emplace();
    const std::string directoryPath = engine::Files::PlayerFolder();
    path_ = PathNow();
    std::error_code ignored;
    if (std::filesystem::exists(directoryPath, ignored) && !std::filesystem::is_directory(directoryPath, ignored)) {
      Log().WarnTag("Blackboard/FileIO", "Blackboard persistent data path is invalid\nPath: {}\nReturning empty data.",
                    directoryPath);
    } else if (!Read(path_) && !Read(path_ + ".bak")) {
      Log().InfoTag("Blackboard/FileIO", "Blackboard has no persistent data, returning empty data.");
    }
    return *data_;
  }

  bool Read(const std::string& path) {
    if (!std::filesystem::exists(path)) return false;
    try {
      const std::string file = engine::Files::Read(path);
      if (!base::IsJsonObject(file)) throw base::InvalidData(path + " is no JSON object.");
      for (const auto& [key, value] : base::JsonMembers(file)) {
        std::string text;
        if (base::FromJsonValue(value, text)) data_->emplace(key, text);
      }
      return true;
    } catch (const std::exception& error) {
      Log().ErrorTag("Blackboard/FileIO", "Blackboard data read failed with exception:\n{0}", error.what());
      return false;
    }
  }

  std::mutex mutex_, saving_;
  std::optional<Texts> data_;
  std::string path_;    // that it was read from
  bool dirty_ = false;  // something is in memory only
  bool saveComes_ = false;
};

PersistentData& Persistent() {
  static PersistentData& data = *new PersistentData;
  return data;
}
}  // namespace

std::mutex& Blackboard::Mutex() {
  static std::mutex mutex;
  return mutex;
}
std::map<std::string, std::shared_ptr<Blackboard::Entry>>& Blackboard::Session() {
  static std::map<std::string, std::shared_ptr<Entry>> session;
  return session;
}
void Blackboard::LogUnreadable(const std::string& key) {
  Log().ErrorTag("Blackboard/PersistentData", "The stored value of '{}' is of another type.", key);
}
std::string Blackboard::Stored(const std::string& key) { return Persistent().Get(key); }
void Blackboard::Store(const std::string& key, std::string json) { Persistent().Set(key, std::move(json)); }

bool Blackboard::HasKey(const std::string& key) {
  const std::lock_guard lock(Mutex());
  return Session().contains(key) || !Stored(key).empty();
}
void Blackboard::Remove(const std::string& key) {
  const std::lock_guard lock(Mutex());
  Session().erase(key);
  Store(key, "");
}
void Blackboard::ClearSessionCache() {
  const std::lock_guard lock(Mutex());
  Session().clear();
  Persistent().Forget();
}
void Blackboard::ClearPersistentCache() { Persistent().Clear(); }
void Blackboard::Flush() { Persistent().Save(); }
void Blackboard::Bootstrap() { Persistent().Open(); }

}  // namespace sdk

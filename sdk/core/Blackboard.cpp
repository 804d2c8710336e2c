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

// The values that survive a restart. Changes are written in the background; quick changes are written together.
class PersistentData {
 public:
  std::optional<std::string> Get(const std::string& key) {
    const auto lock = Open();
    const auto found = data_->find(key);
    return found == data_->end() ? std::nullopt : std::optional(found->second);
  }

  void Set(const std::string& key, const std::function<std::string()>& json) {
    {
      const auto lock = Open();
      if (!json && data_->erase(key) == 0) return;
      if (json) (*data_)[key] = json();
      dirty_ = true;
      if (!std::exchange(saveComes_, true)) base::detail::RunOnWorker([this] { Save(); });
    }
    if (json) Log().InfoTag("Blackboard/PersistentData", "Set key {}", key);
  }

  void Save() {
    std::unique_lock saving(saving_);
    const std::string failure = TrySave();
    saving.unlock();
    LogFailure(failure);
  }

  void Clear() {
    const std::lock_guard saving(saving_);
    const std::lock_guard lock(mutex_);
    if (!data_) path_ = PathNow();
    data_.emplace();
    dirty_ = false;
    std::error_code ignored;
    for (const char* suffix : {"", ".bak"}) std::filesystem::remove(path_ + suffix, ignored);
  }

  void Forget() {                      // keeps values that could not be saved
    std::unique_lock saving(saving_);  // held to the end: during a save, the data looks as if it were saved already
    const std::string failure = TrySave();
    {
      const std::lock_guard lock(mutex_);
      if (!dirty_ || path_ != PathNow()) {
        data_.reset();
        ++timesForgotten_;
        dirty_ = false;
      }
    }
    saving.unlock();
    LogFailure(failure);
  }
  void Reopen() {
    Forget();
    Open();
  }

 private:
  static std::string PathNow() { return engine::Files::PlayerFolder() + "/blackboardData.json"; }

  // Returns the lock with the data loaded. Reads the file at the first use.
  std::unique_lock<std::mutex> Open() {
    std::unique_lock lock(mutex_);
    while (!data_) {
      const int before = timesForgotten_;
      lock.unlock();
      const std::string path = PathNow();
      Texts read = Read(path);
      lock.lock();
      if (data_ || before != timesForgotten_) continue;  // another thread was faster
      data_ = std::move(read);
      path_ = path;
    }
    return lock;
  }

  static Texts Read(const std::string& path) {
    const std::string directoryPath = engine::Files::PlayerFolder();
    std::error_code ignored;
    Texts texts;
    if (std::filesystem::exists(directoryPath, ignored) && !std::filesystem::is_directory(directoryPath, ignored)) {
      Log().WarnTag("Blackboard/FileIO", "Blackboard persistent data path is invalid\nPath: {}\nReturning empty data.",
                    directoryPath);
    } else if (!std::filesystem::exists(path, ignored) && !std::filesystem::exists(path + ".bak", ignored)) {
      Log().InfoTag("Blackboard/FileIO", "Blackboard has no persistent data, returning empty data.");
    } else if (!TryRead(path, texts)) {
      TryRead(path + ".bak", texts);
    }
    return texts;
  }

  static bool TryRead(const std::string& path, Texts& texts) {
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored)) return false;
    try {
      const std::string file = engine::Files::Read(path);
      if (!base::IsJsonObject(file)) throw base::InvalidData(path + " is no JSON object.");
      for (const auto& [key, value] : base::JsonMembers(file)) {
        std::string text;
        if (base::FromJsonValue(value, text)) texts.emplace(key, text);
      }
      return true;
    } catch (const std::exception& error) {
      Log().ErrorTag("Blackboard/FileIO", "Blackboard data read failed with exception:\n{0}", error.what());
      engine::Files::SetAside(path);  // otherwise the next write would replace the file
      return false;
    }
  }

  static void LogFailure(const std::string& failure) {
    if (!failure.empty()) Log().ErrorTag("Blackboard/PersistentData", "{}", failure);
  }

  // Call under `saving_`, so that the latest save comes last. Returns why it failed, or empty.
  std::string TrySave() {
    Texts copy;
    std::string path;
    {
      const std::lock_guard lock(mutex_);
      saveComes_ = false;
      if (!std::exchange(dirty_, false) || !data_) return "";
      copy = *data_;
      path = path_;
    }
    std::string json = "{";
    for (const auto& [key, value] : copy) {
      json += (json.size() > 1 ? "," : "") + base::JsonOf(key) + ":" + base::JsonOf(value);
    }
    try {
      engine::Files::Replace(path, json + "}");
      return "";
    } catch (const std::exception& error) {
      const std::lock_guard lock(mutex_);
      dirty_ = true;  // the next save tries again
      return error.what();
    }
  }

  std::mutex mutex_, saving_;
  std::optional<Texts> data_;
  std::string path_;  // the file that was read
  int timesForgotten_ = 0;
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
  // Never destroyed: destructors of subscribers may use this class.
  static auto& session = *new std::map<std::string, std::shared_ptr<Entry>>;
  return session;
}
std::shared_ptr<Blackboard::Entry> Blackboard::InSession(const std::string& key, std::shared_ptr<Entry> otherwise,
                                                         int removals) {
  const std::lock_guard lock(Mutex());
  const auto found = Session().find(key);
  if (found != Session().end()) return found->second;
  if (!otherwise || removals != removals_) return nullptr;
  return Session()[key] = std::move(otherwise);
}
void Blackboard::LogUnreadable(const std::string& key) {
  Log().ErrorTag("Blackboard/PersistentData", "The stored value of '{}' has a wrong type, and is ignored.", key);
}
std::optional<std::string> Blackboard::Stored(const std::string& key) { return Persistent().Get(key); }
void Blackboard::Store(const std::string& key, const std::function<std::string()>& json) {
  Persistent().Set(key, json);
}

bool Blackboard::HasKey(const std::string& key) { return InSession(key, nullptr) || Stored(key); }
void Blackboard::Remove(const std::string& key) {
  Store(key, nullptr);  // first, so that a concurrent reader does not restore the value
  std::map<std::string, std::shared_ptr<Entry>>::node_type removed;
  const std::lock_guard lock(Mutex());
  removed = Session().extract(key);
  ++removals_;
}
void Blackboard::ClearSessionCache() {
  std::map<std::string, std::shared_ptr<Entry>> removed;
  {
    const std::lock_guard lock(Mutex());
    Session().swap(removed);
  }
  Persistent().Forget();
}
void Blackboard::ClearPersistentCache() { Persistent().Clear(); }
void Blackboard::Flush() { Persistent().Save(); }
void Blackboard::Bootstrap() { Persistent().Reopen(); }

}  // namespace sdk

#include "engine/platform/Preferences.h"

#include <atomic>
#include <cstdint>
#include <cstring>
#include <mutex>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <variant>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Journal.h"
#include "engine/platform/PlayerFolder.h"

namespace engine {
namespace {
using Value = std::variant<int, float, std::string>;

// A change is stored as a letter, the key and the value. The letter is the value's type or a deletion.
constexpr char letters[] = {'i', 'f', 't'};
constexpr char deleted = 'd', allDeleted = 'a';

constexpr const char* lackValues = "PreferencesLackValues";

void Write(std::string& changes, std::string_view text) {
  const auto length = static_cast<std::uint32_t>(text.size());
  changes.append(reinterpret_cast<const char*>(&length), sizeof length);
  changes += text;
}
template <class Number>
void Write(std::string& changes, Number number) {
  changes.append(reinterpret_cast<const char*>(&number), sizeof number);
}
void Write(std::string& changes, const std::string& key, const Value& value) {
  changes += letters[value.index()];
  Write(changes, std::string_view(key));
  if (const std::string* text = std::get_if<std::string>(&value)) Write(changes, std::string_view(*text));
  if (const int* number = std::get_if<int>(&value)) Write(changes, *number);
  if (const float* number = std::get_if<float>(&value)) Write(changes, *number);
}

template <class Number>
Number Read(std::string_view& changes) {
  Number number{};
  std::memcpy(&number, changes.data(), sizeof number);
  changes.remove_prefix(sizeof number);
  return number;
}
std::string ReadText(std::string_view& changes) {
  const auto length = Read<std::uint32_t>(changes);
  const std::string text(changes.substr(0, length));
  changes.remove_prefix(length);
  return text;
}

class Store {
 public:
  Store()
      : journal_(
            Files::PlayerFolder() + "/" + PlayerFolder::preferences,
            [this](std::string_view changes) { Apply(changes); }, [this] { return Everything(); }) {
    if (!journal_.IsWhole()) Set(lackValues, 1);
    ToDisk();
  }

  const Value* Find(const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &found->second;
  }
  void Set(const std::string& key, Value value) {
    const auto [place, isNew] = values_.try_emplace(key, value);
    if (!isNew && place->second == value) return;
    Write(changes_, key, value);
    place->second = std::move(value);
  }
  void Delete(const std::string& key) {
    if (values_.erase(key) == 0) return;
    changes_ += deleted;
    Write(changes_, std::string_view(key));
  }
  void DeleteAll() {
    values_.clear();
    changes_ = allDeleted;
  }

  std::vector<std::string> Keys() const {
    std::vector<std::string> keys;
    keys.reserve(values_.size());
    for (const auto& [key, value] : values_) keys.push_back(key);
    return keys;
  }

  void AppendChanges() {
    if (changes_.empty()) return;
    Guarded([this] {
      journal_.Append(changes_);
      changes_.clear();
      onDisk_ = false;
    });
  }
  void ForgetFormer() {
    AppendChanges();
    journal_.ForgetFormer();
    onDisk_ = false;
  }
  bool ToDisk() {
    AppendChanges();
    if (!onDisk_) {
      Guarded([this] {
        journal_.ToDisk();
        onDisk_ = true;
      });
    }
    return onDisk_ && changes_.empty();
  }

 private:
  void Apply(std::string_view changes) {
    while (!changes.empty()) {
      const char letter = Read<char>(changes);
      if (letter == allDeleted) {
        values_.clear();
        continue;
      }
      const std::string key = ReadText(changes);
      if (letter == deleted) values_.erase(key);
      if (letter == letters[0]) values_[key] = Read<int>(changes);
      if (letter == letters[1]) values_[key] = Read<float>(changes);
      if (letter == letters[2]) values_[key] = ReadText(changes);
    }
  }
  std::string Everything() const {
    std::string all;
    for (const auto& [key, value] : values_) Write(all, key, value);
    return all;
  }
  // Logs a failure once, not in each frame. The changes wait for the next attempt.
  template <class Action>
  void Guarded(Action action) {
    try {
      action();
      failing_ = false;
    } catch (...) {
      if (!std::exchange(failing_, true))
        base::LogException("the preferences are not stored yet, the game tries again");
    }
  }

  std::unordered_map<std::string, Value> values_;
  std::string changes_;  // the changes of this frame
  bool onDisk_ = false, failing_ = false;
  Journal journal_;
};

// Locks the store for one statement.
class Stored {
 public:
  Store* operator->() const {
    static Store& store = *new Store;
    isOpen_ = true;
    return &store;
  }
  static bool IsOpen() { return isOpen_; }

 private:
  inline static std::atomic<bool> isOpen_ = false;
  static std::recursive_mutex& Mutex() {  // Preferences::Together calls the other functions
    static std::recursive_mutex& mutex = *new std::recursive_mutex;
    return mutex;
  }
  const std::lock_guard<std::recursive_mutex> lock_{Mutex()};
};

template <class T>
T Get(const std::string& key, const T& otherwise) {
  const Stored stored;
  const Value* value = stored->Find(key);
  const T* typed = value ? std::get_if<T>(value) : nullptr;
  return typed ? *typed : otherwise;
}
}  // namespace

int Preferences::GetInt(const std::string& key, int otherwise) { return Get(key, otherwise); }
float Preferences::GetFloat(const std::string& key, float otherwise) { return Get(key, otherwise); }
std::string Preferences::GetText(const std::string& key, const std::string& otherwise) { return Get(key, otherwise); }

void Preferences::Set(const std::string& key, int value) { Stored()->Set(key, value); }
void Preferences::Set(const std::string& key, float value) { Stored()->Set(key, value); }
void Preferences::Set(const std::string& key, const std::string& value) { Stored()->Set(key, value); }

bool Preferences::Has(const std::string& key) { return Stored()->Find(key) != nullptr; }
void Preferences::Delete(const std::string& key) { Stored()->Delete(key); }
void Preferences::Copy(const std::string& key, const std::string& newKey) {
  const Stored stored;
  if (const Value* found = stored->Find(key)) stored->Set(newKey, Value(*found));
}
void Preferences::Rename(const std::string& key, const std::string& newKey) {
  const Stored stored;
  Copy(key, newKey);
  stored->Delete(key);
}
std::vector<std::string> Preferences::Keys() { return Stored()->Keys(); }
void Preferences::Together(const std::function<void()>& changes) {
  const Stored stored;
  changes();
}
void Preferences::DeleteAll() { Stored()->DeleteAll(); }
bool Preferences::Save() { return !Stored::IsOpen() || Stored()->ToDisk(); }
bool Preferences::SaveAnew() {
  Stored()->ForgetFormer();
  return Save();
}
void Preferences::SaveFrames(const std::string& playerFolder) {
  Files::ToDisk(playerFolder + "/" + PlayerFolder::preferences);
}
bool Preferences::LackValues() { return Has(lackValues); }
void Preferences::SetComplete() { Delete(lackValues); }
void Preferences::EndFrame() {
  if (Stored::IsOpen()) Stored()->AppendChanges();
}

}  // namespace engine

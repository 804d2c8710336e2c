#pragma once
#include <string>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"

namespace game {

// One preference. Reads it once and then caches it. After a direct write to the same key, call Invalidate. The text of
// the key is not copied, and must live as long as the accessor.
template <class T>
class PlayerPrefsAccessor {
 public:
  constexpr explicit PlayerPrefsAccessor(const char* key) : key_(key) {}
  virtual ~PlayerPrefsAccessor() = default;

  // If the store has no value, the default of the first read also applies to all later reads.
  T Get(const T& otherwise = T()) const { return Remembered(otherwise); }
  operator T() const { return Get(); }
  void Set(const T& value) {
    cachedValue_ = value;
    hasValue_ = true;
    Save(key_, value);
  }
  void Flush() {  // stores the cached value again
    if (hasValue_) Save(key_, cachedValue_);
  }
  void Invalidate() {
    cachedValue_ = T();
    hasValue_ = false;
  }
  const char* Key() const { return key_; }
  bool Exists() const { return engine::Preferences::Has(key_); }
  // Deletes only the stored value: Get still returns the cached one.
  void Delete() const { engine::Preferences::Delete(key_); }

 protected:
  virtual T Load(const std::string& key, const T& otherwise) const = 0;
  virtual void Save(const std::string& key, const T& value) const = 0;

  T& Remembered(const T& otherwise) const {
    if (!hasValue_) cachedValue_ = Exists() ? Load(key_, otherwise) : otherwise;
    hasValue_ = true;
    return cachedValue_;
  }

 private:
  const char* key_;
  mutable T cachedValue_ = T();
  mutable bool hasValue_ = false;
};

class PlayerPrefsIntAccessor : public PlayerPrefsAccessor<int> {
 public:
  using PlayerPrefsAccessor::PlayerPrefsAccessor;

 protected:
  int Load(const std::string& key, const int& otherwise) const override;
  void Save(const std::string& key, const int& value) const override;
};

// Stored as 1 or 0.
class PlayerPrefsBoolAccessor : public PlayerPrefsAccessor<bool> {
 public:
  using PlayerPrefsAccessor::PlayerPrefsAccessor;

 protected:
  bool Load(const std::string& key, const bool& otherwise) const override;
  void Save(const std::string& key, const bool& value) const override;
};

// A record, stored as JSON text. Missing members keep the record's defaults.
template <class T>
class PlayerPrefsClassAccessor : public PlayerPrefsAccessor<T> {
 public:
  using PlayerPrefsAccessor<T>::PlayerPrefsAccessor;

  using PlayerPrefsAccessor<T>::Get;
  // Returns the cached record itself: change it, then call Flush to store it.
  T& Get(const T& otherwise = T()) { return this->Remembered(otherwise); }

 protected:
  T Load(const std::string& key, const T&) const override {
    T value;
    base::FromJson(engine::Preferences::GetText(key), value);
    return value;
  }
  void Save(const std::string& key, const T& value) const override {
    const std::string json = base::ToJson(value);
    base::LogInfo("{}", json);
    engine::Preferences::Set(key, json);
  }
};

}  // namespace game

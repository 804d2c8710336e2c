#pragma once
#include <string>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/SavedRecord.h"

namespace game {

enum class PrefsOwner { Player, Device };

// What all accessors share.
class CachedPrefs {
 public:
  static void InvalidatePlayerValues() { ++playerTurn; }  // all accessors of the player read their values anew

 protected:
  inline static int playerTurn = 0;
};

// One preference. Reads it once and then caches it. After a direct write to the same key, call Invalidate. The text of
// the key is not copied, and must live as long as the accessor.
template <class T>
class PlayerPrefsAccessor : public CachedPrefs {
 public:
  constexpr explicit PlayerPrefsAccessor(const char* key, PrefsOwner owner = PrefsOwner::Player)
      : key_(key), owner_(owner) {}
  virtual ~PlayerPrefsAccessor() = default;

  // If the store has no value, the default of the first read also applies to all later reads.
  T Get(const T& otherwise = T()) const { return Remembered(otherwise); }
  operator T() const { return Get(); }
  void Set(const T& value) {
    Cache(value);
    Save(key_, value);
  }
  void Flush() {  // stores the cached value again
    if (IsCached()) Save(key_, cachedValue_);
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
    if (!IsCached()) Cache(Exists() ? Load(key_, otherwise) : otherwise);
    return cachedValue_;
  }

 private:
  bool IsCached() const { return hasValue_ && (owner_ == PrefsOwner::Device || turn_ == playerTurn); }
  void Cache(const T& value) const {
    cachedValue_ = value;
    hasValue_ = true;
    turn_ = playerTurn;
  }

  const char* key_;
  PrefsOwner owner_;
  mutable T cachedValue_ = T();
  mutable bool hasValue_ = false;
  mutable int turn_ = 0;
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
    SavedRecord::Read(key, value);
    return value;
  }
  void Save(const std::string& key, const T& value) const override {
    base::LogInfo("{}", base::ToJson(value));
    SavedRecord::Write(key, value);
  }
};

}  // namespace game

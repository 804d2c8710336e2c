#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"

namespace game {

// One section of the player's progress: a record with its own file, and one value of the cloud save. Most game code
// still reads and writes preferences; each section mirrors a fixed set of them.
class SaveDataBase {
 public:
  virtual ~SaveDataBase() = default;

  int SchemaVersion() const { return _schemaVersion; }
  int Version() const { return _version; }  // counts the writes
  // Time of the last write with new content, in Unix seconds; 0 if there was none.
  std::int64_t LastUpdateTime() const { return _lastUpdateTime; }

  virtual std::string Name() const = 0;  // also the name of its file
  virtual int CurrentSchemaVersion() const { return 1; }
  virtual bool IsEmpty() const = 0;  // true if the content is as after the first launch
  // Merges `other` into this section; each type of section decides which values win. Does nothing if `other` is null or
  // of another type.
  virtual void MergeWith(const SaveDataBase* other) = 0;
  virtual bool CloudWinsUnlessLocalChanged() const { return false; }
  // Corrects impossible values after reading; returns true if there were any.
  virtual bool BringIntoRange() { return false; }

  virtual std::vector<std::string> PlayerPrefsKeys() const = 0;  // keys of all preferences that it mirrors
  virtual void ImportFromPlayerPrefs() = 0;                      // replaces the content by the preferences
  virtual void RefreshFromPlayerPrefs() {}                       // takes over preferences that have changed
  virtual void WriteToPlayerPrefs() const = 0;

  virtual std::string Json() const = 0;
  // Returns false, with nothing changed, if the text is no JSON object. Sets `isWhole` to false if a value could not be
  // used.
  virtual bool ReadJson(std::string_view text, bool* isWhole = nullptr) = 0;
  virtual std::unique_ptr<SaveDataBase> MakeNew() const = 0;  // an empty section of the same type
  bool IsSameType(const SaveDataBase& other) const;
  void Outdate(const SaveDataBase& other);  // makes this section newer than `other`, whatever the clocks say
  // Without the stamps: equal content gives equal text. Without copies for other devices, which are no news for a
  // device that has its own.
  std::string ContentJson() const;
  bool ContentEquals(const SaveDataBase* other) const;
  bool EqualsWithCopies(const SaveDataBase* other) const;

  static const base::Record& Fields();

 protected:
  void Changed();
  // Call it instead if only copies have changed, see ClearCopies. Keeps the time stamp: with a new one, all values of
  // this device would count as the latest.
  void CopiesChanged();
  bool IsOlderThan(const SaveDataBase& other) const { return _lastUpdateTime < other._lastUpdateTime; }
  // Returns whether a single value is older here than in `other`. `here` and `there` are the times at which the player
  // chose or won the two values. If both are equal, such as 0 in saves of earlier releases, compares the sections.
  bool IsOlderThan(const SaveDataBase& other, std::int64_t here, std::int64_t there) const {
    return here == there ? IsOlderThan(other) : here < there;
  }
  // The current time, but later than `last`: the clock may have been ahead then.
  static std::int64_t MomentAfter(std::int64_t last);
  // Sets `time` to 0 if it is negative or after the year 9999: such a damaged time would be the latest forever. Returns
  // true if it was damaged.
  static bool KeepMoment(std::int64_t& time);
  virtual void ClearStamps();    // overrides also clear the times of the player's choices, see ContentJson
  virtual void ClearCopies() {}  // clears copies for other devices, see ContentJson
  // Takes over the later stamp. Otherwise a later change here would be older than a copy from a clock that was ahead.
  void TakeLaterStamp(const SaveDataBase& other) { _lastUpdateTime = std::max(_lastUpdateTime, other._lastUpdateTime); }

 private:
  friend class SaveData;
  void Stamp();                              // call it for a write with new content
  void CountWrite();                         // call it for any other write
  void CopyFrom(const SaveDataBase& other);  // including the stamps
  std::unique_ptr<SaveDataBase> WithoutStamps() const;

  template <class T>
  friend class SaveSection;
  bool keepsTime_ = false;  // only copies have changed since the last write
  int _schemaVersion = 0, _version = 0;
  std::int64_t _lastUpdateTime = 0;
};

// Implements what every section does in the same way. T provides Merge(const T& other).
template <class T>
class SaveSection : public SaveDataBase {
 public:
  std::string Json() const override { return base::ToJson(static_cast<const T&>(*this)); }
  bool ReadJson(std::string_view text, bool* isWhole = nullptr) override {
    if (!base::detail::Read(T::Fields(), static_cast<T*>(this), text, isWhole)) return false;
    KeepMoment(_lastUpdateTime);
    BringIntoRange();
    return true;
  }
  std::unique_ptr<SaveDataBase> MakeNew() const override { return std::make_unique<T>(); }
  void MergeWith(const SaveDataBase* other) override {
    if (!other || !IsSameType(*other)) return;
    static_cast<T&>(*this).Merge(static_cast<const T&>(*other));
    TakeLaterStamp(*other);
  }
};

}  // namespace game

#pragma once
#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Record.h"

namespace game {

// One section of the player's progress: a record that is a file of its own, and one value of the cloud save. Most game
// code still reads and writes preferences; each section mirrors a fixed set of them.
class SaveDataBase {
 public:
  virtual ~SaveDataBase() = default;

  int SchemaVersion() const { return _schemaVersion; }
  int Version() const { return _version; }                         // counts the writes
  std::int64_t LastUpdateTime() const { return _lastUpdateTime; }  // of the last write, Unix seconds; 0 when never

  virtual std::string Name() const = 0;  // also of its file
  virtual int CurrentSchemaVersion() const { return 1; }
  virtual bool IsEmpty() const = 0;  // holds nothing that a first launch would not hold
  // Takes the better of both into this one. Nothing happens with none or with a section of another type.
  virtual void MergeWith(const SaveDataBase* other) = 0;
  virtual bool CloudWinsUnlessLocalChanged() const { return false; }
  virtual bool BringIntoRange() { return false; }  // after reading; says whether anything was impossible

  virtual std::vector<std::string> PlayerPrefsKeys() const = 0;  // all that it mirrors
  virtual void ImportFromPlayerPrefs() = 0;                      // begins anew from the preferences
  virtual void RefreshFromPlayerPrefs() {}                       // takes over what has changed there
  virtual void WriteToPlayerPrefs() const = 0;

  virtual std::string Json() const = 0;
  // False, with nothing changed, when the text is no object. `isWhole` becomes false when a value could not be used.
  virtual bool ReadJson(std::string_view text, bool* isWhole = nullptr) = 0;
  virtual std::unique_ptr<SaveDataBase> MakeNew() const = 0;  // of the same type
  bool IsSameType(const SaveDataBase& other) const;
  void Outdate(const SaveDataBase& other);  // this one is newer than it, whatever the clocks say
  std::string ContentJson() const;          // without the stamps: equal content gives equal text
  bool ContentEquals(const SaveDataBase* other) const;

  static const base::Record& Fields();

 protected:
  void Changed();
  bool IsOlderThan(const SaveDataBase& other) const { return _lastUpdateTime < other._lastUpdateTime; }
  // The same for one thing in it, with when it was chosen or won here and there: the later one counts, whichever device
  // has won something else since. Earlier releases leave 0.
  bool IsOlderThan(const SaveDataBase& other, std::int64_t here, std::int64_t there) const {
    return here == there ? IsOlderThan(other) : here < there;
  }
  static std::int64_t MomentAfter(std::int64_t last);  // now, even if the clock was ahead the last time
  // A time that is damage would be the latest for ever, and becomes 0. True when it was.
  static bool KeepMoment(std::int64_t& time);
  virtual void ClearStamps();  // with the moments of choices: equal content may differ in them
  // Else what is new here would be older than a copy from a clock that was ahead.
  void TakeLaterStamp(const SaveDataBase& other) { _lastUpdateTime = std::max(_lastUpdateTime, other._lastUpdateTime); }

 private:
  friend class SaveData;
  void Stamp();                              // for a write with something new
  void CountWrite();                         // for any other
  void CopyFrom(const SaveDataBase& other);  // stamps included

  template <class T>
  friend class SaveSection;
  int _schemaVersion = 0, _version = 0;
  std::int64_t _lastUpdateTime = 0;
};

// What every section does in the same way. T gives Merge(const T& other).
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

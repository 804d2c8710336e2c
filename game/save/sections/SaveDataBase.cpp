/*
 * Keeps the stamps of a section and compares sections by content. A change marks the section dirty
 * in SaveData; Stamp later gives it a new time, unless keepsTime_ says that only copies have
 * changed. Copying and comparing both go through JSON, so they cover the fields of the record and
 * nothing else.
 */
#include "game/save/sections/SaveDataBase.h"

#include <algorithm>
#include <typeinfo>
#include <utility>

#include "game/save/PrefsDates.h"
#include "game/save/SaveData.h"

namespace game {

RECORD_FIELDS(SaveDataBase, _schemaVersion, _version, _lastUpdateTime)

void SaveDataBase::Changed() { SaveData::MarkDirty(this); }
void SaveDataBase::CopiesChanged() {
  // A section that is already dirty may hold new content, whose write needs a new time, so
  // keepsTime_ must not be set for it.
  if (SaveData::IsDirty(*this)) return;
  SaveData::MarkDirty(this);
  keepsTime_ = true;
}

// If the clock shows 100 and `last` is 250, the result is 251.
std::int64_t SaveDataBase::MomentAfter(std::int64_t last) { return std::max(SaveData::Now(), last + 1); }

bool SaveDataBase::KeepMoment(std::int64_t& time) {
  if (PrefsDates::IsMoment(time)) return false;
  time = 0;
  return true;
}

void SaveDataBase::Stamp() {
  // The flag holds for one write only, so exchange resets it.
  if (!std::exchange(keepsTime_, false)) _lastUpdateTime = MomentAfter(_lastUpdateTime);
  CountWrite();
}

void SaveDataBase::CountWrite() {
  _schemaVersion = CurrentSchemaVersion();
  ++_version;
}

void SaveDataBase::CopyFrom(const SaveDataBase& other) { ReadJson(other.Json()); }

bool SaveDataBase::IsSameType(const SaveDataBase& other) const { return typeid(*this) == typeid(other); }

void SaveDataBase::Outdate(const SaveDataBase& other) {
  // With stamps 400 here and 500 there, this section gets 501; a stamp of 600 would stay.
  _lastUpdateTime = std::max(_lastUpdateTime, other._lastUpdateTime + 1);
}

std::unique_ptr<SaveDataBase> SaveDataBase::WithoutStamps() const {
  std::unique_ptr<SaveDataBase> copy = MakeNew();
  copy->CopyFrom(*this);
  copy->ClearStamps();
  return copy;
}

std::string SaveDataBase::ContentJson() const {
  const std::unique_ptr<SaveDataBase> copy = WithoutStamps();
  copy->ClearCopies();
  return copy->Json();
}

void SaveDataBase::ClearStamps() {
  _schemaVersion = _version = 0;
  _lastUpdateTime = 0;
}

bool SaveDataBase::ContentEquals(const SaveDataBase* other) const {
  return other && ContentJson() == other->ContentJson();
}
bool SaveDataBase::EqualsWithCopies(const SaveDataBase* other) const {
  return other && WithoutStamps()->Json() == other->WithoutStamps()->Json();
}

}  // namespace game

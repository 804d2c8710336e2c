#include "server/storage/StorageObjectNotes.h"

#include "base/Time.h"
#include "server/storage/CloudStorageLogger.h"
#include "server/storage/StorageAncestorHash.h"

namespace server {

void StorageObjectNotes::Record(LoadSource source, LoadStatus status) {
  const std::lock_guard lock(mutex_);
  status_ = status;
  SetSource(source);
}
void StorageObjectNotes::Replace(LoadSource source) {
  const std::lock_guard lock(mutex_);
  SetSource(source);
}
void StorageObjectNotes::ReplaceIfUnresolved(LoadSource source) {
  const std::lock_guard lock(mutex_);
  const bool isUnresolved =
      source_ == LoadSource::DefaultUnresolved || source_ == LoadSource::DefaultRemoteFailedOnLoad;
  if (isUnresolved) SetSource(source);
}
void StorageObjectNotes::SetSource(LoadSource source) {
  source_ = source;
  recordedAt_ = base::Uptime();
}

LoadSource StorageObjectNotes::Source() const {
  const std::lock_guard lock(mutex_);
  return source_;
}
LoadStatus StorageObjectNotes::Status() const {
  const std::lock_guard lock(mutex_);
  return status_;
}
double StorageObjectNotes::SecondsSinceRecorded() const {
  const std::lock_guard lock(mutex_);
  return base::Uptime() - recordedAt_;
}

void StorageObjectNotes::SetPreview(PreviewOf preview) {
  const std::lock_guard lock(mutex_);
  preview_ = std::move(preview);
}
std::optional<StorageObjectNotes::PreviewOf> StorageObjectNotes::Preview() const {
  const std::lock_guard lock(mutex_);
  return preview_;
}

void StorageObjectNotes::RememberDefault(IStorageObject& object) {
  std::string hash;
  try {
    hash = StorageAncestorHash::Compute(object);
  } catch (const std::exception& error) {
    CloudStorageLogger::Service().Warn(
        "Cannot hash the new default {}; a sync will treat it as a local copy. Error: {}", object.Type().Name(),
        error.what());
  }
  const std::lock_guard lock(object.Notes().mutex_);
  object.Notes().hashAsDefault_ = hash;
}

bool StorageObjectNotes::IsUntouchedDefault(IStorageObject& object) {
  if (object.Sequence() != 1) return false;
  std::string asDefault;
  {
    const std::lock_guard lock(object.Notes().mutex_);
    asDefault = object.Notes().hashAsDefault_;
  }
  return !asDefault.empty() && asDefault == StorageAncestorHash::Compute(object);
}

}  // namespace server

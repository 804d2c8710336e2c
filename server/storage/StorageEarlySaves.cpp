#include "server/storage/StorageEarlySaves.h"

#include <algorithm>

#include "server/storage/StorageCore.h"

namespace server {
using base::FreeTask;
using base::SharedTask;

std::shared_ptr<const StorageEarlySaves::Wish> StorageEarlySaves::Want(Objects objects) {
  const std::shared_ptr<const Wish> wish(new Wish{std::move(objects)});
  const std::lock_guard lock(mutex_);
  std::erase_if(wanted_, [](const auto& one) { return one.expired(); });
  wanted_.push_back(wish);
  isWanted_.TrySucceed();
  return wish;
}
void StorageEarlySaves::WantDirty() {
  const std::lock_guard lock(mutex_);
  isWanted_.TrySucceed();
}

FreeTask<> StorageEarlySaves::SettledAsync(base::AnySharedTask answer, base::CancellationToken token) {
  while (!answer.HasEnded()) {
    SharedTask<> wanted;
    {
      const std::lock_guard lock(mutex_);
      wanted = isWanted_.Task();
    }
    co_await base::FirstOf({answer, wanted});
    if (answer.HasEnded()) co_return;
    if (token.IsCancelled()) {  // the next waiting operation writes the objects
      co_await base::Settled(answer);
      co_return;
    }
    const Wishes wishes = TakeWishes();
    co_await SaveAsync(LiveOnes(wishes));
    for (const auto& wish : wishes) {
      const auto isSaved = [this](const StorageObjectRef& object) { return IsSaved(object); };
      if (std::ranges::all_of(wish->objects, isSaved)) wish->isSaved.TrySucceed();
    }
  }
}

StorageEarlySaves::Wishes StorageEarlySaves::TakeWishes() {
  const std::lock_guard lock(mutex_);
  isWanted_ = base::SharedCompletion<>();
  Wishes wishes;
  for (const auto& wanted : std::exchange(wanted_, {})) {
    if (const auto wish = wanted.lock()) wishes.push_back(wish);
  }
  return wishes;
}

StorageEarlySaves::Objects StorageEarlySaves::LiveOnes(const Wishes& wishes) const {
  Objects objects;
  for (const auto& wish : wishes) objects.insert(objects.end(), wish->objects.begin(), wish->objects.end());
  std::erase_if(objects, [this](const auto& object) { return core_.cache.Find(object->Type()) != object; });
  for (const auto& [type, version] : core_.dirty.Snapshot()) {
    const StorageObjectRef live = core_.cache.Find(type);
    if (live && std::ranges::find(objects, live) == objects.end()) objects.push_back(live);
  }
  return objects;
}

bool StorageEarlySaves::IsSaved(const StorageObjectRef& object) const {
  return !object->IsDeleted() && core_.cache.Find(object->Type()) == object &&
         core_.written.IsSame(core_.types.Get(object->Type()).Key, SyncedStorageSerializer::Serialize(*object).Local);
}

FreeTask<> StorageEarlySaves::SaveAsync(Objects objects) {
  co_await saving_.Enter({});
  const std::shared_ptr<void> inside(nullptr, [this](void*) { saving_.Leave(); });
  for (const StorageObjectRef& object : objects) {
    const auto saving = co_await base::Settled(WriteAsync(object));
    if (saving.Failure()) core_.ReportUnsaved(core_.types.Get(object->Type()).Key, saving.Failure());
  }
}

FreeTask<> StorageEarlySaves::WriteAsync(StorageObjectRef object) {
  if (object->IsDeleted()) co_return;
  const StorageObjectDefinition definition = core_.types.Get(object->Type());
  {
    const std::lock_guard lock(object->Content());
    if (core_.written.IsSame(definition.Key, SyncedStorageSerializer::Serialize(*object).Local)) co_return;
    object->OnBeforeSave();
  }
  co_await core_.WriteLocalAsync(definition, object);
  core_.NoteSaved(definition.Key);
  core_.MarkPendingUpload(definition.Key);
  const std::lock_guard lock(mutex_);
  written_[definition.Key] = core_.written.LocalContentVersion(definition.Key);
}

bool StorageEarlySaves::TakeWritten(const std::string& key, const std::string& text) {
  const std::lock_guard lock(mutex_);
  const auto written = written_.extract(key);
  return written && written.mapped() == core_.written.LocalContentVersion(key) && core_.written.IsSame(key, text);
}

}  // namespace server

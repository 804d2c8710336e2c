/*
 * Opens popups for the components of a scene and connects them to the popup's view while it is
 * open. Show finds the entry for an id, packs the callbacks into the request's data and hands it
 * to the PopupManager. Apply then stores the view and runs the bindings, Open runs `ready`, and
 * Release runs `released` and undoes the bindings. The entry carries the handle, the view and the
 * undo steps between these calls, so it has to outlive them.
 */
#include "game/parts/popups/ScenePopupBindings.h"

#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/popups/PopupWorldStage.h"

namespace game {
using Request = std::shared_ptr<PopupHandle>;

// The open popup that contains `owner`, or to which its world stage belongs.
static Ref<BoundPopupView> PopupAround(const Component& owner) {
  if (const Ref<BoundPopupView> popup = owner.FindAbove<BoundPopupView>()) return popup;
  // While a stage is in the world, the popup is not above it, so only its Owner leads back to the
  // popup.
  const Ref<PopupWorldStage> stage = owner.FindAbove<PopupWorldStage>();
  return stage ? stage->Owner : nullptr;
}

// A component in an open popup belongs to the scene that opened it: looks first in the bindings that opened the popup.
// All other components belong to their own scene.
ScenePopupBindings::Found ScenePopupBindings::Find(const Component& owner, const std::string& id) {
  if (!Ref<const Component>(owner)) return {};  // destroyed in this frame
  const Ref<BoundPopupView> popup = PopupAround(owner);
  const Ref<ScenePopupBindings> source = popup ? popup->SourceScene() : nullptr;
  const Scene& home = source ? source->Object().HomeScene() : owner.Object().HomeScene();
  Found found;
  for (const Ref<ScenePopupBindings>& scene : scenes) {
    if (!scene || &scene->Object().HomeScene() != &home) continue;
    const auto entry = scene->entries_.find(id);
    // The first entry in the list wins unless the source has one too. If A and B both know the id
    // and B opened the popup, B replaces A; if A opened it, A stays.
    if (entry != scene->entries_.end() && (!found || scene == source)) found = {scene, &entry->second};
  }
  return found;
}

Request ScenePopupBindings::ParentFor(const Component& owner, const std::string& parentId) {
  // A named parent that is not showing gives null; the popup around the owner is not used instead.
  if (!parentId.empty()) return HandleFor(owner, parentId);
  const Ref<BoundPopupView> around = PopupAround(owner);
  return around ? around->Handle() : nullptr;
}

bool ScenePopupBindings::Show(Component& owner, const std::string& id, Ready ready, Released released,
                              const std::string& parentId) {
  const Found found = Find(owner, id);
  // Tested before the handle, so that a call from inside `ready` gets false and not the true of a
  // popup that is already showing.
  if (!found || found.entry->executing) return false;
  const Ref<PopupManager> popups = PopupManager::Instance();
  if (!popups || !popups->IsAwake() || popups->IsSuspended() || found.entry->handle) return true;

  const auto data =
      std::make_shared<ScenePopupData>(found.scene, found.entry, &owner, std::move(ready), std::move(released));
  const Request parent = ParentFor(owner, parentId);
  const bool isChild = parent && !parent->IsCompleted();
  const Request request = isChild ? popups->Push(id, data, parent) : popups->Enqueue(id, data);
  // A completed request is not stored, because a handle left in the entry makes later calls of
  // Show return early.
  if (request->IsCompleted()) return true;
  Entry& entry = *found.entry;
  entry.handle = request;
  request->Completed.Add(found.scene.Get(), [data, &entry](PopupHandle& ended) {
    // Cleared before Release, so that `released` can show the same popup again from there. The
    // comparison keeps the handle of a newer request.
    if (entry.handle.get() == &ended) entry.handle = nullptr;
    Release(*data, *ended.Completion);  // a destroyed view has not called Release
  });
  // The win flow opens immediately, so that the level is never visible before it.
  const bool isImmediate = id == GamePopupRequests::WinFlow || (isChild && parent->IsImmediate);
  if (isImmediate) popups->PresentImmediately(request);
  return true;
}

bool ScenePopupBindings::ShowView(Component& owner, const std::string& id, std::function<void(GameObject&)> ready,
                                  Released released, const std::string& parentId) {
  // The entry is looked up now, but its view is read only when the popup opens, after Apply has
  // set it.
  const auto show = [entry = Find(owner, id).entry, ready = std::move(ready)] {
    if (ready) ready(*entry->view);
  };
  return Show(owner, id, show, std::move(released), parentId);
}

void ScenePopupBindings::WhenItFails(Component& owner, const std::string& id, const std::function<void()>& call) {
  if (!Ref<Component>(owner)) return;
  const Request request = HandleFor(owner, id);
  // A popup that has already ended has no handle either, so a late call would run `call` whatever
  // the outcome was.
  if (!request) return call();
  request->Completed.Add(&owner, [call](PopupHandle& ended) {
    if (ended.Completion == PopupCompletion::Failed) call();
  });
}

bool ScenePopupBindings::Hide(const Component& owner, const std::string& id) {
  const Found found = Find(owner, id);
  // The copy keeps the handle alive while the Completed handler clears the one in the entry.
  if (found && found.entry->handle) Request(found.entry->handle)->Close();
  return static_cast<bool>(found);
}

Request ScenePopupBindings::HandleFor(const Component& owner, const std::string& id) {
  const Found found = Find(owner, id);
  return found ? found.entry->handle : nullptr;
}
bool ScenePopupBindings::Knows(const Component& owner, const std::string& id) {
  return static_cast<bool>(Find(owner, id));
}
bool ScenePopupBindings::IsShowing(const Component& owner, const std::string& id) {
  return HandleFor(owner, id) != nullptr;
}
bool ScenePopupBindings::IsBound(const Component& owner, const std::string& id) {
  const Found found = Find(owner, id);
  return found && found.entry->executing;
}

void ScenePopupBindings::OnDestroyed() {
  // Leaves the list before the requests are cancelled, so that Find no longer returns this
  // component to callbacks that run meanwhile.
  std::erase_if(scenes, [this](const auto& scene) { return !scene || scene.Get() == this; });
  for (auto& [id, entry] : entries_) {
    if (const Request request = entry.handle) request->Cancel();
  }
}

// ---- while a popup is open ----

void ScenePopupBindings::Apply(const ScenePopupData& data, GameObject& view) {
  data.entry->view = view;
  // Stores each undo step at once, so that if a later binding throws, Release can still undo the
  // earlier ones.
  for (const Binding& binding : data.entry->bindings) data.entry->applied.push_back(binding(view));
}

void ScenePopupBindings::Open(ScenePopupData& data) {
  if (!data.scene || !data.owner) return;
  data.opened = true;
  const Ready ready = std::exchange(data.ready, nullptr);
  if (!ready) return;
  data.entry->executing = true;
  try {
    ready();
  } catch (...) {
    // `ready` may have destroyed the scene, and the entry with it.
    if (data.scene) data.entry->executing = false;
    throw;
  }
  if (data.scene) data.entry->executing = false;
}

void ScenePopupBindings::Release(ScenePopupData& data, PopupCompletion completion) {
  const Released released = std::exchange(data.released, nullptr);
  if (!data.scene) return;
  const Ref<GameObject> view = data.entry->view;
  // View and undo steps are taken out before `released` runs, since a new request for the same
  // popup may fill the entry again.
  const std::vector<Undo> applied = std::exchange(data.entry->applied, {});
  std::exception_ptr failure;
  try {
    if (data.opened && data.owner && released) released(completion);  // may request the same popup again
  } catch (...) {
    failure = std::current_exception();
  }
  // Runs after `released`, which can therefore still use the bound fields, and also if it threw;
  // the exception goes on only after the cleanup.
  for (const Undo& undo : applied) undo();
  if (data.scene && data.entry->view == view) data.entry->view = nullptr;
  if (failure) std::rethrow_exception(failure);
}

}  // namespace game

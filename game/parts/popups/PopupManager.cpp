/*
 * Leads popup requests from a queue (pending_) through one loading slot (loading_) to a stack of
 * open popups (stack_). Ask queues a request, ProcessNextRequest loads it when its parent is the
 * topmost open popup, and Open puts it on the stack. NotifyOpened and NotifyClosed complete the
 * two transitions, and FinishPending or FinishActive ends the request. Views and subscribers may
 * call back into the manager in between, so the code asks IsOurs again before it goes on. OnFrame
 * drives loading, time limits and prewarming. Initialize must come first.
 */
#include "game/parts/popups/PopupManager.h"

#include <set>

#include "base/Letters.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/KeepFirst.h"
#include "game/parts/popups/PopupView.h"

namespace game {
using Request = PopupManager::Request;
constexpr float dissolveSeconds = 0.15f;
constexpr const char* isGone = "Popup instance was destroyed externally.";

// ---- the catalog ----

static void Check(const PopupCatalog& popups) {
  std::set<std::string> ids;
  for (const PopupDefinition& one : popups.popups) {
    const bool keepsEnough =
        one.cachePolicy != PopupCachePolicy::DestroyOnClose && one.maxCachedInstances >= one.prewarmCount;
    if (IsBlank(one.id) || IsBlank(one.resourcesPath)) {
      throw std::invalid_argument("Each popup needs an ID and a Resources path.");
    }
    if (!ids.insert(one.id).second) throw std::invalid_argument("Duplicate popup ID: " + one.id);
    if (one.resourcesPath.find('\\') != std::string::npos || ToLower(one.resourcesPath).ends_with(".prefab")) {
      throw std::invalid_argument("Use a Resources path with forward slashes and no extension: " + one.id);
    }
    // Rejects, for example, a prewarmCount of 2 with maxCachedInstances 1: the cache would destroy
    // the second instance as soon as it is made.
    if (one.prewarmCount > 0 && !keepsEnough) {
      throw std::invalid_argument("Prewarming requires enough retained instances: " + one.id);
    }
  }
}

static const PopupDefinition* DefinitionOf(const PopupCatalog& popups, const std::string& id) {
  const auto found = std::ranges::find(popups.popups, id, &PopupDefinition::id);
  return found == popups.popups.end() ? nullptr : &*found;
}
bool PopupManager::IsRegistered(const std::string& id) const { return DefinitionOf(catalog_, id) != nullptr; }

void PopupManager::Initialize(PopupCatalog popups, std::unique_ptr<IPopupPrefabLoader> loader) {
  if (initialized_) throw std::logic_error("PopupManager has already been initialized.");
  Check(popups);
  // From now on requests and instances point to definitions inside this catalog, so its list must
  // not change any more.
  catalog_ = std::move(popups);
  // A deadline equal to the current time counts as passed. With a limit of zero or less, a popup
  // would fail before it could load.
  catalog_.operationTimeout = std::max(catalog_.operationTimeout, 0.1f);
  const auto countInUse = [this](const PopupDefinition& definition) {
    // A loading request is not on the stack yet and has to be counted separately.
    const bool isLoading = loading_ && loading_->Definition == &definition;
    return static_cast<int>(std::ranges::count(stack_, &definition, &PopupHandle::Definition)) + isLoading;
  };
  instances_.Initialize(catalog_, Object(), std::move(loader), countInUse);
  initialized_ = true;
}

void PopupManager::Prewarm(const std::string& id, int count) {
  const PopupDefinition* definition = DefinitionOf(catalog_, id);
  if (!definition) throw std::invalid_argument("Popup is not registered: " + id);
  instances_.Prewarm(*definition, count);
}

// ---- requests ----

Request PopupManager::FailedHandle(const std::string& id, const std::string& error) {
  const Request request = std::make_shared<PopupHandle>();
  request->Id = id;
  request->Finish(PopupCompletion::Failed, error);
  return request;
}

Request PopupManager::Ask(const std::string& id, std::any data, Priority priority, Request parent) {
  const Request request = std::make_shared<PopupHandle>();
  request->Id = id;
  request->Sequence = instances_.NextNumber();
  const PopupDefinition* definition = DefinitionOf(catalog_, id);
  if (!definition) {
    request->Finish(PopupCompletion::Failed, "Popup is not registered: " + id);
    return request;
  }
  request->Priority = priority.value_or(definition->priority);
  // A parent that is closing would take the new popup down with it, so the request is cancelled
  // here and never enters the queue.
  if (!Accepts() || (parent && (!IsOurs(parent) || parent->State == PopupState::Closing))) {
    request->Finish(PopupCompletion::Cancelled, "");
    return request;
  }
  request->Owner = this;
  request->Definition = definition;
  // False for popups that open on another screen to which a button such as PLAY has just led: the player has not asked
  // for them.
  request->IsAskedFor = Button::IsClicking() && resumedAt_ != Clock::ForegroundTime();
  request->Data = std::move(data);
  request->Parent = std::move(parent);
  pending_.push_back(request);
  return request;
}

Request PopupManager::Enqueue(const std::string& id, std::any data, Priority priority) {
  return Ask(id, std::move(data), priority, nullptr);
}

Request PopupManager::Push(const std::string& id, std::any data, Request parent, Priority priority) {
  // If nothing is open yet, the popup that is loading becomes the parent, and the new one opens
  // above it later. If nothing is loading either, the parent stays null and this works like
  // Enqueue.
  if (!parent) parent = stack_.empty() ? loading_ : Top();
  return Ask(id, std::move(data), priority, std::move(parent));
}

Request PopupManager::Replace(const Request& target, const std::string& id, std::any data, Priority priority) {
  const bool isActive = target && target->Owner.Get() == this;  // true also while the popup is ending
  if (!isActive) return FailedHandle(id, "Replacement target is no longer active.");
  // The new request gets the target's parent, not the target itself, because Close cancels
  // everything that descends from the target. If the new request is refused, the target stays
  // open.
  const Request request = Ask(id, std::move(data), priority, target->Parent);
  if (!request->IsCompleted()) Close(target);
  return request;
}

bool PopupManager::SetPriority(const Request& request, int priority) {
  if (!IsOurs(request) || request->State != PopupState::Queued) return false;
  request->Priority = priority;
  return true;
}

void PopupManager::PresentImmediately(const Request& request) {
  if (!IsOurs(request) || request->State != PopupState::Queued) return;
  // The mark stays on the request. If it is not its turn now, because another popup is open or a
  // higher priority comes first, the manager tries again when a popup has opened or closed.
  request->IsImmediate = true;
  ProcessNextRequest(true);
}

bool PopupManager::IsOurs(const Request& request) const {
  // A request that FinishActive is just ending no longer counts, so calls from its own view cannot
  // end it a second time.
  return request && request->Owner.Get() == this && !request->Finalizing;
}

// ---- from the queue to the screen ----

// Ends requests whose parent is closing. Returns the request with the highest priority; among equals the oldest
// request.
Request PopupManager::ChooseNext() {
  const auto isOrphan = [this](const Request& one) {
    return one->Parent && (!IsOurs(one->Parent) || one->Parent->State == PopupState::Closing);
  };
  // Works on a copy, since FinishPending removes entries from the queue and its subscribers may
  // add new ones.
  for (const Request& request : std::vector(pending_)) {
    if (IsOurs(request) && isOrphan(request)) FinishPending(request, PopupCompletion::Cancelled, "");
  }
  const Request top = Top();
  Request best;
  for (const Request& request : pending_) {
    // A request without a parent waits for an empty stack. If A is open, B with parent A opens
    // even when C without a parent has a higher priority; C follows after A has gone.
    const bool isItsTurn = request->Parent == top && (!top || top->State == PopupState::Open);
    // Only a strictly higher priority wins, which keeps the oldest among equals: of 5, 7 and 7 in
    // this order, the second is chosen.
    if (isItsTurn && (!best || request->Priority > best->Priority)) best = request;
  }
  return best;
}

// Returns false if there was nothing to do.
bool PopupManager::ProcessNextRequest(bool immediateOnly) {
  if (!initialized_ || !Accepts()) return false;
  if (!loading_) {
    const Request next = ChooseNext();
    // ChooseNext may have raised Completed events, and their subscribers may have stopped the
    // manager or started another load. Hence both conditions are checked again.
    if (!Accepts() || loading_ || !next || (immediateOnly && !next->IsImmediate)) return false;
    std::erase(pending_, next);
    loading_ = next;
    next->State = PopupState::Loading;
    next->Deadline = Clock::ForegroundTime() + Timeout();
  } else if (immediateOnly) {
    // A load is already under way, and OnFrame polls it. There is nothing to speed up.
    return false;
  }
  Load(loading_);
  return true;
}

// Takes the request by value, because loading_ is cleared on the way and a reference to it would
// turn null.
void PopupManager::Load(Request request) {
  if (Clock::ForegroundTime() >= request->Deadline) {
    return FinishPending(request, PopupCompletion::Failed, "Popup loading timed out.");
  }
  try {
    const PopupInstances::Acquired acquired = instances_.TryAcquire(*request->Definition);
    // The request stays in loading_, and the next frame asks again until the deadline passes.
    if (!acquired.ready) return;
    if (!IsOurs(request)) {  // creating the instance has ended the request
      if (!acquired.instance) return;
      // The finished instance has no request any more, but goes to the cache if its policy allows.
      // A failure of its view can only be logged.
      const auto failure = PutAway(*acquired.instance, PopupCompletion::Cancelled, true);
      if (failure) Fail(request, *failure);
      return;
    }
    if (!acquired.instance) return FinishPending(request, PopupCompletion::Failed, acquired.error);
    // Frees the slot before Open, since the view may report that it is open at once and the next
    // immediate request then needs the slot.
    loading_ = nullptr;
    Open(request, *acquired.instance);
  } catch (const std::exception& error) {
    Fail(request, error.what());
  }
}

static bool HasGround(const Request& popup) { return popup->Definition->backdrop != PopupBackdrop::None; }

static void GuardTaps(PopupHandle& popup) {
  const PopupArrival arrival = popup.Definition->arrival;
  if (arrival == PopupArrival::Hurried) return;
  const bool isExpected = popup.IsAskedFor || arrival == PopupArrival::Awaited;
  popup.Guard.Begin(isExpected ? TapGuard::expected : TapGuard::unexpected);
}

void PopupManager::Open(const Request& request, PopupInstance instance) {
  request->Instance = instance;
  request->State = PopupState::Opening;
  request->Deadline = Clock::ForegroundTime() + Timeout();
  // Evaluated before the request joins the stack, so that its own backdrop does not count. A popup
  // that hides the others has no second backdrop showing through and keeps its full alpha.
  const bool isAboveAnother = !request->Definition->hideCoveredPopups && std::ranges::any_of(stack_, HasGround);
  const float dimming = isAboveAnother ? catalog_.dimmingAboveOthers : 1;
  stack_.push_back(request);
  if (catalog_.guardsTaps) GuardTaps(*request);
  Graphics::Dissolve(dissolveSeconds);
  // False if a callback has ended or closed the request, and then Open stops quietly. Throws if
  // the request goes on but its objects are gone, so that the handler below fails it.
  const auto stillOpens = [&] {
    const bool isOpening = IsOurs(request) && request->State == PopupState::Opening;
    if (isOpening && !request->Instance->IsThere()) throw std::runtime_error(isGone);
    return isOpening;
  };
  try {
    instances_.Activate(instance, dimming);
    // The view receives the request while its objects are still inactive, so it can fill itself
    // before it is seen.
    instance.View->Prepare(request);
    if (!stillOpens()) return;
    instance.View->Object().SetActive(true);
    instance.Root->SetActive(true);
    // Sets the canvas order and blocks touches on what lies below before the opening begins.
    RefreshLayers();
    if (stillOpens()) instance.View->OnOpen(request);
  } catch (const std::exception& error) {
    Fail(request, error.what());
  }
}

void PopupManager::NotifyOpened(Request request) {
  // Ignores a report that comes twice, or after the popup was closed or has timed out.
  if (!IsOurs(request) || request->State != PopupState::Opening) return;
  request->State = PopupState::Open;
  request->WasShown = true;
  LogInfo("Popup: {}", request->Id);
  RefreshLayers();
  if (IsOurs(request)) request->NotifyOpened();
  // Immediate requests that waited for this popup to open can follow now. Others wait for the next
  // frame.
  ProcessNextRequest(true);
}

// ---- the end of a popup ----

void PopupManager::Close(Request request, std::any result) {
  if (!IsOurs(request) || request->State == PopupState::Closing) return;
  // A popup that is still queued or loading has nothing to animate. It ends as cancelled, and
  // `result` is dropped.
  if (!request->Instance) return Cancel(request);
  CancelDescendants(request);
  // Ending the descendants raises their events, and a subscriber may have closed this popup
  // meanwhile.
  if (!IsOurs(request) || request->State == PopupState::Closing) return;
  request->Result = std::move(result);
  request->State = PopupState::Closing;
  request->Deadline = Clock::ForegroundTime() + Timeout();
  // The new state makes the popup's controls stop reacting before its closing animation starts.
  RefreshLayers();
  if (IsOurs(request) && !request->Instance->IsThere()) return FinishActive(request, PopupCompletion::Failed, isGone);
  try {
    if (IsOurs(request)) request->Instance->View->OnClose(request);
  } catch (const std::exception& error) {
    Fail(request, error.what());
  }
  if (IsOurs(request)) ClearGround(*request);
}

// Shows what the popup has hidden or blurred while the popup still shrinks. The backdrop fades by itself: a dissolve
// would show the popup a second time, at full size.
void PopupManager::ClearGround(const PopupHandle& popup) {
  if (!catalog_.clearsViewWhileClosing || !popup.Instance->Backdrop) return;
  const Ref<Group> ground = popup.Instance->Backdrop->Get<Group>();
  ground->FadeTo(0, dissolveSeconds).Ease(Ease::Linear).InRealTime().Play(ground);
}

void PopupManager::NotifyClosed(const Request& request) {
  if (IsOurs(request) && request->State == PopupState::Closing) FinishActive(request, PopupCompletion::Closed);
}

void PopupManager::Cancel(Request request) {
  if (!IsOurs(request)) return;
  // Descendants go first, so that none is left above a popup that has disappeared. Unlike Close,
  // this plays no closing animation.
  CancelDescendants(request);
  End(request, PopupCompletion::Cancelled);
}

static bool IsBelow(const PopupHandle& child, const Request& ancestor) {
  for (Request above = child.Parent; above; above = above->Parent) {
    if (above == ancestor) return true;
  }
  return false;
}

void PopupManager::CancelDescendants(const Request& parent) {
  std::vector<Request> all = pending_;
  if (loading_) all.push_back(loading_);
  all.insert(all.end(), stack_.rbegin(), stack_.rend());
  // The list must be complete before the first request ends, because Finish clears Parent. If A
  // leads to B and B to C, ending B first would cut the chain by which C is found below A.
  std::erase_if(all, [&](const Request& one) { return !IsBelow(*one, parent); });
  for (const Request& one : all) End(one, PopupCompletion::Cancelled);
}

void PopupManager::End(const Request& request, PopupCompletion completion, const std::string& error) {
  // Open gives the request its instance, so this tells a popup on the stack from one that is
  // queued or loading.
  if (request->Instance) return FinishActive(request, completion, error);
  FinishPending(request, completion, error);
}

void PopupManager::FinishPending(Request request, PopupCompletion completion, const std::string& error) {
  if (!IsOurs(request)) return;
  std::erase(pending_, request);
  if (loading_ == request) loading_ = nullptr;
  request->Finish(completion, error);
  // While popups are suspended no instances are prewarmed, so templates kept just for that are
  // unloaded too.
  instances_.DropUnusedLoads(!suspended_);
}

void PopupManager::Fail(const Request& request, const std::string& error) {
  if (!IsOurs(request)) return LogError("[Popups] {} failed: {}", request->Id, error);  // the request had ended before
  CancelDescendants(request);
  End(request, PopupCompletion::Failed, error);
}

// False once the popup has shrunk away and its backdrop is clear. In this case no dissolve is needed. It would show a
// moving ball twice.
static bool IsSeen(const PopupInstance& popup) {
  const auto isClear = [](const Ref<Component>& part) {
    const Ref<Group> group = part ? part->Get<Group>() : nullptr;
    return group && group->Alpha() == 0;
  };
  return !isClear(popup.View) || !isClear(popup.Backdrop);
}

void PopupManager::FinishActive(Request request, PopupCompletion completion, std::string error, bool retainInstance) {
  if (!IsOurs(request)) return;
  // Must precede the call to the view in PutAway: if the view closes or cancels the popup there,
  // IsOurs refuses.
  request->Finalizing = true;
  std::erase(stack_, request);
  if (IsSeen(*request->Instance)) Graphics::Dissolve(dissolveSeconds);
  // An exception from the view turns even a regular close into a failure, and Finish then discards
  // the result.
  if (const auto failure = PutAway(*request->Instance, completion, retainInstance)) {
    completion = PopupCompletion::Failed;
    error = *failure;
  }
  // The popup has left the stack, so the one below regains its controls before subscribers of
  // Completed run.
  RefreshLayers();
  request->Finish(completion, error);
  instances_.DropUnusedLoads(!suspended_);
  // After a cancellation or failure, the next request waits for OnFrame. That keeps new popups
  // from opening while a whole group is being ended.
  if (completion == PopupCompletion::Closed) ProcessNextRequest(true);
}

// Returns what the view has thrown, or nothing. After an exception the instance is not reused.
std::optional<std::string> PopupManager::PutAway(PopupInstance instance, PopupCompletion completion, bool retain) {
  std::optional<std::string> failure;
  try {
    if (instance.View) instance.View->Release(completion);
  } catch (const std::exception& error) {
    failure = error.what();
  }
  if (instance.Root) instance.Root->SetActive(false);
  if (!instance.Root) return failure;
  // A cached instance must start uncovered, or the next refresh would report a change of coverage
  // that did not happen.
  instance.Covered = false;
  if (retain && !failure && completion != PopupCompletion::Failed) {
    instances_.Retain(instance);
  } else {
    instance.Root->Destroy();
  }
  return failure;
}

// ---- each frame ----

bool PopupManager::LeavesBackKey() {
  const Ref<PopupManager> popups = Instance();
  return Input::WasBackPressed() && (!popups || !popups->Top());
}

void PopupManager::OnFrame() {
  if (!initialized_ || !Accepts()) return;
  if (!stack_.empty()) WatchActive();
  WatchTaps();
  const Request top = Top();
  // The press is taken only if the topmost popup is fully open. During a transition its view is
  // not told.
  if (top && top->State == PopupState::Open && Input::TakeBackPress()) top->Instance->View->OnBackKey();
  // Prewarming gets only frames in which no request was loaded. Suspension is checked again
  // because the calls above may have caused it.
  if (!suspended_ && !ProcessNextRequest(false)) instances_.WarmOneInstance();
}

void PopupManager::WatchTaps() {
  const Request top = Top();
  if (!top || !top->Guard.IsHolding()) return;
  top->Guard.Update();
  // The guard has just run out, and this refresh is what enables the controls.
  if (!top->Guard.IsHolding()) RefreshLayers();
}

static const char* FaultOf(const PopupHandle& popup) {
  if (!popup.Instance->IsThere()) return isGone;
  // Only opening and closing have a time limit here. An open popup may stay as long as the player
  // likes.
  const bool hangs = popup.State != PopupState::Open && popup.Deadline <= Clock::ForegroundTime();
  return hangs ? "Popup transition timed out." : nullptr;
}

// Ends popups that hang or have lost their objects, so that other popups can open.
void PopupManager::WatchActive() {
  const auto isFine = [this](const Request& request) { return !IsOurs(request) || !FaultOf(*request); };
  if (std::ranges::all_of(stack_, isFine)) return;
  // Needs a copy because Fail removes requests from the stack, including descendants that come
  // later in this loop.
  for (const Request& request : std::vector(stack_)) {
    const char* error = IsOurs(request) ? FaultOf(*request) : nullptr;
    if (error) Fail(request, error);
  }
}

// ---- layers ----

void PopupManager::RefreshLayers() {
  refreshRequested_ = true;
  // A view may cause another refresh while it is being told of this one. The nested call only
  // leaves the mark, and the running loop makes one more pass with the new state.
  if (refreshingLayers_) return;
  refreshingLayers_ = true;
  while (std::exchange(refreshRequested_, false)) RefreshLayersOnce();
  refreshingLayers_ = false;
}

template <class Call>
static void Tell(PopupView& view, Call call) {
  // An exception from one view must not end the pass: the popups below would keep old settings,
  // and refreshingLayers_ would stay set and block later refreshes.
  try {
    call(view);
  } catch (...) {
    LogException(view.LogName());
  }
}

void PopupManager::RefreshLayersOnce() {
  bool hidden = false, blocked = false;  // true below a popup that hides or blocks what is under it
  const std::vector<Request> popups = stack_;
  // Goes from the topmost popup down, since each one decides what the popups below it may show and
  // receive.
  for (std::size_t i = popups.size(); i-- > 0;) {
    const Request& request = popups[i];
    if (!IsOurs(request) || !request->Instance->IsThere()) continue;
    const PopupInstance popup = *request->Instance;
    const PopupDefinition& definition = *request->Definition;
    // Each popup has two numbers: with a sortingOrder of 100, the third one (i = 2) gets 104 for
    // its canvas, and its view is told 105.
    const int order = catalog_.sortingOrder + 2 * static_cast<int>(i);
    const bool takesTouches = !hidden && !blocked;
    // A popup that is opening, closing or guarded still takes touches, so they do not reach what
    // lies below, but its controls do not react.
    const bool interactive = takesTouches && request->State == PopupState::Open && !request->Guard.IsHolding();
    popup.Canvas->SetOrder(order);
    popup.Group->SetAlpha(hidden ? 0.0f : 1.0f);
    popup.Group->SetBlocksTouches(takesTouches);
    popup.Group->SetInteractable(interactive);
    if (const Ref<Group> inner = popup.View->Get<Group>()) inner->SetInteractable(interactive);
    Tell(*popup.View,
         [&](PopupView& view) { view.OnPresentationChanged({order + 1, !hidden, interactive, takesTouches}); });

    const bool covered = i + 1 < popups.size();
    // The call above may have destroyed the view or ended the request, so both are checked again.
    // The view hears of coverage only when it changes.
    if (popup.View && request->Instance && std::exchange(request->Instance->Covered, covered) != covered) {
      Tell(*popup.View, [&](PopupView& view) { view.OnCoverageChanged(covered); });
    }
    const bool clearsView = catalog_.clearsViewWhileClosing && request->State == PopupState::Closing;
    // With clearsViewWhileClosing, a closing popup reveals those below it at once. It still blocks
    // touches on them if it is modal.
    hidden = hidden || (definition.hideCoveredPopups && !clearsView);
    blocked = blocked || definition.modal;
  }
  blocking_ = blocked;
  PresentationChanged.Raise(*this);
}

// ---- all popups ----

void PopupManager::Suspend() {
  // Set before ClearAll, which reads it and then also unloads templates that were kept only for
  // prewarming. Instances already in the cache stay.
  suspended_ = true;
  ClearAll(true);
}

void PopupManager::Resume() {
  if (clearing_ || !suspended_) return;
  suspended_ = false;
  // Ask compares this with the clock, so a request made at the same moment does not count as asked
  // for by the player.
  resumedAt_ = Clock::ForegroundTime();
  PresentationChanged.Raise(*this);
}

void PopupManager::ClearAll(bool keepCache) {
  if (clearing_) return;
  clearing_ = true;
  // Runs at the end, also after an exception: otherwise no popup could open any more.
  const std::shared_ptr<void> ended(nullptr, [this](void*) {
    clearing_ = false;
    RefreshLayers();
  });
  // Emptying the queue first leaves no old request that could move up and load while the others
  // are ended.
  const std::vector<Request> queued = std::exchange(pending_, {});
  if (loading_) FinishPending(loading_, PopupCompletion::Cancelled, "");
  for (const Request& request : queued) FinishPending(request, PopupCompletion::Cancelled, "");
  while (!stack_.empty()) FinishActive(stack_.back(), PopupCompletion::Cancelled, "", keepCache);
  keepCache ? instances_.DropUnusedLoads(!suspended_) : ClearCache();
}

void PopupManager::OnCreated() {
  if (!KeepFirst(instance_, *this)) return;
  Object().KeepBetweenScenes();
  // The guard is also checked just before a press, so a press that comes after its time is up
  // finds the controls enabled.
  engine::Interface::BeforePress.Add(this, &PopupManager::WatchTaps);
}

void PopupManager::OnDisabled() {
  if (initialized_) Suspend();
}

void PopupManager::OnDestroyed() {
  ClearAll(false);
  // Comes last, because ClearAll ends with a refresh that still informs these subscribers.
  PresentationChanged = {};
}

}  // namespace game

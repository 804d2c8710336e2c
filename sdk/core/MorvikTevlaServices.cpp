/*
 * Implements a registry with one ServiceSlot for each service type, plus a shared list of the
 * bound slots. Bind stores an instance or a factory, Get returns the instance or makes it at first
 * use, and Announce lists the slot and raises ServiceRegistered. Dispose ends a service but keeps
 * its binding, while Remove also clears the slot and raises ServiceRemoved. These methods call
 * each other with mutex_ held, so it must be a recursive mutex. Code that needs both locks takes
 * mutex_ before the list's.
 */
#include "sdk/core/MorvikTevlaServices.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/Text.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
using base::ArgumentError;
using base::Format;
using base::TypeName;
using detail::ServiceSlot;

namespace {
struct AllSlots {
  std::mutex mutex;
  std::vector<ServiceSlot*> bound;  // in the order of their first binding

  std::vector<ServiceSlot*> Copy() {
    // Callers work on a copy, so the list's mutex is not held while they lock a slot. Holding it
    // would reverse the usual lock order and could deadlock with a thread that is binding.
    const std::lock_guard lock(mutex);
    return bound;
  }
  // Returns the slots in the order for disposing, so that a service can still use the services that it was built on.
  std::vector<ServiceSlot*> LatestFirst() {
    std::vector<ServiceSlot*> slots = Copy();
    std::ranges::reverse(slots);
    return slots;
  }
};
AllSlots& All() {
  // Never deleted, so that services can still be reached while static objects are destroyed.
  static AllSlots& all = *new AllSlots;
  return all;
}

const char* NameOf(ServiceLifeCycle lifeCycle) {
  return lifeCycle == ServiceLifeCycle::Singleton ? "Singleton" : "Transient";
}
}  // namespace

void ServiceSlot::Bind(Binding binding, bool replace) {
  const std::lock_guard lock(mutex_);
  const std::string key = TypeName(type_);
  // All checks come before the first change, so a refused binding leaves the slot as it was.
  if (!binding.instance && !binding.factory) {
    throw base::ArgumentNullError(binding.implementation ? "service" : "factory");
  }
  if (replace && !bound_) {
    throw ArgumentError(Format("Can not replace a binding that has not been registered. Key: {0}", key), "service");
  }
  if (replace && binding.lifeCycle != lifeCycle_) {
    throw ArgumentError(
        Format("Can not replace binding with a different life cycle existing ({0}) != replaced ({1}). Key: {2}",
               NameOf(lifeCycle_), NameOf(binding.lifeCycle), key),
        "lifeCycle");
  }
  if (!replace && bound_) {
    throw ArgumentError(Format("An item with the same key has already been added. Key: {0}", key), "service");
  }
  if (binding.instance && binding.lifeCycle == ServiceLifeCycle::Transient) {
    throw ArgumentError(Format("Cannot seed a transient instance. Key: {0}", key), "service");
  }
  // Binding the same instance again must not dispose it. A replacement by a factory has no
  // instance, so a service that was already made is disposed here.
  if (replace && binding.instance != Peek()) Dispose(Format("Service dispose failed for '{0}'.", key));
  // Empty if a factory is bound, so that the next Get calls the new factory.
  instance_.Exchange(std::move(binding.instance));
  factory_ = std::move(binding.factory);
  implementation_ = binding.implementation;
  lifeCycle_ = binding.lifeCycle;
  // The mark belongs to the old instance; the new one has yet to be disposed.
  disposed_ = false;
  Announce();
}

ServiceSlot::Instance ServiceSlot::Get(const Factory& unbound) {
  // Once the instance exists, this returns it without taking the lock.
  if (Instance present = Peek()) return present;
  const std::lock_guard lock(mutex_);
  // Another thread may have made the instance while this one waited for the lock.
  if (Instance present = Peek()) return present;
  const Factory make = bound_ ? factory_ : unbound;  // a copy: it may bind the service itself
  if (!make) {
    throw base::InvalidOperation(Format("ServiceBridge<{0}, {1}> not initialized. Did you forget to add the service?",
                                        TypeName(type_), "sdk::MorvikTevlaServiceScope"));
  }
  // Runs under the lock, so other threads that need this service wait instead of making a second
  // one.
  Instance made = make();
  // A transient service is never stored, so each Get makes a new one.
  if (lifeCycle_ == ServiceLifeCycle::Transient) return made;
  instance_.Exchange(made);
  // Made by the caller's fallback factory: the slot becomes bound now, with the contract type as
  // its implementation.
  if (!bound_) {
    implementation_ = &type_;
    Announce();
  }
  return made;
}

void ServiceSlot::Announce() {
  bound_ = true;
  {
    const std::lock_guard lock(All().mutex);
    // A replaced binding keeps its place in the order. One that was removed and bound again goes
    // to the end.
    if (std::ranges::find(All().bound, this) == All().bound.end()) All().bound.push_back(this);
  }
  const ServiceRegistration registration = Describe();
  const auto report = [&](const std::exception_ptr& error) {
    CoreLog().Exception(error, Format("ServiceRegistered handler failed for '{0}'.", TypeName(type_)));
  };
  // Bind and Get still hold mutex_ here, so a handler must not wait for another thread that uses
  // this service.
  MorvikTevlaServices::ServiceRegistered().RaiseReporting(report, registration);
}

void ServiceSlot::WhenBound(std::function<void()> callback) {
  const auto call = [type = &type_, callback = std::move(callback)] {
    try {
      callback();
    } catch (...) {
      CoreLog().Exception(std::current_exception(),
                          Format("WhenServiceRegistered callback failed for '{0}'.", TypeName(*type)));
    }
  };
  // The lock is held from this check until the handler is added, so a binding by another thread
  // can't slip in between unnoticed.
  std::unique_lock lock(mutex_);
  if (bound_) {
    // The callback runs without the lock, as it may take long or use other services.
    lock.unlock();
    return call();
  }
  auto& event = MorvikTevlaServices::ServiceRegistered();
  const auto number = std::make_shared<std::uint64_t>();  // 0 after the callback
  *number = event.Add("WhenServiceRegistered", [=, &event, type = &type_](const ServiceRegistration& registration) {
    // The event reports services of all types, so the others are skipped.
    if (*registration.ContractType != *type || *number == 0) return;
    // Set to 0 and unsubscribed before the call, so a callback that causes another registration of
    // this type doesn't run twice.
    event.Remove(std::exchange(*number, 0));
    call();
  });
}

// Disposes once, even if the service removes itself during the call.
void ServiceSlot::Dispose(const std::string& failure) {
  const std::lock_guard lock(mutex_);
  const Instance present = Peek();
  // Marked before the call, so that a nested Dispose returns here.
  if (!present || disposed_.exchange(true)) return;
  try {
    // If dispose_ returns false, the mark is taken back and a later call tries again. After an
    // exception the mark stays, so there is no second try.
    if (!dispose_(present.get())) disposed_ = false;
  } catch (...) {
    CoreLog().Exception(std::current_exception(), failure);
  }
}

bool ServiceSlot::Remove() {
  const std::lock_guard lock(mutex_);
  Dispose(Format("Service dispose failed for '{0}'.", TypeName(type_)));
  // Checked only after disposing: a service that removed itself meanwhile has already cleared the
  // slot, and the event is not raised twice.
  if (!bound_) return false;
  instance_.Exchange(nullptr);
  factory_ = nullptr;
  implementation_ = nullptr;
  lifeCycle_ = ServiceLifeCycle::Singleton;
  bound_ = disposed_ = false;
  {
    const std::lock_guard all(All().mutex);
    std::erase(All().bound, this);
  }
  const auto report = [&](const std::exception_ptr& error) {
    CoreLog().Exception(error, Format("ServiceRemoved handler failed for '{0}'.", TypeName(type_)));
  };
  MorvikTevlaServices::ServiceRemoved().RaiseReporting(report, type_);
  return true;
}

ServiceRegistration ServiceSlot::Describe() const {
  const std::lock_guard lock(mutex_);
  // The last value is false for a factory that has not been used yet, and for transient services.
  return {&type_, implementation_, lifeCycle_, Peek() != nullptr};
}

void MorvikTevlaServices::Clear() {
  for (ServiceSlot* slot : All().LatestFirst()) slot->Remove();
  // Raised before the handlers are removed below, so that they still hear of it.
  ServicesCleared().RaiseReporting(
      [](const std::exception_ptr& error) { CoreLog().Exception(error, "ServicesCleared handler failed."); });
  // This also drops the handlers that WhenBound added, so callbacks still waiting there won't run
  // at a later binding.
  ServiceRegistered().RemoveAll();
  ServiceRemoved().RemoveAll();
  ServicesCleared().RemoveAll();
}

void MorvikTevlaServices::DisposeAll() {
  // The bindings stay, so Get goes on returning the same instances after this.
  for (ServiceSlot* slot : All().LatestFirst()) slot->Dispose("Service dispose failed during DisposeAll.");
}

std::vector<ServiceRegistration> MorvikTevlaServices::GetRegistrations() {
  std::vector<ServiceRegistration> registrations;
  for (const ServiceSlot* slot : All().Copy()) registrations.push_back(slot->Describe());
  return registrations;
}

base::SharedEvent<void(const ServiceRegistration&)>& MorvikTevlaServices::ServiceRegistered() {
  static auto& event = *new base::SharedEvent<void(const ServiceRegistration&)>("ServiceRegistered");
  return event;
}
base::SharedEvent<void(const std::type_info&)>& MorvikTevlaServices::ServiceRemoved() {
  static auto& event = *new base::SharedEvent<void(const std::type_info&)>("ServiceRemoved");
  return event;
}
base::SharedEvent<void()>& MorvikTevlaServices::ServicesCleared() {
  static auto& event = *new base::SharedEvent<void()>("ServicesCleared");
  return event;
}

}  // namespace sdk

#pragma once
#include <atomic>
#include <concepts>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <typeinfo>
#include <vector>

#include "base/Errors.h"
#include "base/SharedEvent.h"
#include "base/SharedSlot.h"

namespace sdk {

enum class ServiceLifeCycle { Singleton, Transient };  // created once and kept, or anew for each request

// A service that must release something before the program ends.
class Disposable {
 public:
  virtual ~Disposable() = default;
  virtual void Dispose() = 0;
};

struct ServiceRegistration {
  const std::type_info* ContractType = nullptr;
  const std::type_info* ImplementationType = nullptr;  // null if a factory creates the service
  ServiceLifeCycle LifeCycle = ServiceLifeCycle::Singleton;
  bool IsInstantiated = false;
};

namespace detail {
// The binding of one interface.
class ServiceSlot {
 public:
  using Instance = std::shared_ptr<void>;
  using Factory = std::function<Instance()>;
  // `dispose` returns false if the service is not Disposable.
  ServiceSlot(const std::type_info& type, bool (*dispose)(void*)) : type_(type), dispose_(dispose) {}

  Instance Peek() const { return instance_.Get(); }
  Instance Get(const Factory& unbound);  // `unbound` creates a service that was not bound; null if it cannot be created
  struct Binding {
    Instance instance = nullptr;
    Factory factory = nullptr;
    const std::type_info* implementation = nullptr;
    ServiceLifeCycle lifeCycle = ServiceLifeCycle::Singleton;
  };
  void Bind(Binding binding, bool replace);
  bool Remove();
  void Dispose(const std::string& failure);  // if the service throws, logs `failure`
  bool IsBound() const { return bound_; }
  bool IsDisposed() const { return disposed_; }
  ServiceRegistration Describe() const;
  void WhenBound(std::function<void()> callback);

 private:
  void Announce();

  const std::type_info& type_;
  bool (*const dispose_)(void*);
  mutable std::recursive_mutex mutex_;
  base::SharedSlot<void> instance_;
  Factory factory_;
  const std::type_info* implementation_ = nullptr;
  ServiceLifeCycle lifeCycle_ = ServiceLifeCycle::Singleton;
  std::atomic<bool> bound_ = false, disposed_ = false;
};
}  // namespace detail

// The shared services of the SDK and the server client, found by their interface. Getting an existing service takes
// about 15 ns, and never waits for a thread that creates or binds one.
//
//   MorvikTevlaServices::Add<IKeychainService>(std::make_shared<FileKeychainService>(files));
//   if (const auto keychain = MorvikTevlaServices::TryGet<IKeychainService>()) ...
class MorvikTevlaServices {
 public:
  // Binds an instance, or a factory that is called at the first use. Each interface can be bound once. An instance
  // cannot be transient.
  template <class T>
  static void Add(std::type_identity_t<std::shared_ptr<T>> service,
                  ServiceLifeCycle lifeCycle = ServiceLifeCycle::Singleton) {
    Slot<T>().Bind({.instance = std::move(service), .implementation = &typeid(T), .lifeCycle = lifeCycle}, false);
  }
  template <class T>
  static void Add(std::function<std::shared_ptr<T>()> factory, ServiceLifeCycle lifeCycle) {
    Slot<T>().Bind({.factory = std::move(factory), .lifeCycle = lifeCycle}, false);
  }
  template <class T, std::derived_from<T> Implementation>
  static void Add(ServiceLifeCycle lifeCycle) {
    const auto make = []() -> std::shared_ptr<T> { return std::make_shared<Implementation>(); };
    Slot<T>().Bind({.factory = make, .implementation = &typeid(Implementation), .lifeCycle = lifeCycle}, false);
  }

  // Replaces a binding, and disposes the old instance. Throws if there is no binding, or if it has another life cycle.
  template <class T>
  static void Replace(std::type_identity_t<std::shared_ptr<T>> service,
                      ServiceLifeCycle lifeCycle = ServiceLifeCycle::Singleton) {
    Slot<T>().Bind({.instance = std::move(service), .implementation = &typeid(T), .lifeCycle = lifeCycle}, true);
  }
  template <class T>
  static void Replace(std::function<std::shared_ptr<T>()> factory, ServiceLifeCycle lifeCycle) {
    Slot<T>().Bind({.factory = std::move(factory), .lifeCycle = lifeCycle}, true);
  }
  template <class T, std::derived_from<T> Implementation>
  static void Replace(ServiceLifeCycle lifeCycle) {
    const auto make = []() -> std::shared_ptr<T> { return std::make_shared<Implementation>(); };
    Slot<T>().Bind({.factory = make, .implementation = &typeid(Implementation), .lifeCycle = lifeCycle}, true);
  }

  // Throws InvalidOperation if an interface is not bound. Concrete classes need no binding.
  template <class T>
  static std::shared_ptr<T> Get() {
    detail::ServiceSlot::Factory own;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
      own = [] { return std::make_shared<T>(); };
    return std::static_pointer_cast<T>(Slot<T>().Get(own));
  }
  // Never creates a service: returns null until Get has created it or an instance was bound.
  template <class T>
  static std::shared_ptr<T> TryGet() {
    return std::static_pointer_cast<T>(Slot<T>().Peek());
  }
  template <class T>
  static bool Exists() {  // whether TryGet returns a service
    return Slot<T>().Peek() != nullptr;
  }
  template <class T>
  static bool IsRegistered() {
    return Slot<T>().IsBound();
  }
  template <class T>
  static bool IsDisposed() {  // true after DisposeAll, if the service is Disposable
    return Slot<T>().IsDisposed();
  }
  // Calls back once with the service: now, or when it is bound. What the callback throws is logged.
  template <class T>
  static void WhenServiceRegistered(std::function<void(std::shared_ptr<T>)> callback) {
    Slot<T>().WhenBound([callback = base::Given(std::move(callback), "callback")] { callback(Get<T>()); });
  }

  template <class T>
  static bool Remove() {  // false if there was none; also removes a service whose Dispose throws
    return Slot<T>().Remove();
  }
  static void Clear();       // removes all services and all subscribers of the events
  static void DisposeAll();  // services stay bound; failures are logged

  static base::SharedEvent<void(const ServiceRegistration&)>& ServiceRegistered();
  static base::SharedEvent<void(const std::type_info& contract)>& ServiceRemoved();
  static base::SharedEvent<void()>& ServicesCleared();

  // ---- for callers outside this game ----
  static std::vector<ServiceRegistration> GetRegistrations();

 private:
  template <class T>
  static detail::ServiceSlot& Slot() {
    static detail::ServiceSlot& slot = *new detail::ServiceSlot(typeid(T), [](void* service) {
      if constexpr (std::is_polymorphic_v<T>) {
        auto* disposable = dynamic_cast<Disposable*>(static_cast<T*>(service));
        if (disposable) disposable->Dispose();
        return disposable != nullptr;
      } else {
        return false;
      }
    });
    return slot;
  }
};

}  // namespace sdk

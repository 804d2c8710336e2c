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

// A service that must let go of something before the program ends.
class Disposable {
 public:
  virtual ~Disposable() = default;
  virtual void Dispose() = 0;
};

struct ServiceRegistration {
  const std::type_info* ContractType = nullptr;
  const std::type_info* ImplementationType = nullptr;  // none when a factory makes it
  ServiceLifeCycle LifeCycle = ServiceLifeCycle::Singleton;
  bool IsInstantiated = false;
};

namespace detail {
// Everything about one contract.
class ServiceSlot {
 public:
  using Instance = std::shared_ptr<void>;
  using Factory = std::function<Instance()>;
  // `dispose` says whether the service has anything to dispose.
  ServiceSlot(const std::type_info& type, bool (*dispose)(void*)) : type_(type), dispose_(dispose) {}

  Instance Peek() const { return instance_.Get(); }
  Instance Get(const Factory& unbound);  // `unbound` makes one of a contract that nobody has bound, if that is possible
  struct Binding {
    Instance instance = nullptr;
    Factory factory = nullptr;
    const std::type_info* implementation = nullptr;
    ServiceLifeCycle lifeCycle = ServiceLifeCycle::Singleton;
  };
  void Bind(Binding binding, bool replace);
  bool Remove();
  void Dispose(const std::string& failure);  // what the service throws is logged with this text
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

// Where the SDK and the server client find their shared services, by the interface that they offer. Asking for one that
// exists takes some 15 ns, and waits for nobody who makes or binds one.
//
//   MorvikTevlaServices::Add<IKeychainService>(std::make_shared<FileKeychainService>(files));
//   if (const auto keychain = MorvikTevlaServices::TryGet<IKeychainService>()) ...
class MorvikTevlaServices {
 public:
  // Binds an instance, or a factory that is called when the service is first asked for. A contract is bound once. An
  // instance cannot be transient.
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

  // Binds a bound contract anew, with the same life cycle. Its old instance is disposed.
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

  // Throws InvalidOperation when nobody has bound an interface. A concrete class makes itself.
  template <class T>
  static std::shared_ptr<T> Get() {
    detail::ServiceSlot::Factory own;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
      own = [] { return std::make_shared<T>(); };
    return std::static_pointer_cast<T>(Slot<T>().Get(own));
  }
  // Never creates one: none until somebody has asked with Get, or bound an instance.
  template <class T>
  static std::shared_ptr<T> TryGet() {
    return std::static_pointer_cast<T>(Slot<T>().Peek());
  }
  template <class T>
  static bool Exists() {  // whether TryGet would find it
    return Slot<T>().Peek() != nullptr;
  }
  template <class T>
  static bool IsRegistered() {
    return Slot<T>().IsBound();
  }
  template <class T>
  static bool IsDisposed() {  // by DisposeAll; never one that is not Disposable
    return Slot<T>().IsDisposed();
  }
  // Calls back once with the service: now, or when it gets bound. What the callback throws is logged.
  template <class T>
  static void WhenServiceRegistered(std::function<void(std::shared_ptr<T>)> callback) {
    Slot<T>().WhenBound([callback = base::Given(std::move(callback), "callback")] { callback(Get<T>()); });
  }

  template <class T>
  static bool Remove() {  // false when there was none; a service that fails at its end is gone, too
    return Slot<T>().Remove();
  }
  static void Clear();       // removes all, and the subscribers of the events
  static void DisposeAll();  // services stay bound; a failure is logged
  static std::vector<ServiceRegistration> GetRegistrations();

  static base::SharedEvent<void(const ServiceRegistration&)>& ServiceRegistered();
  static base::SharedEvent<void(const std::type_info& contract)>& ServiceRemoved();
  static base::SharedEvent<void()>& ServicesCleared();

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

#pragma once
#include <climits>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Errors.h"
#include "base/Event.h"
#include "base/Text.h"

namespace sdk {

// A part of the SDK, or of code built on it, with its own start and end.
class IPackage {
 public:
  virtual ~IPackage() = default;
  virtual std::string Name() const = 0;  // "io.morvik.tevla.core"
  virtual std::string DisplayName() const = 0;
  virtual std::string Version() const = 0;
  virtual int Priority() const { return 0; }  // lower values start first, equal values by name
  virtual void Initialize() = 0;
  virtual void Shutdown() {}
};

// Starts all packages once, in order. If a package fails, this is logged and the others still start. Main thread only.
class PackageRegistry {
 public:
  // Throws if there is a package of the same class, or of the same name and priority. Call it before Initialize:
  // packages added later never start.
  void AddPackage(std::shared_ptr<IPackage> package);
  template <class Package>
  std::shared_ptr<Package> TryGetPackage() const {
    for (const auto& package : packages_) {
      const IPackage& one = *package;
      if (typeid(one) == typeid(Package)) return std::static_pointer_cast<Package>(package);
    }
    return nullptr;
  }

  bool IsInitialized() const { return initialized_; }
  void Initialize();
  void Shutdown();

  // Calls back once: when Initialize has ended, or now if it already has. Throws if there is no callback.
  void WhenAllPackagesInitialized(std::function<void()> callback);

  base::Event<IPackage&> PackageInitialized;
  base::Event<> AllPackagesInitialized;

  // ---- for callers outside this game ----
  template <class Package>
  bool IsPackageInitialized() const {
    return started_.contains(TryGetPackage<Package>().get());
  }
  bool IsPackageInitialized(const std::string& packageName) const;
  // Call back once: now, or when the package has started. Never for a package that fails. Throw if there is no such
  // package or no callback.
  template <class Package>
  void WhenPackageInitialized(std::function<void(Package&)> callback) {
    if (!callback) throw base::ArgumentNullError("callback");
    const auto package = TryGetPackage<Package>();
    if (!package) {
      throw base::InvalidOperation("Package of type " + base::TypeName(typeid(Package)) + " is not registered.");
    }
    WhenInitialized([package](const IPackage& one) { return &one == package.get(); },
                    [callback = std::move(callback)](IPackage& one) { callback(static_cast<Package&>(one)); });
  }
  void WhenPackageInitialized(const std::string& packageName, std::function<void(IPackage&)> callback);

 private:
  void WhenInitialized(std::function<bool(const IPackage&)> isWanted, std::function<void(IPackage&)> callback);

  std::vector<std::shared_ptr<IPackage>> packages_;  // in the order of their start
  std::set<const IPackage*> started_;
  bool initialized_ = false, isInitializing_ = false;
};

}  // namespace sdk

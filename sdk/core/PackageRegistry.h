#pragma once
#include <climits>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Event.h"

namespace sdk {

// A part of the SDK or of what is built on it, with a start and an end of its own.
class IPackage {
 public:
  virtual ~IPackage() = default;
  virtual std::string Name() const = 0;  // "io.morvik.tevla.core"
  virtual std::string DisplayName() const = 0;
  virtual std::string Version() const = 0;
  virtual int Priority() const { return 0; }  // lower ones start first, equal ones by name
  virtual void Initialize() = 0;
  virtual void Shutdown() {}
};

// Starts all packages once, in order. One that fails is logged, and the others still start. Main thread only.
class PackageRegistry {
 public:
  // Throws when one of the same class, or of the same name, is there. One that is added after Initialize stays idle.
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
  bool IsPackageInitialized(const std::string& name) const { return started_.contains(name); }

  // Call back once: now, or when it has happened. A package that fails never does.
  void WhenPackageInitialized(const std::string& name, std::function<void(IPackage&)> callback);
  void WhenAllPackagesInitialized(std::function<void()> callback);

  base::Event<IPackage&> PackageInitialized;
  base::Event<> AllPackagesInitialized;

 private:
  std::vector<std::shared_ptr<IPackage>> packages_;  // in the order of their start
  std::set<std::string> started_;
  bool initialized_ = false;
};

}  // namespace sdk

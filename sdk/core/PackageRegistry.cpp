#include "sdk/core/PackageRegistry.h"

#include <algorithm>

#include "base/Errors.h"
#include "sdk/core/LogCategory.h"

namespace sdk {

template <class Callback>
static void Guard(const Callback& callback) {
  try {
    callback();
  } catch (...) {
    CoreLog().Exception(std::current_exception(), "Package initialization callback failed.");
  }
}

void PackageRegistry::AddPackage(std::shared_ptr<IPackage> package) {
  if (!package) throw base::ArgumentError("Package cannot be null", "package");
  const IPackage& added = *package;
  for (const auto& other : packages_) {
    const IPackage& known = *other;
    if (typeid(known) == typeid(added) || known.Name() == added.Name()) {
      throw base::ArgumentError(base::Format("Package {0} was already registered", base::TypeName(typeid(added))),
                                "package");
    }
  }
  CoreLog().Info("Adding package {}", package->Name());
  const auto order = [](const auto& one) { return std::pair(one->Priority(), one->Name()); };
  packages_.insert(std::ranges::upper_bound(packages_, order(package), {}, order), package);
}

void PackageRegistry::Initialize() {
  if (initialized_) return;
  bool failed = false;
  const auto packages = packages_;  // a package may add others
  for (const auto& package : packages) {
    CoreLog().Info("Initializing package {}", package->Name());
    try {
      package->Initialize();
      started_.insert(package->Name());
      const auto report = [&](const std::exception_ptr& error) {
        CoreLog().Exception(error, "PackageInitialized handler failed for package '" + package->Name() + "'.");
      };
      PackageInitialized.RaiseReporting(report, *package);
    } catch (...) {
      failed = true;
      CoreLog().Exception(std::current_exception(), "Failed to initialize package " + package->Name());
    }
  }
  if (failed) CoreLog().Error("Failed to initialize packages, some features might not work as expected!");
  initialized_ = true;
  AllPackagesInitialized.RaiseReporting(
      [](const std::exception_ptr& error) { CoreLog().Exception(error, "AllPackagesInitialized handler failed."); });
}

void PackageRegistry::Shutdown() {
  for (const auto& package : packages_) {
    CoreLog().Info("Shutting-down package {}", package->Name());
    try {
      package->Shutdown();
    } catch (...) {
      CoreLog().Exception(std::current_exception(), "Failed to shut down package " + package->Name());
    }
  }
  started_.clear();
  initialized_ = false;
}

void PackageRegistry::WhenPackageInitialized(const std::string& name, std::function<void(IPackage&)> callback) {
  const auto found = std::ranges::find(packages_, name, [](const auto& package) { return package->Name(); });
  if (found == packages_.end()) throw base::InvalidOperation("Package '" + name + "' is not registered.");
  if (started_.contains(name)) return Guard([&] { callback(**found); });
  const auto number = std::make_shared<base::Subscription>();
  *number = PackageInitialized.Add([this, number, name, callback = std::move(callback)](IPackage& package) {
    if (package.Name() != name) return;
    const auto call = callback;  // the next line destroys this function
    PackageInitialized.Remove(*number);
    Guard([&] { call(package); });
  });
}

void PackageRegistry::WhenAllPackagesInitialized(std::function<void()> callback) {
  if (initialized_) return Guard(callback);
  const auto number = std::make_shared<base::Subscription>();
  *number = AllPackagesInitialized.Add([this, number, callback = std::move(callback)] {
    const auto call = callback;  // the next line destroys this function
    AllPackagesInitialized.Remove(*number);
    Guard(call);
  });
}

}  // namespace sdk

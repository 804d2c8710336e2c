#include "sdk/core/PackageRegistry.h"

#include <algorithm>
#include <utility>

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
  if (!package) throw base::ArgumentNullError("package", "Package cannot be null");
  const IPackage& added = *package;
  for (const auto& other : packages_) {
    const IPackage& known = *other;
    if (typeid(known) == typeid(added)) {
      throw base::ArgumentError(base::Format("Package {0} was already registered", base::TypeName(typeid(added))),
                                "package");
    }
    if (known.Name() == added.Name() && known.Priority() == added.Priority()) {
      throw base::ArgumentError(
          "Another package is already registered with the name " + added.Name() + " and the same priority", "package");
    }
  }
  CoreLog().Info("Adding package {}", package->Name());
  const auto order = [](const auto& one) { return std::pair(one->Priority(), one->Name()); };
  packages_.insert(std::ranges::upper_bound(packages_, order(package), {}, order), package);
}

void PackageRegistry::Initialize() {
  if (initialized_ || std::exchange(isInitializing_, true)) return;  // a package may call this, too
  bool failed = false;
  const auto packages = packages_;  // a copy, since packages may add packages
  for (const auto& package : packages) {
    CoreLog().Info("Initializing package {}", package->Name());
    try {
      package->Initialize();
      if (!isInitializing_) return;  // a subscriber has ended all packages
      started_.insert(package.get());
      const auto report = [&](const std::exception_ptr& error) {
        CoreLog().Exception(error, "PackageInitialized handler failed for package '" + package->Name() + "'.");
      };
      PackageInitialized.RaiseReporting(report, *package);
    } catch (...) {
      failed = true;
      CoreLog().Exception(std::current_exception(), "Failed to initialize package " + package->Name());
    }
    if (!isInitializing_) return;
  }
  if (failed) CoreLog().Error("Failed to initialize packages, some features might not work as expected!");
  isInitializing_ = false;
  initialized_ = true;
  AllPackagesInitialized.RaiseReporting(
      [](const std::exception_ptr& error) { CoreLog().Exception(error, "AllPackagesInitialized handler failed."); });
}

void PackageRegistry::Shutdown() {
  const auto packages = packages_;
  for (const auto& package : packages) {
    CoreLog().Info("Shutting-down package {}", package->Name());
    try {
      package->Shutdown();
    } catch (...) {
      CoreLog().Exception(std::current_exception(), "Failed to shut down package " + package->Name());
    }
  }
  started_.clear();
  initialized_ = isInitializing_ = false;
}

bool PackageRegistry::IsPackageInitialized(const std::string& packageName) const {
  const std::string name = base::GivenText(packageName, "packageName");
  return std::ranges::any_of(started_, [&](const IPackage* package) { return package->Name() == name; });
}

void PackageRegistry::WhenPackageInitialized(const std::string& packageName, std::function<void(IPackage&)> callback) {
  const std::string name = base::GivenText(packageName, "packageName");
  if (!callback) throw base::ArgumentNullError("callback");
  if (std::ranges::none_of(packages_, [&](const auto& package) { return package->Name() == name; })) {
    throw base::InvalidOperation("Package '" + name + "' is not registered.");
  }
  WhenInitialized([name](const IPackage& package) { return package.Name() == name; }, std::move(callback));
}

void PackageRegistry::WhenInitialized(std::function<bool(const IPackage&)> isWanted,
                                      std::function<void(IPackage&)> callback) {
  for (const auto& package : packages_) {
    if (started_.contains(package.get()) && isWanted(*package)) return Guard([&] { callback(*package); });
  }
  const auto number = std::make_shared<base::Subscription>();
  *number = PackageInitialized.Add(
      [this, number, isWanted = std::move(isWanted), callback = std::move(callback)](IPackage& package) {
        if (!isWanted(package)) return;
        const auto call = callback;  // the next line destroys this function
        PackageInitialized.Remove(*number);
        Guard([&] { call(package); });
      });
}

void PackageRegistry::WhenAllPackagesInitialized(std::function<void()> callback) {
  if (!callback) throw base::ArgumentNullError("callback");
  if (initialized_) return Guard(callback);
  const auto number = std::make_shared<base::Subscription>();
  *number = AllPackagesInitialized.Add([this, number, callback = std::move(callback)] {
    const auto call = callback;  // the next line destroys this function
    AllPackagesInitialized.Remove(*number);
    Guard(call);
  });
}

}  // namespace sdk

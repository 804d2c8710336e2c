/*
 * Stands in for the device with in-memory doubles whose answers a test sets through public fields.
 * Methods read those fields when they are called, so a test can change them between two calls.
 * Where a double raises an event, it stores the new state first, so a handler that asks back sees
 * the value that it was told. Failures are switched on by flags, and a refused write or deletion
 * leaves the stored values as they were. The sign-in doubles take the platform's account from one
 * string, which serves as both user id and token.
 */
#pragma once
#include <atomic>
#include <map>
#include <mutex>
#include <string>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/IKeychainService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/identity/IIdentityService.h"

// The parts of the device that the server client needs: a clock, a keychain, a network, and ids.

class TestTime : public sdk::ITrustedTimeService {
 public:
  std::int64_t Timestamp() const override { return base::Date::UtcNow().UnixSeconds(); }
  bool Trusted() const override { return true; }
  base::Date UtcNow() const override { return base::Date::UtcNow(); }
  std::string TimeZoneId() const override { return ""; }
  void SetGameTimeEndpoint(const std::string&) override {}
};

// Follows a device's clock, which may be wrong, until a server sends the time.
class TestDeviceTime : public TestTime {
 public:
  std::int64_t Timestamp() const override { return TestTime::Timestamp() + ahead; }
  // The order matters: Timestamp() adds ahead, so with ahead = 3600 an event raised first would
  // announce a time one hour too late.
  void SetRight() {
    ahead = 0;
    OnServerTimeSynced.Raise(Timestamp());
  }
  // Shifts Timestamp() only. UtcNow() is inherited and keeps following the real clock, and
  // Trusted() stays true however large the shift is.
  std::atomic<int> ahead = 0;  // seconds
};

class TestKeychain : public sdk::IKeychainService {
 public:
  base::SharedTask<> WaitForReady(double, base::CancellationToken) override {
    if (givesUpWaiting) throw base::Cancelled();
    co_return;
  }
  bool IsReady() const override { return true; }
  bool HasKey(const std::string& key) const override {
    const std::lock_guard lock(mutex_);
    return values_.contains(key);
  }
  // The result is copied before the lock is released, so a later SetString or Forget cannot change
  // it. A key stored with an empty value gives that value, not otherwise.
  std::string GetString(const std::string& key, const std::string& otherwise = "") const override {
    const std::lock_guard lock(mutex_);
    const auto found = values_.find(key);
    return found == values_.end() ? otherwise : found->second;
  }
  // When isFull is set, an existing key keeps its old value and the caller learns of it only
  // through the result.
  bool SetString(const std::string& key, const std::string& value) override {
    const std::lock_guard lock(mutex_);
    if (!isFull) values_[key] = value;
    return !isFull;
  }
  // isBroken is tested first and throws whatever keepsAll says. Deleting a key that does not exist
  // counts as success.
  bool DeleteKey(const std::string& key) override {
    if (isBroken) throw base::IoError("no keychain");
    const std::lock_guard lock(mutex_);
    if (!keepsAll) values_.erase(key);
    return !keepsAll;
  }
  std::atomic<bool> isFull = false, keepsAll = false, givesUpWaiting = false, isBroken = false;
  // Empties the keychain directly, so it works even while keepsAll or isBroken makes DeleteKey
  // fail.
  void Forget() {
    const std::lock_guard lock(mutex_);
    values_.clear();
  }

 private:
  // Mutable because the const readers lock it too. Each call locks for itself, so HasKey followed
  // by GetString is not one atomic step.
  mutable std::mutex mutex_;
  std::map<std::string, std::string> values_;
};

class TestNetwork : public sdk::IConnectivityService {
 public:
  sdk::NetworkState CurrentState() const override { return state_; }
  void StartMonitoring() override {}
  void StopMonitoring() override {}
  // Raises the event even if the state is the same as before.
  void Set(sdk::NetworkState state) {
    state_ = state;
    OnConnectivityChanged.Raise(state);
  }

 private:
  sdk::NetworkState state_ = sdk::NetworkState::Connected;
};

class TestIdentity : public sdk::IIdentityService {
 public:
  explicit TestIdentity(std::string installationId = "installation") : installationId_(std::move(installationId)) {}
  std::string deviceId = "device", formerId = "device";
  std::string googleId;                               // the platform's account; empty if nobody is signed in
  std::string platformError = "nobody is signed in";  // empty: signed in, but the account is unknown
  std::string GetStickyId() override { return deviceId; }
  std::string GetLegacyStickyId() override { return formerId; }
  base::SharedTask<std::string> GetStickyIdAsync(int, base::CancellationToken) override { co_return deviceId; }
  bool IsStickyIdReady() override { return isStickyIdReady; }
  // Changes only what IsStickyIdReady reports; GetStickyId returns deviceId either way.
  bool isStickyIdReady = true;
  std::string GetNonStickyId() override { return "device"; }
  std::string GetMorvikId() override { return "analytics"; }
  std::string GetInstallationId() override { return installationId_; }
  // installationId_ is const, so the id stays the same after this call; a test can only choose
  // whether the call throws.
  void ClearInstallationId() override {
    if (cannotForget) throw base::IoError("no space");
  }
  bool cannotForget = false;
  // Gives both ids the same new value, "device 1" after the first reset and "device 2" after the
  // second, so a difference that a test had set between them is gone.
  void ResetStickyId() override { deviceId = formerId = "device " + std::to_string(++resets); }
  int resets = 0;
  std::string GetCachedUserId() override { return ""; }
  std::string GetCachedToken() override { return ""; }
  bool IsUserAuthenticated() override { return false; }
  std::optional<sdk::UserAuthInfo> GetCachedUserAuthInfo() override { return {}; }
  base::SharedTask<sdk::UserAuthInfoResult> GetUserAuthInfoAsync(base::CancellationToken) override {
    // Both strings empty must be tested before googleId alone, or this case would end as a failure
    // with an empty message. A googleId that is set wins over platformError, so a test need not
    // clear the default error to sign somebody in.
    if (googleId.empty() && platformError.empty()) co_return {.Success = true};
    if (googleId.empty()) co_return sdk::UserAuthInfoResult::Failed(platformError);
    co_return sdk::UserAuthInfoResult::Succeeded({.UserId = googleId, .Token = googleId});
  }
  std::shared_ptr<sdk::IUserAuthProvider> GetUserAuthProvider(const std::string&) override {
    // The provider gets a copy of googleId. If a test changes the account later, only a provider
    // requested after that shows it.
    return std::make_shared<Platform>(googleId);
  }
  std::string GetUserIdOrStickyId() override { return "device"; }
  base::SharedTask<std::string> GetUserIdOrStickyIdAsync() override { co_return "device"; }

 private:
  struct Platform : sdk::IUserAuthProvider {
    explicit Platform(std::string who) : userId(std::move(who)) {}
    std::string ProviderId() const override { return "GoogleSignIn"; }
    bool IsAuthenticated() const override { return !userId.empty(); }
    base::SharedTask<sdk::UserAuthInfoResult> AuthenticateAsync(base::CancellationToken) override {
      // The dereference relies on GetCachedUserAuthInfo below, which returns a filled optional
      // even for an empty userId.
      co_return sdk::UserAuthInfoResult::Succeeded(*GetCachedUserAuthInfo());
    }
    std::optional<sdk::UserAuthInfo> GetCachedUserAuthInfo() const override { return {{userId, userId}}; }
    std::string GetCachedUserId() const override { return userId; }
    std::string GetCachedToken() const override { return userId; }
    const std::string userId;
  };
  const std::string installationId_;
};

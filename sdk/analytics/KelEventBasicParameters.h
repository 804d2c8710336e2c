#pragma once
#include <string>

#include "sdk/facade/AbTest.h"
#include "sdk/facade/Vendors.h"

namespace sdk {

// What every event says about the game, the device and the player. Unknown texts are empty and not sent.
class KelEventBasicParameters {
 public:
  virtual ~KelEventBasicParameters() = default;
  virtual void Refresh() {}  // called before each event

  virtual std::string GetPlatform() const { return ""; }  // "android"
  virtual std::string GetAppBundleId() const { return ""; }
  virtual std::string GetAppVersion() const { return ""; }
  virtual std::string GetScreenResolution() const { return ""; }  // "1080x2400"
  virtual std::string GetOSVersion() const { return ""; }
  virtual std::string GetManufacturer() const { return ""; }
  virtual std::string GetModel() const { return ""; }
  virtual std::string GetUserId() const { return ""; }
  virtual std::string GetLocale() const { return ""; }        // "US"
  virtual std::string GetConnectivity() const { return ""; }  // "online"
  virtual int GetAppLaunchCount() const { return 0; }
  virtual int GetGameCount() const { return 0; }
  virtual std::string GetDeveloperDeviceId() const { return ""; }
  virtual int GetAndroidDeveloperDeviceIdScope() const { return 0; }
  virtual bool GetAdsConsentGiven() const { return false; }
  virtual bool GetAnalyticsConsentGiven() const { return false; }
  virtual std::string GetAdvertisingId() const { return ""; }
  virtual bool HasLimitAdTrackingEnabled() const { return false; }
  virtual std::string GetMTVersion() const { return ""; }
  virtual std::string GetIdfaAuthorizationStatus() const { return ""; }
  virtual std::string GetInstallStore() const { return ""; }
  virtual std::string GetFirstAppLaunchDate() const { return ""; }  // see KelEvent::ToIsoFormat
  virtual std::string GetMediation() const { return ""; }
  virtual std::string GetSegmentationUuid() const { return ""; }
  virtual std::string GetAbTestUuid() const { return ""; }
  virtual std::string GetAbTestCohortUuid() const { return ""; }
  virtual std::string GetAbTestTreatmentUuid() const { return ""; }
  virtual std::string GetAbTestVersionUuid() const { return ""; }
  virtual std::string GetGamingId() const { return ""; }
  virtual std::string GetAttributionDataName() const { return ""; }
  virtual std::string GetAttributionDataUserId() const { return ""; }
  virtual std::string GetCurrentLevel() const { return ""; }
};

// The SDK's own values. Each value that has a setter stays as it was set; the others come from the device, the
// preferences and the external services. Main thread only.
class MorvikAnalyticsEventParameters : public KelEventBasicParameters {
 public:
  void Refresh() override;  // asks the external services for their present values

  std::string GetPlatform() const override;
  std::string GetAppBundleId() const override { return appBundleId_; }
  std::string GetAppVersion() const override { return appVersion_; }
  std::string GetScreenResolution() const override;
  std::string GetOSVersion() const override;
  std::string GetManufacturer() const override { return device_.manufacturer; }
  std::string GetModel() const override;
  std::string GetUserId() const override;
  std::string GetLocale() const override;
  std::string GetConnectivity() const override;
  int GetAppLaunchCount() const override;
  int GetGameCount() const override;
  std::string GetDeveloperDeviceId() const override;
  int GetAndroidDeveloperDeviceIdScope() const override { return device_.developerDeviceIdScope; }
  bool GetAdsConsentGiven() const override { return consent_.ads; }
  bool GetAnalyticsConsentGiven() const override { return consent_.analytics; }
  std::string GetAdvertisingId() const override { return device_.advertisingId; }
  bool HasLimitAdTrackingEnabled() const override { return device_.limitsAdTracking; }
  std::string GetMTVersion() const override { return mtVersion_; }
  std::string GetIdfaAuthorizationStatus() const override { return device_.trackingAuthorization; }
  std::string GetInstallStore() const override { return device_.installStore; }
  std::string GetFirstAppLaunchDate() const override;
  std::string GetMediation() const override { return mediation_; }
  std::string GetSegmentationUuid() const override { return test_.segmentUuid; }
  std::string GetAbTestUuid() const override { return test_.abTestUuid; }
  std::string GetAbTestCohortUuid() const override { return test_.cohortUuid; }
  std::string GetAbTestTreatmentUuid() const override { return test_.treatmentId; }
  std::string GetAbTestVersionUuid() const override { return test_.versionUuid; }
  std::string GetGamingId() const override { return gamingId_; }
  std::string GetAttributionDataName() const override { return attribution_.network; }
  std::string GetAttributionDataUserId() const override { return attribution_.userId; }
  std::string GetCurrentLevel() const override;

  void SetAppBundleId(const std::string& id) { appBundleId_ = id; }
  void SetAppVersion(const std::string& version) { appVersion_ = version; }
  void SetMtVersion(const std::string& version) { mtVersion_ = version; }
  void SetMediation(const std::string& name) { mediation_ = name; }
  void SetSegmentationUuid(const std::string& id) { test_.segmentUuid = id; }
  void SetAbTestUuid(const std::string& id) { test_.abTestUuid = id; }
  void SetAbTestCohortUuid(const std::string& id) { test_.cohortUuid = id; }
  void SetAbTestTreatmentUuid(const std::string& id) { test_.treatmentId = id; }
  void SetAbTestVersionUuid(const std::string& id) { test_.versionUuid = id; }
  void SetGamingId(const std::string& id) { gamingId_ = id; }

 private:
  std::string appBundleId_, appVersion_, mtVersion_, mediation_ = "maxads", gamingId_;
  AbTest test_;
  DeviceFacts device_;
  Consent consent_;
  Attribution attribution_;
};

}  // namespace sdk

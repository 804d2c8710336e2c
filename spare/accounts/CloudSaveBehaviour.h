#pragma once
#include "game/common/Game.h"
#include "server/core/INakamaApiService.h"
#include "server/core/NakamaMainThread.h"
#include "spare/server/CloudSaveFacade.h"
#include "spare/server/CloudSaveRetry.h"

namespace game {

// Gives a game the ready-made cloud save. Place one in the game's first scene. It waits for the SDK, follows sign-ins
// and sign-outs, and saves at intervals. It decides whether to import an older save, at the latest when the game
// pauses. A second one destroys itself.
//
//   CloudSaveBehaviour::Ready.Add(this, &Menu::ShowProgress);       // also after each sign-in
//   CloudSaveBehaviour::Facade()->MarkDirty(StorageType::Of<MyProgress>());
class CloudSaveBehaviour : public Component {
 public:
  static std::shared_ptr<server::CloudSaveFacade> Facade();  // null until it is ready
  static bool TryGetFacade(std::shared_ptr<server::CloudSaveFacade>& facade);
  inline static Event<> Ready;
  static void ResetStatics();  // call it before the first scene: drops the instance and all subscribers

  float decisionTimeoutSeconds = 10;  // how long to wait for the server before deciding

 protected:
  // Override these to adapt the cloud save to a game.
  virtual std::shared_ptr<server::ILegacySaveReader> CreateLegacyReader() { return nullptr; }
  virtual void Configure(server::CloudSaveOptions&) {}

  // An override of one of these must call the base version.
  void OnCreated() override;
  void OnDestroyed() override;
  void OnPause(bool paused) override;
  bool IsPrimary() const;  // this is the active instance

 private:
  using Self = Ref<CloudSaveBehaviour>;
  void OnStart() override;
  static SharedTask<> BeginAsync(Self self);
  bool FindServices();  // returns false if the storage is off; throws without a server client
  void Publish(std::shared_ptr<server::CloudSaveFacade> facade);
  void Listen();
  void ListenToStorage();
  void PrepareSignedIn();
  void PrepareSignedOut();
  static SharedTask<> PrepareAsync(Self self, bool isAuthenticated);
  void EndPrepare(const SharedTask<bool>& preparing, bool isAuthenticated, bool isSameSession);
  void RetryLater();
  void ArmDecisionTimeout();
  static SharedTask<> DecideOnPause(std::shared_ptr<server::CloudSaveFacade> facade);
  void OnDecisionTaken();
  void TellDecisionDuringPrepare();
  static void RaiseReady();
  void HoldUntilReload();
  void SignedOut();
  void Reload();
  // Returns a function that calls `what` on the main thread. Callable on any thread. Does nothing once this component
  // is destroyed.
  std::function<void()> OnMain(void (CloudSaveBehaviour::*what)());

  std::optional<server::NakamaMainThread> mainThread_;  // drops calls that arrive after this component is destroyed
  std::shared_ptr<server::CloudSaveFacade> facade_;
  std::shared_ptr<server::INakamaApiService> api_;
  std::shared_ptr<server::IStorageService> storage_;
  std::uint64_t preLogout_ = 0, logout_ = 0, clear_ = 0, completed_ = 0, failed_ = 0, invalidated_ = 0;
  base::CancellationSource lifetime_;
  server::CloudSaveDecisionTimer decisionTimer_;
  const std::shared_ptr<server::CloudSaveRetry> retry_ = std::make_shared<server::CloudSaveRetry>();
  int session_ = 0, preparing_ = 0;
  bool isAuthenticated_ = false, hasDecidedDuringPrepare_ = false;
};

}  // namespace game

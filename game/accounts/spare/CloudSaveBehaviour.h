#pragma once
#include "game/Game.h"
#include "server/core/INakamaApiService.h"
#include "server/core/NakamaMainThread.h"
#include "server/storage/cloudsave/CloudSaveFacade.h"
#include "server/storage/cloudsave/CloudSaveRetry.h"

namespace game {

// Gives a game the ready-made cloud save: place one in its first scene. It waits for the SDK, follows sign-ins and
// sign-outs, saves at intervals, and decides about an older save at the latest when the game pauses. A second one
// destroys itself.
//
//   CloudSaveBehaviour::Ready.Add(this, &Menu::ShowProgress);       // also after each sign-in
//   CloudSaveBehaviour::Facade()->MarkDirty(StorageType::Of<MyProgress>());
class CloudSaveBehaviour : public Component {
 public:
  static std::shared_ptr<server::CloudSaveFacade> Facade();  // none until it is ready
  static bool TryGetFacade(std::shared_ptr<server::CloudSaveFacade>& facade);
  inline static Event<> Ready;
  static void ResetStatics();  // before the first scene: there is none, and nobody waits for it

  float decisionTimeoutSeconds = 10;  // then the server is not waited for any longer

 protected:
  // What a game may want differently.
  virtual std::shared_ptr<server::ILegacySaveReader> CreateLegacyReader() { return nullptr; }
  virtual void Configure(server::CloudSaveOptions&) {}

  // Who has one of these himself calls this one, too.
  void OnCreated() override;
  void OnDestroyed() override;
  void OnPause(bool paused) override;
  bool IsPrimary() const;  // the one that works

 private:
  using Self = Ref<CloudSaveBehaviour>;
  void OnStart() override;
  static SharedTask<> BeginAsync(Self self);
  bool FindServices();  // false: the storage is off; throws when there are none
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
  // Does that there, called from any thread; nothing once this has gone.
  std::function<void()> OnMain(void (CloudSaveBehaviour::*what)());

  std::optional<server::NakamaMainThread> mainThread_;  // drops what comes when this has gone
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

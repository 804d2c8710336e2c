#pragma once
#include "base/Event.h"
#include "base/Routine.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace sdk {

// Raises events for the frames of the program, its changes to the background and back, and its end. Main thread only.
class OstraLifecycleService : public base::Referable, public Disposable {
 public:
  OstraLifecycleService();
  void Dispose() override;
  std::string LogName() const override { return "OstraLifecycleService"; }  // used for its routines

  bool HasFocus() const { return hasFocus_; }
  bool PauseState() const { return paused_; }
  // Like base::Uptime, but stops while the game is in the background.
  double UnpausedTime() const;

  base::Event<> OnUpdate;       // once a frame; no update is raised while the game is in the background
  base::Event<> OnLateUpdate;   // once a frame, before it is drawn
  base::Event<> OnFixedUpdate;  // once a physics step
  base::Event<bool> OnApplicationFocusEvent;
  base::Event<bool> OnApplicationPauseEvent;
  base::Event<> OnApplicationQuitEvent;

  base::RoutineHandle StartCoroutine(base::Routine routine) { return base::Routines::Start(std::move(routine), this); }

  // ---- for callers outside this game ----
  void StopCoroutine(base::RoutineHandle routine) { routine.Stop(); }

 private:
  void Update();
  void LateUpdate();
  void FixedUpdate();
  void SetFocus(bool focused);
  void SetPause(bool paused);
  void Quit();

  bool hasFocus_ = true;
  bool paused_ = false;
  double pauseStart_ = 0, pausedSeconds_ = 0;  // of the latest pause; of all earlier pauses
};

}  // namespace sdk

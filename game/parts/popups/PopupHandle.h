#pragma once
#include <any>
#include <memory>
#include <optional>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Routine.h"
#include "game/common/Game.h"
#include "game/parts/popups/PopupInstance.h"
#include "game/parts/widgets/TapGuard.h"

namespace game {
class PopupManager;
struct PopupDefinition;

enum class PopupState { Queued = 0, Loading = 1, Opening = 2, Open = 3, Closing = 4, Completed = 5 };
enum class PopupCompletion { Closed = 0, Cancelled = 1, Failed = 2 };
const base::EnumNames& NamesOf(PopupCompletion);

// One request for a popup. Keep it to learn when and how the popup ends. It may be completed already when the manager
// returns it, and then raises no events: check IsCompleted first.
class PopupHandle : public std::enable_shared_from_this<PopupHandle> {
 public:
  std::string Id;
  PopupState State = PopupState::Queued;
  bool WasShown = false;
  std::optional<PopupCompletion> Completion;
  std::any Result;                        // the value given to Close; empty if the popup was cancelled or failed
  std::string Error;                      // reason of a failure
  Event<PopupHandle&> Opened, Completed;  // each at most once

  bool IsCompleted() const { return State == PopupState::Completed; }
  Wait Ended() const;  // for routines
  void Close(std::any result = {});
  void Cancel();
  bool SetPriority(int priority);  // only while the request is queued

  // Set by the manager. Owner, Definition, Data, Instance and Parent are empty once the request is completed.
  Ref<PopupManager> Owner;
  const PopupDefinition* Definition = nullptr;
  std::any Data;  // for the view
  std::optional<PopupInstance> Instance;
  std::shared_ptr<PopupHandle> Parent;
  int Priority = 0;
  std::uint64_t Sequence = 0;
  double Deadline = 0;  // time limit for loading, opening or closing, in Clock::ForegroundTime
  bool IsImmediate = false;
  bool IsAskedFor = false;  // the player pressed a button that leads to this popup; false if it opens by itself
  TapGuard Guard;           // the popup's controls ignore taps while it holds
  bool Finalizing = false;

  void NotifyOpened();
  void Finish(PopupCompletion completion, const std::string& error);
};

}  // namespace game

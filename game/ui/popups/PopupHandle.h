#pragma once
#include <any>
#include <memory>
#include <optional>

#include "base/Event.h"
#include "base/Record.h"
#include "base/Routine.h"
#include "game/Game.h"
#include "game/ui/kits/TapGuard.h"
#include "game/ui/popups/PopupInstance.h"

namespace game {
class PopupManager;
struct PopupDefinition;

enum class PopupState { Queued = 0, Loading = 1, Opening = 2, Open = 3, Closing = 4, Completed = 5 };
enum class PopupCompletion { Closed = 0, Cancelled = 1, Failed = 2 };
const base::EnumNames& NamesOf(PopupCompletion);

// One request for a popup. Whoever asked keeps it to learn when and how the popup ended. It may be completed already
// when the manager hands it out, and then raises nothing more: ask IsCompleted first.
class PopupHandle : public std::enable_shared_from_this<PopupHandle> {
 public:
  std::string Id;
  PopupState State = PopupState::Queued;
  bool WasShown = false;
  std::optional<PopupCompletion> Completion;
  std::any Result;                        // given to Close; only of a popup that was closed in the normal way
  std::string Error;                      // why it failed
  Event<PopupHandle&> Opened, Completed;  // each at most once

  bool IsCompleted() const { return State == PopupState::Completed; }
  Wait Ended() const;  // for routines
  void Close(std::any result = {});
  void Cancel();
  bool SetPriority(int priority);  // only while it is queued

  // What the manager notes about it. None of the first five once it is completed.
  Ref<PopupManager> Owner;
  const PopupDefinition* Definition = nullptr;
  std::any Data;  // for the view
  std::optional<PopupInstance> Instance;
  std::shared_ptr<PopupHandle> Parent;
  int Priority = 0;
  std::uint64_t Sequence = 0;
  double Deadline = 0;  // by Clock::ForegroundTime
  bool IsImmediate = false;
  bool IsAskedFor = false;  // the player has pressed a button that leads to this popup; otherwise it opens by itself
  TapGuard Guard;           // its controls ignore taps while it holds
  bool Finalizing = false;

  void NotifyOpened();
  void Finish(PopupCompletion completion, const std::string& error);
};

}  // namespace game

/*
 * Shows the server, the player, session recovery and presence, then offers a server for the next
 * start, restarts and a table of calls. SetupScreen sets this order and stops after one row if
 * there are no settings. The sections for recovery, presence and calls look up their own services
 * and add nothing without them. Recovery and presence are read once while the page is built, but
 * the table reads the profiler again through the functions of its rows.
 */
#include "debugger/pages/ServerPage.h"

#include "debugger/CheatsManager.h"
#include "debugger/Screen.h"
#include "game/accounts/cloudsave/AccountLoadingPopupView.h"
#include "game/accounts/cloudsave/GameReboot.h"
#include "game/accounts/cloudsave/RestartRequired.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/save/erasing/PendingLocalReset.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/core/TextExtensions.h"
#include "server/auth/SessionRecoveryDiagnostics.h"
#include "server/core/INakamaApiService.h"
#include "server/core/settings/NakamaDebuggerEnvironmentOverrides.h"
#include "server/core/settings/NakamaSettings.h"
#include "server/core/tracking/NakamaProfiler.h"
#include "server/presence/PresenceDebugView.h"

namespace debugger {
using namespace game;
using server::NakamaDebuggerEnvironmentOverrides;
using server::NakamaEnvironment;
using server::NakamaSettings;

// The session is looked up at each call, so the text follows a player who signs in or out while
// the page exists.
static std::string UserId() {
  const auto api = server::INakamaApiService::OfSignedInPlayer();
  return api ? api->UserId() : "nobody is signed in";
}

static void BeginAnew(RestartReason reason) {
  CheatsManager::CloseDebugger();
  GameReboot::Run(reason);
}

static void AddRestarts(Screen& screen) {
  screen.Separator(24);
  screen.Label("Restart the game now");
  screen.Button("With this progress", [] { BeginAnew(RestartReason::ProgressRestored); });
  screen.Button("As a new player", [] {
    // The wipe has to be requested before BeginAnew, because the restart begins there and a later
    // request could miss it.
    PendingLocalReset::RequestWipe();
    BeginAnew(RestartReason::AccountDeleted);
  });
  // This button and the next one close the debugger and show a popup, without calling GameReboot
  // themselves.
  screen.Button("Loading popup", [] {
    CheatsManager::CloseDebugger();
    GamePopupRequests::Show(AccountLoadingPopupView::PopupId);
  });
  screen.Button("Restart popup", [] {
    CheatsManager::CloseDebugger();
    RestartRequired::Show(RestartReason::ProgressRestored);
  });
}

// 0 gives "-", 1023 gives "1023 B" and 1536 gives "1.5 KB", since 1536 / 1024 = 1.5.
static std::string SizeOf(std::size_t bytes) {
  if (bytes == 0) return "-";
  return bytes < 1024 ? base::Format("{} B", bytes) : base::Format("{:.1f} KB", static_cast<double>(bytes) / 1024);
}

// The status and the elapsed time count only after the call has left Pending; until then "..." and
// "-" take their places. The time is multiplied by 1000 for milliseconds, so 0.25 is shown as
// "250ms".
static std::string Describe(const server::CallRecord& call) {
  const bool isPending = call.State == server::CallState::Pending;
  const char* const state = isPending ? "..." : call.Status == server::CallStatus::Success ? "OK" : "ERR";
  const std::string time = isPending ? "-" : base::Format("{:.0f}ms", call.ElapsedTime() * 1000);
  return base::Format("{} {}  {}  {}  {} / {}", call.Id, call.ShortMethodName(), state, time, SizeOf(call.RequestBytes),
                      SizeOf(call.ResponseBytes));
}

// The order of the checks matters: a pending call is not judged by its status, and a failed call
// keeps the colour of a failure however long it took. A success of exactly 0.5 s still counts as
// fast, because only longer times are slow.
static Color ColorOf(const server::CallRecord& call) {
  constexpr double slow = 0.5;
  if (call.State == server::CallState::Pending) return Hue::Lagoon.lip;
  if (call.Status != server::CallStatus::Success) return Hue::Coral.lip;
  return call.ElapsedTime() > slow ? Hue::Mango.lip : Hue::Leaf.lip;
}

// A failed call has a second line with the reason.
struct CallLine {
  std::string text;
  Color color;
};
// Gives one or two lines for each call, in the order of the calls. Both lines have the same
// colour, so that the reason visibly belongs to the call above it. Three calls, one of them with
// an error message, give four lines.
static std::vector<CallLine> LinesOf(const std::vector<server::CallRecord>& calls) {
  constexpr std::size_t mostBytes = 135;  // longer texts do not fit
  std::vector<CallLine> lines;
  for (const server::CallRecord& call : calls) {
    const Color color = ColorOf(call);
    lines.push_back({Describe(call), color});
    // The message decides, not the status: a failed call with an empty message stays on one line.
    if (!call.ErrorMessage.empty()) lines.push_back({sdk::TruncateToBytes(call.ErrorMessage, mostBytes), color});
  }
  return lines;
}

static void AddCalls(Screen& screen) {
  const auto profiler = sdk::MorvikTevlaServices::TryGet<server::NakamaProfiler>();
  if (!profiler) return;
  screen.Separator(24);
  // Both vectors are shared, because the functions below use them after AddCalls has returned. The
  // heading refills the lines and the rows only read them, so one reading of the profiler serves
  // the whole table.
  const auto lines = std::make_shared<std::vector<CallLine>>();
  const auto rows = std::make_shared<std::vector<Ref<DebugTextPair>>>();
  // The rows do not exist yet at this point. The function holds the pointer to their vector, so it
  // sees those added later, and a call before that touches none.
  screen.Label("Latest calls", [profiler, lines, rows] {  // runs before the texts of the rows
    *lines = LinesOf(profiler->Latest());
    // With 5 lines, rows 0 to 4 are active and the others are hidden.
    for (std::size_t row = 0; row < rows->size(); ++row) (*rows)[row]->Object().SetActive(row < lines->size());
    return "ID  Method  State  Time  In/Out";
  });
  // The number of rows is fixed, because later calls change only their texts. There are two rows
  // for each of up to Most calls, enough if all of them failed with a message.
  for (std::size_t row = 0; row < 2 * server::NakamaProfiler::Most; ++row) {
    // The index is checked at each reading, because the lines can become fewer than the rows.
    DebugTextPair& line = screen.Label([lines, row] { return row < lines->size() ? (*lines)[row].text : ""; });
    line.colorOfValue = [lines, row] { return row < lines->size() ? (*lines)[row].color : Color(); };
    rows->emplace_back(line);
  }
}

// Shows the latest session that the server has rejected, and the latest call that was repeated for that reason.
static void AddRecovery(Screen& screen) {
  const auto diagnostics = sdk::MorvikTevlaServices::TryGet<server::SessionRecoveryDiagnostics>();
  if (!diagnostics) return;
  const server::SessionRecoveryDiagnostics::Record latest = diagnostics->Latest();
  // A recovery under way is shown even if it has no path yet. Otherwise the path None means that
  // there is nothing to show.
  if (!latest.IsRecovering && latest.LastPath == server::SessionRecoveryDebugPath::None) return;
  screen.Label("Session recovery", latest.IsRecovering ? "under way" : base::NameOf(latest.LastPath));
  if (!latest.LastFailure.empty()) screen.Label(latest.LastFailure);
  if (latest.ReplayedMethod.empty()) return;
  screen.Label(latest.ReplayedMethod, base::NameOf(latest.Replay));
  if (!latest.ReplayFailure.empty()) screen.Label(latest.ReplayFailure);
}

// Shows the player's online status, if the settings enable it.
static void AddPresence(Screen& screen) {
  const auto presence = sdk::MorvikTevlaServices::TryGet<server::IPresenceDebugService>();
  if (!presence || !presence->AutoPresenceEnabled()) return;
  const auto last = presence->LastSend();
  // There may be no send yet, or one without a snapshot; both give "nothing yet".
  screen.Label("Shown as", last && last->Snapshot ? base::NameOf(last->Snapshot->Status) : "nothing yet");
  screen.Label("By", base::NameOf(presence->Transport()));
  if (last && last->MutexStatus == server::PresenceInstallationMutexStatus::Conflict) {
    screen.Label("Another installation is active on this account.");
  }
}

void ServerPage::SetupScreen(Screen& screen) {
  const auto settings = NakamaSettings::Load();
  if (!settings) {
    screen.Label("This build has no game server.");
    return;
  }
  const std::string host = settings->EnvironmentDefinition().host;
  screen.Label("Server", host.empty() ? "none" : host);
  screen.CopyToClipboard("Player", UserId);
  AddRecovery(screen);
  AddPresence(screen);

  screen.Separator(24);
  screen.Label("Server after a restart");
  screen.CreateRadioGroup();
  // The group shows the settings of the next start, while the rows above use those loaded for now.
  // After a choice, the selected server can therefore differ from the one under "Server".
  const auto next = NakamaSettings::LoadAsOfNextStart();
  const std::string& custom = next->activeCustomEnvironmentName;
  // The chosen button is marked without its callback; otherwise merely opening the page would
  // commit an environment.
  const auto add = [&](const std::string& label, bool isChosen, std::function<void()> choose) {
    screen.RadioButton(label, [choose = std::move(choose)](bool) { choose(); })
        .SetValueWithoutCallingCallback(isChosen);
  };
  // The name of a custom environment takes precedence: if it is set, neither Production nor
  // Development is marked, whatever the environment field holds.
  add("Production", custom.empty() && next->environment == NakamaEnvironment::Production,
      [] { NakamaDebuggerEnvironmentOverrides::CommitFromDebugger(NakamaEnvironment::Production); });
  add("Development", custom.empty() && next->environment == NakamaEnvironment::Development,
      [] { NakamaDebuggerEnvironmentOverrides::CommitFromDebugger(NakamaEnvironment::Development); });
  for (const auto& other : next->customEnvironments) {
    // The name is copied into the action, because the settings in `next` are released when
    // SetupScreen ends.
    add(other.name, custom == other.name,
        [name = other.name] { NakamaDebuggerEnvironmentOverrides::CommitCustomFromDebugger(name); });
  }
  screen.CloseRadioGroup();
  AddRestarts(screen);
  AddCalls(screen);
}

}  // namespace debugger

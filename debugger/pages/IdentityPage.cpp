#include "debugger/pages/IdentityPage.h"

#include "debugger/Screen.h"
#include "sdk/core/AsyncExtensions.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "sdk/identity/IIdentityService.h"
#include "sdk/identity/SimulatedGoogleSignIn.h"

namespace debugger {
using sdk::IIdentityService;
using sdk::MorvikTevlaServices;
using sdk::SimulatedGoogleSignIn;

static std::string signInResult;

static base::SharedTask<> SignIn(std::shared_ptr<IIdentityService> identity, bool mayAsk) {
  signInResult = "waiting";
  const auto signingIn =
      co_await base::Settled(mayAsk ? identity->GetUserAuthInfoAsync() : identity->TryRestoreSessionAsync());
  if (signingIn.HasSucceeded()) signInResult = signingIn.Result().Success ? "signed in" : signingIn.Result().Error;
}

static void AddGoogle(Screen& screen, const std::shared_ptr<IIdentityService>& identity) {
  screen.Label("Google account", [identity] {
    const std::string id = identity->GetCachedUserId();
    for (const auto& person : SimulatedGoogleSignIn::People()) {
      if (person.googleId == id) return person.name;
    }
    return id.empty() ? "nobody" : id;
  });
  screen.Label("Last answer", [] { return signInResult; });
  screen.Buttons({{"Sign in", [identity] { sdk::Forget(SignIn(identity, true)); }},
                  {"Silently", [identity] { sdk::Forget(SignIn(identity, false)); }}});

  screen.Separator(24);
  screen.Label("Simulated answer of Google");
  screen.CreateRadioGroup();
  using Answer = SimulatedGoogleSignIn::Answer;
  const auto add = [&](const std::string& label, Answer answer) {
    screen.RadioButton(label, [answer](bool) { SimulatedGoogleSignIn::Debug::answer = answer; })
        .SetValueWithoutCallingCallback(SimulatedGoogleSignIn::Debug::answer == answer);
  };
  add("The account that the player chooses", Answer::Sheet);
  add(SimulatedGoogleSignIn::People()[0].name, Answer::FirstPerson);
  add(SimulatedGoogleSignIn::People()[1].name, Answer::SecondPerson);
  add("The player cancels", Answer::Cancel);
  add("No answer (timeout)", Answer::Timeout);
  screen.CloseRadioGroup();
}

void IdentityPage::SetupScreen(Screen& screen) {
  const auto identity = MorvikTevlaServices::TryGet<IIdentityService>();
  if (!identity) return;
  screen.CopyToClipboard("Device", [identity] { return identity->GetStickyId(); });
  screen.CopyToClipboard("Installation", [identity] { return identity->GetInstallationId(); });
  screen.Separator(24);
  AddGoogle(screen, identity);
}

}  // namespace debugger

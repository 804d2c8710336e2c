#pragma once
#include <array>

#include "game/accounts/identity/GoogleSignIn.h"

namespace game {

// Stands in for the phone's Google Sign-In. Two people have an account there, and a tester decides who plays. Whoever
// has signed in to the game once on this device is signed in silently from then on. The stand-in server knows the same
// people on every device.
class SimulatedGoogleSignIn : public GoogleSignIn {
 public:
  struct Person {
    std::string googleId, name, email, picture;
  };
  static const std::array<Person, 2>& People();

  enum class Answer { FirstPerson, SecondPerson, Cancel, Timeout };  // the last one never comes
  struct Debug {
    inline static Answer answer = Answer::FirstPerson;
  };

  void Configure(GoogleSignInConfiguration) override {}
  base::SharedTask<GoogleSignInUser> SignInSilently() override;
  base::SharedTask<GoogleSignInUser> SignIn() override;
};

}  // namespace game

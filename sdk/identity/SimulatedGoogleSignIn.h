#pragma once
#include <array>

#include "sdk/identity/GoogleSignIn.h"

namespace game {

// Stands in for the phone's Google Sign-In. Two people have an account there: whoever plays chooses on a sheet, or a
// tester has decided. Who has signed in to the game once on this device is signed in silently from then on. The
// stand-in server knows the same people on every device.
class SimulatedGoogleSignIn : public GoogleSignIn {
 public:
  struct Person {
    std::string googleId, name, email, picture;
  };
  static const std::array<Person, 2>& People();

  // Shows the people, and calls back with the one who plays, or none when nobody wants to. The scenes have one.
  class Sheet {
   public:
    virtual ~Sheet() = default;
    virtual void Ask(std::function<void(const Person* chosen)> answer) = 0;
    inline static Sheet* Current = nullptr;
  };

  enum class Answer { Sheet, FirstPerson, SecondPerson, Cancel, Timeout };  // the last one never comes
  struct Debug {
    inline static Answer answer = Answer::Sheet;  // without one, the first person
  };

  void Configure(GoogleSignInConfiguration) override {}
  base::SharedTask<GoogleSignInUser> SignInSilently() override;
  base::SharedTask<GoogleSignInUser> SignIn() override;
  void SignOut() override;
};

}  // namespace game

#pragma once
#include <array>

#include "sdk/identity/GoogleSignIn.h"

namespace sdk {

// Simulates the phone's Google Sign-In with accounts of two people. The player chooses on a sheet, unless a tester has
// set the answer. SignInSilently signs in the account of the latest SignIn, until SignOut. The stand-in server knows
// these accounts on every device.
class SimulatedGoogleSignIn : public GoogleSignIn {
 public:
  struct Person {
    std::string googleId, name, email, picture;
  };
  static const std::array<Person, 2>& People();

  // Shows the accounts. Calls back with the player's choice, or null if the player declines. The scenes provide one.
  class Sheet {
   public:
    virtual ~Sheet() = default;
    virtual void Ask(std::function<void(const Person* chosen)> answer) = 0;
    inline static Sheet* Current = nullptr;
  };

  enum class Answer { Sheet, FirstPerson, SecondPerson, Cancel, Timeout };  // Timeout never answers
  struct Debug {
    inline static Answer answer = Answer::Sheet;  // without a sheet: the first person
  };

  void Configure(GoogleSignInConfiguration) override {}
  base::SharedTask<GoogleSignInUser> SignInSilently() override;
  base::SharedTask<GoogleSignInUser> SignIn() override;
  void SignOut() override;
};

}  // namespace sdk
